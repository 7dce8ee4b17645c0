/*
 * One step of a trigger sequence finds the bar manager on the map, waits for its bar to load, and
 * starts the collection's animation. The step ends through Complete, whether the animation reports
 * that it is done, can't start, throws or runs out of time. The time limit stands still while a
 * reward popup is shown, because popup events set and clear isPaused.
 */
#include "Game/EventKit/ProgressBar/ProgressBarManager.h"
#include "Game/Events/LiveEvents.h"
#include "Game/Events/PopupEvents.h"
#include "Game/LiveEvents/Collection/CollectionV2EventIslandProgressBarViewController.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "Game/UI/Sequences/ScriptableTriggerSequencer.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using namespace Norvex;

// Has the collection's bar animate the progress of the last level, once the map has come to rest.
class ProgressBarAnimationViewController final : public ScriptableSequencedTrigger {
    using Self = ProgressBarAnimationViewController;

public:
    // The longest time for the animation, in seconds, not counting the time in which rewards are shown.
    static constexpr float fallbackMaxTime = 20;

    void Execute(Action onComplete) override {
        ScriptableSequencedTrigger::Execute(std::move(onComplete));
        const ServiceRef<IUserInterfaceService> screens;
        Component *const mapHud =
            screens ? screens->ComponentRegistry().Get(UIComponentRegistryKey::MapHudNavPageHome) : nullptr;
        if (!mapHud)
            return Fail("ProgressBarAnimationViewController could not get mapHudComponent from ComponentRegistry");
        const Ref<ProgressBarManager> bars = mapHud->GetComponent<ProgressBarManager>();
        if (!bars)
            return Fail("ProgressBarAnimationViewController could not get progressBarManager from mapHudComponent");
        // A second Execute must not leave two waits running, since both would start the animation.
        playRoutine.Stop();
        playRoutine = Services::Async()->StartRoutine(PlayOnceLoaded(bars));
    }

    static void Describe(TypeDescription<ProgressBarAnimationViewController> type) {
        type.Base<ScriptableSequencedTrigger>();
    }

private:
    // Waits until the bar is loaded. Otherwise a tier's rewards would be paid and shown only at the next return to the
    // map.
    Routine PlayOnceLoaded(Ref<ProgressBarManager> bars) {
        // The manager is checked again after each frame, since it may be gone before its bar is
        // loaded.
        while (bars && bars->IsLoading())
            co_await NextFrame();
        IEventProgressBarViewController *active = bars ? bars->TryGetActiveViewController() : nullptr;
        if (!active) {
            TypedLogger().Info("ProgressBarAnimationViewController no active eventProgressBarViewController");
            co_return Complete();
        }
        if (auto *collection = dynamic_cast<CollectionV2EventIslandProgressBarViewController *>(active))
            Play(*collection);
        else
            Fail("ProgressBarAnimationViewController activeProgressBarViewController is not collectionV2");
    }

    void Play(CollectionV2EventIslandProgressBarViewController &collection) {
        EventService &events = *Services::Event();
        // The handler and isRunning must be set before the animation starts, because it may report
        // its end while TryPlayAnimation is still running. Complete then clears isRunning, and the
        // check below keeps the time limit from being started for a finished step.
        events.AddEventHandler<DisplayProgressBarAnimationDone>(this, &Self::OnDisplayProgressBarAnimationDone);
        isRunning = true;
        try {
            // False is taken to mean that no event will come, so the step ends here.
            if (!collection.TryPlayAnimation())
                return OnDisplayProgressBarAnimationDone();
        } catch (const std::exception &error) {
            ReportError(Format("Exception on progress bar animations. Exception:{0}", std::string(error.what())));
            return OnDisplayProgressBarAnimationDone();
        }
        // The animation may have been over at once.
        if (!isRunning)
            return;
        events.AddEventHandler<UnifiedRewardPopupDisplayed>(this, &Self::PauseMaxWaitTimeRoutine);
        fallbackMaxTimeExecutionRoutine.Stop();
        fallbackMaxTimeExecutionRoutine = Services::Async()->StartRoutine(MaxTimeWaitToComplete(fallbackMaxTime));
    }

    // Counts only the frames in which isPaused is false. With a limit of 20 seconds, 12 seconds of
    // animation and then 30 seconds of popup leave 8 seconds.
    Routine MaxTimeWaitToComplete(float secondsToWait) {
        for (float elapsed = 0; elapsed < secondsToWait;) {
            if (!isPaused)
                elapsed += FrameTime::Delta();
            co_await NextFrame();
        }
        TypedLogger().Warn(
            "ProgressBarAnimationViewController MaxTimeWaitToComplete {0} seconds elapsed, force completing",
            secondsToWait);
        OnDisplayProgressBarAnimationDone();
    }

    // Reached from the event, from a failed start and from the time limit. The handler is removed
    // first, so that a late event can't complete the step again.
    void OnDisplayProgressBarAnimationDone() {
        Services::Event()->RemoveEventHandler<DisplayProgressBarAnimationDone>(
            this, &Self::OnDisplayProgressBarAnimationDone);
        Complete();
    }
    void PauseMaxWaitTimeRoutine() {
        isPaused = true;
        // The end of the popup is listened for only once one is shown; ResumeMaxWaitTimeRoutine
        // removes this handler again.
        Services::Event()->AddEventHandler<UnifiedRewardPopupCompleteEvent>(this, &Self::ResumeMaxWaitTimeRoutine);
    }
    void ResumeMaxWaitTimeRoutine() {
        isPaused = false;
        Services::Event()->RemoveEventHandler<UnifiedRewardPopupCompleteEvent>(this, &Self::ResumeMaxWaitTimeRoutine);
    }

    // Also runs on paths where Play was never reached, so it may stop a routine that never started
    // and remove a handler that was never added.
    void Complete() override {
        isRunning = false;
        fallbackMaxTimeExecutionRoutine.Stop();
        Services::Event()->RemoveEventHandler<UnifiedRewardPopupDisplayed>(this, &Self::PauseMaxWaitTimeRoutine);
        ScriptableSequencedTrigger::Complete();
    }
    void ReportError(const std::string &message) const { TypedLogger().Error(message); }
    // An error must end the step too, or the sequence would wait for a completion that never
    // comes.
    void Fail(const std::string &message) {
        ReportError(message);
        Complete();
    }

    Routine playRoutine;
    Routine fallbackMaxTimeExecutionRoutine;
    bool isPaused = false;
    bool isRunning = false;
};
DESCRIBED_TYPE(ProgressBarAnimationViewController, "Tarrowby.ProgressBarAnimationViewController")

}

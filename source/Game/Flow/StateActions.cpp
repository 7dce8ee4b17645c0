#include "Game/Flow/StateActions.h"

#include "Game/Events/GameControllerEvents.h"
#include "Game/Flow/GameController.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Rewards/RewardSources.h"
#include "Game/UI/Utilities/AnimatorDebugHelper.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/CanvasOverlay.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Engine/UI/Screens/Popup.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Engine/UI/Tutorials/TutorialManager.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/analytics/Analytics.h"

namespace Tarrowby {

using Norvex::AbstractStateAction;
using Norvex::ServiceRef;
using Norvex::Services;

Action AnswerWith(Animator &animator, std::string_view trigger) {
    return Action(&animator, [&animator, name = NameHash(trigger)] { animator.SetTrigger(name); });
}

std::string WithoutSpaces(std::string stateName) {
    std::erase(stateName, ' ');
    return stateName;
}

// --- Parameters ---

// Sets triggers of the flow, and turns boolean parameters of the flow on.
class SetTriggers final : public AbstractStateAction {
public:
    static void Describe(TypeDescription<SetTriggers> type) {
        type.Base<AbstractStateAction>().Fields<&SetTriggers::triggers, &SetTriggers::bools>();
    }

private:
    void PerformAction(Animator &animator) override {
        for (const std::string &trigger : triggers)
            animator.SetTrigger(trigger);
        for (const std::string &name : bools)
            animator.SetBool(name, true);
    }

    std::vector<std::string> triggers;
    std::vector<std::string> bools;
};
DESCRIBED_TYPE(SetTriggers, "Tarrowby.SetTriggers")

// Resets triggers that nobody has used, and turns boolean parameters off. A state that waits for an answer begins with
// this, or an answer to an earlier state could end it.
class ResetTriggers final : public AbstractStateAction {
public:
    static void Describe(TypeDescription<ResetTriggers> type) {
        type.Base<AbstractStateAction>().Fields<&ResetTriggers::triggers, &ResetTriggers::bools>();
    }

private:
    void PerformAction(Animator &animator) override {
        for (const std::string &trigger : triggers)
            animator.ResetTrigger(trigger);
        for (const std::string &name : bools)
            animator.SetBool(name, false);
    }

    std::vector<std::string> triggers;
    std::vector<std::string> bools;
};
DESCRIBED_TYPE(ResetTriggers, "Tarrowby.ResetTriggers")

class ResetIntegers final : public AbstractStateAction {
public:
    static void Describe(TypeDescription<ResetIntegers> type) {
        type.Base<AbstractStateAction>().Fields<&ResetIntegers::intergerParams>();
    }

private:
    void PerformAction(Animator &animator) override {
        for (const std::string &name : intergerParams)
            animator.SetInteger(name, 0);
    }

    std::vector<std::string> intergerParams;
};
DESCRIBED_TYPE(ResetIntegers, "Tarrowby.ResetIntegers")

// Sets the trigger when the next popup closes, whichever that is, even if the state has been left by then.
class TriggerOnPopupCloseBehaviour final : public AnimatorBehaviour {
public:
    static void Describe(TypeDescription<TriggerOnPopupCloseBehaviour> type) {
        type.Base<AnimatorBehaviour>().Fields<&TriggerOnPopupCloseBehaviour::trigger>();
    }

private:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &) override {
        Services::Event()->OnNextDispatch<Norvex::PopupClosedEvent>(AnswerWith(animator, trigger));
    }

    std::string trigger;
};
DESCRIBED_TYPE(TriggerOnPopupCloseBehaviour, "Tarrowby.TriggerOnPopupCloseBehaviour")

// --- Sounds and visual effects ---

class PlaySoundAction final : public AbstractStateAction {
public:
    static void Describe(TypeDescription<PlaySoundAction> type) {
        type.Base<AbstractStateAction>().Fields<&PlaySoundAction::soundDefinition>();
    }

private:
    void PerformAction(Animator &) override {
        if (soundDefinition)
            Services::Sound()->PlaySound(soundDefinition.Get());
    }

    Ref<Norvex::SoundDefinition> soundDefinition;
};
DESCRIBED_TYPE(PlaySoundAction, "Tarrowby.PlaySoundAction")

// Plays music. Without a musicDefinition, stops the music.
class PlayMusicAction final : public AbstractStateAction {
public:
    static void Describe(TypeDescription<PlayMusicAction> type) {
        type.Base<AbstractStateAction>().Fields<&PlayMusicAction::musicDefinition>();
    }

private:
    void PerformAction(Animator &) override {
        if (musicDefinition)
            Services::Sound()->PlayMusic(musicDefinition.Get());
        else
            Services::Sound()->StopMusic();
    }

    Ref<Norvex::MusicDefinition> musicDefinition;
};
DESCRIBED_TYPE(PlayMusicAction, "Tarrowby.PlayMusicAction")

// Plays an effect over the whole screen. Sets the trigger "Completed" when the effect is over, or at once if
// waitForCompletion is false.
class PlayEffectAction final : public AbstractStateAction {
public:
    static void Describe(TypeDescription<PlayEffectAction> type) {
        type.Base<AbstractStateAction>()
            .Fields<&PlayEffectAction::effectType, &PlayEffectAction::delay, &PlayEffectAction::waitForCompletion>();
    }

private:
    void PerformAction(Animator &animator) override {
        animator.ResetTrigger(GameControllerState::COMPLETED);
        const Action answer = AnswerWith(animator, GameControllerState::COMPLETED);
        if (delay > 0)
            Services::Async()->AfterDelay(delay, Action(this, [this, answer] { Play(answer); }));
        else
            Play(answer);
    }
    void Play(const Action &answer) const {
        ServiceRef<Norvex::IUserInterfaceService>()->PlayCanvasEffect(effectType,
                                                                      waitForCompletion ? answer : Action());
        if (!waitForCompletion)
            answer();
    }

    // A WendalCanvasEffectType.
    int32_t effectType = 0;
    // In seconds.
    float delay = 0;
    bool waitForCompletion = true;
};
DESCRIBED_TYPE(PlayEffectAction, "Tarrowby.PlayEffectAction")

enum class OverlayAction : int32_t { Show = 1, Hide = 2, Fade = 4 };
DESCRIBED_ENUM(OverlayAction, "Tarrowby.OverlayAction", {"Show", OverlayAction::Show}, {"Hide", OverlayAction::Hide},
               {"Fade", OverlayAction::Fade})

// Dims the screen as a popup does, or makes it bright again.
class BackgroundOverlayAction final : public AbstractStateAction {
public:
    static void Describe(TypeDescription<BackgroundOverlayAction> type) {
        type.Base<AbstractStateAction>().Fields<&BackgroundOverlayAction::action>();
    }

private:
    void PerformAction(Animator &) override {
        const ServiceRef<Norvex::CanvasOverlay> overlay;
        if (action == OverlayAction::Show)
            overlay->ShowOverlay(std::make_shared<Norvex::GenericPopupConfig>());
        else if (action == OverlayAction::Hide || action == OverlayAction::Fade)
            overlay->HideOverlay(action == OverlayAction::Fade);
    }

    OverlayAction action = OverlayAction::Fade;
};
DESCRIBED_TYPE(BackgroundOverlayAction, "Tarrowby.BackgroundOverlayAction")

// --- Rewards and tutorials ---

// Gives as many items as the parameter "Quantity" says.
class RewardItems final : public AbstractStateAction {
public:
    static void Describe(TypeDescription<RewardItems> type) {
        type.Base<AbstractStateAction>().Fields<&RewardItems::item>();
    }

private:
    void PerformAction(Animator &animator) override {
        ServiceRef<Norvex::IRewardService>()->Apply(item, animator.GetInteger(GameControllerState::QUANTITY),
                                                    &RewardSources::Get().Reward);
    }

    // A reward key.
    std::string item;
};
DESCRIBED_TYPE(RewardItems, "Tarrowby.RewardItems")

// Shows the tutorial that belongs to this tutorialTrigger and the current level, if there is one.
class TutorialAction final : public AbstractStateAction {
public:
    static void Describe(TypeDescription<TutorialAction> type) {
        type.Base<AbstractStateAction>().Fields<&TutorialAction::tutorialTrigger>();
    }

private:
    void PerformAction(Animator &) override {
        Norvex::TutorialProgressEvent event;
        event.trigger = tutorialTrigger;
        event.level = ServiceRef<ILevelDataPayload>()->CurrentLevel();
        Services::Event()->Dispatch(event);
    }

    int32_t tutorialTrigger = 0;
};
DESCRIBED_TYPE(TutorialAction, "Tarrowby.TutorialAction")

// Sets the trigger if no tutorial is running. Without tutorials nobody else would set it, and the flow would wait for
// ever.
class TriggerUnlessTutorialRuns final : public AbstractStateAction {
public:
    static void Describe(TypeDescription<TriggerUnlessTutorialRuns> type) {
        type.Base<AbstractStateAction>().Fields<&TriggerUnlessTutorialRuns::trigger>();
    }

private:
    void PerformAction(Animator &animator) override {
        if (const ServiceRef<Norvex::ITutorialManager> tutorials; !tutorials || !tutorials->IsRunning())
            animator.SetTrigger(trigger);
    }

    std::string trigger;
};
DESCRIBED_TYPE(TriggerUnlessTutorialRuns, "Tarrowby.TriggerUnlessTutorialRuns")

// --- Blockades and analytics ---

// Removes all blockades when its state is left.
class RemoveAllBlockadesBehavior final : public AnimatorBehaviour {
public:
    static void Describe(TypeDescription<RemoveAllBlockadesBehavior> type) { type.Base<AnimatorBehaviour>(); }

private:
    void OnStateExited(Animator &, const AnimatorStateInfo &) override { Services::Blockade()->RemoveAll(); }
};
DESCRIBED_TYPE(RemoveAllBlockadesBehavior, "Tarrowby.RemoveAllBlockadesBehavior")

// Dispatches EnterGameControllerState when its state is entered. When the state is left, tells analytics which triggers
// are set but still unused.
class CurrentStateBehaviour final : public AnimatorBehaviour {
public:
    static void Describe(TypeDescription<CurrentStateBehaviour> type) {
        using Self = CurrentStateBehaviour;
        type.Base<AnimatorBehaviour>().Fields<&Self::stateName, &Self::trackState, &Self::trackOnlyFirstOccurence>();
    }

private:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &state) override {
        if (stateName.empty())
            stateName = state.name;
        EnterGameControllerState event;
        event.StateName = stateName;
        event.Animator = &animator;
        Services::Event()->Dispatch(event);
        if (!trackState || (trackOnlyFirstOccurence && alreadyTracked))
            return;
        alreadyTracked = trackStarted = true;
        GameController::DispatchLoadingEvent(WithoutSpaces(stateName), false);
    }
    void OnStateExited(Animator &animator, const AnimatorStateInfo &) override {
        AnimatorDebugHelper::ProcessStateExit(&animator, stateName, &Services::GetLogger<CurrentStateBehaviour>());
        if (const auto client = Services::Client())
            client->Analytics().PushGlobalParameter(
                {{"PTH", AnimatorDebugHelper::GetPendingTriggersHistory()},
                 {"PT", AnimatorDebugHelper::GetPendingTriggersWithSource(&animator)}});
        if (std::exchange(trackStarted, false))
            GameController::DispatchLoadingEvent(WithoutSpaces(stateName), true);
    }

    // The name to report; if empty, the state's own.
    std::string stateName;
    // Whether analytics measure how long the state lasts.
    bool trackState = false;
    bool trackOnlyFirstOccurence = false;

    bool alreadyTracked = false;
    bool trackStarted = false;
};
DESCRIBED_TYPE(CurrentStateBehaviour, "Tarrowby.CurrentStateBehaviour")

struct TimeSpanType {
    static constexpr std::string_view START = "start";
    static constexpr std::string_view END = "end";
    static constexpr std::string_view BOTH = "both";
};

// Begins or ends a span of time that analytics measure.
class LoadingTimeSpanBehavior final : public AbstractStateAction {
public:
    static void Describe(TypeDescription<LoadingTimeSpanBehavior> type) {
        type.Base<AbstractStateAction>()
            .Fields<&LoadingTimeSpanBehavior::effectName, &LoadingTimeSpanBehavior::timeSpanType>();
    }

private:
    void PerformAction(Animator &) override {
        if (timeSpanType != TimeSpanType::END)
            GameController::DispatchLoadingEvent(effectName, false);
        if (timeSpanType == TimeSpanType::END || timeSpanType == TimeSpanType::BOTH)
            GameController::DispatchLoadingEvent(effectName, true);
    }

    std::string effectName;
    std::string timeSpanType{TimeSpanType::START};
};
DESCRIBED_TYPE(LoadingTimeSpanBehavior, "Tarrowby.LoadingTimeSpanBehavior")

}

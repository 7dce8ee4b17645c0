/*
 * Shows the state of the walk on three badges: one that leads into its world, one that leads out,
 * and one that shows the player's level. The first and last cast the event model that their base
 * class provides, while the exit badge takes the model from the current world. A missing model, or
 * one of another kind, is handled in each. Both ways between the worlds go through the player's
 * ILevelProgressionManager.
 */
#include "Game/EventKit/Badges/CountingEventBadge.h"
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/Events/HudEvents.h"
#include "Game/LiveEvents/IslandStroll/IslandBiscaneWalk.h"
#include "Game/Map/Badges/StandardBadgeView.h"
#include "Game/Map/Island/BaseLevelIsland.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/RainbowRun/IRainbowRunManager.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

// Takes the player to the event's own levels when it is tapped.
class BiscaneWalkBadge final : public BaseEventBadge {
public:
    static constexpr std::string_view ENDED_KEY = "all_ended_allcaps";

    void Show() override {
        ServiceRef<User>()->GetComponent<ILevelProgressionManager>()->SwitchModel(WorldType::BISCANE_WALK, false, true);
    }

    static void Describe(TypeDescription<BiscaneWalkBadge> type) {
        type.Base<BaseEventBadge>().Fields<&BiscaneWalkBadge::fractionComplete, &BiscaneWalkBadge::view>();
    }

protected:
    void UpdateProgress() override {
        const auto *walk = dynamic_cast<const IBiscaneWalkQuestModel *>(EventModel());
        if (!walk)
            return;
        const bool beginsAnew = walk->RoundInProgress() || walk->WantFlowReset();
        // The unlocked level isn't finished yet, hence the minus one: with level 4 of 5 unlocked
        // the badge counts 3 of 5. When the walk begins anew it counts 0 of 5, and the ring below
        // is emptied too.
        fractionComplete->SetText(
            EventBadgeCount::Of(beginsAnew ? 0 : walk->UnlockedLevel() - 1, walk->LevelCount()).Text());
        view->SetInnerRadialProgressBarProgress(beginsAnew ? 0 : walk->Progress());
    }
    // A time left of exactly 0 already counts as ended, and so does a missing model.
    std::string GetTimerText() const override {
        return EventModel() && EventModel()->TimeLeft() > 0 ? BaseEventBadge::GetTimerText()
                                                            : ToUpper(Services::Translation()->Translate(ENDED_KEY));
    }

private:
    Ref<Label> fractionComplete;
    Ref<StandardBadgeView> view;
};

// The badge that leads back to the main map.
class BiscaneWalkExitBadge final : public CoreBehaviour,
                                   public IPointerDownHandler,
                                   public IPointerUpHandler,
                                   public IPointerClickHandler {
public:
    void OnPointerDown(PointerEvent &) override {
        // Starts from the stored scale, not the present one, so repeated presses don't shrink the
        // badge further: 1 becomes 0.95 each time.
        if (!IsInputBlocked())
            GetTransform()->SetLocalScale(defaultScale - Vector3(0.05f, 0.05f, 0.05f));
    }
    // Doesn't ask for a blockade, so that a badge pressed before input was blocked still gets its
    // full size back.
    void OnPointerUp(PointerEvent &) override { GetTransform()->SetLocalScale(defaultScale); }
    void OnPointerClick(PointerEvent &) override {
        if (IsInputBlocked())
            return;
        const ServiceRef<IRainbowRunManager> rainbowRun;
        // The end state is checked before Reset, while the player's progression is still that of
        // the walk.
        rainbowRun->CheckForEndState();
        ServiceRef<User>()->GetComponent<ILevelProgressionManager>()->Reset();
        // The unlocking waits for the next IslandHudUnlockEvent, because it works on the world
        // that is current by then, not on this one.
        if (rainbowRun->UnlockedNewIsland())
            Services::Event()->OnNextDispatch<IslandHudUnlockEvent>(&BiscaneWalkExitBadge::UnlockIsland);
    }

    static void Describe(TypeDescription<BiscaneWalkExitBadge> type) {
        type.Base<Component>().Fields<&BiscaneWalkExitBadge::timer>();
    }

protected:
    // Has to be taken before the first press, which changes the scale.
    void OnCreated() override { defaultScale = GetTransform()->LocalScale(); }
    void OnEnabled() override {
        // UpdateTimer uses timer unchecked and relies on this test, since it is called and
        // followed only after it.
        if (!timer || !WalkModel())
            return;
        UpdateTimer();
        SecondTicker::Follow({this, &BiscaneWalkExitBadge::UpdateTimer});
    }
    // Has to name the same object and method as Follow, or the ticker would go on calling this
    // badge.
    void OnDisabled() override { SecondTicker::Leave({this, &BiscaneWalkExitBadge::UpdateTimer}); }

private:
    static bool IsInputBlocked() { return Blockade().IsBlocked(BlockadeType::Input); }
    static IBiscaneWalkQuestModel *WalkModel() {
        const auto *world = dynamic_cast<const IslandBiscaneWalk *>(CurrentWorld::Get());
        return world ? world->BiscaneWalkQuestModel() : nullptr;
    }
    void UpdateTimer() {
        // Asked for anew at each tick. If the model has gone away in the meantime, the timer shows
        // 0 left.
        const IBiscaneWalkQuestModel *walk = WalkModel();
        if (IsActiveAndEnabled())
            timer->SetText(TimeFormat::FormattedTimeUnderDayCutoffFromMS(walk ? walk->TimeLeft() : 0, 3));
    }
    // Static, since the badge is gone when this is called.
    static void UnlockIsland() {
        if (auto *island = dynamic_cast<BaseLevelIsland *>(CurrentWorld::Get()))
            Services::Async()->StartRoutine(island->UnlockFlow());
    }

    Ref<Label> timer;

    Vector3 defaultScale;
};

// Shows the level of the walk that the player is in.
class BiscaneWalkEventProgressBadge final : public BaseEventProgressBadge {
public:
    void Refresh() override {
        if (const auto *walk = ModelAs<IBiscaneWalkQuestModel>())
            progressText->SetText(EventBadgeCount{walk->CurrentLevel(), walk->LevelCount()}.Text());
    }

    static void Describe(TypeDescription<BiscaneWalkEventProgressBadge> type) {
        type.Base<BaseEventProgressBadge>().Fields<&BiscaneWalkEventProgressBadge::progressText>();
    }

protected:
    bool CanShowContextAchievements(IEventModel &) override { return false; }
    bool CanShowContextPreGameSlider(IEventModel &model) override { return CanShowWinProgress(model); }
    bool CanShowLoseProgress(IEventModel &model) override {
        const auto *walk = dynamic_cast<const IBiscaneWalkQuestModel *>(&model);
        // At level 1 this is false whatever the base class says; from level 2 on the base class
        // decides.
        return walk && walk->CurrentLevel() > 1 && BaseEventProgressBadge::CanShowLoseProgress(model);
    }

private:
    Ref<Label> progressText;
};

DESCRIBED_TYPE(BiscaneWalkBadge, "Tarrowby.BiscaneWalkBadge")
DESCRIBED_TYPE(BiscaneWalkExitBadge, "Tarrowby.BiscaneWalkExitBadge")
DESCRIBED_TYPE(BiscaneWalkEventProgressBadge, "Tarrowby.BiscaneWalkEventProgressBadge")

}

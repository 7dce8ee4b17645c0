/*
 * Decides where the hunt may show its level timer or offer banner, and runs that timer. The
 * component answers for the location of a given manager. The timer object, once activated,
 * schedules its slide-in and follows a ticker that updates the text. When the window ends it
 * either slides out or switches to the win-now texts. Activation, deactivation and expiry all go
 * through StopCounting(), which drops both the ticker and a pending slide-in.
 */
#include "Game/EventKit/Components/EventBindableObjectComponent.h"
#include "Game/Events/HudEvents.h"
#include "Game/LiveEvents/TreasureHunt/ITreasureHuntModels.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2SharedAssets.h"
#include "Game/Rewards/RewardTooltips.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

// What the chest hunt shows in a level: how long there is left to win it.
namespace Tarrowby {

using Norvex::Services;

class TreasureHuntV2BindableAssetsComponent final : public EventBindableObjectComponent {
public:
    static void Describe(TypeDescription<TreasureHuntV2BindableAssetsComponent> type) {
        type.Base<EventBindableObjectComponent>();
    }

private:
    bool ShouldProvideAssetForManager(const ModelBindableObjectManager &manager) const override {
        const auto *hunt = ActiveModel<ITreasureHuntV2GemModel>();
        // Applies to timer and banner alike: without a started hunt whose goal can still be
        // completed, neither is provided.
        if (!hunt || !hunt->EventWasStarted() || !hunt->IsGoalCompletable())
            return false;
        // Portrait and landscape have their own locations but share one rule. A timer location
        // returns here and never reaches the banner test.
        if (manager.Location() == BindableObjectLocation::LEVEL_CANVAS_PORTRAIT_EVENT_IN_LEVEL_TIMER ||
            manager.Location() == BindableObjectLocation::LEVEL_CANVAS_LANDSCAPE_EVENT_IN_LEVEL_TIMER)
            return WantsTimer(*hunt);
        return IsBannerOfOffer(manager) && hunt->DbBannerEnabled();
    }

    static bool WantsTimer(const ITreasureHuntV2GemModel &hunt) {
        const int32_t mostLevels = hunt.InLevelTimerMaxLevelsLeft();
        const int32_t leastTier = hunt.InLevelTimerMinTier();
        // A limit of 0 or less is switched off. With limits of 3 levels and tier 2, the timer is
        // wanted at 3 levels left and task index 2, but not at 4 levels left or at index 1.
        return hunt.InLevelTimerEnabled() && (mostLevels <= 0 || hunt.LevelsLeft() <= mostLevels) &&
               (leastTier <= 0 || hunt.CurrentTaskIndex() >= leastTier);
    }
};

// Slides in when the time gets short. Slides out when it is over, unless a win of this level still counts.
class TreasureHuntV2InLevelTimer final : public Norvex::AbstractModelBindableObject<ITreasureHuntV2GemModel> {
public:
    void Activate() override {
        AbstractModelBindableObject::Activate();
        if (!Model)
            return;
        chestImage->SetSprite(sharedAssets->CurrentChestSprite(*Model));
        const int32_t levels = Model->LevelsLeft();
        tooltip->SetTitle(Services::Translation()->Translate(levels == 1 ? winLevelKey : winLevelsKey, levels));
        // Drops what an earlier activation may have left running, so that two slide-ins are never
        // pending together.
        StopCounting();
        slideInRoutine =
            Services::Async()->AfterDelay(SlideInDelay(), Action(this, &TreasureHuntV2InLevelTimer::SlideIn));
        Norvex::SecondTicker::Follow({this, &TreasureHuntV2InLevelTimer::OnSecond});
        // Fills in the text right away, without relying on the first tick.
        OnSecond();
    }
    void Deactivate() override {
        AbstractModelBindableObject::Deactivate();
        // Needs no model, so it can run after the base class has deactivated.
        StopCounting();
    }

    void OnButtonClicked() { tooltip->Show(true, tooltipFadeDelay); }

    static void Describe(TypeDescription<TreasureHuntV2InLevelTimer> type) {
        using Self = TreasureHuntV2InLevelTimer;
        type.Base<Norvex::AbstractModelBindableObject<>>()
            .Fields<&Self::timerText, &Self::tooltip, &Self::tooltipFadeDelay, &Self::animator, &Self::chestImage,
                    &Self::sharedAssets>()
            .Methods<&Self::OnButtonClicked>();
    }

private:
    // Used for exactly 1 level left. The next key serves all other numbers, 0 included.
    static constexpr std::string_view winLevelKey = "treasure_hunt_v2_timer_tooltip_singular";
    static constexpr std::string_view winLevelsKey = "treasure_hunt_v2_timer_tooltip";
    static constexpr std::string_view winNowKey = "treasure_hunt_v2_timer_winnow";
    static constexpr std::string_view winNowTooltipKey = "treasure_hunt_v2_timer_winnow_tooltip";
    static constexpr std::string_view FLY_IN_TRIGGER = "FlyIn";
    static constexpr std::string_view FLY_OUT_TRIGGER = "FlyOut";

    // In whole seconds.
    float SlideInDelay() const {
        const int64_t shownFrom = Model->InLevelTimerMaxTimeLeftMs();
        // A negative limit means no delay. Otherwise the timer waits until the time left has
        // shrunk to the limit: 300000 ms left and a limit of 60000 give 240 seconds. If less than
        // the limit is left already, the negative difference becomes 0.
        return shownFrom < 0 ? 0 : float(std::max<int64_t>(0, (Model->GoalWindowTimeLeft() - shownFrom) / 1000));
    }
    void SlideIn() {
        animator->SetTrigger(FLY_IN_TRIGGER);
        Services::Event()->Dispatch<EventInLevelTimerShownEvent>();
    }
    void SlideOut() {
        animator->SetTrigger(FLY_OUT_TRIGGER);
        Services::Event()->Dispatch<EventInLevelTimerRemovedEvent>();
    }

    void OnSecond() {
        // The ticker goes on calling until it is left, so a tick that finds no model ends the
        // counting.
        if (!Model)
            return StopCounting();
        timerText->SetText(Model->TaskTimerText());
        if (Model->GoalWindowTimeLeft() >= 1)
            return;
        // Leaving the ticker first makes the expiry run once per activation, and no later tick can
        // overwrite the win-now text with the timer text.
        StopCounting();
        if (!Model->CanCompleteGoalInLevelAfterExpiration())
            return SlideOut();
        timerText->SetText(Services::Translation()->Translate(winNowKey));
        tooltip->SetTitle(Services::Translation()->Translate(winNowTooltipKey));
    }
    void StopCounting() {
        Norvex::SecondTicker::Leave({this, &TreasureHuntV2InLevelTimer::OnSecond});
        // Takes back a fly-in that the animator has not consumed yet, so that it cannot start
        // after the counting has stopped.
        animator->ResetTrigger(FLY_IN_TRIGGER);
        // Leaves the member empty while the old routine is stopped. Before the first activation it
        // is an empty routine that gets stopped here.
        std::exchange(slideInRoutine, {}).Stop();
    }

    Ref<Label> timerText;
    Ref<GenericRewardTooltip> tooltip;
    float tooltipFadeDelay = 2;
    Ref<Animator> animator;
    Ref<Image> chestImage;
    Ref<TreasureHuntV2SharedAssets> sharedAssets;

    Routine slideInRoutine;
};

DESCRIBED_TYPE(TreasureHuntV2BindableAssetsComponent, "Tarrowby.TreasureHuntV2BindableAssetsComponent")
DESCRIBED_TYPE(TreasureHuntV2InLevelTimer, "Tarrowby.TreasureHuntV2InLevelTimer")

}

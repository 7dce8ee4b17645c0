/*
 * Decides whether giving up the level is worth a warning, and fills the view that shows it with
 * chest, rewards and remaining time. The view gets its hunt through the component in its view
 * data, and looks it up again at each update. It follows the second ticker while it is shown, and
 * leaves it once the window is over, because its texts are then final.
 */
#include "Game/EventKit/Level/LossAversionView.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2GemModel.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2SharedAssets.h"
#include "Game/Rewards/RewardTooltips.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

// Warns a player who gives up a level that he may lose the chest.
namespace Tarrowby {

using Norvex::Services;

class TreasureHuntV2LossAversion final : public AbstractLossAversionEventComponent {
public:
    bool IsEligible() const override {
        const auto *hunt = dynamic_cast<const TreasureHuntV2GemModel *>(EventModel());
        // The order matters only for the first check, which guards the others against null.
        // IsGoalCompletable leaves out the case where a win of this level no longer helps.
        return hunt && hunt->IsActive() && hunt->EventWasStarted() && hunt->LossAversionEnabled() &&
               hunt->IsGoalCompletable() && hunt->ShouldShowLossAversion();
    }

    static void Describe(TypeDescription<TreasureHuntV2LossAversion> type) {
        type.Base<AbstractLossAversionEventComponent>();
    }
};
DESCRIBED_TYPE(TreasureHuntV2LossAversion, "Tarrowby.TreasureHuntV2LossAversion")

class TreasureHuntV2LossAversionView final : public LossAversionView {
    using Self = TreasureHuntV2LossAversionView;

public:
    void Initialize(const LossAversionViewData &data) override {
        LossAversionView::Initialize(data);
        const TreasureHuntV2GemModel *hunt = Hunt();
        if (!hunt)
            return;
        const int32_t task = hunt->TaskIndex();
        // The false asks for the closed chest.
        chestImage->SetSprite(sharedAssets->ChestSprite(hunt->ChestIndexFromTaskIndex(task), false));
        rewardToolTip
            ->UpdateViewData(hunt->TaskRewards(task, true, true), rewardToolTipTarget.Get(),
                             RewardHolderView::RewardTextFormat::RewardFormatter, -1)
            .EnableTitle(false);
        Tick(true);
        // Fills in the texts at once, instead of a second later.
        OnSecond();
    }
    void Show() override {
        // Hide has left the ticker, so a view that is shown again must join it anew. If the window
        // is over by then, the next OnSecond leaves it again.
        Tick(true);
        LossAversionView::Show();
    }
    void Hide() override {
        Tick(false);
        LossAversionView::Hide();
    }

    void OnSecond() {
        const TreasureHuntV2GemModel *hunt = Hunt();
        if (!hunt)
            return Tick(false);
        const auto texts = Services::Translation();
        // The window's time is never negative, so less than 1 means exactly 0.
        const bool isOver = hunt->GoalWindowTimeLeft() < 1;
        timerText->SetText(hunt->TaskTimerText());
        xSymbol->SetActive(isOver);
        if (!isOver)
            return SetDescription(hunt->LevelsLeft() < 2
                                      ? texts->Translate(descriptionWinLevelKey)
                                      : texts->Translate(descriptionWinLevelsKey, hunt->LevelsLeft()));
        // Nothing changes any more from here on. Whether the level can still be won in time was
        // settled when it was loaded, so the choice between the two texts doesn't depend on later
        // seconds.
        Tick(false);
        const bool canWinNow = hunt->CanCompleteGoalInLevelAfterExpiration();
        timerText->SetText(canWinNow ? texts->Translate(timerWinNowKey) : ToUpper(texts->Translate(timerEndKey)));
        SetDescription(texts->Translate(canWinNow ? descriptionWinNowKey : descriptionOutOfTimeKey));
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<LossAversionView>()
            .Fields<&Self::timerText, &Self::chestImage, &Self::xSymbol, &Self::rewardToolTip,
                    &Self::rewardToolTipTarget, &Self::sharedAssets>();
    }

protected:
    void OnDestroyed() override {
        // The ticker holds a callback to this view, and would call it after its end if it weren't
        // removed first.
        Tick(false);
        LossAversionView::OnDestroyed();
    }

private:
    static constexpr std::string_view descriptionWinLevelsKey = "treasure_hunt_v2_peril_timeleft";
    static constexpr std::string_view descriptionWinLevelKey = "treasure_hunt_v2_peril_timeleft_single";
    static constexpr std::string_view descriptionWinNowKey = "treasure_hunt_v2_peril_winnow";
    static constexpr std::string_view descriptionOutOfTimeKey = "treasure_hunt_v2_peril_ended";
    static constexpr std::string_view timerEndKey = "Badge_end";
    static constexpr std::string_view timerWinNowKey = "treasure_hunt_v2_timer_winnow";

    const TreasureHuntV2GemModel *Hunt() const {
        const auto &component = ViewData().LossAversionEventComponent;
        // Null if there is no component, or if it belongs to another kind of event; callers must
        // check for this.
        return component ? dynamic_cast<const TreasureHuntV2GemModel *>(component->EventModel()) : nullptr;
    }
    // May get the same value twice in a row, as when Show follows Initialize.
    void Tick(bool does) { Norvex::SecondTicker::Follow({this, &Self::OnSecond}, does); }

    Ref<Label> timerText;
    Ref<Image> chestImage;
    // Shown once the time is over.
    Ref<SceneObject> xSymbol;
    Ref<GenericRewardTooltip> rewardToolTip;
    Ref<RectTransform> rewardToolTipTarget;
    Ref<TreasureHuntV2SharedAssets> sharedAssets;
};
DESCRIBED_TYPE(TreasureHuntV2LossAversionView, "Tarrowby.TreasureHuntV2LossAversionView")

}

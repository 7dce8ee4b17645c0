/*
 * Fills a banner with the chest, its rewards and the progress of the current task, and then keeps
 * its title and timer up to date. Activate sets everything that stays fixed while the banner is
 * open and starts the ticking. OnSecond changes only the two texts, and ends the ticking itself
 * once the time is over or the model is gone.
 */
#include "Game/EventKit/Level/DesperateBuyPopupsBanner.h"
#include "Game/LiveEvents/TreasureHunt/ITreasureHuntModels.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2SharedAssets.h"
#include "Game/Rewards/RewardTooltips.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::Services;

// Shows the chest that this level could open, and how much time is left for it.
class DesperateBuyPopupsTreasureHuntV2Banner final : public TickingDesperateBuyPopupsBanner<ITreasureHuntV2GemModel> {
public:
    void Activate() override {
        TickingDesperateBuyPopupsBanner::Activate();
        // The goal is the divisor below, so it must be at least 1. Otherwise the banner is left as
        // it is and never starts to tick.
        if (!Model || Model->Goal() < 1)
            return;
        // Counts this level as won.
        const int32_t shown = std::min(Model->Score() + 1, Model->Goal());
        progressText->SetText(Format("{0}/{1}", shown, Model->Goal()));
        // Without the casts, integer division would give 0 for anything short of the goal; 4 of 5
        // has to fill 0.8.
        progressFill->SetFillAmount(float(shown) / float(Model->Goal()));
        chestImage->SetSprite(sharedAssets->ChestSprite(Model->ChestIndex(), false));
        rewardToolTip
            ->UpdateViewData(Model->RewardsFromTaskIndex(Model->CurrentTaskIndex()), rewardToolTipTarget.Get(),
                             RewardHolderView::RewardTextFormat::RewardFormatter, -1)
            .EnableTitle(false);
        StartTicking();
    }

    static void Describe(TypeDescription<DesperateBuyPopupsTreasureHuntV2Banner> type) {
        using Self = DesperateBuyPopupsTreasureHuntV2Banner;
        type.Base<Norvex::AbstractModelBindableObject<>>()
            .Fields<&Self::titleText, &Self::timerText, &Self::progressText, &Self::chestImage, &Self::progressFill,
                    &Self::rewardToolTip, &Self::rewardToolTipTarget, &Self::sharedAssets>();
    }

private:
    void OnSecond() override {
        if (!Model)
            return StopTicking();
        const auto texts = Services::Translation();
        timerText->SetText(Model->TaskTimerText());
        // While time is left, only the title is set and the ticking goes on. From 0 downwards, the
        // final texts below are chosen.
        if (Model->GoalWindowTimeLeft() > 0)
            return titleText->SetText(texts->Translate("treasure_hunt_v2_oom_timeleft"));
        // The texts set from here on are final, so whether a late win counts is asked just once.
        StopTicking();
        // Even after the time for the chest is over, a win of this level may still count.
        const bool canWinNow = Model->CanCompleteGoalInLevelAfterExpiration();
        timerText->SetText(canWinNow ? texts->Translate("treasure_hunt_v2_timer_winnow")
                                     : ToUpper(texts->Translate("Badge_end")));
        titleText->SetText(texts->Translate(canWinNow ? "treasure_hunt_v2_oom_winnow" : "all_outOfTime"));
    }

    Ref<Label> titleText;
    Ref<Label> timerText;
    Ref<Label> progressText;
    Ref<Image> chestImage;
    Ref<Image> progressFill;
    Ref<GenericRewardTooltip> rewardToolTip;
    Ref<RectTransform> rewardToolTipTarget;
    Ref<TreasureHuntV2SharedAssets> sharedAssets;
};
DESCRIBED_TYPE(DesperateBuyPopupsTreasureHuntV2Banner, "Tarrowby.DesperateBuyPopupsTreasureHuntV2Banner")

}

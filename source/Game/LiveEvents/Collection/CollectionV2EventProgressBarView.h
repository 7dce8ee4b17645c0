#pragma once

#include "Game/EventKit/Popups/TimeLeftView.h"
#include "Game/Rewards/RewardHolderView.h"

namespace Hostside {
class Button;
}

namespace Tarrowby {

class FillSlicedImageWithOffsets;
class GenericRewardTooltip;
class MinorRewardFlowContainer;

// Shows the player's progress in one tier of a collection: the piece, the score, the reward and the time left. Popups
// use it, too.
class CollectionV2EventProgressBarView final : public Component {
public:
    struct ViewData {
        // Both scores count from the beginning of the tier.
        int32_t CurrentScore = 0;
        int32_t TargetScore = 0;
        Ref<Sprite> TargetObjectSprite;
        RewardHolderView::ViewData MainReward;
        // What the tooltip lists: all rewards of the tier, in the order of ItemIdsInOrder.
        std::vector<std::string> ItemIdsInOrder;
        std::map<std::string, RewardHolderView::ViewData> RewardDataByItemId;
        TimeLeftView::ViewData TimeLeftViewData;
        // Called by a tap. May be empty.
        Action OnClick;
    };

    void FullyUpdateViewData(const ViewData &viewData);
    void SetTargetObjectAndRewardData(Sprite *sprite, const RewardHolderView::ViewData &reward);
    void SetProgressValue(float progress);
    void SetProgressText(int32_t current, int32_t target);
    // Ignores all later taps.
    void Dispose() { click = {}; }

    static void Describe(TypeDescription<CollectionV2EventProgressBarView> type);

protected:
    void OnCreated() override;

private:
    void OnToolTipButtonClick();
    void OnOverallButtonClick() { Action{click}(); }
    void UpdateToolTip(const ViewData &viewData);

    Ref<Image> targetObjectImage;
    Ref<MinorRewardFlowContainer> minorRewardFlow;
    Ref<FillSlicedImageWithOffsets> progressSlider;
    Ref<Label> progressText;
    // These four may be null.
    Ref<TimeLeftView> timeLeftView;
    Ref<GenericRewardTooltip> genericRewardTooltip;
    Ref<Button> overallButton;
    Ref<Button> openToolTipButton;

    bool hasEnoughPrizesForShowingToolTip = false;
    Action click;
};

}

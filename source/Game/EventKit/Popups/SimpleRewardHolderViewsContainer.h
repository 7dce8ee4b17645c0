#pragma once

#include "Game/Rewards/RewardHolderView.h"

namespace Tarrowby {

// A row with room for a few rewards. If there are more, a button with a tooltip is shown in their place.
class SimpleRewardHolderViewsContainer final : public Component {
public:
    // Raised when the button is tapped, with the rewards and the button's place.
    Signal<SimpleRewardHolderViewsContainer, const Norvex::RewardModels &, RectTransform *> OnToolTipClick;

    // Shows the rewards that the seed draws from the chests. If the seed is UNSEEDED, shows the chests themselves.
    void DisplayRewards(const Norvex::RewardModels &rewards, int32_t seed);
    // Shows chests, not what is in them.
    void DisplayUnopened(const Norvex::RewardModels &rewards);
    void HideRewards();
    void OnToolTipButtonClicked();

    static void Describe(TypeDescription<SimpleRewardHolderViewsContainer> type);

private:
    std::vector<Ref<RewardHolderView>> rewardHolderViews;
    // The button that is shown if there are too many rewards. If it is null, rewards for which there is no room are
    // left out.
    Ref<RectTransform> rewardToolTipTarget;

    Norvex::RewardModels rewardModelList;
};

}

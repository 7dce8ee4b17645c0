#pragma once

#include "Game/Rewards/RewardHolderView.h"

namespace Tarrowby {

// A row with room for a few rewards. More than that are shown by a button instead, whose tooltip lists them.
class SimpleRewardHolderViewsContainer final : public Component {
public:
    // The button was tapped. With the rewards and the place of the button.
    Signal<SimpleRewardHolderViewsContainer, const Norvex::RewardModels &, RectTransform *> OnToolTipClick;

    // Tables draw with the seed. Without one each draw is another one, so that a chest shows as a chest.
    void DisplayRewards(const Norvex::RewardModels &rewards, int32_t seed);
    // A chest shows as a chest.
    void DisplayUnopened(const Norvex::RewardModels &rewards);
    void HideRewards();
    void OnToolTipButtonClicked();

    static void Describe(TypeDescription<SimpleRewardHolderViewsContainer> type);

private:
    std::vector<Ref<RewardHolderView>> rewardHolderViews;
    // Without it, what has no room is left out.
    Ref<RectTransform> rewardToolTipTarget;

    Norvex::RewardModels rewardModelList;
};

}

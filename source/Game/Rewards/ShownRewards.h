#pragma once

#include "Engine/Rewards/RewardFlowData.h"
#include "Foundation/Signal.h"

// Prepares rewards for popups. The parameters are never changed.
namespace Tarrowby {

struct RewardModelUtil {
    // A key in a reward's data; false keeps the reward out of popups.
    static constexpr std::string_view SHOW_REWARDS = "showRewards";

    static bool ShowRewards(const Norvex::RewardModel &reward);
    // Merges equal keys, in the order in which rewards are displayed.
    static Norvex::RewardModels MergeSameKey(const Norvex::RewardModels &rewardModels);
};

// Prepares the entries of the reward flow. Entries without a reward are left as they are.
struct RewardFlowDataUtil {
    using RewardList = std::vector<std::shared_ptr<Norvex::RewardFlowData>>;

    // Merges equal keys, in the order in which they first come, with the first source.
    static RewardList MergeSameKey(const RewardList &data);
    static RewardList GetShowableRewards(RewardList data);
    // For features that have their own way to show what the source has just granted. Call the returned action when the
    // player has seen the rewards. If the game ends before that, he is told at the next start.
    static Action WhenSeen(const RewardList &shown, Norvex::IRewardSource &source);
    // Whether the source has granted a chest, which only a popup can open.
    static bool HasDrawn(Norvex::IRewardSource &source);
};

}

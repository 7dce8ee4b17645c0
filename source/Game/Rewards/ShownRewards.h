#pragma once

#include "Engine/Rewards/RewardFlowData.h"
#include "Foundation/Signal.h"

// What popups make of rewards before they show them. What is handed in is never changed.
namespace Tarrowby {

struct RewardModelUtil {
    // In a reward's data; false keeps it out of the popups.
    static constexpr std::string_view SHOW_REWARDS = "showRewards";

    static bool ShowRewards(const Norvex::RewardModel &reward);
    // Each key once, in the order in which rewards are displayed.
    static Norvex::RewardModels MergeSameKey(const Norvex::RewardModels &rewardModels);
};

// Entries without a reward are left as they are.
struct RewardFlowDataUtil {
    using RewardList = std::vector<std::shared_ptr<Norvex::RewardFlowData>>;

    // Each key once, in the order in which they first come, with the first source.
    static RewardList MergeSameKey(const RewardList &data);
    static RewardList GetShowableRewards(RewardList data);
    // For who shows in his own way what the source has just granted: to be called when the player has seen it. Whoever
    // ends the game before that is told at the next start.
    static Action WhenSeen(const RewardList &shown, Norvex::IRewardSource &source);
    // Whether a chest is among what the source has granted, which only a popup opens.
    static bool HasDrawn(Norvex::IRewardSource &source);
};

}

#pragma once

#include "Engine/Rewards/RewardFlowData.h"
#include "Foundation/Signal.h"

// Prepares rewards for popups. The parameters are never changed.
namespace Tarrowby {

struct RewardModelUtil {
    // A key in a reward's data; false keeps the reward out of popups.
    static constexpr std::string_view SHOW_REWARDS = "showRewards";

    static bool ShowRewards(const Norvex::RewardModel &reward);
    // Merges rewards with the same key, and returns all in display order.
    static Norvex::RewardModels MergeSameKey(const Norvex::RewardModels &rewardModels);
};

// Functions for lists of granted rewards that popups are to show. Entries without a reward stay in the list unchanged.
struct RewardFlowDataUtil {
    using RewardList = std::vector<std::shared_ptr<Norvex::RewardFlowData>>;

    // Merges entries whose rewards have the same key. What is merged has the place and the source of the first of them.
    static RewardList MergeSameKey(const RewardList &data);
    static RewardList GetShowableRewards(RewardList data);
    // Returns what to call when the player has seen these rewards of the source, for features that show rewards in
    // their own way. If the game ends before that, he is told of them at the next start.
    static Action WhenSeen(const RewardList &shown, Norvex::IRewardSource &source);
    // Whether an unseen reward of the source was drawn from a payout table, such as a chest's. A popup must show it.
    static bool HasDrawn(Norvex::IRewardSource &source);
};

}

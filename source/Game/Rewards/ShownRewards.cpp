/*
 * Turns granted rewards into lists fit for popups, and takes them out of the reward flow once they
 * are seen. Merging and filtering work on copies, so a merged entry no longer tells which granted
 * entries it came from. WhenSeen therefore finds them again by key and quantity among those that
 * the reward flow manager holds for the source.
 */
#include "Game/Rewards/ShownRewards.h"

#include "Game/Player/Boosters.h"
#include "Game/Rewards/Tables/NestedPayoutUtil.h"
#include "Game/Rewards/UnseenRewards.h"

#include "Engine/Services/Services.h"
#include "Engine/State/ClientStore.h"

#include <algorithm>

namespace Tarrowby {

using namespace Norvex;

bool RewardModelUtil::ShowRewards(const RewardModel &reward) {
    const Value *flag = reward.FindData(SHOW_REWARDS);
    // A missing flag, or one that can't be converted to a bool, counts as true.
    return !flag || TryConvert<bool>(*flag).value_or(true);
}

RewardModels RewardModelUtil::MergeSameKey(const RewardModels &rewardModels) {
    RewardModels merged = NestedPayoutUtil::MergeSameKey(rewardModels);
    // The sort is stable, so rewards with an equal sorting order stay as the merge left them.
    std::ranges::stable_sort(merged, {}, [](const RewardModel &reward) { return Boosters::SortingOrder(reward.Key); });
    return merged;
}

RewardFlowDataUtil::RewardList RewardFlowDataUtil::MergeSameKey(const RewardList &data) {
    RewardList merged;
    for (const std::shared_ptr<RewardFlowData> &entry : data) {
        const auto same = std::ranges::find_if(merged, [&](const auto &other) {
            return entry->Reward && other->Reward && other->Reward->Key == entry->Reward->Key;
        });
        if (same == merged.end()) {
            merged.push_back(std::make_shared<RewardFlowData>(*entry));
            // The copy needs a reward of its own, because later quantities are added to it and the
            // caller's reward must not change. Coins 5, Lives 1, Coins 3 becomes Coins 8, Lives 1.
            merged.back()->Reward = entry->Reward ? entry->Reward->Clone() : nullptr;
            continue;
        }
        RewardFlowData &sum = **same;
        sum.Reward->Quantity += entry->Reward->Quantity;
        if (!sum.originalRewards)
            sum.originalRewards = entry->originalRewards;
    }
    return merged;
}

RewardFlowDataUtil::RewardList RewardFlowDataUtil::GetShowableRewards(RewardList data) {
    std::erase_if(data,
                  [](const auto &entry) { return entry->Reward && !RewardModelUtil::ShowRewards(*entry->Reward); });
    return data;
}

// The entries are matched now, and the returned action only removes them, so rewards granted in
// the meantime stay in the flow. Each entry of shown must have a reward.
Action RewardFlowDataUtil::WhenSeen(const RewardList &shown, IRewardSource &source) {
    RewardList granted = ServiceRef<IRewardFlowManager>()->GetRewards({&source}), seen;
    std::erase_if(granted, [](const auto &entry) { return !entry->Reward || UnseenRewards::IsOwed(*entry); });
    for (const std::shared_ptr<RewardFlowData> &each : shown) {
        const RewardModel &reward = *each->Reward;
        // Takes entries until they make up the quantity, because some rewards are granted in several parts.
        int32_t missing = reward.Quantity;
        // For 8 coins shown and parts of 5, 4 and 3 granted, this takes the 5, skips the 4 because
        // only 3 are missing, and takes the 3. Taken entries leave the list, so a second shown
        // reward with the same key can't claim them again.
        std::erase_if(granted, [&](const std::shared_ptr<RewardFlowData> &entry) {
            const bool isPart = entry->Reward->Key == reward.Key && entry->Reward->Quantity <= missing;
            if (isPart) {
                missing -= entry->Reward->Quantity;
                seen.push_back(entry);
            }
            return isPart;
        });
    }
    // The action holds its own copy of the list, which keeps the entries alive until it is called.
    // The state is written after the removals so that it includes them.
    return [seen] {
        for (const std::shared_ptr<RewardFlowData> &reward : seen)
            ServiceRef<IRewardFlowManager>()->RemoveReward(*reward);
        WritePlayerState();
    };
}

bool RewardFlowDataUtil::HasDrawn(IRewardSource &source) {
    const ServiceRef<IRewardFlowManager> flow;
    return flow && std::ranges::any_of(flow->GetRewards({&source}), &RewardFlowData::isDrawn);
}

}

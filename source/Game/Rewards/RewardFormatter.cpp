#include "Game/Rewards/RewardFormatter.h"

#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Format.h"
#include "Game/Rewards/ITimedReward.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using Norvex::RewardModel;

Norvex::IRewardStrategy *FindRewardStrategy(const std::string &key) {
    const Norvex::ServiceRef<Norvex::IRewardService> service;
    return service ? service->GetReward(key) : nullptr;
}

std::string RewardFormatter::GetRewardAmount(const RewardModel &reward, bool useX, bool usePlus) {
    const Norvex::IRewardStrategy *strategy = FindRewardStrategy(reward.Key);
    if (!strategy)
        return {};
    const std::string_view plus = usePlus ? "+" : "";
    if (dynamic_cast<const ITimedReward *>(strategy))
        return Format("{0}{1}", plus, Norvex::TimeFormat::MinutesToStandardizedHumanReadable(reward.Quantity));
    return Format("{0}{1}{2}", plus, useX ? "x" : "", reward.Quantity);
}

static void MergeSameKey(std::vector<RewardModel> &merged, const RewardModel &payout) {
    const auto same = std::ranges::find(merged, payout.Key, &RewardModel::Key);
    if (payout.Key.empty())
        Console::Error(Format("MergeSameKey: reward key is null or empty for reward {0}", payout.Quantity));
    else if (same == merged.end())
        merged.push_back(payout);
    else
        same->Quantity += payout.Quantity;
}

std::vector<RewardModel> NestedPayoutUtil::ExpandRewards(const std::vector<RewardModel> &rewards, int32_t seed,
                                                         bool validate, const std::string &context) {
    const Norvex::ServiceRef<Norvex::IRewardService> service;
    RandomGenerator random = seed < 0 ? SharedRandom() : RandomGenerator(seed);
    std::vector<RewardModel> merged;
    for (const RewardModel &reward : rewards) {
        Norvex::IRewardStrategy *strategy = service ? service->GetReward(reward.Key, validate, context) : nullptr;
        for (const RewardModel &payout :
             strategy ? strategy->GeneratePayouts(reward.Quantity, random, validate, context) : std::vector{reward})
            MergeSameKey(merged, payout);
    }
    return merged;
}

}

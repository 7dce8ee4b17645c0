/*
 * Turns a reward's quantity into display text, letting the strategy found for its key decide
 * between a count and a duration.
 */
#include "Game/Rewards/RewardFormatter.h"

#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Format.h"
#include "Game/Rewards/Strategies/BoosterRewards.h"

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
    // Quantities of timed rewards are minutes, and useX has no effect on them. For other rewards
    // both flags combine, so a quantity of 3 gives "+x3".
    if (dynamic_cast<const TimedReward *>(strategy))
        return Format("{0}{1}", plus, Norvex::TimeFormat::MinutesToStandardizedHumanReadable(reward.Quantity));
    return Format("{0}{1}{2}", plus, useX ? "x" : "", reward.Quantity);
}

}

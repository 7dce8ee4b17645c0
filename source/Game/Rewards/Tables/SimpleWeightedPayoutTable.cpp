/*
 * Picks a single entry at random in proportion to the weights, and calculates the odds to show.
 * Both start from payouts. CachePayoutsWithPercentages resolves the entries through the reward
 * service and stores the merged result, from which GetNextPayout can draw too. After FromObject
 * has read new entries, odds that are already stored need a call with forceRefresh.
 */
#include "Game/Rewards/Tables/SimpleWeightedPayoutTable.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Random.h"

namespace Tarrowby {

using namespace Norvex;

void SimpleWeightedPayoutTable::FromObject(const Value &value) {
    ConfigReader(value).Read("defaultPayout", defaultPayout).Read("payouts", payouts);
}

int32_t SimpleWeightedPayoutTable::TotalWeight() const {
    // Negative weights count as 0, in line with the draw, which skips them: 3, -2 and 5 give 8.
    int32_t total = 0;
    for (const WeightedRewardModel &entry : payouts)
        total += std::max(entry.weight, 0);
    return total;
}

const RewardModel *SimpleWeightedPayoutTable::GetNextPayout() const {
    int32_t payoutIndex = 0;
    return GetNextPayout(payoutIndex, false);
}

const RewardModel *SimpleWeightedPayoutTable::GetNextPayout(int32_t &payoutIndex, bool useCachedPayouts) const {
    std::vector<const RewardModel *> drawable;
    std::vector<int32_t> weights;
    const auto gather = [&](const auto &entries) {
        for (const WeightedRewardModel &entry : entries) {
            if (entry.weight < 1)
                continue;
            drawable.push_back(&entry);
            weights.push_back(entry.weight);
        }
    };
    // Without stored odds this falls back to payouts, and then payoutIndex counts the unmerged
    // entries.
    if (useCachedPayouts && payoutsWithPercentagesCached)
        gather(*payoutsWithPercentagesCached);
    else
        gather(payouts);

    const std::optional<size_t> index = PickByWeight(weights, SharedRandom().NextInt(0, TotalWeight()));
    payoutIndex = index ? int32_t(*index) : -1;
    if (index)
        return drawable[*index];
    return defaultPayout ? &*defaultPayout : nullptr;
}

const std::vector<SimpleWeightedPayoutTable::RewardData> &
SimpleWeightedPayoutTable::CachePayoutsWithPercentages(bool forceRefresh, bool doValidation,
                                                       const std::string &context) {
    if (!forceRefresh && payoutsWithPercentagesCached && !payoutsWithPercentagesCached->empty())
        return *payoutsWithPercentagesCached;
    // Replaces the old list, so references returned before and pointers drawn from the old odds
    // become invalid.
    std::vector<RewardData> &odds = payoutsWithPercentagesCached.emplace();
    for (const WeightedRewardModel &entry : payouts) {
        if (entry.weight < 1)
            continue;
        const auto model = ServiceRef<IRewardService>()->Generate(entry.Key, entry.Quantity, doValidation, context);
        if (!model)
            continue;
        // The quantity must match too, so 5 coins and 10 coins stay two groups.
        const auto same = std::ranges::find_if(odds, [&](const RewardData &other) {
            return other.Key == model->Key && other.Quantity == model->Quantity;
        });
        RewardData &group = same != odds.end()
                                ? *same
                                : odds.emplace_back(RewardModel(model->Key, model->Quantity), 0, entry.repeatable);
        group.weight += entry.weight;
        // Set again each time the group grows: with a total of 10, weights 2 and 3 give 0.2 and
        // then 0.5. The total includes entries that generated nothing, so the chances may add up
        // to less than 1.
        group.Chance = double(group.weight) / TotalWeight();
    }
    return odds;
}

void SimpleWeightedPayoutTable::Describe(TypeDescription<SimpleWeightedPayoutTable> type) {
    type.Fields<&SimpleWeightedPayoutTable::defaultPayout, &SimpleWeightedPayoutTable::payouts>();
}

}

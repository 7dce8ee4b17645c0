/*
 * Draws indices by weight for a payout table whose entries live in the derived template. Entries
 * are added in the order of the payouts, so an index is valid for both lists. A drawn entry that
 * isn't repeatable is marked as spent and weighs nothing until it is restored.
 */
#include "Game/Configuration/Economy/GenericWeightedPayoutTable.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Format.h"
#include "Game/Configuration/ClientUtils.h"

namespace Tarrowby {

using namespace Norvex;

// An entry that isn't an IRepeatableReward counts as repeatable.
void WeightedDraws::Add(const IWeight &entry) {
    const auto *repeating = dynamic_cast<const IRepeatableReward *>(&entry);
    entries.push_back({entry.Weight(), !repeating || repeating->Repeatable()});
}

int32_t WeightedDraws::CurrentTotalWeight() const {
    int32_t total = 0;
    for (const Entry &entry : entries)
        total += entry.isSpent ? 0 : entry.weight;
    return total;
}

void WeightedDraws::RestoreNonRepeatablePayouts() {
    for (Entry &entry : entries)
        entry.isSpent = false;
}

int32_t WeightedDraws::DrawIndex(bool restorePayoutsOnComplete) {
    std::vector<int32_t> weights;
    // Spent entries stay in the list with weight 0, which keeps the indices aligned. Weights 3, 4
    // (spent) and 5 give a total of 8 and a roll from 0 to 7.
    for (const Entry &entry : entries)
        weights.push_back(entry.isSpent ? 0 : entry.weight);
    const int32_t total = CurrentTotalWeight();
    const auto index = total > 0 ? PickByWeight(weights, Seeded(payoutRandom).NextInt(0, total)) : std::nullopt;
    if (restorePayoutsOnComplete)
        RestoreNonRepeatablePayouts();
    else if (index)
        entries[*index].isSpent = !entries[*index].isRepeatable;
    return index ? int32_t(*index) : -1;
}

int32_t WeightedDraws::DrawCount(int32_t minAmount, int32_t maxAmount) {
    const int32_t least = std::max(minAmount, 0), most = std::max(maxAmount, 0);
    if (most < least)
        Services::GetLogger<WeightedDraws>().Error("Invalid payout min count {0}. Using max count of {1} instead.",
                                                   least, most);
    // With limits of 5 and 2 the range becomes 2 to 2, so the count is 2.
    return Seeded(payoutCountRandom).NextInt(std::min(least, most), most);
}

RandomGenerator &WeightedDraws::Seeded(std::optional<RandomGenerator> &generator) {
    return generator ? *generator : generator.emplace(GenerateRandomSeed());
}

int32_t WeightedDraws::GenerateRandomSeed() {
    // seedInput grows with each seed, so the table's two generators get different factors even at
    // the same cached time.
    return int32_t(ClientUtils::UserHash()) * int32_t(TimeFormat::NowCached()) * seedInput++;
}

}

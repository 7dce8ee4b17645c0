/*
 * Reads a reward box from the configuration, writes it back and draws its contents. Open rolls a
 * number of coins with the box's own generator, then lets each of the two payout tables choose its
 * entries, and merges it all into one list. Drawing changes state, as the generators move on and
 * the tables track spent entries, so Open isn't const. The two minute methods only compute from
 * the counts and the table's entries, and draw nothing.
 */
#include "Game/Configuration/Economy/FomoBox.h"

#include "Game/Configuration/ClientUtils.h"
#include "Game/Configuration/Constants/Currencies.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// The smallest quantity in the table times the smallest number of draws. With quantities 15 and 30
// and a minimum count of 2 that is 15 * 2 = 30. The check for an empty table is needed because
// std::ranges::min must not be given an empty range.
int32_t FomoBox::MinTimedBoosterMinutes() const {
    const auto &payouts = TimedBoosterPayoutTable.Payouts();
    return payouts.empty() ? 0 : std::ranges::min(payouts, {}, &RewardModel::Quantity).Quantity * MinTimedBoosterCount;
}

int32_t FomoBox::MaxTimedBoosterMinutes() const {
    const auto &payouts = TimedBoosterPayoutTable.Payouts();
    return payouts.empty() ? 0 : std::ranges::max(payouts, {}, &RewardModel::Quantity).Quantity * MaxTimedBoosterCount;
}

int32_t FomoBox::GenerateRandomSeed() {
    // Boxes seeded for the same user hash at the same unix time get the same seed, and so the same
    // rolls of coins for equal limits.
    return int32_t(ClientUtils::UserHash() * uint32_t(DateTimeUtil::GetUnixTime()));
}

RewardModels FomoBox::Open() {
    // Seeded at the first opening only, so that further openings continue the sequence and don't
    // repeat the first roll within the same second.
    if (!CoinCountRandom)
        CoinCountRandom.emplace(GenerateRandomSeed());
    if (MaxCoinCount < MinCoinCount)
        Services::GetLogger<FomoBox>().Error("A box has minCoins {0} above maxCoins {1}. It pays {0}.", MinCoinCount,
                                             MaxCoinCount);
    RewardModels rewards;
    // A roll of 0 adds no entry, so the list may come back without coins. With limits of 50 and 53
    // the roll is 50, 51 or 52.
    if (const int32_t coins = CoinCountRandom->NextInt(MinCoinCount, MaxCoinCount); coins > 0)
        rewards.emplace_back(std::string(Store::Currencies::COINS), coins);
    const auto draw = [&](Table &table, int32_t least, int32_t most) {
        // The tables are public and may have been drawn from elsewhere, so entries spent there are
        // made available before the draw.
        table.RestoreNonRepeatablePayouts();
        for (const RewardModel &payout : table.GetRandomAmountOfPayouts(least, most, true)) {
            // The search covers the coins and the first table's payouts too. Two payouts of 15
            // with the same key end up as one reward of 30.
            if (const auto same = std::ranges::find(rewards, payout.Key, &RewardModel::Key); same != rewards.end())
                same->Quantity += payout.Quantity;
            else
                rewards.push_back(payout);
        }
    };
    draw(BoosterPayoutTable, MinBoosterCount, MaxBoosterCount);
    draw(TimedBoosterPayoutTable, MinTimedBoosterCount, MaxTimedBoosterCount);
    return rewards;
}

// Anything but a dictionary leaves the box as it was. A dictionary first resets the whole box,
// including IsFtueBox and the coin generator, so nothing from an earlier read stays behind in the
// tables.
void FomoBox::FromObject(const Value &value) {
    if (!value.IsDictionary())
        return;
    *this = FomoBox();
    ConfigReader(value)
        .ReadDefaulted("weight", weight)
        .ReadDefaulted("instanceId", InstanceId)
        .ReadDefaulted("tierId", TierId)
        .ReadDefaulted("assetKey", AssetKey)
        .ReadDefaulted("durationSeconds", DurationSeconds)
        .ReadDefaulted("minCoins", MinCoinCount)
        .ReadDefaulted("maxCoins", MaxCoinCount)
        .ReadDefaulted("minBoosters", MinBoosterCount)
        .ReadDefaulted("maxBoosters", MaxBoosterCount)
        .ReadDefaulted("minTimedBoosters", MinTimedBoosterCount)
        .ReadDefaulted("maxTimedBoosters", MaxTimedBoosterCount)
        .Read("boosterRewardsPayoutTable", BoosterPayoutTable)
        .Read("timedBoosterRewardsPayoutTable", TimedBoosterPayoutTable);
}

// An id or key that isn't set is written as an empty Value, not as empty text. The tables return
// the data they were read from, so entries that they dropped for lack of weight are still in it.
Dictionary FomoBox::ToObject() const {
    const auto text = [](const std::optional<std::string> &given) { return given ? Value(*given) : Value(); };
    return {{"weight", weight},
            {"instanceId", text(InstanceId)},
            {"tierId", text(TierId)},
            {"assetKey", text(AssetKey)},
            {"durationSeconds", DurationSeconds},
            {"minCoins", MinCoinCount},
            {"maxCoins", MaxCoinCount},
            {"minBoosters", MinBoosterCount},
            {"maxBoosters", MaxBoosterCount},
            {"minTimedBoosters", MinTimedBoosterCount},
            {"maxTimedBoosters", MaxTimedBoosterCount},
            {"boosterRewardsPayoutTable", Value(BoosterPayoutTable.ToObject()).Clone()},
            {"timedBoosterRewardsPayoutTable", Value(TimedBoosterPayoutTable.ToObject()).Clone()}};
}

}

/*
 * Works out the size, hearts, rewards and grand prize of a card and converts them to and from the
 * event's saved data. Setup makes a new card from the settings and the player's statistics;
 * ToDictionary and Initialize save it and load it back. The calculations build on each other
 * through members: spots first, then hearts, which also set targetWinRate, then the grand prize.
 */
#include "Game/LiveEvents/StampCard/StampCardEventLayoutModel.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemConstants.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemCustomData.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemModel.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/Rewards/RewardKeys.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PayoutTable.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;
using Names = StampCardEventGemConstants;

void StampCardEventLayoutModel::SetEventModel(IEventModel *model) {
    eventModel = model;
    // Null if the model is of another type; Duration is then 0, and loading does nothing.
    stampCard = dynamic_cast<StampCardEventGemModel *>(model);
}

int64_t StampCardEventLayoutModel::Duration() const {
    return stampCard ? stampCard->ConfigData<int64_t>(Names::DURATION, 0) : 0;
}

const RewardModel *StampCardEventLayoutModel::GetRewardBySpotIndex(int32_t spotIndex) const {
    const auto found = rewards.find(spotIndex);
    return found != rewards.end() ? &found->second : nullptr;
}

// --- Saving and loading ---

Dictionary StampCardEventLayoutModel::ToDictionary() const {
    const Dictionary stored;
    for (const auto &[spot, reward] : rewards) {
        const Dictionary entry{{"key", reward.Key}, {"quantity", reward.Quantity}};
        // Cloned, so that the saved dictionary doesn't share its data with the live reward.
        if (reward.Data)
            entry.Set("data", Value(reward.Data).Clone());
        stored.Set(ToText(spot), entry);
    }
    return {{Names::REWARDS, stored},
            {Names::SPOT_COUNT, SpotCount},
            {Names::HEARTS_COUNT, HeartsCount},
            {Names::GRAND_PRICE, GrandPrice},
            {Names::START_TIME, StartTime}};
}

void StampCardEventLayoutModel::Initialize() {
    // Only a card in play has a layout worth loading; in other states the fields keep their
    // values.
    if (!stampCard || !stampCard->StampCardGameInProgress())
        return;
    const auto stored = stampCard->GetStateData<Dictionary>(Names::CARD_LAYOUT_DATA, nullptr);
    if (!stored)
        return;
    try {
        StartTime = Convert<int64_t>(stored[Names::START_TIME]);
        SpotCount = Convert<int32_t>(stored[Names::SPOT_COUNT]);
        HeartsCount = Convert<int32_t>(stored[Names::HEARTS_COUNT]);
        GrandPrice = Convert<int32_t>(stored[Names::GRAND_PRICE]);
        // Spots of the card held before would otherwise remain among the loaded ones.
        rewards.clear();
        for (const auto &[spot, reward] : stored[Names::REWARDS].AsDictionary())
            rewards[Convert<int32_t>(Value(spot))].FromObject(reward);
    } catch (const std::exception &error) {
        // Logged and then thrown on, so that the caller doesn't continue with a layout that was
        // only partly read.
        Services::GetLogger<StampCardEventLayoutModel>().Warn("StampCardEventLayoutModel Initialize failed: {0}",
                                                              error.what());
        throw;
    }
}

// --- A new card ---

// Rounds to the nearest whole number. A value out of range becomes the smallest number, so that the lower bound
// applies.
static int32_t Rounded(float value) {
    if (std::isnan(value))
        return 0;
    const float rounded = std::round(value);
    // This is 2 to the power of 31, which a float holds exactly, unlike INT32_MAX. The upper check
    // therefore excludes the limit and the lower one includes it. Converting a float outside this
    // range to int32_t is undefined.
    constexpr float limit = 2147483648.f;
    return rounded >= -limit && rounded < limit ? int32_t(rounded) : INT32_MIN;
}
// Returns the value within the bounds; 'least' if the bounds cross.
static int32_t Within(int32_t value, int32_t least, int32_t most) { return std::max(std::min(value, most), least); }
// The smaller of the two numbers; 'other' if the value is NaN.
static float Least(float value, float other) { return value < other ? value : other; }

// Adding 1 makes 0 cents give log(1) = 0 instead of minus infinity. It is added as a float, so the
// largest int32_t can't overflow.
static float LogOfSpending(int32_t cents) { return std::log(float(cents) + 1); }

void StampCardEventLayoutModel::Setup(const StampCardEventGemCustomData &settings) {
    const ServiceRef<StateSegmentationManager> player;
    CachedAverageD7Win = player->AverageD7WinCount.Value();
    CachedTotalCentsSpentD30 = player->TotalCentsSpentD30.Value();
    // The order matters: hearts need SpotCount, and the grand prize needs SpotCount, HeartsCount
    // and targetWinRate.
    CalculateSpotCount(settings, CachedAverageD7Win);
    CalculateHeartCount(settings, CachedTotalCentsSpentD30);
    CalculateGrandPrice(settings, CachedTotalCentsSpentD30);
    DealRandomRewards(settings);
    // Set after the random rewards, because dealing clears the map. It also replaces a random
    // reward that landed on the last spot.
    rewards[SpotCount] = RewardModel(std::string(Store::Currencies::COINS), GrandPrice);
    StartTime = ServersTime::Now().UnixMilliseconds();
}

void StampCardEventLayoutModel::CalculateSpotCount(const StampCardEventGemCustomData &settings, float averageWins) {
    const auto &spots = settings.SpotCount;
    // With a multiplier of 1.5, an average of 10 and an offset of 2 the result is 17; bounds of 5
    // and 15 make it 15.
    SpotCount =
        Within(Rounded(spots.SpotMultiplier * averageWins + spots.SpotOffset), spots.MinSpotCount, spots.MaxSpotCount);
}

void StampCardEventLayoutModel::CalculateHeartCount(const StampCardEventGemCustomData &settings, int32_t centsSpent) {
    const auto &hearts = settings.Hearts;
    // The hearts equal the losses to be expected while filling the card at this win rate. At 0.6,
    // 9 spots take 9 / 0.6 = 15 levels, and 0.4 of them, 6, are lost. A rate capped at 1 gives 0,
    // which MinHeart can raise.
    targetWinRate = Least(std::exp(hearts.TargetWRMult * LogOfSpending(centsSpent) + hearts.TargetWROffset), 1);
    HeartsCount =
        Within(Rounded((1 - targetWinRate) * (float(SpotCount) / targetWinRate)), hearts.MinHeart, hearts.MaxHeart);
}

void StampCardEventLayoutModel::CalculateGrandPrice(const StampCardEventGemCustomData &settings, int32_t centsSpent) {
    const auto &price = settings.GrandPrice;
    const float spending = LogOfSpending(centsSpent);
    // The expected rate is never above the target. At 0.4 with 9 spots and 6 hearts, 0.4 * 15 = 6
    // wins are expected, so 3 extra ones are needed; at 50 coins each the prize is 150. At least 1
    // extra win is counted, so the prize doesn't drop to nothing when the rates are equal.
    const float expected = Least(std::exp(price.ExpWRMult * spending + price.ExpWROffset), targetWinRate);
    const float extraWins = std::max(1.f, float(SpotCount) - expected * (float(SpotCount) + float(HeartsCount)));
    // The coins for one extra win. The minimum is applied last, so it prevails if the bounds
    // cross.
    const float coins = std::max(Least(price.CoinMult * spending + price.CoinOffset, float(price.MaxCoinPWin)),
                                 float(price.MinCoinPWin));
    GrandPrice = Rounded(coins * extraWins);
}

void StampCardEventLayoutModel::DealRandomRewards(const StampCardEventGemCustomData &settings) {
    rewards.clear();
    // A chance of 0.3 on 12 spots gives 3.6, rounded to 4 rewards. Below 1 the map stays empty.
    const int32_t count = Rounded(settings.RewardChance * float(SpotCount));
    if (count < 1)
        return;
    // GetReward may return a fallback strategy for an unknown key, so the strategy's own key is compared.
    const std::string key(PayoutTables::STAMP_CARD_PAYOUT);
    IRewardStrategy *const strategy = ServiceRef<IRewardService>()->GetReward(key);
    const auto *table = strategy && strategy->Key() == key ? dynamic_cast<WeightedPayoutTable *>(strategy) : nullptr;
    if (!table)
        return;
    // Holds pointers into the settings, which have to stay alive until the loop is done.
    WeightedPayoutTable::Candidates pool;
    for (const WeightedRewardModel &reward : settings.RandomRewards.Rewards)
        pool.push_back(&reward);
    // Spreads the rewards evenly: 4 rewards on 12 spots give 12 / 5 = 2.4, so a step of 2 and the
    // spots 2, 4, 6 and 8. Rounding up can reach the last spot: 5 rewards on 10 spots have a step
    // of 2 and end at 10.
    const auto step = int32_t(std::round(double(SpotCount) / (count + 1)));
    for (int32_t i = 1; i <= count; ++i) {
        // If the table yields no payout, the spot simply stays without a reward.
        if (const RewardModel *payout = table->GetNextPayout(pool))
            rewards[i * step] = RewardModel(payout->Key, payout->Quantity, payout->Data);
    }
}

// --- For testers ---

void StampCardEventLayoutModel::DebugRecalculateSpotCount(float averageWins) {
    if (!stampCard)
        return;
    const auto settings = stampCard->GetGemEventData<StampCardEventGemCustomData>();
    // The rewards are dealt again because their number and spacing depend on the spot count.
    CalculateSpotCount(settings, averageWins);
    DealRandomRewards(settings);
}

void StampCardEventLayoutModel::DebugCalculateHeartCountAndGrandPrice(int32_t centsSpent) {
    if (!stampCard)
        return;
    const auto settings = stampCard->GetGemEventData<StampCardEventGemCustomData>();
    // Hearts come first, since the grand prize uses the win rate and heart count they set. Both
    // use the current SpotCount.
    CalculateHeartCount(settings, centsSpent);
    CalculateGrandPrice(settings, centsSpent);
}

void StampCardEventLayoutModel::Describe(TypeDescription<StampCardEventLayoutModel> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(StampCardEventLayoutModel, "Tarrowby.StampCardEventLayoutModel")

}

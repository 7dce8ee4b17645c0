#pragma once

#include "Engine/Rewards/WeightedRewardModel.h"

namespace Tarrowby {

// For a feature that draws one prize itself and shows the odds, such as a wheel. It is no strategy, and no seed decides
// its draws.
class SimpleWeightedPayoutTable : public Norvex::IFromObject {
public:
    struct RewardData final : Norvex::WeightedRewardModel {
        using WeightedRewardModel::WeightedRewardModel;
        std::shared_ptr<RewardModel> Clone() const override { return CloneAs(*this); }

        // From 0 to 1.
        double Chance = 0;
    };

    SimpleWeightedPayoutTable() = default;
    SimpleWeightedPayoutTable(std::optional<Norvex::RewardModel> defaultPayout,
                              std::vector<Norvex::WeightedRewardModel> payouts)
        : defaultPayout(std::move(defaultPayout)), payouts(std::move(payouts)) {}

    // The odds stay as they were until they are refreshed.
    void FromObject(const Value &value) override;

    const std::vector<Norvex::WeightedRewardModel> &Payouts() const { return payouts; }
    int32_t TotalWeight() const;

    // An entry, else the default payout or none.
    const Norvex::RewardModel *GetNextPayout() const;
    // The index counts only the entries that have a weight, and is -1 for the default payout.
    const Norvex::RewardModel *GetNextPayout(int32_t &payoutIndex, bool useCachedPayouts) const;

    // What the entries would grant, those that grant the same as one, in places that a draw counts alike. One without a
    // weight, or that would grant nothing, has no odds.
    const std::vector<RewardData> &CachePayoutsWithPercentages(bool forceRefresh, bool doValidation,
                                                               const std::string &context = {});
    const std::vector<RewardData> &PayoutsWithPercentages() { return CachePayoutsWithPercentages(false, true); }
    // None until the odds have been asked for.
    const std::optional<std::vector<RewardData>> &CachedPayouts() const { return payoutsWithPercentagesCached; }

    static void Describe(TypeDescription<SimpleWeightedPayoutTable> type);

private:
    std::optional<Norvex::RewardModel> defaultPayout;
    std::vector<Norvex::WeightedRewardModel> payouts;
    std::optional<std::vector<RewardData>> payoutsWithPercentagesCached;
};

}

#pragma once

#include "Engine/Rewards/WeightedRewardModel.h"

namespace Tarrowby {

// For a feature that draws one prize itself and shows the odds, such as a wheel. This table is no reward strategy, and
// its draws can't be seeded.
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

    // Reads the entries, but doesn't refresh the cached odds.
    void FromObject(const Value &value) override;

    const std::vector<Norvex::WeightedRewardModel> &Payouts() const { return payouts; }
    int32_t TotalWeight() const;

    // Draws an entry. If none has a weight, returns the default payout or null.
    const Norvex::RewardModel *GetNextPayout() const;
    // Also tells the index of the entry. It counts only entries that have a weight, and is -1 for the default payout.
    const Norvex::RewardModel *GetNextPayout(int32_t &payoutIndex, bool useCachedPayouts) const;

    // The odds of each reward, where entries that grant the same are merged. Entries without a weight or a reward are
    // left out. GetNextPayout with useCachedPayouts returns indices into this list.
    const std::vector<RewardData> &CachePayoutsWithPercentages(bool forceRefresh, bool doValidation,
                                                               const std::string &context = {});
    const std::vector<RewardData> &PayoutsWithPercentages() { return CachePayoutsWithPercentages(false, true); }
    // Empty until the odds are first calculated.
    const std::optional<std::vector<RewardData>> &CachedPayouts() const { return payoutsWithPercentagesCached; }

    static void Describe(TypeDescription<SimpleWeightedPayoutTable> type);

private:
    std::optional<Norvex::RewardModel> defaultPayout;
    std::vector<Norvex::WeightedRewardModel> payouts;
    std::optional<std::vector<RewardData>> payoutsWithPercentagesCached;
};

}

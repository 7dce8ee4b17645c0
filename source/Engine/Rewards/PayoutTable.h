#pragma once

#include "Engine/Rewards/RewardStrategy.h"
#include "Engine/Rewards/WeightedRewardModel.h"

namespace Norvex {

// What was drawn from a payout table, with the table's key and the number of draws.
struct PayoutTableRewardModel final : RewardModel {
    using RewardModel::RewardModel;
    std::shared_ptr<RewardModel> Clone() const override { return CloneAs(*this); }

    RewardModels Payouts;
};

// Implemented by reward strategies whose reward consists of other rewards.
class IPayoutTable {
public:
    virtual ~IPayoutTable() = default;

    // The reward if a draw finds no entry. May be null.
    virtual const RewardModel *DefaultPayout() const = 0;
    // For display: returns every entry, or its substitute if it isn't available now, but not the default payout.
    virtual RewardModels GetAllPossiblePayouts(bool recursive, bool doValidation) = 0;
};

// Grants what is drawn from its entries. A table is an asset of designers, or described by the live configuration:
//
//     {"Key": "Pouch", "payouts": [{"key": "Coins", "quantity": 50}], "defaultPayout": {"key": "Coins", "quantity": 5},
//      "Assets": [{"Key": "icon", "Value": {"guid": "pictures/ui/gift"}}]}
template <std::derived_from<RewardModel> Entry>
class PayoutTable : public RewardStrategy, public IPayoutTable, public IFromObject {
public:
    // The entries that can still be drawn, in the table's order.
    using Candidates = std::vector<const Entry *>;
    using PayoutAction = std::function<void(const RewardModel &payout)>;

    const RewardModel *DefaultPayout() const override { return defaultPayout ? &*defaultPayout : nullptr; }
    void SetDefaultPayout(std::optional<RewardModel> payout) { defaultPayout = std::move(payout); }
    const std::vector<Entry> &Payouts() const { return payouts; }
    void SetPayouts(std::vector<Entry> entries) { payouts = std::move(entries); }
    RewardModels GetAllPossiblePayouts(bool recursive, bool doValidation) override;

    Candidates AllCandidates() const;
    // Draws one entry, and removes it from the candidates if it can't be drawn twice. May return null.
    virtual const RewardModel *GetNextPayout(Candidates &validPayouts) const = 0;
    // Draws `count` times, and calls the action with each result.
    virtual void ForEachPayout(int32_t count, const PayoutAction &action) const = 0;

    // Draws entries without granting them. An entry that is a table itself is returned as it is.
    std::shared_ptr<PayoutTableRewardModel> Generate(int32_t count) const;
    std::shared_ptr<RewardModel> Generate(int32_t count, bool) override { return Generate(count); }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<PayoutTable> type);

protected:
    // Calls `drawing`, which draws payouts and gives them to the player with `grant`. Only the key and quantity of a
    // payout count. If this table is already being paid out for the source, logs an error instead.
    void Pay(IRewardSource *source, const std::function<void(const PayoutAction &grant)> &drawing) const;

private:
    std::optional<RewardModel> defaultPayout;
    std::vector<Entry> payouts;
};

// Draws entries by their weights, as many as the quantity says, with the reward service's random generator.
class WeightedPayoutTable : public PayoutTable<WeightedRewardModel> {
public:
    using PayoutTable::Apply;
    void Apply(int32_t count, IRewardSource *source, RewardModels &fallbackList) override;
    const RewardModel *GetNextPayout(Candidates &validPayouts) const override;
    void ForEachPayout(int32_t count, const PayoutAction &action) const override;

    static void Describe(TypeDescription<WeightedPayoutTable> type);

private:
    static std::optional<size_t> SelectFrom(const Candidates &candidates);
};

extern template class PayoutTable<RewardModel>;
extern template class PayoutTable<WeightedRewardModel>;

}

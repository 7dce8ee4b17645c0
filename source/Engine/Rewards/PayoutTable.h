#pragma once

#include "Engine/Rewards/RewardStrategy.h"
#include "Engine/Rewards/WeightedRewardModel.h"

namespace Norvex {

// What a table generates: its own key, the number of draws, and what was drawn.
struct PayoutTableRewardModel final : RewardModel {
    using RewardModel::RewardModel;
    std::shared_ptr<RewardModel> Clone() const override { return CloneAs(*this); }

    RewardModels Payouts;
};

// A strategy whose key stands for other rewards.
class IPayoutTable {
public:
    virtual ~IPayoutTable() = default;

    // For a draw that finds nothing. May be none.
    virtual const RewardModel *DefaultPayout() const = 0;
    // For display: every entry, or its substitute where it cannot be had now. The default payout is not among them.
    virtual RewardModels GetAllPossiblePayouts(bool recursive, bool doValidation) = 0;
};

// Designers author one as an asset, or the live configuration describes it:
//
//     {"Key": "Pouch", "payouts": [{"key": "Coins", "quantity": 50}], "defaultPayout": {"key": "Coins", "quantity": 5},
//      "Assets": [{"Key": "icon", "Value": {"guid": "pictures/ui/gift"}}]}
template <std::derived_from<RewardModel> Entry>
class PayoutTable : public RewardStrategy, public IPayoutTable, public IFromObject {
public:
    // The entries that one drawing may still yield, in the table's order.
    using Candidates = std::vector<const Entry *>;
    using PayoutAction = std::function<void(const RewardModel &payout)>;

    const RewardModel *DefaultPayout() const override { return defaultPayout ? &*defaultPayout : nullptr; }
    void SetDefaultPayout(std::optional<RewardModel> payout) { defaultPayout = std::move(payout); }
    const std::vector<Entry> &Payouts() const { return payouts; }
    void SetPayouts(std::vector<Entry> entries) { payouts = std::move(entries); }
    RewardModels GetAllPossiblePayouts(bool recursive, bool doValidation) override;

    Candidates AllCandidates() const;
    // One draw, which takes from the candidates what may not come again. May be none.
    virtual const RewardModel *GetNextPayout(Candidates &validPayouts) const = 0;
    // One drawing.
    virtual void ForEachPayout(int32_t count, const PayoutAction &action) const = 0;

    // A drawing that is not granted. Tables among the entries stay as they are.
    std::shared_ptr<PayoutTableRewardModel> Generate(int32_t count) const;
    std::shared_ptr<RewardModel> Generate(int32_t count, bool) override { return Generate(count); }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<PayoutTable> type);

protected:
    // Grants what the drawing yields, under this table's payout key. Only keys and quantities are passed on.
    void Pay(IRewardSource *source, const std::function<void(const PayoutAction &grant)> &drawing) const;

private:
    std::optional<RewardModel> defaultPayout;
    std::vector<Entry> payouts;
};

// Each unit of it is one draw by weight, from the reward service's generator.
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

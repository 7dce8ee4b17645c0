#pragma once

#include "Engine/Rewards/PayoutTable.h"

// The game's tables, which may name each other: see NestedPayoutUtil.
namespace Tarrowby {

// How a table behaves when it is expanded.
struct NestedPayoutRules {
    // A weighted table that this one pays draws once, and that draw gets the whole quantity.
    bool applyQuantityToItem = false;
    // Whether it may pay a key that an earlier table has paid. A table of the configuration does so only if it says so.
    bool allowDuplicates = true;

protected:
    void ReadRules(const Value &value);
};

// Applied directly it ignores the rules above, which its preview obeys: make it the pool of a list table.
class DefaultPayoutTable final : public Norvex::WeightedPayoutTable, public NestedPayoutRules {
public:
    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<DefaultPayoutTable> type);
};

// Pays all of its entries, each times the count. What it grants is just what its expansion with the same seed shows.
class ListPayoutTable : public Norvex::PayoutTable<Norvex::RewardModel>, public NestedPayoutRules {
public:
    using PayoutTable::Apply;
    void Apply(int32_t count, Norvex::IRewardSource *source, Norvex::RewardModels &fallbackList) override;
    const Norvex::RewardModel *GetNextPayout(Candidates &validPayouts) const override;
    // The first so many entries; all for a count of 0 or less.
    void ForEachPayout(int32_t count, const PayoutAction &action) const override;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<ListPayoutTable> type);
};

class ListPayoutTableWithValue final : public ListPayoutTable {
public:
    const std::string &Value() const { return value; }

    void FromObject(const Foundation::Value &from) override;
    static void Describe(TypeDescription<ListPayoutTableWithValue> type);

private:
    std::string value;
};

}

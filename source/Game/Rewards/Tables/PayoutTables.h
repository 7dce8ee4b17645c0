#pragma once

#include "Engine/Rewards/PayoutTable.h"

// The game's payout tables. Their entries may be other tables, which NestedPayoutUtil expands.
namespace Tarrowby {

// How NestedPayoutUtil turns a table into the rewards that it pays.
struct NestedPayoutRules {
    // If true, a weighted table among this table's entries draws only once, and pays that reward as many times as it
    // would have drawn.
    bool applyQuantityToItem = false;
    // Whether the table may pay the same kind of reward as a table before it. A table in the configuration that doesn't
    // set this gets false.
    bool allowDuplicates = true;

protected:
    void ReadRules(const Value &value);
};

// Granting this table directly with Apply ignores the NestedPayoutRules, although the preview obeys them. So grant the
// table only as an entry of a list table.
class DefaultPayoutTable final : public Norvex::WeightedPayoutTable, public NestedPayoutRules {
public:
    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<DefaultPayoutTable> type);
};

// Pays all of its entries, and for a count of 3 three times each. It grants exactly what NestedPayoutUtil shows for the
// same seed.
class ListPayoutTable : public Norvex::PayoutTable<Norvex::RewardModel>, public NestedPayoutRules {
public:
    using PayoutTable::Apply;
    void Apply(int32_t count, Norvex::IRewardSource *source, Norvex::RewardModels &fallbackList) override;
    const Norvex::RewardModel *GetNextPayout(Candidates &validPayouts) const override;
    // Takes only the first count entries, or all for a count of 0 or less.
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

/*
 * Loads the game's payout tables from configuration and pays out list tables. Each FromObject lets
 * its base class read first and then adds its own fields. A list table is granted through
 * NestedPayoutUtil, so nested tables are expanded before the first grant, while GetNextPayout and
 * ForEachPayout only walk the direct entries in order.
 */
#include "Game/Rewards/Tables/PayoutTables.h"

#include "Foundation/Describe.h"
#include "Game/Rewards/Tables/NestedPayoutUtil.h"

namespace Tarrowby {

using namespace Norvex;

void NestedPayoutRules::ReadRules(const Value &value) {
    ConfigReader(value)
        .ReadDefaulted("applyQuantityToItem", applyQuantityToItem, false)
        .ReadDefaulted("allowDuplicates", allowDuplicates, false);
}

void DefaultPayoutTable::FromObject(const Value &value) {
    WeightedPayoutTable::FromObject(value);
    ReadRules(value);
}

void ListPayoutTable::FromObject(const Value &value) {
    PayoutTable::FromObject(value);
    ReadRules(value);
}

// The accessor Value() hides the type Value inside this class, so the parameter's type is spelled
// with its namespace.
void ListPayoutTableWithValue::FromObject(const Foundation::Value &from) {
    ListPayoutTable::FromObject(from);
    ConfigReader(from).ReadDefaulted("Value", value, "");
}

void ListPayoutTable::Apply(int32_t count, IRewardSource *source, RewardModels &) {
    // The count is already multiplied into the payouts, so each is granted once: for a count of 3,
    // a single plain entry of 2 arrives as one grant of 6.
    Pay(source, [&](const PayoutAction &grant) {
        for (const RewardModel &payout : NestedPayoutUtil::Generate(*this, count).Payouts)
            grant(payout);
    });
}

const RewardModel *ListPayoutTable::GetNextPayout(Candidates &validPayouts) const {
    if (validPayouts.empty())
        return nullptr;
    // Must be read before the erase. It points to the entry itself, so it stays valid when the
    // candidate is gone.
    const RewardModel *first = validPayouts.front();
    validPayouts.erase(validPayouts.begin());
    return first;
}

void ListPayoutTable::ForEachPayout(int32_t count, const PayoutAction &action) const {
    Candidates candidates = AllCandidates();
    for (int32_t paid = 0; !candidates.empty() && (count <= 0 || paid < count); ++paid)
        action(*GetNextPayout(candidates));
}

template <typename Table>
static void DescribeNestedRules(TypeDescription<Table> &type) {
    type.template Field<&Table::applyQuantityToItem>("applyQuantityToItem")
        .template Field<&Table::allowDuplicates>("allowDuplicates");
}

void DefaultPayoutTable::Describe(TypeDescription<DefaultPayoutTable> type) {
    DescribeNestedRules(type.Base<WeightedPayoutTable>());
}
DESCRIBED_TYPE(DefaultPayoutTable, "Tarrowby.DefaultPayoutTable")

void ListPayoutTable::Describe(TypeDescription<ListPayoutTable> type) { DescribeNestedRules(type.Base<PayoutTable>()); }
DESCRIBED_TYPE(ListPayoutTable, "Tarrowby.ListPayoutTable")

void ListPayoutTableWithValue::Describe(TypeDescription<ListPayoutTableWithValue> type) {
    type.Base<ListPayoutTable>().Fields<&ListPayoutTableWithValue::value>();
}
DESCRIBED_TYPE(ListPayoutTableWithValue, "Tarrowby.ListPayoutTableWithValue")

}

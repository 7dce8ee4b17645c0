/*
 * Compares messages by time or type for SortMessages, which puts a before b when the result is
 * negative. Equal messages give 0, and the stable sort then leaves them in the order of the
 * earlier strategies.
 */
#include "Game/Inbox/InboxSorting.h"

#include "Foundation/Describe.h"

#include <compare>

namespace Tarrowby {

static int32_t SignOf(std::strong_ordering order) { return order < 0 ? -1 : order > 0; }

int32_t TimeInboxSortingStrategy::Sort(const Message &a, const Message &b) const {
    // The operands are swapped to put the newest first: for a at 200 and b at 100, 100 <=> 200
    // gives -1, so a comes first.
    return SignOf(b.timestamp <=> a.timestamp);
}
int32_t TypeInboxSortingStrategy::Sort(const Message &a, const Message &b) const { return SignOf(a.type <=> b.type); }
int32_t TimeInboxV3SortingStrategy::Sort(const MessageV3Data &a, const MessageV3Data &b) const {
    // Not swapped, unlike above: a at 100 and b at 200 give -1, so the older one leads.
    return SignOf(a.CreatedAt() <=> b.CreatedAt());
}

void TimeInboxSortingStrategy::Describe(TypeDescription<TimeInboxSortingStrategy> type) {
    type.Base<AbstractInboxSortingStrategy>();
}
void TypeInboxSortingStrategy::Describe(TypeDescription<TypeInboxSortingStrategy> type) {
    type.Base<AbstractInboxSortingStrategy>();
}
void TimeInboxV3SortingStrategy::Describe(TypeDescription<TimeInboxV3SortingStrategy> type) {
    type.Base<AbstractInboxV3SortingStrategy>();
}
DESCRIBED_TYPE(AbstractInboxSortingStrategy, "Tarrowby.AbstractInboxSortingStrategy")
DESCRIBED_TYPE(AbstractInboxV3SortingStrategy, "Tarrowby.AbstractInboxV3SortingStrategy")
DESCRIBED_TYPE(TimeInboxSortingStrategy, "Tarrowby.TimeInboxSortingStrategy")
DESCRIBED_TYPE(TypeInboxSortingStrategy, "Tarrowby.TypeInboxSortingStrategy")
DESCRIBED_TYPE(TimeInboxV3SortingStrategy, "Tarrowby.TimeInboxV3SortingStrategy")

}

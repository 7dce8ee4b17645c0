/*
 * Gives the shared badge for recurring tasks a type name of the baking class's own, without
 * changing its behaviour.
 */
#include "Game/EventKit/Badges/RecurringTaskProgressBadge.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

class PastryClassProgressBadge final : public RecurringTaskProgressBadge {
public:
    static void Describe(TypeDescription<PastryClassProgressBadge> type) { type.Base<BaseQuestProgressBadge>(); }
};
DESCRIBED_TYPE(PastryClassProgressBadge, "Tarrowby.PastryClassProgressBadge")

}

#include "Game/EventKit/Badges/RecurringTaskProgressBadge.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// For the survey of Ask the Island.
class DizodoVazuProgressBadge final : public RecurringTaskProgressBadge {
public:
    static void Describe(TypeDescription<DizodoVazuProgressBadge> type) { type.Base<BaseQuestProgressBadge>(); }
};
DESCRIBED_TYPE(DizodoVazuProgressBadge, "Tarrowby.DizodoVazuProgressBadge")

}

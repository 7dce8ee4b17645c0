#include "Game/EventKit/Badges/RecurringTaskProgressBadge.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The survey.
class DizodoVazuProgressBadge final : public RecurringTaskProgressBadge {
public:
    static void Describe(TypeDescription<DizodoVazuProgressBadge> type) { type.Base<BaseQuestProgressBadge>(); }
};
DESCRIBED_TYPE(DizodoVazuProgressBadge, "Tarrowby.DizodoVazuProgressBadge")

}

#include "Game/EventKit/Badges/RecurringTaskProgressBadge.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The progress badge of Ask the Island, the survey.
class DizodoVazuProgressBadge final : public RecurringTaskProgressBadge {
public:
    static void Describe(TypeDescription<DizodoVazuProgressBadge> type) { type.Base<BaseQuestProgressBadge>(); }
};
DESCRIBED_TYPE(DizodoVazuProgressBadge, "Tarrowby.DizodoVazuProgressBadge")

}

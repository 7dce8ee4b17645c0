#include "Game/EventKit/Badges/EventProgressBadgeDefinition.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void EventProgressBadgeDefinition::Describe(TypeDescription<EventProgressBadgeDefinition> type) {
    type.Base<DataAsset>()
        .Field<&EventProgressBadgeDefinition::badge>("badge")
        .Field<&EventProgressBadgeDefinition::priority>("priority");
}
DESCRIBED_TYPE(EventProgressBadgeDefinition, "Tarrowby.EventProgressBadgeDefinition")

}

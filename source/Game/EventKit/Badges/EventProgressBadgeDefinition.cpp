/*
 * Registers the badge and its priority as the fields of a data asset, so that both can be set in
 * data.
 */
#include "Game/EventKit/Badges/EventProgressBadgeDefinition.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void EventProgressBadgeDefinition::Describe(TypeDescription<EventProgressBadgeDefinition> type) {
    type.Base<DataAsset>().Fields<&EventProgressBadgeDefinition::badge, &EventProgressBadgeDefinition::priority>();
}
DESCRIBED_TYPE(EventProgressBadgeDefinition, "Tarrowby.EventProgressBadgeDefinition")

}

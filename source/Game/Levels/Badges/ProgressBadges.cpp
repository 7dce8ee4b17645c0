#include "Game/Levels/Badges/ProgressBadges.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void AbstractProgressBadge::Describe(TypeDescription<AbstractProgressBadge> type) {
    type.Base<AbstractComponentBinder>();
}
void EventProgressBadgeManager::Describe(TypeDescription<EventProgressBadgeManager> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(AbstractProgressBadge, "Tarrowby.Components.AbstractProgressBadge")
DESCRIBED_TYPE(EventProgressBadgeManager, "Tarrowby.EventProgressBadgeManager")

}

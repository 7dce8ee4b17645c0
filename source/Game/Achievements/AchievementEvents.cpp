/*
 * Registers the achievement events with the type descriptions under fixed names, the common base
 * as well as the concrete events. The AchievementEvent template between them has no entry of its
 * own.
 */
#include "Game/Achievements/AchievementEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(AbstractAchievementEvent, "Tarrowby.AbstractAchievementEvent")
DESCRIBED_TYPE(AchievementStartedEvent, "Tarrowby.AchievementStartedEvent")
DESCRIBED_TYPE(AchievementUpdatedEvent, "Tarrowby.AchievementUpdatedEvent")
DESCRIBED_TYPE(AchievementEndedEvent, "Tarrowby.AchievementEndedEvent")
DESCRIBED_TYPE(AchievementCreatedEvent, "Tarrowby.AchievementCreatedEvent")
DESCRIBED_TYPE(AchievementRemovedEvent, "Tarrowby.AchievementRemovedEvent")
DESCRIBED_TYPE(AchievementRefreshEvent, "Tarrowby.AchievementRefreshEvent")

}

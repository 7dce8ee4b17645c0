/*
 * Shows the group's progress against its goal on the event's badge. The base template is given the
 * two getters as parameters, so the class itself adds only its registration.
 */
#include "Game/EventKit/Badges/CountingEventBadge.h"
#include "Game/LiveEvents/CommonTreasure/ITeamworkTreasurePVPModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

class TeamworkTreasurePVPBadge final
    : public EventCountBadge<ITeamworkTreasurePVPModel, &ITeamworkTreasurePVPModel::EventProgress,
                             &ITeamworkTreasurePVPModel::EventProgressTotal> {
public:
    static void Describe(TypeDescription<TeamworkTreasurePVPBadge> type) { type.Base<EventCountBadge>(); }
};
DESCRIBED_TYPE(TeamworkTreasurePVPBadge, "Tarrowby.TeamworkTreasurePVPBadge")

}

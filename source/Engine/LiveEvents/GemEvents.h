#pragma once

#include "Engine/Services/IGameEvent.h"

#include <vector>

namespace Norvex {

class IEventModel;

// The events that the server keeps for this player have been fetched, and their models refreshed.
struct GemModelsUpdatedEvent : GameEvent<GemModelsUpdatedEvent> {
    std::vector<IEventModel *> GemModelsUpdated;
};
// An event that the server keeps for this player is over. Afterwards, all of the player's events are fetched again.
struct GemModelTerminatedEvent : ContextlessEvent {};

}

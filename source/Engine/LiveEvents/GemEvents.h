#pragma once

#include "Engine/Services/IGameEvent.h"

#include <vector>

namespace Norvex {

class IEventModel;

// The events that the server keeps for this player have been fetched, and their models refreshed.
struct GemModelsUpdatedEvent : GameEvent<GemModelsUpdatedEvent> {
    std::vector<IEventModel *> GemModelsUpdated;
};
// One of them is over, so they are fetched anew.
struct GemModelTerminatedEvent : ContextlessEvent {};

}

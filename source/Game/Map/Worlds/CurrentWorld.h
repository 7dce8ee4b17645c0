#pragma once

#include "Game/Map/Worlds/AbstractWorld.h"
#include "Game/Map/Worlds/IIslandManager.h"

#include "Engine/Services/Services.h"

#include <optional>

namespace Tarrowby {

// The world that the map shows, for those who may also run before there is one.
struct CurrentWorld {
    static AbstractWorld *Get() {
        const Norvex::ServiceRef<IIslandManager> islands;
        return islands ? islands->CurrentIsland() : nullptr;
    }
    // See WorldType.
    static std::optional<int32_t> Type() {
        const AbstractWorld *world = Get();
        return world ? std::optional(world->Type()) : std::nullopt;
    }
};

}

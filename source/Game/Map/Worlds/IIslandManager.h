#pragma once

#include "Game/Map/Worlds/IWorld.h"

#include "Engine/Services/Services.h"

#include <optional>

namespace Tarrowby {

class IIslandManager {
public:
    virtual ~IIslandManager() = default;
    // Null until the first world has been built.
    virtual AbstractWorld *CurrentIsland() const = 0;
};

// The world that the map shows, for code that may also run before there is one.
struct CurrentWorld {
    static AbstractWorld *Get() {
        const Norvex::ServiceRef<IIslandManager> islands;
        return islands ? islands->CurrentIsland() : nullptr;
    }
    // The WorldType of this world; nullopt if there is none.
    static std::optional<int32_t> Type() {
        const AbstractWorld *world = Get();
        return world ? std::optional(world->Type()) : std::nullopt;
    }
};

}

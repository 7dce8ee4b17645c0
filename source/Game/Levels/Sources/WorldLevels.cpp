#include "Game/Levels/Sources/WorldLevels.h"

#include "Game/Map/Worlds/IIslandManager.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Looks below the current world, not below the manager of worlds: after a rebuild, the manager still has the old world,
// too, for a frame.
WorldLevels *WorldLevels::Current() {
    const AbstractWorld *world = CurrentWorld::Get();
    return world ? world->GetComponentInChildren<WorldLevels>(true) : nullptr;
}

std::optional<LevelHeaderData> LevelHeaderDataUtil::GetLevelHeaderData(int32_t level) {
    const WorldLevels *levels = WorldLevels::Current();
    if (!levels || !levels->LevelHeaderDataCache().contains(level))
        return std::nullopt;
    return levels->LevelHeaderDataCache().at(level);
}

void WorldLevels::Describe(TypeDescription<WorldLevels> type) { type.Base<Component>().Abstract(); }
DESCRIBED_TYPE(WorldLevels, "Tarrowby.WorldLevels")

}

#pragma once

#include "Game/Levels/Sources/LevelHeaderData.h"
#include "Hostside/Scene/Component.h"

#include <map>
#include <vector>

namespace Tarrowby {

class LevelDefinition;

// Where a world takes its levels from. It holds the next one ready, so that playing needs no loading.
class WorldLevels : public Component {
public:
    using HeaderCallback = Delegate<void(int32_t level, int32_t difficultyIndicator)>;

    // The levels of the world that is shown, or null.
    static WorldLevels *Current();

    virtual Routine LoadLevel(int32_t unlockedLevelId) = 0;
    virtual bool HasLoadedLevelDefinition() const = 0;
    virtual LevelDefinition *GetLevelDefinition(int32_t levelId) const = 0;

    // The data of levels, by their numbers.
    virtual const std::map<int32_t, LevelHeaderData> &LevelHeaderDataCache() const = 0;
    // Calls back for each level as soon as it is in the cache; never for one that can't be loaded.
    virtual void LoadLevelsForHeaderData(const std::vector<int32_t> &levels, const HeaderCallback &callback) = 0;

    static void Describe(TypeDescription<WorldLevels> type);
};

}

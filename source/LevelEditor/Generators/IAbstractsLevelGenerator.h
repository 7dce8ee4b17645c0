#pragma once

#include "Engine/UI/Desktop/DesktopTabs.h"

namespace MatchGame {
class AbstractLevelDefinition;
}

namespace LevelEditor {

// Generates a family of levels from one level, for the button beside its board.
class IAbstractsLevelGenerator : public Norvex::IWorksUnseen {
public:
    // Asks the user before it removes levels that were generated earlier. `level` must have been saved.
    virtual void GenerateLevels(const MatchGame::AbstractLevelDefinition &level) = 0;
};

}

#pragma once

#include "Engine/UI/Desktop/DesktopTabs.h"

namespace MatchGame {
class AbstractLevelDefinition;
}

namespace LevelEditor {

// Generates a family of levels from one level, for the button beside its board.
class IAbstractsLevelGenerator : public Norvex::IWorksUnseen {
public:
    // The level must be saved. Asks the user before it empties a folder with an earlier family.
    virtual void GenerateLevels(const MatchGame::AbstractLevelDefinition &level) = 0;
};

}

#pragma once

#include "Engine/UI/Desktop/DesktopTabs.h"

namespace MatchGame {
class AbstractLevelDefinition;
}

namespace LevelEditor {

// Makes a family of levels of one, for the button beside its board.
class IAbstractsLevelGenerator : public Norvex::IWorksUnseen {
public:
    // Of a level that a file has. It asks before it empties a folder with an earlier family.
    virtual void GenerateLevels(const MatchGame::AbstractLevelDefinition &level) = 0;
};

}

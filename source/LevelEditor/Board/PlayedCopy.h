#pragma once

#include "LevelEditor/Files/EditedFile.h"
#include "MatchGame/Levels/LevelDefinition.h"

namespace LevelEditor {

// An edited level, or board of its own, as a save would write it now. Nobody changes it, so it can be played whatever
// becomes of the other copies.
class PlayedCopy {
public:
    // One that can't be read throws an error with the reason.
    explicit PlayedCopy(const EditedFile &file);

    // None for a board of its own.
    const MatchGame::AbstractLevelDefinition *Level() const;
    const MatchGame::BoardStateDefinition &Board() const { return *board; }

private:
    AssetLoader::Draft draft;
    Ref<DataAsset> main;
    Ref<MatchGame::BoardStateDefinition> board;
};

}

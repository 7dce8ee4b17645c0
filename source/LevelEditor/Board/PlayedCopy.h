#pragma once

#include "LevelEditor/Files/EditedFile.h"
#include "MatchGame/Levels/LevelDefinition.h"

namespace LevelEditor {

// A copy of an edited level or board, as a save would write it now. It never changes, so it can be played whatever
// becomes of the original.
class PlayedCopy {
public:
    // Throws an error with the reason if the copy can't be read.
    explicit PlayedCopy(const EditedFile &file);

    // Null if the file has only a board.
    const MatchGame::AbstractLevelDefinition *Level() const;
    const MatchGame::BoardStateDefinition &Board() const { return *board; }

private:
    AssetLoader::Draft draft;
    Ref<DataAsset> main;
    Ref<MatchGame::BoardStateDefinition> board;
};

}

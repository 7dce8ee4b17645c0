#pragma once

#include "LevelEditor/Board/BoardModelEditor.h"
#include "MatchGame/Simulator/BoardServices.h"

#include <functional>

namespace LevelEditor {

// A live copy of a start position, on which tools move and replace blocks. The start position itself only changes at
// Keep(). Works without a running game.
class WorkingBoard {
public:
    using BlockModel = MatchGame::BlockModel;
    using BoardModel = MatchGame::BoardModel;
    using Spawners = std::vector<const MatchGame::BlockModelFactoryDefinition *>;

    WorkingBoard(MatchGame::BoardStateDefinition &state, PexlarConfigBoardInspector &config);

    BoardModelEditor &Editor() { return *editor; }
    BoardModel &Board() { return *board; }
    void Keep() { state.boardModel = editor->Store(); }

    // Replaces all that stands on the block's cells. False, without a change, if the block doesn't fit.
    bool Place(const Vector3Int &cubeKey, BlockModel &block);

    // Callbacks for Rearrange, which moves everything to new cells on a board of newSize. NewCell gets a block's
    // north-west corner and its size minus 1, and returns the new north-west corner. NewBlock may replace a block.
    using NewCell = std::function<Vector2Int(const Vector2Int &cell, const Vector2Int &pieceDelta)>;
    using NewBlock = std::function<BlockModel &(BlockModel &block)>;
    void Rearrange(const Vector2Int &newSize, const NewCell &newCell, const NewBlock &newBlock);

    // Takes all spawners off their tiles: column by column, from the bottom up.
    Spawners TakeSpawners();
    // Puts one spawner on the highest tile of each column. If there are too few, the first one is used again.
    void PlaceSpawners(const Spawners &spawners);

private:
    MatchGame::BoardStateDefinition &state;
    std::unique_ptr<MatchGame::BoardServices> services;
    std::unique_ptr<BoardModel> board;
    std::optional<BoardModelEditor> editor;
};

}

#pragma once

#include "LevelEditor/Board/BoardModelEditor.h"
#include "MatchGame/Simulator/BoardServices.h"

#include <functional>

namespace LevelEditor {

// The start position of a board as a live one with all its layers, for tools that make levels of others. It needs no
// running game. The start position changes only with Keep, and has the letters that it had.
class WorkingBoard {
public:
    using BlockModel = MatchGame::BlockModel;
    using BoardModel = MatchGame::BoardModel;
    using Spawners = std::vector<const MatchGame::BlockModelFactoryDefinition *>;

    WorkingBoard(MatchGame::BoardStateDefinition &state, PexlarConfigBoardInspector &config);

    BoardModelEditor &Editor() { return *editor; }
    BoardModel &Board() { return *board; }
    void Keep() { state.boardModel = editor->Store(); }

    // Takes the place of all that stands on its cells. False, and nothing has changed, where it doesn't fit.
    bool Place(const Vector3Int &cubeKey, BlockModel &block);

    // Everything goes somewhere else, on a board of another size. The cell of a block is its north-west corner, and
    // comes with how many more columns and rows it covers. Blocks may turn into others on the way.
    using NewCell = std::function<Vector2Int(const Vector2Int &cell, const Vector2Int &pieceDelta)>;
    using NewBlock = std::function<BlockModel &(BlockModel &block)>;
    void Rearrange(const Vector2Int &newSize, const NewCell &newCell, const NewBlock &newBlock);

    // Column by column, from the bottom up. Tiles have none then.
    Spawners TakeSpawners();
    // One for the highest tile of each column. Where there are too few, the first one serves again.
    void PlaceSpawners(const Spawners &spawners);

private:
    MatchGame::BoardStateDefinition &state;
    std::unique_ptr<MatchGame::BoardServices> services;
    std::unique_ptr<BoardModel> board;
    std::optional<BoardModelEditor> editor;
};

}

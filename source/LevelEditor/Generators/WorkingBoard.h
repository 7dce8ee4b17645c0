#pragma once

#include "LevelEditor/Board/BoardModelEditor.h"
#include "MatchGame/Simulator/BoardServices.h"

#include <functional>

namespace LevelEditor {

// The start position of a board as a live board with all its layers, for tools that make levels from others. It needs
// no running game. Only Keep() changes the start position; the letters that stand for its blocks stay the same.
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

    // Moves everything to new cells on a board of another size. NewCell gets a block's north-west corner, and how many
    // more columns and rows it covers. NewBlock may replace a block.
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

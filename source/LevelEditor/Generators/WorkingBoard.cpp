/*
 * Holds a board in memory for tools that change it. The constructor builds the board from a stored
 * state and puts an editor on top. Place sets one block, Rearrange moves everything to new keys,
 * and TakeSpawners and PlaceSpawners frame changes that could cost tiles their spawners.
 */
#include "LevelEditor/Generators/WorkingBoard.h"

#include "Engine/Services/Launch/RootProjectContext.h"
#include "LevelEditor/MoveAI/QuietBoardServices.h"
#include "MatchGame/Levels/BaseBoardServices.h"

#include <algorithm>

namespace LevelEditor {

using namespace MatchGame;

static std::unique_ptr<BoardServices> ServicesForTools() {
    // Without a running game there are no board services to build on, so they are made from the files.
    std::optional<BaseBoardServices> base;
    if (!Norvex::RootProjectContext::Instance())
        base.emplace(false);
    return std::make_unique<QuietBoardServices>(base ? *base : BoardServices::Current(), nullptr, false);
}

// The greater depth wins, so stored layers beyond those of the config aren't cut off: a
// MaxBoardDepth of 2 and a stored depth of 5 give 5.
WorkingBoard::WorkingBoard(BoardStateDefinition &state, PexlarConfigBoardInspector &config)
    : state(state), services(ServicesForTools()),
      board(BoardDrawing(state, services.get())
                .CreateBoardModel(std::max(config.MaxBoardDepth() + 1, state.boardModel.Size().z))) {
    editor.emplace(*board, state, config, services.get());
}

bool WorkingBoard::Place(const Vector3Int &cubeKey, BlockModel &block) {
    if (!board->HasKey(cubeKey) || !BoardModelEditor::IsValidPlacement(cubeKey, block, *board))
        return false;
    // The key of a block is its top left cell. A block of 2 by 2 at (3, 5) clears (3, 5), (4, 5),
    // (3, 4) and (4, 4). The new block is set afterwards, or it would be cleared as well.
    for (const Vector2Int &offset : GridCells(block.GridSize())) {
        const Vector3Int cell = cubeKey + Vector3Int(offset.x, -offset.y);
        if (board->HasBlockModel(cell))
            board->SetBlockModel(cell, nullptr);
    }
    board->SetBlockModel(cubeKey, &block);
    return true;
}

void WorkingBoard::Rearrange(const Vector2Int &newSize, const NewCell &newCell, const NewBlock &newBlock) {
    // Tiles and blocks are stored with their new keys before the board is cleared and resized, as
    // they can't be read from it afterwards.
    std::vector<std::pair<Vector2Int, TileData>> tiles;
    for (const TileModel &tile : board->Tiles())
        tiles.emplace_back(newCell(tile.gridKey, Vector2Int::Zero), BoardDrawing::WholeOf(tile));
    Blocks present;
    board->ForEachBlock([&](BlockModel &block) { present.push_back(&block); });
    std::vector<std::pair<Vector3Int, StoredBlock>> blocks;
    for (BlockModel *const block : present) {
        const Vector3Int cubeKey(newCell(block->GridKey(), block->GridSize() - Vector2Int::One), block->Depth());
        blocks.emplace_back(cubeKey, BoardDrawing::WholeOf(*board, newBlock(*block)));
    }

    const Vector2Int size = board->GridSize();
    for (const Vector2Int &gridKey : GridCells(size))
        editor->ClearAllBlocks(gridKey.x, gridKey.y);
    if (newSize != size)
        editor->Resize(newSize - size, false, Vector2Int::One, newSize);
    for (const auto &[gridKey, tile] : tiles)
        editor->SetTileModel(board->TryGetTileModel(gridKey), &tile);
    for (const auto &[cubeKey, block] : blocks)
        Place(cubeKey, block.blockDefinition->CreateModel(block, *board));
}

WorkingBoard::Spawners WorkingBoard::TakeSpawners() {
    Spawners spawners;
    for (TileModel &tile : board->Tiles()) {
        if (const auto *const spawner = std::exchange(tile.spawnerFactory, nullptr))
            spawners.push_back(spawner);
    }
    return spawners;
}

// Serves the columns from left to right, each at its highest tile that isn't empty. Spawners A and
// B on four columns give A, B, A, A; with no spawners, each column gets the colour factory of the
// board. Surplus spawners are dropped, and a column of empty tiles uses up none.
void WorkingBoard::PlaceSpawners(const Spawners &spawners) {
    const auto *const fallback = spawners.empty() ? board->ColorFactoryDefinition() : spawners.front();
    size_t next = 0;
    const Vector2Int size = board->GridSize();
    for (int32_t x = 0; x < size.x; x++) {
        for (int32_t y = size.y; y-- > 0;) {
            TileModel &tile = board->GetTileModel({x, y});
            if (tile.isEmpty)
                continue;
            tile.spawnerFactory = next < spawners.size() ? spawners[next++] : fallback;
            break;
        }
    }
}

}

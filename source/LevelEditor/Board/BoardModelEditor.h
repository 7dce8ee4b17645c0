#pragma once

#include "LevelEditor/Board/BoardDrawing.h"
#include "LevelEditor/Board/GridCellInfo.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"

namespace LevelEditor {

// Changes a board the way designers do: places and removes blocks, modifiers, tiles and spawners, and resizes it.
// Positions and results are those of the cell record. It never saves, redraws or shows a message.
//
// A block that covers several cells stands in its north-west corner: it reaches to higher columns and lower rows.
class BoardModelEditor {
public:
    using BoardModel = MatchGame::BoardModel;
    using BlockModel = MatchGame::BlockModel;
    using TileModel = MatchGame::TileModel;
    using TileData = MatchGame::TileData;

    // The board is the state's own as a live one. Both must outlive this.
    BoardModelEditor(BoardModel &board, const MatchGame::BoardStateDefinition &state,
                     PexlarConfigBoardInspector &boardInspectorConfig,
                     const MatchGame::BoardServices *services = nullptr);

    BoardModel &Board() const { return board; }
    // What changes are counted from.
    const MatchGame::StoredBoard &Original() const { return drawing.Original(); }
    // The start position that it is now.
    MatchGame::StoredBoard Store() { return drawing.Draw(board); }
    // Becomes a start position that this has given. It must be as large as the board.
    void Restore(const MatchGame::StoredBoard &stored);

    // With a shift the columns and rows come and go at the left and at the bottom. Views and mechanics of the board
    // know its old size, and must be made anew.
    PexlarError Resize(const Vector2Int &delta, bool doShift, const Vector2Int &minSize, const Vector2Int &maxSize) {
        return Resize(Vector3Int(delta), doShift, minSize, maxSize);
    }
    PexlarError Resize(const Vector3Int &delta, bool doShift, const Vector2Int &minSize, const Vector2Int &maxSize);

    PexlarError PlaceBoardElement(const GridCellInfo &cell);
    PexlarError RemoveBoardElement(const GridCellInfo &cell);
    // Layer 0 is the tile with all that stands on it, 1 only its spawner.
    void RemoveTile(const Vector2Int &gridKey, int32_t layerType, PexlarError &result);
    void RemoveBlockModel(int32_t layer, const Vector2Int &gridKey, PexlarError &result);
    // Without a source the target only ceases to be a hole.
    bool SetTileModel(TileModel *target, const TileData *source);
    void PasteBoardElements(const CopyPasteInfo &copied);
    void ClearAllBlocks(int32_t x, int32_t y);

    // Puts each tile where it says that it belongs. True where one wasn't there.
    bool SyncTileGridOrderWithData();

    // Cells, not blocks. Without an info it counts all blocks of the default layer.
    static int32_t GetNumBlocksOnBoard(const BoardModel &board, const BlockDefInfo *info = nullptr,
                                       std::string_view primaryVariantName = {});
    static bool IsValidPlacement(const Vector3Int &destination, const BlockModel &block, const BoardModel &board);

private:
    void CopyFrom(const BoardModel &source);

    using CellAction = void (BoardModelEditor::*)(int32_t x, int32_t y, int32_t z);
    void ForEachCellPosDo(const Vector3Int &destination, const BlockModel &block, CellAction action);
    void EnsureTileExists(int32_t x, int32_t y, int32_t z);
    void ClearPointersAndExistingBlocks(int32_t x, int32_t y, int32_t z);

    void PlaceBlock(const GridCellInfo &cell, PexlarError &result);
    void PlaceModifiers(const GridCellInfo &cell, PexlarError &result);
    BlockModel &CreateBlock(const GridCellInfo &cell, BlockModel *present);
    // Takes the place of all that stands on its cells.
    void Put(const Vector3Int &destination, BlockModel &block);
    void Set(const Vector3Int &cubeKey, BlockModel &block);
    void ResetTransientProperties(const Vector2Int &gridKey);
    BlockModel *BlockAt(const Vector2Int &gridKey, int32_t layer) const {
        return board.TryGetBlockModel(Vector3Int(gridKey, layer));
    }

    BoardModel &board;
    PexlarConfigBoardInspector &boardInspectorConfig;
    BoardDrawing drawing;
};

}

#pragma once

#include "LevelEditor/Board/BoardDrawing.h"
#include "LevelEditor/Board/GridCellInfo.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"

namespace LevelEditor {

// Edits a board: its blocks, modifiers, tiles, spawners and size. Never saves, redraws or shows a message.
//
// A block that covers several cells stands in its north-west corner: it reaches to higher columns and lower rows.
class BoardModelEditor {
public:
    using BoardModel = MatchGame::BoardModel;
    using BlockModel = MatchGame::BlockModel;
    using TileModel = MatchGame::TileModel;
    using TileData = MatchGame::TileData;

    // The board must be the live board of this state. Both must outlive this object.
    BoardModelEditor(BoardModel &board, const MatchGame::BoardStateDefinition &state,
                     PexlarConfigBoardInspector &boardInspectorConfig,
                     const MatchGame::BoardServices *services = nullptr);

    BoardModel &Board() const { return board; }
    // The start position that changes are compared with.
    const MatchGame::StoredBoard &Original() const { return drawing.Original(); }
    // Returns the edited board as a start position.
    MatchGame::StoredBoard Store() { return drawing.Draw(board); }
    // Replaces the board's content by a start position of the same size.
    void Restore(const MatchGame::StoredBoard &stored);

    // With doShift columns and rows are added or removed at the left and at the bottom. Views and mechanics keep the
    // old size, so they must be created again afterwards.
    PexlarError Resize(const Vector2Int &delta, bool doShift, const Vector2Int &minSize, const Vector2Int &maxSize) {
        return Resize(Vector3Int(delta), doShift, minSize, maxSize);
    }
    PexlarError Resize(const Vector3Int &delta, bool doShift, const Vector2Int &minSize, const Vector2Int &maxSize);

    PexlarError PlaceBoardElement(const GridCellInfo &cell);
    PexlarError RemoveBoardElement(const GridCellInfo &cell);
    // Removes the tile with all that stands on it (layerType 0), or only its spawner (layerType 1).
    void RemoveTile(const Vector2Int &gridKey, int32_t layerType, PexlarError &result);
    void RemoveBlockModel(int32_t layer, const Vector2Int &gridKey, PexlarError &result);
    // Gives the target the source's settings. Without a source the target only stops being a hole.
    bool SetTileModel(TileModel *target, const TileData *source);
    void PasteBoardElements(const CopyPasteInfo &copied);
    void ClearAllBlocks(int32_t x, int32_t y);

    // Sorts the tiles by their grid keys. Returns whether any tile was at a wrong index.
    bool SyncTileGridOrderWithData();

    // Returns how many cells the blocks of this kind cover; without info, how many cells of the default layer are
    // filled.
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
    // Replaces all that stands on the block's cells.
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

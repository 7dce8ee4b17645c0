/*
 * Applies a designer's edits to a live board. Placing, pasting and removing look up the cell's
 * tile or block, check that the change fits, and change the board through a few small helpers. A
 * failed edit is reported as an error type in the returned PexlarError, except that a paste skips
 * what doesn't fit. Resizing and restoring build a whole new model with the drawing and copy it
 * into the same board object, so references to that board stay valid. A block must be complete
 * before it is put on the board, because its size decides which cells are cleared.
 */
#include "LevelEditor/Board/BoardModelEditor.h"

#include "LevelEditor/Workbench/KeysAndPointer.h"

#include <algorithm>
#include <array>

namespace LevelEditor {

using namespace MatchGame;
using enum PexlarError::ErrorType;
using Context = PexlarError::ErrorContext;
using CellType = GridCellInfo::ECellType;

BoardModelEditor::BoardModelEditor(BoardModel &board, const BoardStateDefinition &state,
                                   PexlarConfigBoardInspector &config, const BoardServices *services)
    : board(board), boardInspectorConfig(config), drawing(state, services) {}

// --- The size ---

PexlarError BoardModelEditor::Resize(const Vector3Int &delta, bool doShift, const Vector2Int &minSize,
                                     const Vector2Int &maxSize) {
    if (delta == Vector3Int::Zero)
        return {Context::BoardResize, NoDelta};
    const Vector3Int size = board.Size() + delta;
    // Only columns and rows have limits; a change in the number of layers is passed on unchecked.
    if (size.x < minSize.x || size.y < minSize.y || size.x > maxSize.x || size.y > maxSize.y)
        return {Context::BoardResize, GridSizeOutOfRange};
    // The drawing takes over the current board in its new size first, and the board is then
    // rebuilt from it with the new number of layers.
    drawing.Resize(board, delta, doShift);
    CopyFrom(*drawing.CreateBoardModel(size.z));
    return Context::BoardResize;
}

void BoardModelEditor::Restore(const StoredBoard &stored) {
    // The number of layers is taken from the live board, not from the stored one.
    CopyFrom(*drawing.CreateBoardModel(stored, board.Size().z));
}

// Puts the live board's own simulator back after the copy, so that the board doesn't end up with
// the simulator pointer of the source, which is only a temporary model.
void BoardModelEditor::CopyFrom(const BoardModel &source) {
    Simulator *const simulator = board.simulator;
    board.CopyFrom(source);
    board.simulator = simulator;
}

// --- Cells ---

bool BoardModelEditor::IsValidPlacement(const Vector3Int &destination, const BlockModel &block,
                                        const BoardModel &board) {
    // Checks only the far corner: a block of 2x3 cells at (4, 5) needs (5, 3) on the board. A
    // block of one cell passes without a look at the board, so callers must check the destination
    // itself with HasKey.
    const Vector2Int size = block.GridSize();
    return size == Vector2Int::One || board.HasKey(destination + Vector3Int(size.x - 1, 1 - size.y));
}

// Columns count up and rows count down from the destination: a 2x2 block at (4, 5) covers columns
// 4 and 5 in rows 5 and 4. The layer stays the same.
void BoardModelEditor::ForEachCellPosDo(const Vector3Int &destination, const BlockModel &block, CellAction action) {
    for (const Vector2Int &offset : GridCells(block.GridSize()))
        (this->*action)(destination.x + offset.x, destination.y - offset.y, destination.z);
}

// Turns a hole into a tile, so that a block never stands on a hole after Put. The layer is unused,
// but the signature must match CellAction.
void BoardModelEditor::EnsureTileExists(int32_t x, int32_t y, int32_t) {
    if (TileModel *const tile = board.TryGetTileModel({x, y}))
        tile->isEmpty = false;
}

void BoardModelEditor::ClearPointersAndExistingBlocks(int32_t x, int32_t y, int32_t z) {
    if (BlockAt({x, y}, z))
        board.SetBlockModel({x, y, z}, nullptr);
}

void BoardModelEditor::ClearAllBlocks(int32_t x, int32_t y) {
    for (int32_t z = 0; z < board.Size().z; z++)
        ClearPointersAndExistingBlocks(x, y, z);
}

void BoardModelEditor::ResetTransientProperties(const Vector2Int &gridKey) {
    if (TileModel *const tile = board.TryGetTileModel(gridKey))
        tile->ResetTransientProperties();
}

// --- Placing ---

PexlarError BoardModelEditor::PlaceBoardElement(const GridCellInfo &cell) {
    PexlarError result(Context::AddElement);
    // One of the two positions is enough; GridPosForEdit chooses between them.
    if (!cell.gridPos && !cell.logicalGridPos)
        return {Context::AddElement, InvalidPosition};
    const Vector2Int gridKey = cell.GridPosForEdit();
    TileModel *const tile = board.TryGetTileModel(gridKey);
    ResetTransientProperties(gridKey);
    if (cell.cellTypePlacement == CellType::Tile) {
        // The selected tile may be null. The cell then just stops being a hole and keeps its other
        // settings.
        if (!SetTileModel(tile, cell.selectedTileModel.get()))
            result.errorType = NoTileExists;
    } else if (cell.cellTypePlacement != CellType::Invalid) {
        // Block data without a definition or without variants is taken as a set of modifiers for
        // the blocks that are already there.
        if (!tile)
            result.errorType = NoTileExists;
        else if (cell.selectedBlockData->blockDefinition && !cell.selectedBlockData->variants.empty())
            PlaceBlock(cell, result);
        else
            PlaceModifiers(cell, result);
    }
    return result;
}

void BoardModelEditor::PlaceBlock(const GridCellInfo &cell, PexlarError &result) {
    // The layer comes from the block's definition, not from the cell that was clicked.
    const int32_t layer = cell.selectedBlockData->blockDefinition->DefaultDepth();
    const Vector3Int destination(cell.GridPosForEdit(), layer);
    // The new block is created before the check, as its size is needed for it, and before Put
    // clears the present block, from which it may take modifiers.
    BlockModel &block = CreateBlock(cell, BlockAt(destination.XY(), layer));
    if (!board.HasKey(destination) || !IsValidPlacement(destination, block, board))
        result.errorType = GridSizeOutOfRange;
    else
        Put(destination, block);
}

// Makes the block but doesn't place it. An update in place copies the present block and exchanges
// only its variants and data fields. Otherwise a new block is made from the selection.
BlockModel &BoardModelEditor::CreateBlock(const GridCellInfo &cell, BlockModel *present) {
    const BlockData &data = *cell.selectedBlockData;
    if (!cell.tryBlockInPlaceUpdate || !present) {
        BlockModel &block = data.blockDefinition->CreateModel(data, board);
        constexpr std::array alt{KeyCode::LeftAlt, KeyCode::RightAlt};
        // The new block inherits the modifiers of the one it replaces, unless an Alt key is held
        // down.
        if (present && !PexlarUtils::GetAnyKeyStillDown(alt)) {
            for (const ModifierData &modifier : board.Store(*present).modifiers)
                block.AddModifier(*modifier.modifierDefinition, modifier);
        }
        return block;
    }
    BlockModel &block = board.CreateBlock(*present);
    block.key = present->key;
    block.variants.clear();
    block.dataFields.clear();
    for (const BlockVariantData &variant : data.variants) {
        // A variant without a definition of its own is looked up by its index in the selected
        // block's definition. If that finds nothing, the variant is left out.
        const VariantDefinition *const definition = variant.variantDefinition
                                                        ? variant.variantDefinition.Get()
                                                        : data.blockDefinition->TryGetVariant(variant.variantIndex);
        if (definition)
            block.AddVariant(*definition, variant);
    }
    for (const BlockDataField &field : data.dataFields)
        block.AddDataField(field.key, field.value);
    return block;
}

// Clears all covered cells first, since a larger block can overlap several old ones. Only the
// block's own layer is cleared. The caller must have checked that the block fits.
void BoardModelEditor::Put(const Vector3Int &destination, BlockModel &block) {
    ForEachCellPosDo(destination, block, &BoardModelEditor::ClearPointersAndExistingBlocks);
    Set(destination, block);
    ForEachCellPosDo(destination, block, &BoardModelEditor::EnsureTileExists);
}

// Places the block. If a mechanic at once puts random content into it, as in a game, that is removed again.
void BoardModelEditor::Set(const Vector3Int &cubeKey, BlockModel &block) {
    // Must be read before the block is placed. A block that already has content keeps it.
    const bool isFilled = !block.GetContainedBlocks().empty();
    board.SetBlockModel(cubeKey, &block);
    if (!isFilled)
        block.ClearContainedBlocks();
}

void BoardModelEditor::PlaceModifiers(const GridCellInfo &cell, PexlarError &result) {
    if (cell.selectedBlockData->modifiers.empty())
        result.errorType = InvalidPickedObject;
    for (const ModifierData &modifier : cell.selectedBlockData->modifiers) {
        // The modifier's info tells on which layer its block stands, so modifiers of one selection
        // can go to different blocks of the cell.
        const ModifierDefInfo *const info = boardInspectorConfig.FindModifierDefInfo(modifier.modifierDefinition.Get());
        BlockModel *const block = info ? BlockAt(cell.GridPosForEdit(), info->objectLayer) : nullptr;
        // Stops at the first modifier that finds no block. Those before it stay on their blocks,
        // and those after it aren't tried.
        if (!block) {
            result.errorType = InvalidPickedObject;
            return;
        }
        block->AddModifier(*modifier.modifierDefinition, modifier);
        // Places the block again, as the board also indexes blocks by their modifiers.
        Set(block->cubeKey, *block);
    }
}

bool BoardModelEditor::SetTileModel(TileModel *target, const TileData *source) {
    if (!target)
        return false;
    target->isEmpty = false;
    if (!source)
        return true;
    // Copies only the part that both types share. The spawner and the metadata are held
    // differently in a live tile, so they are set one by one below.
    static_cast<TileSettings &>(*target) = *source;
    target->spawnerFactory = source->spawnerFactory.Get();
    target->metaData.clear();
    for (const TileMetaData &metaData : source->metaData) {
        if (!metaData.id)
            continue;
        TileModel::MetaData &added = target->metaData.Add();
        added.id = metaData.id.Get();
        added.values.Assign(metaData.values);
    }
    // True only if the copied settings made the tile a hole, as the flag was cleared above. A hole
    // can't keep its blocks.
    if (target->isEmpty)
        ClearAllBlocks(target->gridKey.x, target->gridKey.y);
    return true;
}

void BoardModelEditor::PasteBoardElements(const CopyPasteInfo &copied) {
    // Each target cell is emptied on all layers, even if nothing from the list fits there.
    for (const Vector2Int &gridKey : copied.pasteGridPos) {
        ClearAllBlocks(gridKey.x, gridKey.y);
        for (const XRayListElementInfo &entry : copied.blockList) {
            if (const auto *const stored = entry.GetElement<StoredBlock>()) {
                ResetTransientProperties(gridKey);
                BlockModel &block = stored->blockDefinition->CreateModel(*stored, board);
                const Vector3Int destination(gridKey, entry.LayerNum);
                // A block that would reach over the edge is skipped without an error, and the rest
                // is still pasted.
                if (board.HasKey(destination) && IsValidPlacement(destination, block, board))
                    Put(destination, block);
            } else if (const auto *const tile = entry.GetElement<TileData>()) {
                ResetTransientProperties(gridKey);
                // A tile that gets blocks from another one needs no spawner.
                const Vector2Int upstream =
                    gridKey + Directions::GetVector(Directions::GetOpposite(tile->spawnerDirection));
                const TileModel *const before = board.TryGetTileModel(upstream);
                // A copy, so that a spawner dropped for one target cell is still there for the
                // next.
                TileData pasted = *tile;
                if (before && !before->isEmpty)
                    pasted.spawnerFactory = nullptr;
                SetTileModel(board.TryGetTileModel(gridKey), &pasted);
            }
        }
    }
}

// --- Removing ---

PexlarError BoardModelEditor::RemoveBoardElement(const GridCellInfo &cell) {
    PexlarError result(Context::RemoveElement);
    const Vector2Int gridKey = cell.GridPosForEdit();
    // For a tile, layerType chooses between the tile and its spawner; for blocks and modifiers it
    // is the layer of the block.
    if (cell.cellTypeRemoval == CellType::Tile)
        RemoveTile(gridKey, cell.layerType, result);
    else if (cell.cellTypeRemoval == CellType::Block)
        RemoveBlockModel(cell.layerType, gridKey, result);
    if (cell.cellTypeRemoval != CellType::Modifier)
        return result;

    BlockModel *const block = BlockAt(gridKey, cell.layerType);
    if (!block)
        return {Context::RemoveElement, NoObjectExists};
    const std::vector<ModifierData> &chosen = cell.selectedBlockData->modifiers;
    // With no modifier chosen, all of them are removed.
    if (chosen.empty())
        block->modifiers.clear();
    for (const ModifierData &modifier : chosen) {
        // A scratch block that is never placed. Adding the modifier to it gives the form in which
        // a block holds modifiers, which can be compared with the present ones.
        BlockModel &like = board.CreateBlock();
        const ModifierVariant &wanted = like.AddModifier(*modifier.modifierDefinition, modifier);
        // Runs backwards, so that erasing one doesn't shift those still to be checked. Duplicates
        // are all removed.
        for (size_t i = block->modifiers.size(); i-- > 0;) {
            const ModifierVariant &present = block->modifiers[i];
            if (present.name == wanted.name && present.variant.EqualsVariant(wanted.variant))
                block->modifiers.erase(block->modifiers.begin() + i);
        }
    }
    block->ResetCachedProperties();
    // Placed again even if nothing matched, so that the board's index by modifiers follows the
    // change.
    Set(block->cubeKey, *block);
    return result;
}

void BoardModelEditor::RemoveTile(const Vector2Int &gridKey, int32_t layerType, PexlarError &result) {
    constexpr int32_t tileLayer = 0, spawnerLayer = 1;
    TileModel *const tile = board.TryGetTileModel(gridKey);
    // A hole counts as a missing tile only when the tile itself is to be removed. The exchange
    // below takes the spawner away and reports an error if there was none.
    if (!tile || (layerType == tileLayer && tile->isEmpty))
        result.errorType = NoTileExists;
    else if (layerType == spawnerLayer && !std::exchange(tile->spawnerFactory, nullptr))
        result.errorType = NoObjectExists;
    else if (layerType == tileLayer) {
        ClearAllBlocks(gridKey.x, gridKey.y);
        tile->isEmpty = true;
        tile->spawnerFactory = nullptr;
        tile->ResetTransientProperties();
    }
}

void BoardModelEditor::RemoveBlockModel(int32_t layer, const Vector2Int &gridKey, PexlarError &result) {
    if (!BlockAt(gridKey, layer)) {
        result.errorType = NoObjectExists;
        return;
    }
    // Reached only if there is a block to remove, so a failed removal leaves the tile as it was.
    ResetTransientProperties(gridKey);
    board.SetBlockModel(Vector3Int(gridKey, layer), nullptr);
}

// --- The order of tiles ---

bool BoardModelEditor::SyncTileGridOrderWithData() {
    const std::span<TileModel> tiles = board.Tiles();
    const int32_t height = board.Size().y;
    // Tiles are stored column by column: with a height of 5, index 13 is column 2, row 3.
    const auto placeOf = [&](const TileModel &tile) {
        const auto index = int32_t(&tile - tiles.data());
        return Vector2Int(index / height, index % height);
    };
    if (std::ranges::all_of(tiles, [&](const TileModel &tile) { return tile.gridKey == placeOf(tile); }))
        return false;
    // Works in two passes, as writing a tile straight to its place would overwrite one not yet
    // read. The first notes each tile's data under its old key, resets the tile and gives it the
    // key of its index. The second writes the data back by key. If two tiles had the same key, the
    // later one wins.
    std::vector<std::pair<Vector2Int, TileData>> known;
    for (TileModel &tile : tiles) {
        known.emplace_back(tile.gridKey, BoardDrawing::WholeOf(tile));
        const TileData plain;
        SetTileModel(&tile, &plain);
        tile.gridKey = placeOf(tile);
    }
    for (const auto &[gridKey, data] : known)
        SetTileModel(board.TryGetTileModel(gridKey), &data);
    return true;
}

// --- Counting ---

int32_t BoardModelEditor::GetNumBlocksOnBoard(const BoardModel &board, const BlockDefInfo *info,
                                              std::string_view primaryVariantName) {
    const PexlarConfigBoardInspector *const config = info ? nullptr : PexlarConfigBoardInspector::Current();
    // Without info the layer is the default depth of the current configuration, or 0 if there is
    // none.
    const int32_t layer = info ? info->LayerIndex() : config ? config->DefaultDepth() : 0;
    int32_t count = 0;
    for (const Vector2Int &gridKey : GridCells(board.GridSize())) {
        const BlockModel *const block = board.TryGetBlockModel(Vector3Int(gridKey, layer));
        // Info without a definition restricts only the layer, so any block on it counts.
        if (!block || (info && info->definition && block->name != info->definition->Id()))
            continue;
        const Variant *const variant = block->TryGetPrimaryVariant();
        // Matches a part of the name, so "Red" also counts "DarkRed". A block without a primary
        // variant counts only if no name is given.
        const bool isVariant = primaryVariantName.empty() ||
                               (variant && variant->name.Text().find(primaryVariantName) != std::string_view::npos);
        count += isVariant;
    }
    return count;
}

}

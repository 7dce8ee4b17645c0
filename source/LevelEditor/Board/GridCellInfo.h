#pragma once

#include "Hostside/Canvas/Image.h"
#include "MatchGame/Board/BoardModel.h"

#include <memory>
#include <optional>
#include <variant>

namespace LevelEditor {

class VariantsInspectorController;

// What the pointer is doing.
enum class BoardDragState : int32_t { None, Dragging, DragEnd };

// What one edit is about: where it happens, what is placed or removed, and the stroke that it is a part of. The
// palette's record is the brush; that of the x-ray stands for something on the board.
struct GridCellInfo {
    enum class ECellType : int32_t { Tile = 0, Block = 1, Modifier = 2, Invalid = -1 };

    ECellType cellTypePlacement = ECellType::Tile;
    ECellType cellTypeRemoval = ECellType::Tile;
    // Of the block that is removed. For tiles 0 is the tile, and 1 its spawner.
    int32_t layerType = 0;
    // None until the first click.
    std::optional<Vector2Int> gridPos;
    // Where the edit happens, if that is another cell.
    std::optional<Vector2Int> logicalGridPos;
    Vector2Int initialGridPos;
    Vector2Int initialDirVector;
    Vector2Int curDirVector;
    Vector2Int prevDirVector;
    BoardDragState dragState = BoardDragState::None;
    // The block on the cell is changed, and keeps its key and modifiers.
    bool tryBlockInPlaceUpdate = false;
    // Shared with inspectors and lists, which see each change.
    std::shared_ptr<MatchGame::BlockData> selectedBlockData = std::make_shared<MatchGame::BlockData>();
    std::shared_ptr<MatchGame::TileData> selectedTileModel;
    Ref<Image> blockElementImage;
    Ref<DataAsset> hostsideAsset;
    bool minimizeVariantInspector = false;
    Ref<VariantsInspectorController> variantInspector;

    bool EndDragOp() const { return dragState == BoardDragState::DragEnd; }
    Vector2Int GridPosForEdit() const { return logicalGridPos.value_or(gridPos.value_or(Vector2Int())); }
    void CacheSelectedBlockData();
    void RestoreCachedSelectedBlockData();
    // Whoever holds the data sees that it is empty.
    void ResetBlockElementData(bool resetDataFields);
    GridCellInfo Clone() const;

private:
    std::shared_ptr<MatchGame::BlockData> _cachedSelectedBlockData;
};

// One element of what stands on a cell: the tile, at layer -1, a block, or a modifier of the block before it.
struct XRayListElementInfo {
    using Element = std::variant<MatchGame::TileData, MatchGame::StoredBlock, MatchGame::ModifierData>;

    Element element;
    int32_t LayerNum = -1;
    // Copies of the cell have it too.
    bool EnableCopy = true;

    XRayListElementInfo() = default;
    explicit XRayListElementInfo(Element element, int32_t layer = -1) : element(std::move(element)), LayerNum(layer) {}

    bool IsModifier() const { return std::holds_alternative<MatchGame::ModifierData>(element); }
    // "2" for a block, "2M" for its modifiers, and "*" for the tile.
    std::string LayerText() const;
    std::string ElementName() const;
    void SetImage(Image &image) const;

    // None where it is something else.
    template <typename T>
    const T *GetElement() const {
        return std::get_if<T>(&element);
    }
};

// Copied elements, and the cells that get them.
struct CopyPasteInfo {
    std::vector<Vector2Int> pasteGridPos;
    std::vector<XRayListElementInfo> blockList;

    void Invalidate();
};

}

#pragma once

#include "Hostside/Canvas/Image.h"
#include "MatchGame/Board/BoardModel.h"

#include <memory>
#include <optional>
#include <variant>

namespace LevelEditor {

class VariantsInspectorController;

enum class BoardDragState : int32_t { None, Dragging, DragEnd };

// One edit of the board: where it happens, what it places or removes, and the drag that it belongs to. The palette has
// one as its brush, and BoardXRay one for the element selected there.
struct GridCellInfo {
    enum class ECellType : int32_t { Tile = 0, Block = 1, Modifier = 2, Invalid = -1 };

    ECellType cellTypePlacement = ECellType::Tile;
    ECellType cellTypeRemoval = ECellType::Tile;
    // The layer of the block that is removed or loses a modifier. If cellTypeRemoval is Tile: 0 for the whole tile, 1
    // for only its spawner.
    int32_t layerType = 0;
    // Empty until the first click.
    std::optional<Vector2Int> gridPos;
    // The cell to edit if that isn't the clicked one (gridPos).
    std::optional<Vector2Int> logicalGridPos;
    Vector2Int initialGridPos;
    Vector2Int initialDirVector;
    Vector2Int curDirVector;
    Vector2Int prevDirVector;
    BoardDragState dragState = BoardDragState::None;
    // Whether placing only changes the existing block on the cell, which then keeps its key and modifiers.
    bool tryBlockInPlaceUpdate = false;
    // Inspectors and lists share this data, so they see each change.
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
    // Clears the selected block and tile. Whoever shares the block's data sees it cleared, too.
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
    // Whether a copy of the cell includes the element.
    bool EnableCopy = true;

    XRayListElementInfo() = default;
    explicit XRayListElementInfo(Element element, int32_t layer = -1) : element(std::move(element)), LayerNum(layer) {}

    bool IsModifier() const { return std::holds_alternative<MatchGame::ModifierData>(element); }
    // Returns the layer's number for a block ("2"), the same with "M" for its modifiers ("2M"), and "*" for the tile.
    std::string LayerText() const;
    std::string ElementName() const;
    void SetImage(Image &image) const;

    // Null if the element is of another type.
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

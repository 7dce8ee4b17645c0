#pragma once

#include "MatchGame/Board/Cells.h"
#include "MatchGame/Presentation/Views/BlockView.h"

#include "Engine/UI/Views/View.h"
#include "Hostside/Drawing/SpriteMask.h"

#include <unordered_map>

namespace MatchGame {

class BorderView;
class LiquidView;
class TileView;

// The root of one board in the scene, with its blocks and tiles as children. Its origin is the centre of the bottom
// left cell; x goes to the right, y up. Higher layers and lower rows are in front, by a small step in depth each.
class BoardView : public Norvex::View {
public:
    // The dimensions are columns, rows and layers. If the prototype is null, the board has no tiles.
    static BoardView &Create(const BoardView *prototype, const Vector3Int &dimensions, Transform *parent = nullptr);

    const Vector3Int &Dimensions() const { return dimensions; }
    void SetDimensions(const Vector3Int &newDimensions) { dimensions = newDimensions; }
    // The size of a tile in the board's local space. It is taken from darkTile.
    Vector2 TileSize() const;
    // The size of a tile in the world, with the board's scale and rotation.
    Vector2 TileWorldSize() const;
    // The size of all cells together, in the board's local space.
    Vector2 Size() const;

    // The position in the board's local space. The z of `cell` is the layer in which it is drawn; tiles are at -1,
    // behind the first layer.
    Vector3 GetLocalPosition(const Vector3 &cell) const;
    Vector3 GetLocalPosition(const Vector3Int &cubeKey) const;
    Vector3 GetLocalPosition(const Vector2Int &gridKey, int depth) const {
        return GetLocalPosition(Vector3Int(gridKey, depth));
    }
    Vector3 GetCenterPosition(int depth) const;
    Vector3 GetWorldPosition(const Vector3Int &cubeKey) const {
        return GetTransform()->TransformPoint(GetLocalPosition(cubeKey));
    }
    Vector3 WorldCenterPosition() const { return GetTransform()->TransformPoint(GetCenterPosition(0)); }

    // The position is relative to the board's parent.
    void CenterAt(const Vector3 &position);
    // Moves the board this many tiles from its parent's origin.
    void PlaceAt(const Vector2Int &offset);
    void SetBlockPosition(BlockView &view, const Vector3Int &cubeKey);

    // One renderer for each piece of the border; null for a piece that has none.
    std::vector<Renderer *> BorderRenderers() const;

    // Changes the mask interaction of all blocks and tiles.
    void SetMaskInteraction(SpriteMaskInteraction interaction);

    // By block key. Only the board controller adds and removes views. Some may be destroyed already.
    std::unordered_map<int32_t, Ref<BlockView>> blockViewMap;

    // Templates of the tiles behind the blocks (see TileViews.h).
    Ref<TileView> darkTile;
    Ref<TileView> lightTile;
    Ref<Norvex::View> tileSelector;
    // Marks tiles where blocks don't fall down but in another direction. The template must point up.
    Ref<Norvex::View> gravityMark;
    Ref<LiquidView> liquidViewPrototype;
    Ref<SpriteMask> aboveLiquidMask;
    Ref<SpriteMask> underLiquidMask;

    // The steps in depth from layer to layer, and from row to row.
    float zInterval = -0.1f;
    float yIntervalOnZ = -0.00001f;
    // The layer in which a block is drawn, by the z of its cell. Without an entry, the layer is z itself.
    std::vector<float> layerOfDepth;

    static void Describe(TypeDescription<BoardView> type);

private:
    Vector3Int dimensions;
    mutable std::optional<Vector2> tileSize;
};

}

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

// The root of one board in the scene: its blocks and tiles stand below it. It turns cells into places, with a small
// step in depth for each layer and row, so that higher layers and lower rows lie in front. x goes to the right, y up,
// and the first cell's centre is the origin.
class BoardView : public Norvex::View {
public:
    // A board for so many columns, rows and layers. Without a template it has no tiles.
    static BoardView &Create(const BoardView *prototype, const Vector3Int &dimensions, Transform *parent = nullptr);

    const Vector3Int &Dimensions() const { return dimensions; }
    void SetDimensions(const Vector3Int &newDimensions) { dimensions = newDimensions; }
    // In the world's units, of the dark tile's template.
    Vector2 TileSize() const;
    // The same as the board is scaled and turned.
    Vector2 TileWorldSize() const;
    // Of all cells, in the board's own space.
    Vector2 Size() const;

    // In the board's space. The depth counts layers: -1 lies behind the first one, where the tiles are.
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

    // Puts the middle of the board there.
    void CenterAt(const Vector3 &position);
    // Puts it so many tiles away from its parent.
    void PlaceAt(const Vector2Int &offset);
    void SetBlockPosition(BlockView &view, const Vector3Int &cubeKey);

    // One for each piece of the rim; none for a piece that draws nothing.
    std::vector<Renderer *> BorderRenderers() const;

    // Of all blocks and tiles.
    void SetMaskInteraction(SpriteMaskInteraction interaction);

    // By key. Only the board controller adds and removes them; a view may have gone already.
    std::unordered_map<int32_t, Ref<BlockView>> blockViewMap;

    // What lies behind the blocks (see TileViews.h).
    Ref<TileView> darkTile;
    Ref<TileView> lightTile;
    Ref<Norvex::View> tileSelector;
    // Lies on the tiles where things fall another way than down. It is drawn pointing up.
    Ref<Norvex::View> gravityMark;
    Ref<LiquidView> liquidViewPrototype;
    Ref<SpriteMask> aboveLiquidMask;
    Ref<SpriteMask> underLiquidMask;

    // Between two layers, and between two rows.
    float zInterval = -0.1f;
    float yIntervalOnZ = -0.00001f;
    // For each depth the layer in which it is seen, where that is not the depth itself.
    std::vector<float> layerOfDepth;

    static void Describe(TypeDescription<BoardView> type);

private:
    Vector3Int dimensions;
    mutable std::optional<Vector2> tileSize;
};

}

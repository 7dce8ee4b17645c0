/*
 * Places a board's cells, blocks and centre in the scene. Cell positions come from one
 * GetLocalPosition overload, which scales the column and row by the cached tile size and turns
 * layer and row into a small depth. The overload for cube keys first maps the key's z to a layer.
 * The dimensions must be set before positions are asked for, since both the row depth and the
 * centre depend on them.
 */
#include "MatchGame/Presentation/Views/BoardView.h"

#include "MatchGame/Presentation/Views/TileViews.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace MatchGame {

BoardView &BoardView::Create(const BoardView *prototype, const Vector3Int &dimensions, Transform *parent) {
    BoardView *view =
        prototype ? Instantiate(prototype, parent) : SceneObject::New("BoardView", parent)->AddComponent<BoardView>();
    view->SetName("BoardView");
    view->dimensions = dimensions;
    return *view;
}

Vector2 BoardView::TileSize() const {
    // Measured once and kept, so a darkTile that is assigned after the first call no longer
    // changes the size.
    if (!tileSize)
        tileSize = darkTile ? darkTile->Size() : Vector2::One;
    return *tileSize;
}

Vector2 BoardView::TileWorldSize() const {
    return (GetTransform()->TransformPoint(Vector3(TileSize())) - GetTransform()->Position()).XY();
}

Vector2 BoardView::Size() const { return Vector2(dimensions.XY()) * TileSize(); }

Vector3 BoardView::GetLocalPosition(const Vector3 &cell) const {
    const Vector2 size = TileSize();
    // With 9 rows and the default steps, row 3 in layer 1 gets z = -0.1 - 5 * 0.00001 = -0.10005.
    return {cell.x * size.x, cell.y * size.y, zInterval * cell.z + yIntervalOnZ * (dimensions.y - 1 - cell.y)};
}

Vector3 BoardView::GetLocalPosition(const Vector3Int &cubeKey) const {
    // A negative z becomes a huge index here, so it falls through to the layer z itself.
    const auto depth = static_cast<size_t>(cubeKey.z);
    const float layer = depth < layerOfDepth.size() ? layerOfDepth[depth] : static_cast<float>(cubeKey.z);
    return GetLocalPosition(Vector3(Vector2(cubeKey.XY()), layer));
}

Vector3 BoardView::GetCenterPosition(int depth) const {
    // Cell centres run from 0 to dimensions - 1: 9 columns give 4, and 8 give 3.5, between two
    // cells.
    return GetLocalPosition(Vector3((dimensions.x - 1) / 2.0f, (dimensions.y - 1) / 2.0f, static_cast<float>(depth)));
}

void BoardView::CenterAt(const Vector3 &position) {
    // The centre is in local space, so it is scaled before it is subtracted in the parent's space.
    const Vector3 center = GetCenterPosition(0) * GetTransform()->LocalScale();
    SetLocalPosition({position.x - center.x, position.y - center.y, position.z});
}

void BoardView::PlaceAt(const Vector2Int &offset) {
    SetLocalPosition(Vector3(Vector2(offset) * TileSize(), GetTransform()->LocalPosition().z));
}

void BoardView::SetBlockPosition(BlockView &view, const Vector3Int &cubeKey) {
    view.GetTransform()->SetParent(GetTransform(), false);
    view.SetLocalPosition(GetLocalPosition(cubeKey));
}

std::vector<Renderer *> BoardView::BorderRenderers() const {
    std::vector<Renderer *> renderers;
    for (const BorderView *border : GetComponentsInChildren<BorderView>(true))
        renderers.push_back(border->GetComponentInChildren<Renderer>(true));
    return renderers;
}

void BoardView::SetMaskInteraction(SpriteMaskInteraction interaction) {
    for (const auto &[key, view] : blockViewMap) {
        if (view)
            view->SetMaskInteraction(interaction);
    }
    for (TileView *tile : GetComponentsInChildren<TileView>(true))
        tile->SetMaskInteraction(interaction);
}

void BoardView::Describe(TypeDescription<BoardView> type) {
    type.Base<Norvex::View>()
        .Fields<&BoardView::darkTile, &BoardView::lightTile, &BoardView::tileSelector, &BoardView::gravityMark,
                &BoardView::liquidViewPrototype, &BoardView::aboveLiquidMask, &BoardView::underLiquidMask,
                &BoardView::zInterval, &BoardView::yIntervalOnZ, &BoardView::layerOfDepth>();
}
DESCRIBED_TYPE(BoardView, "MatchGame.BoardView")

}

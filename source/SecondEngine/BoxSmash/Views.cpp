/*
 * Shows what happens on the board: boxes and helper timers on blocks, pictures that fly to the
 * order cards, and the triangle between tapped blocks. Boxes, helpers and flying pictures come
 * from pools and have to be given back, while the parts of a triangle are instantiated and
 * destroyed after a delay. OrderCollector starts a flight when a block breaks and, on arrival,
 * calls VisualRefresh on the card's counter, which moves the displayed count. TriangleEffects
 * gathers points and edges with each selection; a match or a deselection clears them for the next
 * triangle.
 */
#include "SecondEngine/BoxSmash/Views.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/Material.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Presentation/BoardParts.h"

namespace PuzzleGame::BoxSmash {

void BoxView::Describe(TypeDescription<BoxView> type) { type.Base<Component>(); }
DESCRIBED_TYPE(BoxView, "BoxSmash.BoxView")
void BoxSmashBoardController::Describe(TypeDescription<BoxSmashBoardController> type) {
    using Self = BoxSmashBoardController;
    type.Base<Component>().Fields<&Self::inBoxScale, &Self::box, &Self::helperTrait, &Self::helperController>().Mark(
        Handlers<&Self::OnInitialSetup, &Self::OnCreateBlockController, &Self::OnReleaseBlockController>());
}
DESCRIBED_TYPE(BoxSmashBoardController, "PuzzleGame.BoxSmashBoardController")
void CollectionEffect::Describe(TypeDescription<CollectionEffect> type) {
    type.Base<Component>().Fields<&CollectionEffect::sprite>();
}
DESCRIBED_TYPE(CollectionEffect, "BoxSmash.CollectionEffect")
void OrderCollector::Describe(TypeDescription<OrderCollector> type) {
    type.Base<Component>()
        .Fields<&OrderCollector::collectionSpeed, &OrderCollector::blockGoalControllers,
                &OrderCollector::collectionEffect>()
        .Mark(Handlers<&OrderCollector::OnBreak>());
}
DESCRIBED_TYPE(OrderCollector, "BoxSmash.OrderCollector")
void TriangleElement::Describe(TypeDescription<TriangleElement> type) {
    type.Base<Component>()
        .Fields<&TriangleElement::spriteRenderer, &TriangleElement::animation, &TriangleElement::showAnim,
                &TriangleElement::hideAnim>();
}
DESCRIBED_TYPE(TriangleElement, "BoxSmash.TriangleElement")
void TriangleMesh::Describe(TypeDescription<TriangleMesh> type) {
    type.Base<Component>()
        .Fields<&TriangleMesh::meshFilter, &TriangleMesh::meshRenderer, &TriangleMesh::animation,
                &TriangleMesh::showAnim, &TriangleMesh::hideAnim, &TriangleMesh::color>();
}
DESCRIBED_TYPE(TriangleMesh, "BoxSmash.TriangleMesh")
void TriangleEffects::Describe(TypeDescription<TriangleEffects> type) {
    using Self = TriangleEffects;
    // The points, edges, fill and current colour aren't listed, as they only describe the triangle
    // being drawn.
    type.Base<Component>()
        .Fields<&Self::lineDuration, &Self::debugDraw, &Self::boardParent, &Self::pointTemplate, &Self::edgeTemplate,
                &Self::fillTemplate, &Self::edgeLengthOffset, &Self::destroyDelay, &Self::colors, &Self::simulator,
                &Self::colorTrait>()
        .Mark(Handlers<&Self::OnSelected, &Self::OnDeselected, &Self::OnMatchedTriangleVertices,
                       &Self::CleanupTriangle>());
}
DESCRIBED_TYPE(TriangleEffects, "BoxSmash.TriangleEffects")

// --- Boxes ---

void BoxSmashBoardController::OnInitialSetup(const Ref<PuzzleGame::BoardState> &boardState) {
    // The pools outlive a single board. A later setup keeps them, along with the size that the
    // first board gave them.
    if (boxPool)
        return;
    // The limit is at least 1000: a board with 81 cells gets 1000, one with 1200 cells gets 1200.
    const PoolSettings settings{.maxSize = std::max(boardState->CellCount(), 1000)};
    boxPool.emplace(box, settings);
    helperControllerPool.emplace(helperController, settings);
}

// Needs the pools, so OnInitialSetup has to run before the first block controller is created.
void BoxSmashBoardController::OnCreateBlockController(const Ref<BlockController> &blockController) {
    BoxView &view = boxPool->Get();
    // Scaling comes before the box is attached, so that it shrinks or enlarges the block's picture
    // and not the box around it.
    blockController->ScaleChildren(inBoxScale);
    blockController->AttachView(*view.Host());
    if (!blockController->Block().GetTraitBool(helperTrait))
        return;
    HelperController &helper = helperControllerPool->Get();
    helper.Initialize(blockController->Block(), helperTrait);
    // As a child of the block controller the helper moves along with it, and
    // OnReleaseBlockController can find it there.
    helper.GetTransform()->SetParent(blockController->GetTransform(), false);
}

// Undoes OnCreateBlockController. It looks for the attached components instead of asking for the
// trait again, so it returns just what is really there; a block without a helper simply skips that
// part.
void BoxSmashBoardController::OnReleaseBlockController(const Ref<BlockController> &blockController) {
    if (BoxView *view = blockController->GetComponentInChildren<BoxView>(true)) {
        // The box is moved away from the block controller before it is released, so that the
        // pooled object no longer depends on what becomes of that controller.
        view->GetTransform()->SetParent(GetTransform(), false);
        boxPool->Release(*view);
    }
    if (HelperController *helper = blockController->GetComponentInChildren<HelperController>(true)) {
        helper->GetTransform()->SetParent(GetTransform(), false);
        helperControllerPool->Release(*helper);
    }
}

// --- Pictures flying to cards ---

void OrderCollector::OnBreak(const Ref<BlockController> &blockController) {
    // Created with the first broken block, since this component has no setup step of its own.
    if (!collectionEffectPool)
        collectionEffectPool.emplace(collectionEffect, PoolSettings());
    const Transform &from = *blockController->GetTransform();
    for (const Ref<BlockGoalController> &goal : blockGoalControllers) {
        // A block can fit counters on several cards, and each of them gets its own picture.
        // Inactive counters are passed over, as they still remember the block of an earlier order.
        if (!goal->IsActiveAndEnabled() || !goal->Matches(blockController->Block()))
            continue;
        CollectionEffect &effect = collectionEffectPool->Get();
        effect.Initialize(goal->BlockSprite());
        Transform &place = *effect.GetTransform();
        // Taking over the block's parent, local position and scale puts the picture exactly where
        // the block is. The world positions below are read only after that.
        place.SetParent(from.Parent(), false);
        place.SetLocalPosition(from.LocalPosition());
        place.SetLocalScale(from.LocalScale());
        const Vector3 origin = place.Position(), target = goal->CollectionEffectTarget()->Position();
        // Only x and y count, so a difference in depth between board and card doesn't lengthen the
        // flight.
        const float distance = Vector2(target.x - origin.x, target.y - origin.y).Magnitude();
        Flight &flight = flights.emplace_back();
        flight.effect = &effect;
        flight.goal = goal;
        // The duration grows with the distance, which gives all pictures the same average speed:
        // an offset of 3 and 4 is a distance of 5, and at 0.2 seconds per unit the flight takes
        // one second.
        flight.tween.Initialize(place, distance * collectionSpeed, target, origin - Vector3::Forward);
    }
}

void OrderCollector::OnUpdate() {
    for (size_t i = 0; i < flights.size();) {
        // Update returns true while the picture is still on its way.
        if (flights[i].tween.Update()) {
            ++i;
            continue;
        }
        // The flight is taken out of the list before anything is called, because VisualRefresh
        // raises an event and the list should be consistent by then. The index stays, as the erase
        // has moved the next flight into this place.
        const Flight arrived = std::move(flights[i]);
        flights.erase(flights.begin() + ptrdiff_t(i));
        if (arrived.effect)
            collectionEffectPool->Release(*arrived.effect);
        if (arrived.goal)
            arrived.goal->VisualRefresh();
    }
}

// --- Triangles ---

void TriangleMesh::CreateMesh(const Vector3 &corner0, const Vector3 &corner1, const Vector3 &corner2) {
    mesh = Mesh::Create("Triangle");
    // The corners are in the local space of the fill object. The texture's top middle goes to the
    // first corner, its bottom left and right to the other two.
    mesh->SetVertices({corner0, corner1, corner2});
    mesh->SetUVs({{0.5f, 1}, {0, 0}, {1, 0}});
    mesh->SetNormals(std::vector<Vector3>(3, Vector3::Back));
    mesh->SetTriangles({0, 1, 2});
    meshFilter->SetSharedMesh(mesh.get());
    // Made transparent before the renderer is switched on, so the fill can't flash up before its
    // clip sets an alpha.
    SetAlpha(0);
    meshRenderer->SetEnabled(true);
}

void TriangleMesh::SetAlpha(float alpha) {
    meshRenderer->SharedMaterial()->SetColor("_Color", {color.r, color.g, color.b, alpha});
}

void TriangleMesh::OnUpdate() {
    // The clips only change the alpha in the color field, so it has to be carried over to the
    // material on every update.
    if (meshRenderer->IsEnabled())
        SetAlpha(color.a);
}

Vector3 TriangleEffects::GetCenter(const Vector3Int &cell) const {
    // Cell centres are in board space; boardParent turns them into world space.
    return boardParent->TransformPoint(BoardSimulator::GetCellCenter(cell).ToVector3());
}

TriangleElement &TriangleEffects::Create(const Ref<TriangleElement> &prototype, const Vector3 &position) {
    TriangleElement &element = *Instantiate(prototype, boardParent.Get());
    element.GetTransform()->SetPosition(position);
    // Uses the color field as it is at this moment, so OnSelected sets it before creating
    // anything.
    element.SetColor(color);
    element.Show();
    return element;
}

void TriangleEffects::OnSelected(const Vector3Int &cell) {
    const Block block = simulator->GetBlock(cell);
    // An empty cell gives -1, which the next line raises to 0, the first colour. An index beyond
    // the list makes at() throw, so colors needs an entry for each value of the trait.
    const int32_t index = block ? block.GetTraitValue(colorTrait) : -1;
    color = colors.at(size_t(std::max(index, 0)));
    points.push_back(&Create(pointTemplate, GetCenter(cell)));
    // The second point brings the first edge, and the third brings two: one from the second point
    // and one back to the first, which closes the triangle.
    if (points.size() == 2)
        CreateTriangleEdge(*points[0], *points[1]);
    if (points.size() == 3) {
        CreateTriangleEdge(*points[1], *points[2]);
        CreateTriangleEdge(*points[2], *points[0]);
    }
    if (debugDraw)
        DrawBox(cell, Color::Black, 0.7f);
}

void TriangleEffects::CreateTriangleEdge(const TriangleElement &from, const TriangleElement &to) {
    const Vector3 start = from.GetTransform()->Position(), end = to.GetTransform()->Position(), way = end - start;
    TriangleElement &edge = Create(edgeTemplate, (start + end) * 0.5f);
    // The angle of the line against the x axis, in degrees: a way of (1, 1) gives 45.
    edge.GetTransform()->SetRotation(Quaternion::Euler(0, 0, std::atan2(way.y, way.x) * Math::DegreesPerRadian));
    SpriteRenderer &line = *edge.SpriteRenderer();
    // Measured between local positions, because the edge has the same parent and is scaled along
    // with the points. The factor 0.01 turns pixels into units: a distance of 1, no offset and a
    // picture 20 pixels wide give 1.2.
    const float length = (to.GetTransform()->LocalPosition() - from.GetTransform()->LocalPosition()).Magnitude() +
                         (edgeLengthOffset + line.Sprite()->Rect().width) * 0.01f;
    line.SetSize({length, line.Size().y});
    edges.push_back(&edge);
}

void TriangleEffects::OnMatchedTriangleVertices(const std::vector<Block> &blocks) {
    if (fill)
        Destroy(fill->Host());
    if (points.size() == 3) {
        fill = Instantiate(fillTemplate, boardParent.Get());
        // Local positions fit here because the points and the fill share boardParent as their
        // parent.
        const auto corner = [this](size_t i) { return points[i]->GetTransform()->LocalPosition(); };
        fill->CreateMesh(corner(0), corner(1), corner(2));
        fill->SetColor(color);
        fill->Show();
    }
    // Has to come after the fill is made, since it empties the points that supply the corners.
    CleanupTriangle();
    for (size_t i = 0; debugDraw && i < blocks.size(); ++i)
        DrawLine(GetCenter(blocks[i].Cell()), GetCenter(blocks[(i + 1) % blocks.size()].Cell()), Color::Black);
}

void TriangleEffects::DrawLine(const Vector3 &from, const Vector3 &to, const Color &lineColor) const {
    DrawDebugLine(from, to, lineColor, lineDuration);
}

void TriangleEffects::DrawBox(const Vector3Int &cell, const Color &lineColor, float size) const {
    // Passes the centre in board space, unlike GetCenter, because the overload below does the
    // conversion to world space itself.
    DrawBox(BoardSimulator::GetCellCenter(cell).ToVector3(), lineColor, size);
}

void TriangleEffects::DrawBox(const Vector3 &center, const Color &lineColor, float size) const {
    const float half = size / 2;
    const Vector3 corners[]{{-half, -half, 0}, {-half, half, 0}, {half, half, 0}, {half, -half, 0}};
    // Each corner is converted on its own, so the square follows the board's rotation and scale. A
    // size of 0.7 puts the corners 0.35 from the centre on both axes.
    for (size_t i = 0; i < std::size(corners); ++i)
        DrawLine(boardParent->TransformPoint(center + corners[i]),
                 boardParent->TransformPoint(center + corners[(i + 1) % std::size(corners)]), lineColor);
}

// Can be called at any time and repeatedly: with empty lists and no fill it does nothing.
void TriangleEffects::CleanupTriangle() {
    const auto fade = [this](auto &element) {
        if (!element)
            return;
        element->Hide();
        // The object lives on for destroyDelay so that its hide clip can be seen, but the
        // reference is dropped at once. A new triangle can therefore begin while the old one
        // fades.
        Destroy(element->Host(), destroyDelay);
        element = nullptr;
    };
    for (std::vector<Ref<TriangleElement>> *elements : {&points, &edges}) {
        for (Ref<TriangleElement> &element : *elements)
            fade(element);
        elements->clear();
    }
    fade(fill);
}

}

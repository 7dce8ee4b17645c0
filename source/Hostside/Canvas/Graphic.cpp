/*
 * Turns a graphic's shape into quads for the batch, in two cached stages: corners relative to the
 * pivot, then the same corners in the world with their final colour. Setters and events only mark
 * the shape or the layout as changed. Draw rebuilds a marked shape, and places the corners again
 * only if the shape, the transform or the shown colour is new.
 */
#include "Hostside/Canvas/Graphic.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/CanvasLoop.h"
#include "Hostside/Canvas/GraphicEffects.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Scene/SceneObject.h"

namespace Hostside {

void Graphic::Describe(TypeDescription<Graphic> type) {
    type.Base<RectComponent>()
        .Abstract()
        .Fields<&Graphic::color, &Graphic::material>()
        .Field<&Graphic::isRaycastTarget>("raycastTarget");
}
DESCRIBED_TYPE(Graphic, "Hostside.Graphic")

Canvas *Graphic::Canvas() const { return Hostside::Canvas::Of(*this); }

// --- Changes ---

void Graphic::OnEnabled() {
    CanvasLoop::Current().MarkHierarchy();
    SetAllDirty();
}

void Graphic::OnDisabled() {
    CanvasLoop::Current().MarkHierarchy();
    SetLayoutDirty();
}

void Graphic::SetShapeDirty() {
    // The flag hands the graphic to the loop only once until Rebuild clears it.
    if (IsActiveAndEnabled() && !std::exchange(isShapeDirty, true))
        CanvasLoop::Current().MarkGraphic(*this);
}

void Graphic::SetLayoutDirty() const { Layout::MarkForRebuild(GetRectTransform()); }

void Graphic::SetAllDirty() {
    SetShapeDirty();
    SetLayoutDirty();
}

void Graphic::Rebuild() {
    isShapeDirty = false;
    shape.clear();
    BuildShape(shape);
    // Effects run in the order of the components, each on the result of the one before.
    for (const std::unique_ptr<Component> &component : Host()->Components()) {
        if (const auto effect = dynamic_cast<ShapeEffect *>(component.get()); effect && effect->IsActiveAndEnabled())
            effect->ModifyShape(shape);
    }
    // Without this, Draw would keep showing the old corners as long as transform and colour stay
    // the same.
    placed.clear();
}

// --- Drawing ---

void Graphic::PlaceCorners(const std::vector<Vertex> &from, const Foundation::Color &by,
                           std::vector<Vertex> &to) const {
    const Matrix4x4 &world = GetTransform()->LocalToWorld();
    to = from;
    for (Vertex &corner : to) {
        corner.position = world.MultiplyPoint(corner.position);
        corner.color = Foundation::Color(corner.color) * by;
    }
}

void Graphic::Draw(Batch &batch, const Camera *, float alpha) {
    if (isShapeDirty)
        Rebuild();
    Foundation::Color shownColor = color * tint;
    // The alpha is part of the comparison below, so fading places the corners again without
    // rebuilding the shape.
    shownColor.a *= alpha;
    if (shownColor.a <= 0 || shape.empty())
        return;
    const uint32_t moves = GetTransform()->Changes();
    if (placed.empty() || moves != placedMoves || shownColor != placedColor) {
        PlaceCorners(shape, shownColor, placed);
        placedMoves = moves;
        placedColor = shownColor;
    }
    batch.DrawQuads({MainTexture(), material.Get()}, placed);
}

}

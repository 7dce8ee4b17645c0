/*
 * Lets components alter a graphic's finished corners, or mark it as a mask. An effect never
 * touches the drawn corners itself: a change marks the graphic's shape, whose rebuilding then
 * calls ModifyShape. A mask instead marks the hierarchy when it is switched on or off.
 */
#include "Hostside/Canvas/GraphicEffects.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasLoop.h"

namespace Hostside {

void ShapeEffect::OnFieldsChanged() {
    if (Graphic *graphic = GetComponent<Graphic>())
        graphic->SetShapeDirty();
}

void TwoColorGradient::SetColors(const Color &first, const Color &second) {
    firstColor = first;
    secondColor = second;
    OnFieldsChanged();
}

void TwoColorGradient::ModifyShape(std::span<Vertex> corners) const {
    const Rect &area = GetRectTransform()->Rect();
    for (Vertex &corner : corners) {
        // The vertical case runs from YMax down to YMin, so the first colour is at the top. In an
        // area from -50 to 50, a corner at y = 25 gets part 0.25.
        const float part = isHorizontal ? Math::InverseLerp(area.XMin(), area.XMax(), corner.position.x)
                                        : Math::InverseLerp(area.YMax(), area.YMin(), corner.position.y);
        // Multiplying keeps the colours that the corners already have, so several effects add up.
        corner.color = Color(corner.color) * Math::Lerp(firstColor, secondColor, part);
    }
}

void ShapeMask::OnEnabled() { CanvasLoop::Current().MarkHierarchy(); }
void ShapeMask::OnDisabled() { CanvasLoop::Current().MarkHierarchy(); }

void TwoColorGradient::Describe(TypeDescription<TwoColorGradient> type) {
    type.Base<RectComponent>()
        .Fields<&TwoColorGradient::firstColor, &TwoColorGradient::secondColor>()
        .Field<&TwoColorGradient::isHorizontal>("horizontal");
}
void ShapeMask::Describe(TypeDescription<ShapeMask> type) {
    type.Base<RectComponent>().Fields<&ShapeMask::showsGraphic>();
}

DESCRIBED_TYPE(TwoColorGradient, "Hostside.TwoColorGradient")
DESCRIBED_TYPE(ShapeMask, "Hostside.ShapeMask")

}

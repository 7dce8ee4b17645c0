/*
 * Keeps enabled masks in the Painter's list and draws their shapes into the stencil. Draw builds
 * the sprite's quad in the object's space, moves its corners through the transform and gives them
 * to the batch.
 */
#include "Hostside/Drawing/SpriteMask.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/Painter.h"
#include "Hostside/Scene/Transform.h"

namespace Hostside {

void SpriteMask::Describe(TypeDescription<SpriteMask> type) {
    type.Base<Component>()
        .Fields<&SpriteMask::sprite, &SpriteMask::alphaCutoff, &SpriteMask::hasRange, &SpriteMask::backLayer,
                &SpriteMask::backOrder, &SpriteMask::frontLayer, &SpriteMask::frontOrder>();
}
DESCRIBED_TYPE(SpriteMask, "Hostside.SpriteMask")

void SpriteMask::SetRange(const Position &back, const Position &front) {
    // Setting positions also switches the range on; SetHasRange(false) turns it off again without
    // losing them.
    hasRange = true;
    backLayer.number = back.layer;
    frontLayer.number = front.layer;
    SetOrderRange(back.order, front.order);
}

void SpriteMask::SetOrderRange(int back, int front) {
    hasRange = true;
    backOrder = back;
    frontOrder = front;
}

void SpriteMask::OnEnabled() { Painter::Current().masks.push_back(this); }

// The list holds plain pointers, so a disabled mask must leave it.
void SpriteMask::OnDisabled() { std::erase(Painter::Current().masks, this); }

void SpriteMask::Draw(Batch &batch) {
    Texture *texture = sprite ? sprite->Texture() : nullptr;
    if (!texture)
        return;
    corners.clear();
    // The pixel size of 0 has no effect, since Simple ignores borders.
    AddSpriteQuads(*sprite, SpriteDrawMode::Simple, sprite->Area(), 0, Color::White, corners);
    for (Vertex &corner : corners)
        corner.position = GetTransform()->TransformPoint(corner.position);
    // Set before the quads, so that they are drawn with this mask's cutoff.
    batch.SetStencil({.write = Stencil::Write::Add, .cutoff = alphaCutoff});
    batch.DrawQuads({texture}, corners);
}

}

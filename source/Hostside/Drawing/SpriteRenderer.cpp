/*
 * Turns a sprite and its settings into colored quads in world space and hands them to a batch.
 * Draw compares the current look with the one drawn last and lets BuildShape make the quads anew
 * only if they differ, so the vertices are kept from frame to frame.
 */
#include "Hostside/Drawing/SpriteRenderer.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Transform.h"

namespace Hostside {

DESCRIBED_ENUM(SpriteDrawMode, "Hostside.SpriteDrawMode", {"Simple", SpriteDrawMode::Simple},
               {"Sliced", SpriteDrawMode::Sliced}, {"Tiled", SpriteDrawMode::Tiled})

void SpriteRenderer::Describe(TypeDescription<SpriteRenderer> type) {
    type.Base<Renderer>()
        .Fields<&SpriteRenderer::sprite, &SpriteRenderer::color, &SpriteRenderer::flipX, &SpriteRenderer::flipY,
                &SpriteRenderer::drawMode, &SpriteRenderer::size>();
}
DESCRIBED_TYPE(SpriteRenderer, "Hostside.SpriteRenderer")

Rect SpriteRenderer::Area() const {
    if (!sprite)
        return {};
    const Rect own = sprite->Area();
    if (drawMode == SpriteDrawMode::Simple)
        return own;
    // The position is scaled along with the size, so the pivot keeps its relative place: an area 2
    // wide that starts at x = -1 starts at -1 * 6 / 2 = -3 when the size is 6.
    return {own.Position() * size * Vector2(1 / own.width, 1 / own.height), size};
}

Bounds SpriteRenderer::LocalBounds() const {
    const Rect area = Area();
    // Mirroring about the pivot moves only the center: -1 to 3 becomes -3 to 1, so the center goes
    // from 1 to -1.
    const Vector2 center = area.Center() * Vector2(flipX ? -1 : 1, flipY ? -1 : 1);
    return {center, Vector3(area.Size() / 2)};
}

void SpriteRenderer::Draw(Batch &batch, const Camera *) {
    Hostside::Sprite *drawn = sprite.Get();
    Texture *texture = drawn ? drawn->Texture() : nullptr;
    if (!texture || color.a <= 0)
        return;
    // The transform's change count is part of the look because the finished quads hold world
    // positions.
    const Look look{drawn, color, flipX, flipY, drawMode, size, GetTransform()->Changes()};
    if (look != shown) {
        shown = look;
        BuildShape();
    }
    batch.DrawQuads(PaintWith(texture), shape);
}

void SpriteRenderer::BuildShape() {
    shape.clear();
    AddSpriteQuads(*sprite, drawMode, Area(), 1 / sprite->PixelsPerUnit(), color, shape);
    const Matrix4x4 &world = GetTransform()->LocalToWorld();
    const Vector3 flip(flipX ? -1.0f : 1.0f, flipY ? -1.0f : 1.0f, 1);
    for (Vertex &corner : shape)
        corner.position = world.MultiplyPoint(corner.position * flip);
}

}

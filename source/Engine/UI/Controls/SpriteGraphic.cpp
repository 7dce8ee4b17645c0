/*
 * Holds a sprite and an optional override, and marks the graphic dirty only when a setter really
 * changes one of them. The scale and the alpha lookup both work on the active sprite.
 */
#include "Engine/UI/Controls/SpriteGraphic.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"

namespace Norvex {

void SpriteGraphic::SetSprite(Hostside::Sprite *newSprite) {
    if (std::exchange(sprite, newSprite) != newSprite)
        SetAllDirty();
}

void SpriteGraphic::SetOverrideSprite(Hostside::Sprite *newSprite) {
    if (std::exchange(overrideSprite, newSprite) != newSprite)
        SetAllDirty();
}

float SpriteGraphic::PixelsPerUnit() const {
    constexpr float usual = Hostside::Sprite::usualPixelsPerUnit;
    // A sprite with 200 pixels per unit on a canvas with a reference of 100 gives 2.
    return (ActiveSprite() ? ActiveSprite()->PixelsPerUnit() : usual) /
           (Canvas() ? Canvas()->ReferencePixelsPerUnit() : usual);
}

float SpriteGraphic::AlphaAt(const Vector2 &screen, const Camera *camera) const {
    const auto *texture = dynamic_cast<const Texture2D *>(MainTexture());
    const std::optional<Vector2> point = GetRectTransform()->ScreenToLocal(screen, camera);
    // A point that can't be looked up counts as opaque. With this class's MainTexture, a texture
    // also means that there is an active sprite to read below.
    if (!texture || !point)
        return 1;
    const Rect &area = GetRectTransform()->Rect();
    const Vector2 place(Math::InverseLerp(area.XMin(), area.XMax(), point->x),
                        Math::InverseLerp(area.YMin(), area.YMax(), point->y));
    // The sprite may be a part of a larger texture: for a part that starts at x 64 and is 32 wide,
    // the middle is pixel 80.
    const Vector2Int pixel = Math::FloorToInt(ActiveSprite()->Rect().Min() + ActiveSprite()->Rect().Size() * place);
    return texture->GetPixel(pixel.x, pixel.y).a;
}

void SpriteGraphic::Describe(TypeDescription<SpriteGraphic> type) {
    type.Base<Graphic>().Fields<&SpriteGraphic::sprite, &SpriteGraphic::overrideSprite>();
}

}

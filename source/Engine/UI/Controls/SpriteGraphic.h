#pragma once

#include "Hostside/Canvas/Graphic.h"
#include "Hostside/Drawing/Sprite.h"

namespace Norvex {

// The base of graphics that give a sprite a shape of their own.
class SpriteGraphic : public Graphic {
public:
    Hostside::Sprite *Sprite() const { return sprite.Get(); }
    void SetSprite(Hostside::Sprite *newSprite);
    // Shown in its place for as long as it is set.
    Hostside::Sprite *OverrideSprite() const { return overrideSprite.Get(); }
    void SetOverrideSprite(Hostside::Sprite *newSprite);
    Hostside::Sprite *ActiveSprite() const { return overrideSprite ? overrideSprite.Get() : sprite.Get(); }

    // Pixels of the sprite for each unit of the canvas.
    float PixelsPerUnit() const;

    static void Describe(TypeDescription<SpriteGraphic> type);

protected:
    Texture *MainTexture() const override { return ActiveSprite() ? ActiveSprite()->Texture() : nullptr; }
    // Of the sprite as if it were stretched over the rectangle; 1 without one.
    float AlphaAt(const Vector2 &screen, const Camera *camera) const;

private:
    Ref<Hostside::Sprite> sprite;
    Ref<Hostside::Sprite> overrideSprite;
};

}

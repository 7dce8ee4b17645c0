#pragma once

#include "Hostside/Canvas/Graphic.h"
#include "Hostside/Drawing/Sprite.h"

namespace Norvex {

// The base class of graphics that draw a sprite in a shape of their own.
class SpriteGraphic : public Graphic {
public:
    Hostside::Sprite *Sprite() const { return sprite.Get(); }
    void SetSprite(Hostside::Sprite *newSprite);
    // Shown instead of the sprite, as long as it is set.
    Hostside::Sprite *OverrideSprite() const { return overrideSprite.Get(); }
    void SetOverrideSprite(Hostside::Sprite *newSprite);
    Hostside::Sprite *ActiveSprite() const { return overrideSprite ? overrideSprite.Get() : sprite.Get(); }

    // The number of the sprite's pixels in each unit of the canvas.
    float PixelsPerUnit() const;

    static void Describe(TypeDescription<SpriteGraphic> type);

protected:
    Texture *MainTexture() const override { return ActiveSprite() ? ActiveSprite()->Texture() : nullptr; }
    // Returns the alpha of the sprite at this point, if it were stretched over the rectangle; 1 without a sprite.
    float AlphaAt(const Vector2 &screen, const Camera *camera) const;

private:
    Ref<Hostside::Sprite> sprite;
    Ref<Hostside::Sprite> overrideSprite;
};

}

#pragma once

#include "Game/Map/Objects/IslandObject.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {

// A cloud over a part of the map that the player has not reached.
class IslandCloud final : public IslandObject {
public:
    void Reset() override;

    float Alpha() const { return alpha; }
    void SetCloudData(float newAlpha);
    void Fade(float amount) { SetCloudData(alpha - amount); }

    // `factor` says how far the picture is blurred, in its own pixels.
    void setBlurOn(float factor, const Color &color);
    void SetBlurOff() { UseCopyOf(defaultMat.Get()); }
    // Tells the blur where the sprite lies in its texture.
    void UpdateBlur();

    // Shows this sprite until the next reset; further calls before that are ignored.
    void UpdateSprite(Sprite *sprite);

    static void Describe(TypeDescription<IslandCloud> type);

private:
    Material &UseCopyOf(Material *material);

    float alpha = 1;
    Ref<SpriteRenderer> spriteRenderer;
    Ref<Material> defaultMat;
    Ref<Material> blurMat;

    Ref<Sprite> backupSprite;
};

}

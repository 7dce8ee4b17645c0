/*
 * Drives the look of one cloud through a single sprite renderer. Opacity is the alpha of a white
 * tint, and blur is a change of material. A temporary sprite pushes the current one into a backup,
 * which Reset puts back before the base class hides the object.
 */
#include "Game/Map/Objects/IslandCloud.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/Texture.h"

namespace Tarrowby {

void IslandCloud::Reset() {
    SetBlurOff();
    // Emptying the backup while restoring it lets the next UpdateSprite store a new one.
    if (backupSprite)
        spriteRenderer->SetSprite(std::exchange(backupSprite, nullptr).Get());
    SetCloudData(1);
    IslandObject::Reset();
}

void IslandCloud::SetCloudData(float newAlpha) {
    alpha = newAlpha;
    spriteRenderer->SetColor({1, 1, 1, alpha});
}

void IslandCloud::setBlurOn(float factor, const Color &color) {
    Material &blur = UseCopyOf(blurMat.Get());
    blur.SetFloat("_blurX", factor);
    blur.SetFloat("_blurY", factor);
    blur.SetColor("_Color", color);
}

void IslandCloud::UpdateBlur() {
    const Sprite *sprite = spriteRenderer ? spriteRenderer->Sprite() : nullptr;
    if (!sprite || !sprite->Texture() || !spriteRenderer->SharedMaterial())
        return;
    // The rectangle becomes fractions of the texture: x 256 and width 128 in a texture 1024 wide
    // give 0.25 and 0.125.
    const Rect &place = sprite->Rect();
    const auto width = float(sprite->Texture()->Width()), height = float(sprite->Texture()->Height());
    spriteRenderer->SharedMaterial()->SetVector(
        "_Rect", {place.x / width, place.y / height, place.width / width, place.height / height});
}

void IslandCloud::UpdateSprite(Sprite *sprite) {
    // Saving again would replace the original sprite with the temporary one.
    if (backupSprite)
        return;
    backupSprite = spriteRenderer->Sprite();
    spriteRenderer->SetSprite(sprite);
}

Material &IslandCloud::UseCopyOf(Material *material) {
    spriteRenderer->SetSharedMaterial(material);
    return *spriteRenderer->Material();
}

void IslandCloud::Describe(TypeDescription<IslandCloud> type) {
    type.Base<IslandObject>()
        .Fields<&IslandCloud::alpha, &IslandCloud::spriteRenderer, &IslandCloud::defaultMat, &IslandCloud::blurMat>();
}
DESCRIBED_TYPE(IslandCloud, "Tarrowby.IslandCloud")

}

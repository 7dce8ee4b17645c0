/*
 * Puts a theme's sprite and colour on an image, and brings back the image's own look when there is
 * no theme sprite. The usual look is recorded before the first change, and Restore relies on that
 * record.
 */
#include "Game/Themes/ThemedImage.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void ThemedImage::BindSpriteAndColor(Sprite *themeSprite, bool enableImage, const std::optional<Color> &color) {
    if (!image)
        return;
    if (!themeSprite)
        return Restore();
    if (!defaultSprite)
        UpdateDefaultSprite();
    // Recorded even if no colour is given now, so that a later binding with a colour can be
    // undone.
    if (!defaultColor)
        UpdateDefaultColor();
    if (enableImage && !image->IsEnabled()) {
        // Remembers that the theme switched the image on, so that Restore switches off only such
        // an image.
        becameEnabled = true;
        image->SetEnabled(true);
    }
    image->SetSprite(themeSprite);
    if (color)
        image->SetColor(*color);
}

void ThemedImage::Restore() const {
    if (defaultSprite)
        image->SetSprite(defaultSprite->Get());
    if (defaultColor)
        image->SetColor(*defaultColor);
    if (becameEnabled)
        image->SetEnabled(false);
}

void ThemedImage::UpdateDefaultSprite() {
    if (image)
        defaultSprite = image->Sprite();
}

void ThemedImage::UpdateDefaultColor() {
    if (image)
        defaultColor = image->Color();
}

void ThemedImage::UpdateDefaultAndBind(Sprite *themeSprite, bool enableImage) {
    // Replaces an earlier record, so call this while the image shows its usual sprite; otherwise
    // the theme's sprite becomes the default.
    UpdateDefaultSprite();
    BindSprite(themeSprite, enableImage);
}

void ThemedImage::UpdateDefaultAndBindWithColor(Sprite *themeSprite, bool enableImage,
                                                const std::optional<Color> &color) {
    UpdateDefaultSprite();
    UpdateDefaultColor();
    BindSpriteAndColor(themeSprite, enableImage, color);
}

void ThemedImage::Describe(TypeDescription<ThemedImage> type) { type.Fields<&ThemedImage::image>(); }

}

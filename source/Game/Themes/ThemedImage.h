#pragma once

#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

// A field of a component: an image that can show a theme's sprite. Binding null brings back what the designer gave it.
class ThemedImage {
public:
    Image *GetImage() const { return image.Get(); }

    // Shows the theme's sprite, or the designer's look if it is null. With enableImage, the image is switched on while
    // it shows a theme's sprite.
    void BindSprite(Sprite *themeSprite, bool enableImage = false) { BindSpriteAndColor(themeSprite, enableImage, {}); }
    void BindSpriteAndColor(Sprite *themeSprite, bool enableImage, const std::optional<Color> &color);

    // Makes the image's current sprite or colour the default, which binding null brings back.
    void UpdateDefaultSprite();
    void UpdateDefaultColor();
    void UpdateDefaultAndBind(Sprite *themeSprite, bool enableImage);
    void UpdateDefaultAndBindWithColor(Sprite *themeSprite, bool enableImage, const std::optional<Color> &color);

    static void Describe(TypeDescription<ThemedImage> type);

private:
    void Restore() const;

    Ref<Image> image;
    std::optional<Color> defaultColor;
    std::optional<Ref<Sprite>> defaultSprite;
    bool becameEnabled = false;
};

}

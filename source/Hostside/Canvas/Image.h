#pragma once

#include "Hostside/Canvas/Graphic.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Drawing/Sprite.h"

namespace Hostside {

enum class ImageType { Simple, Sliced, Tiled, Filled };
enum class FillMethod { Horizontal, Vertical, Radial };

// Shows a sprite in its rectangle, or a plain colour without one.
class Image : public Graphic, public ILayoutElement {
public:
    Hostside::Sprite *Sprite() const { return sprite.Get(); }
    void SetSprite(Hostside::Sprite *newSprite);
    // Shown in place of the sprite for as long as it is set.
    Hostside::Sprite *OverrideSprite() const { return overrideSprite.Get(); }
    void SetOverrideSprite(Hostside::Sprite *newSprite);

    ImageType Type() const { return type; }
    void SetType(ImageType newType);
    // Whether a simple or filled image keeps the shape of its sprite, and becomes smaller than its rectangle if that
    // has another shape.
    bool PreservesAspect() const { return preservesAspect; }
    void SetPreservesAspect(bool does);
    // A larger multiplier makes borders and tiles smaller.
    float PixelsPerUnitMultiplier() const { return pixelsPerUnitMultiplier; }
    void SetPixelsPerUnitMultiplier(float multiplier);

    // The visible share of a filled image, from 0 to 1. A horizontal fill grows from the left, a vertical one from the
    // bottom, a radial one clockwise from the top. Reversed fills grow the opposite way.
    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float amount);
    FillMethod Fill() const { return fillMethod; }
    void SetFill(FillMethod method, bool isReversed = false);
    bool IsFillReversed() const { return isFillReversed; }

    // Gives the rectangle the size that the sprite has in its file.
    void SetNativeSize();

    LayoutLength Length(RectTransform::Axis axis) const override;

    static void Describe(TypeDescription<Image> type);

protected:
    void BuildShape(std::vector<Vertex> &corners) override;
    Texture *MainTexture() const override;

private:
    Hostside::Sprite *Shown() const { return overrideSprite ? overrideSprite.Get() : sprite.Get(); }
    // Canvas units for each pixel of the sprite.
    float PixelSize() const;
    Rect Area() const;

    Ref<Hostside::Sprite> sprite;
    Ref<Hostside::Sprite> overrideSprite;
    ImageType type = ImageType::Simple;
    bool preservesAspect = false;
    float pixelsPerUnitMultiplier = 1;
    FillMethod fillMethod = FillMethod::Horizontal;
    bool isFillReversed = false;
    float fillAmount = 1;
};

// Shows a texture, or a part of it, in its rectangle.
class RawImage final : public Graphic {
public:
    Hostside::Texture *Texture() const { return texture.Get(); }
    void SetTexture(Hostside::Texture *newTexture) { texture = newTexture; }
    // The part of the texture that is shown. {0, 0, 1, 1} is all of it.
    const Rect &UvRect() const { return uvRect; }
    void SetUvRect(const Rect &rect);

    static void Describe(TypeDescription<RawImage> type);

protected:
    void BuildShape(std::vector<Vertex> &corners) override;
    Hostside::Texture *MainTexture() const override { return texture.Get(); }

private:
    Ref<Hostside::Texture> texture;
    Rect uvRect{0, 0, 1, 1};
};

}

using namespace Hostside;

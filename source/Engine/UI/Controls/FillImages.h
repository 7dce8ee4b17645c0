#pragma once

#include "Engine/UI/Controls/SpriteGraphic.h"
#include "Hostside/Canvas/Layout.h"

// Two ways to fill a bar that has round ends.
namespace Norvex {

// Makes its rectangle wider with the fill, so that both ends stay round.
class FilledSlicedImage final : public RectComponent {
public:
    float MinWidth() const { return minWidth; }
    void SetMinWidth(float width) { minWidth = width; }
    float MaxWidth() const { return maxWidth; }
    void SetMaxWidth(float width) { maxWidth = width; }
    // It may go beyond 0 and 1.
    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float amount);

    static void Describe(TypeDescription<FilledSlicedImage> type);

private:
    void OnUpdate() override { Resize(); }
    void Resize();

    float minWidth = 20;
    float maxWidth = 100;
    float fillAmount = 1;
};

// A sliced sprite that is cut off where the fill ends.
class SlicedFilledImage final : public SpriteGraphic, public ILayoutElement {
public:
    enum class FillDirection : int32_t { Right, Left, Up, Down };

    FillDirection Direction() const { return fillDirection; }
    void SetDirection(FillDirection direction);
    // From 0 to 1.
    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float amount);
    // Otherwise only the borders are drawn.
    bool FillCenter() const { return fillCenter; }
    void SetFillCenter(bool fills);
    // Borders get smaller by it.
    float PixelsPerUnitMultiplier() const { return pixelsPerUnitMultiplier; }
    void SetPixelsPerUnitMultiplier(float multiplier);
    // Touches go through where the sprite has less alpha.
    float alphaHitTestMinimumThreshold = 0;

    void BuildShape(std::vector<Vertex> &corners) override;
    bool IsTouchedAt(const Vector2 &screen, const Camera *camera) const override;
    // Room for its borders.
    LayoutLength Length(RectTransform::Axis axis) const override;

    static void Describe(TypeDescription<SlicedFilledImage> type);

private:
    // Left, bottom, right and top, in units of the canvas.
    Vector4 Border() const;
    Rect FilledArea() const;

    FillDirection fillDirection = FillDirection::Right;
    float fillAmount = 1;
    bool fillCenter = true;
    float pixelsPerUnitMultiplier = 1;
};

}

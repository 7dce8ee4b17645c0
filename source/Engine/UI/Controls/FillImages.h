#pragma once

#include "Engine/UI/Controls/SpriteGraphic.h"
#include "Hostside/Canvas/Layout.h"

// Two ways to fill a progress bar with round ends.
namespace Norvex {

// Changes the width of its rectangle with the fill, so that both ends stay round.
class FilledSlicedImage final : public RectComponent {
public:
    float MinWidth() const { return minWidth; }
    void SetMinWidth(float width) { minWidth = width; }
    float MaxWidth() const { return maxWidth; }
    void SetMaxWidth(float width) { maxWidth = width; }
    // 0 stands for the minimum width, 1 for the maximum. Other values go beyond these.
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

// A sliced sprite that is cut off at the end of the filled part.
class SlicedFilledImage final : public SpriteGraphic, public ILayoutElement {
public:
    enum class FillDirection : int32_t { Right, Left, Up, Down };

    FillDirection Direction() const { return fillDirection; }
    void SetDirection(FillDirection direction);
    // From 0 to 1.
    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float amount);
    // Whether the centre is drawn, not only the borders.
    bool FillCenter() const { return fillCenter; }
    void SetFillCenter(bool fills);
    // Larger values make the borders smaller.
    float PixelsPerUnitMultiplier() const { return pixelsPerUnitMultiplier; }
    void SetPixelsPerUnitMultiplier(float multiplier);
    // Where the sprite has less alpha than this, touches pass through.
    float alphaHitTestMinimumThreshold = 0;

    void BuildShape(std::vector<Vertex> &corners) override;
    bool IsTouchedAt(const Vector2 &screen, const Camera *camera) const override;
    // The size that the sprite's borders need.
    LayoutLength Length(RectTransform::Axis axis) const override;

    static void Describe(TypeDescription<SlicedFilledImage> type);

private:
    // The left, bottom, right and top borders, in units of the canvas.
    Vector4 Border() const;
    Rect FilledArea() const;

    FillDirection fillDirection = FillDirection::Right;
    float fillAmount = 1;
    bool fillCenter = true;
    float pixelsPerUnitMultiplier = 1;
};

}

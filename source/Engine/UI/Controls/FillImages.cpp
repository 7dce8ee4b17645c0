/*
 * Draws progress bars in two ways. FilledSlicedImage resizes its rectangle, on each update and
 * whenever the fill is set. SlicedFilledImage keeps its rectangle and rebuilds its shape: it
 * splits the area and the sprite into matching grids of three by three cells, then cuts each cell
 * at the edge of the filled area. Its setters only mark the shape as dirty, and BuildShape reads
 * the fields later.
 */
#include "Engine/UI/Controls/FillImages.h"

#include "Foundation/Describe.h"

namespace Norvex {

void FilledSlicedImage::SetFillAmount(float amount) {
    fillAmount = amount;
    Resize();
}

void FilledSlicedImage::Resize() {
    // With widths from 20 to 100, a fill of 0.5 gives 60, and 1.5 gives 140.
    const float width = Math::LerpUnclamped(minWidth, maxWidth, fillAmount);
    // An empty bar is hidden, since its round ends alone would look like a small fill.
    if (auto *const picture = GetComponent<Graphic>())
        picture->SetEnabled(fillAmount > 0);
    // Since this runs on every update, the size is set only when it differs.
    if (GetRectTransform()->Width() != width)
        GetRectTransform()->SetSize(RectTransform::Axis::Horizontal, width);
}

void SlicedFilledImage::SetDirection(FillDirection direction) {
    fillDirection = direction;
    SetShapeDirty();
}

void SlicedFilledImage::SetFillAmount(float amount) {
    // Clamped before the comparison, so a change from 1 to 1.2 doesn't rebuild the shape.
    amount = Math::Clamp01(amount);
    if (std::exchange(fillAmount, amount) != amount)
        SetShapeDirty();
}

void SlicedFilledImage::SetFillCenter(bool fills) {
    fillCenter = fills;
    SetShapeDirty();
}

void SlicedFilledImage::SetPixelsPerUnitMultiplier(float multiplier) {
    pixelsPerUnitMultiplier = multiplier;
    // The multiplier changes the borders, and with them the result of Length, so more than the
    // shape is out of date.
    SetAllDirty();
}

Vector4 SlicedFilledImage::Border() const {
    // A border of 20 pixels at 2 pixels per unit becomes 10 units. Without a sprite or a positive
    // divisor there are no borders.
    const float pixels = PixelsPerUnit() * pixelsPerUnitMultiplier;
    return ActiveSprite() && pixels > 0 ? ActiveSprite()->Border() / pixels : Vector4();
}

Rect SlicedFilledImage::FilledArea() const {
    Rect area = GetRectTransform()->Rect();
    // At a width of 200 and a fill of 0.25, 150 is empty. Right takes it off the width, while Left
    // moves the left edge by 150.
    const Vector2 empty = area.Size() * (1 - fillAmount);
    switch (fillDirection) {
    case FillDirection::Right:
        area.width -= empty.x;
        break;
    case FillDirection::Left:
        area.SetXMin(area.x + empty.x);
        break;
    case FillDirection::Up:
        area.height -= empty.y;
        break;
    case FillDirection::Down:
        area.SetYMin(area.y + empty.y);
        break;
    }
    return area;
}

// Returns the x of the vertical and the y of the horizontal edges of the area's three by three cells. Borders that
// don't fit are shrunk.
static std::array<Vector2, 4> SliceLines(const Rect &area, const Vector4 &border) {
    // Borders of 30 and 30 in a width of 40 are scaled by 2/3 to 20 each, which leaves no middle.
    // Each axis is scaled on its own.
    const auto fit = [](float borders, float room) { return borders > room && borders > 0 ? room / borders : 1; };
    const Vector2 scale(fit(border.x + border.z, area.width), fit(border.y + border.w, area.height));
    return {area.Min(), area.Min() + Vector2(border.x, border.y) * scale,
            area.Max() - Vector2(border.z, border.w) * scale, area.Max()};
}

// Adds the corners of that part of the cell which lies in the visible area.
static void AddCutCell(const Rect &cell, const Rect &uv, const Rect &visible, std::vector<Vertex> &corners) {
    const Vector2 min = Math::Max(cell.Min(), visible.Min());
    const Vector2 max = Math::Min(cell.Max(), visible.Max());
    // Also drops cells without width or height, such as those of missing borders, so the divisions
    // below never have a zero divisor.
    if (min.x >= max.x || min.y >= max.y)
        return;
    for (const Vector2 &point : {min, Vector2(min.x, max.y), max, Vector2(max.x, min.y)}) {
        // The position within the cell, from 0 to 1. A cell from 0 to 40 that is cut at 10 ends at
        // 0.25 of its texture part, so the picture is cut off and not squeezed.
        const Vector2 part((point.x - cell.x) / cell.width, (point.y - cell.y) / cell.height);
        corners.push_back({.position = point, .uv = uv.Min() + uv.Size() * part, .detail = part});
    }
}

void SlicedFilledImage::BuildShape(std::vector<Vertex> &corners) {
    const Rect &area = GetRectTransform()->Rect();
    const Hostside::Sprite *shown = ActiveSprite();
    if (!shown || !shown->Texture())
        return AddCutCell(area, {}, area, corners);
    if (fillAmount < 0.001f)
        return;

    // Turns the sprite's borders from pixels into texture coordinates: 16 pixels of a 64 pixel
    // wide texture are 0.25.
    const Vector2 texel(1.0f / float(shown->Texture()->Width()), 1.0f / float(shown->Texture()->Height()));
    const std::array<Vector2, 4> at = SliceLines(area, Border());
    const std::array<Vector2, 4> uv =
        SliceLines(shown->TextureArea(), shown->Border() * Vector4(texel.x, texel.y, texel.x, texel.y));
    // A sprite without borders lies wholly in the middle cell, so leaving that out would draw
    // nothing.
    const bool isHollow = !fillCenter && shown->Border() != Vector4();
    for (size_t x = 0; x < 3; ++x) {
        for (size_t y = 0; y < 3; ++y) {
            if (isHollow && x == 1 && y == 1)
                continue;
            // The grid spans the full area whatever the fill, so borders stay in place while the
            // visible part grows.
            AddCutCell(Rect::MinMax({at[x].x, at[y].y}, {at[x + 1].x, at[y + 1].y}),
                       Rect::MinMax({uv[x].x, uv[y].y}, {uv[x + 1].x, uv[y + 1].y}), FilledArea(), corners);
        }
    }
}

bool SlicedFilledImage::IsTouchedAt(const Vector2 &screen, const Camera *camera) const {
    // A threshold of 0 or less accepts the touch without looking up the alpha.
    return alphaHitTestMinimumThreshold <= 0 || AlphaAt(screen, camera) >= alphaHitTestMinimumThreshold;
}

LayoutLength SlicedFilledImage::Length(RectTransform::Axis axis) const {
    // Uses the scaled borders: 10 on the left and 10 on the right ask for a width of 20.
    const Vector4 border = Border();
    return {0, Along(Vector2(border.x + border.z, border.y + border.w), axis), -1};
}

void FilledSlicedImage::Describe(TypeDescription<FilledSlicedImage> type) {
    type.Base<RectComponent>()
        .Fields<&FilledSlicedImage::minWidth, &FilledSlicedImage::maxWidth, &FilledSlicedImage::fillAmount>()
        .Methods<&FilledSlicedImage::SetFillAmount>();
}
void SlicedFilledImage::Describe(TypeDescription<SlicedFilledImage> type) {
    type.Base<SpriteGraphic>()
        .Fields<&SlicedFilledImage::fillDirection, &SlicedFilledImage::fillAmount, &SlicedFilledImage::fillCenter,
                &SlicedFilledImage::pixelsPerUnitMultiplier, &SlicedFilledImage::alphaHitTestMinimumThreshold>()
        .Methods<&SlicedFilledImage::SetFillAmount>();
}

DESCRIBED_ENUM(SlicedFilledImage::FillDirection, "Norvex.SlicedFilledImage.FillDirection",
               {"Right", SlicedFilledImage::FillDirection::Right}, {"Left", SlicedFilledImage::FillDirection::Left},
               {"Up", SlicedFilledImage::FillDirection::Up}, {"Down", SlicedFilledImage::FillDirection::Down})
DESCRIBED_TYPE(FilledSlicedImage, "Norvex.FilledSlicedImage")
DESCRIBED_TYPE(SlicedFilledImage, "Norvex.SlicedFilledImage")

}

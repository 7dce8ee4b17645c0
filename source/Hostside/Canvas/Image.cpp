/*
 * Builds the corners of images from a sprite, a plain colour or a part of a texture. BuildShape
 * first finds the area, which may be smaller than the rectangle to keep the sprite's aspect, then
 * adds the quads, and last cuts a filled image down to its visible share. PixelSize converts
 * sprite pixels to canvas units for the shape, the native size and the layout alike. Setters mark
 * the layout as well as the shape if the lengths asked for may change.
 */
#include "Hostside/Canvas/Image.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"

#include <algorithm>
#include <cmath>

namespace Hostside {

DESCRIBED_ENUM(ImageType, "Hostside.ImageType", {"Simple", ImageType::Simple}, {"Sliced", ImageType::Sliced},
               {"Tiled", ImageType::Tiled}, {"Filled", ImageType::Filled})
DESCRIBED_ENUM(FillMethod, "Hostside.FillMethod", {"Horizontal", FillMethod::Horizontal},
               {"Vertical", FillMethod::Vertical}, {"Radial", FillMethod::Radial})

void Image::Describe(TypeDescription<Image> type) {
    type.Base<Graphic>()
        .Fields<&Image::sprite, &Image::type>()
        .Field<&Image::preservesAspect>("preserveAspect")
        .Fields<&Image::pixelsPerUnitMultiplier, &Image::fillMethod>()
        .Field<&Image::isFillReversed>("fillReversed")
        .Fields<&Image::fillAmount>()
        .Methods<&Image::SetFillAmount>();
}
DESCRIBED_TYPE(Image, "Hostside.Image")

void Image::SetSprite(Hostside::Sprite *newSprite) {
    if (sprite == newSprite)
        return;
    sprite = newSprite;
    SetAllDirty();
}

void Image::SetOverrideSprite(Hostside::Sprite *newSprite) {
    if (overrideSprite == newSprite)
        return;
    overrideSprite = newSprite;
    SetAllDirty();
}

void Image::SetType(ImageType newType) {
    type = newType;
    SetAllDirty();
}

void Image::SetPreservesAspect(bool does) {
    // Length doesn't look at this field, so the layout around the image can stay.
    preservesAspect = does;
    SetShapeDirty();
}

void Image::SetPixelsPerUnitMultiplier(float multiplier) {
    // PixelSize depends on the multiplier, and with it the preferred length, so the layout must
    // follow.
    pixelsPerUnitMultiplier = multiplier;
    SetAllDirty();
}

void Image::SetFillAmount(float amount) {
    amount = Math::Clamp01(amount);
    // The comparison is made after clamping: setting 1.5 on a full image rebuilds nothing.
    if (std::exchange(fillAmount, amount) != amount)
        SetShapeDirty();
}

void Image::SetFill(FillMethod method, bool isReversed) {
    fillMethod = method;
    isFillReversed = isReversed;
    SetShapeDirty();
}

// --- Sizes ---

float Image::PixelSize() const {
    // Needs a shown sprite, which callers check first. With a reference of 100, a sprite of 50
    // pixels per unit and a multiplier of 1, each pixel takes 2 canvas units; a multiplier of 2
    // makes that 1.
    const Hostside::Canvas *canvas = Canvas();
    const float reference = canvas ? canvas->ReferencePixelsPerUnit() : Hostside::Sprite::usualPixelsPerUnit;
    return reference / Shown()->PixelsPerUnit() / pixelsPerUnitMultiplier;
}

void Image::SetNativeSize() {
    if (Shown())
        GetRectTransform()->SetSize(Shown()->Rect().Size() * PixelSize());
}

LayoutLength Image::Length(RectTransform::Axis axis) const {
    // Without a sprite the image asks for no room, but still leaves the flexible length to other
    // components.
    if (!Shown())
        return {0, 0, -1};
    // A sliced or tiled sprite stretches, so it needs only room for its borders.
    const Vector4 &border = Shown()->Border();
    const bool stretches = type == ImageType::Sliced || type == ImageType::Tiled;
    // x and z are the borders along the horizontal axis, y and w those along the vertical one.
    // Borders of 10 and 15 pixels in x and z make a preferred width of 25 pixels, times PixelSize.
    const Vector2 size = stretches ? Vector2(border.x + border.z, border.y + border.w) : Shown()->Rect().Size();
    return {0, Along(size, axis) * PixelSize(), -1};
}

Rect Image::Area() const {
    const Rect &area = GetRectTransform()->Rect();
    const bool mayShrink = type == ImageType::Simple || type == ImageType::Filled;
    if (!preservesAspect || !mayShrink || !Shown())
        return area;
    const Vector2 own = Shown()->Rect().Size();
    // The smaller scale makes both sides fit. A sprite of 200 by 100 in an area of 100 by 100 is
    // scaled by 0.5, to 100 by 50.
    const Vector2 size = own * std::min(area.width / own.x, area.height / own.y);
    // The pivot shares out the spare room: with 50 units left in height and a pivot of 0.5, the
    // image begins 25 above the lower edge.
    return {area.Position() + (area.Size() - size) * GetRectTransform()->Pivot(), size};
}

// --- Shapes ---

// Keeps only the part of a quad between `from` and `to`, along one of its directions.
static void CutQuad(std::span<Vertex> corners, bool isUpright, float from, float to) {
    // These must be copies, since the corners are overwritten below while both are still needed.
    const Vertex lowerLeft = corners[0];
    const Vertex upperRight = corners[2];
    const Vector2 min = isUpright ? Vector2(0, from) : Vector2(from, 0);
    const Vector2 max = isUpright ? Vector2(1, to) : Vector2(to, 1);
    // x and y are shares of the whole quad, from 0 to 1. Position, uv and detail use the same
    // shares, so the picture is cut and not squeezed.
    const auto place = [&](Vertex &corner, float x, float y) {
        const auto between = [&](const Vector2 &a, const Vector2 &b) { return a + (b - a) * Vector2(x, y); };
        corner.position = between(lowerLeft.position.XY(), upperRight.position.XY());
        corner.uv = between(lowerLeft.uv, upperRight.uv);
        corner.detail = {x, y};
    };
    place(corners[0], min.x, min.y);
    place(corners[1], min.x, max.y);
    place(corners[2], max.x, max.y);
    place(corners[3], max.x, min.y);
}

// Cuts the quad down to a sector that begins at the top and covers `amount` of a full turn, clockwise unless
// isReversed.
static void CutSector(std::vector<Vertex> &corners, float amount, bool isReversed) {
    // Copied before clearing, because every new corner is calculated from the old quad.
    const std::array<Vertex, 4> quad{corners[0], corners[1], corners[2], corners[3]};
    corners.clear();
    const auto at = [&](float degrees) {
        const float radians = (isReversed ? -degrees : degrees) * Math::RadiansPerDegree;
        Vector2 direction(std::sin(radians), std::cos(radians));
        // Moves the point from the circle out to the edge of a square from -1 to 1. At 45 degrees
        // it lands on (1, 1), the upper right corner; at 90 degrees on (1, 0), which becomes the
        // place (1, 0.5).
        direction /= std::max(std::abs(direction.x), std::abs(direction.y));
        const Vector2 place = (direction + Vector2::One) / 2;
        Vertex corner = quad[0];
        corner.position = quad[0].position + (quad[2].position - quad[0].position) * Vector3(place);
        corner.uv = quad[0].uv + (quad[2].uv - quad[0].uv) * place;
        corner.detail = place;
        return corner;
    };
    Vertex middle = quad[0];
    middle.position = (quad[0].position + quad[2].position) / 2;
    middle.uv = (quad[0].uv + quad[2].uv) / 2;
    middle.detail = {0.5f, 0.5f};
    // The start, the four corners of the quad and the end. Between two neighbours the outline is
    // straight, so one triangle with the middle covers the part exactly.
    static constexpr float turns[] = {0, 45, 135, 225, 315, 360};
    // With an amount of 0.5 this makes three triangles: 0 to 45, 45 to 135, and 135 to 180
    // degrees, where the last end is cut from 225.
    for (size_t i = 1; i < std::size(turns) && turns[i - 1] < amount * 360; ++i) {
        const Vertex end = at(std::min(turns[i], amount * 360));
        // Corners are drawn in fours, so the triangle repeats its last one.
        corners.insert(corners.end(), {middle, at(turns[i - 1]), end, end});
    }
}

void Image::BuildShape(std::vector<Vertex> &corners) {
    // Nothing is shown until the image has a sprite, since a plain colour has no aspect to preserve.
    if (preservesAspect && !Shown())
        return;
    const Rect area = Area();
    if (const Hostside::Sprite *shown = Shown()) {
        // Indexed by ImageType, so the order must match that enum. A filled image starts as a
        // simple one, which the code below cuts.
        static constexpr SpriteDrawMode modes[] = {SpriteDrawMode::Simple, SpriteDrawMode::Sliced,
                                                   SpriteDrawMode::Tiled, SpriteDrawMode::Simple};
        // White leaves the colour to Draw, which multiplies it in; a new colour then needs no new
        // shape.
        AddSpriteQuads(*shown, modes[size_t(type)], area, PixelSize(), Foundation::Color::White, corners);
    } else {
        const Vector2 min = area.Min();
        const Vector2 max = area.Max();
        corners = {{.position = min, .detail = {0, 0}},
                   {.position = Vector2(min.x, max.y), .detail = {0, 1}},
                   {.position = max, .detail = {1, 1}},
                   {.position = Vector2(max.x, min.y), .detail = {1, 0}}};
    }
    if (type != ImageType::Filled || fillAmount >= 1)
        return;
    // An empty shape makes Draw return early. Otherwise an amount of 0.25 keeps the part from 0 to
    // 0.25, or from 0.75 to 1 if reversed.
    if (fillAmount <= 0)
        corners.clear();
    else if (fillMethod == FillMethod::Radial)
        CutSector(corners, fillAmount, isFillReversed);
    else
        CutQuad(corners, fillMethod == FillMethod::Vertical, isFillReversed ? 1 - fillAmount : 0,
                isFillReversed ? 1 : fillAmount);
}

Texture *Image::MainTexture() const { return Shown() ? Shown()->Texture() : nullptr; }

void RawImage::Describe(TypeDescription<RawImage> type) {
    type.Base<Graphic>().Fields<&RawImage::texture, &RawImage::uvRect>();
}
DESCRIBED_TYPE(RawImage, "Hostside.RawImage")

void RawImage::SetUvRect(const Rect &rect) {
    uvRect = rect;
    SetShapeDirty();
}

void RawImage::BuildShape(std::vector<Vertex> &corners) {
    const Rect &area = GetRectTransform()->Rect();
    // Goes clockwise from the lower left, as BuildShape must. A uvRect of {0.5, 0, 0.5, 1}
    // stretches the right half of the texture over the whole rectangle.
    for (const Vector2 &place : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
        corners.push_back({.position = area.Min() + area.Size() * place,
                           .uv = uvRect.Min() + uvRect.Size() * place,
                           .detail = place});
    }
}

}

/*
 * Turns text into textured rectangles in stages, each repeated only when something before it has
 * changed. The text is shaped, arranged in the rectangle, made into corners in the label's own
 * space, and these are placed in the world and handed to the batch. The flags isShaped, isLaidOut
 * and needsCorners, together with the remembered look and placement, tell Draw where to begin. A
 * change must therefore reset the flag of the earliest stage that it touches.
 */
#include "Hostside/Text/Label.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Drawing/Camera.h"

#include <algorithm>
#include <cmath>

namespace Hostside {

static const PropertyName outlineWidthName("_OutlineWidth");
static const PropertyName outlineColorName("_OutlineColor");
static const PropertyName shadowOffsetName("_ShadowOffset");
static const PropertyName shadowColorName("_ShadowColor");

void Label::Describe(TypeDescription<Label> type) {
    type.Base<Graphic>()
        .Fields<&Label::text, &Label::font, &Label::fontSize>()
        .Field<&Label::isBold>("bold")
        .Field<&Label::isItalic>("italic")
        .Field<&Label::isRich>("rich")
        .Field<&Label::wraps>("wrap")
        .Fields<&Label::overflow, &Label::alignment, &Label::lineSpacing>()
        .Field<&Label::hasBestFit>("bestFit")
        .Fields<&Label::minSize, &Label::sprites>()
        .Methods<&Label::SetText>();
}
DESCRIBED_TYPE(Label, "Hostside.Label")

void Label::SetText(std::string_view newText) {
    if (text == newText)
        return;
    text = newText;
    OnTextChanged();
}

void Label::SetBestFit(bool has, float smallest) {
    Change(hasBestFit, has);
    Change(minSize, smallest);
}

// --- The font material ---

Color Label::OutlineColor() const {
    const Hostside::Material *material = SharedMaterial();
    return material ? material->Values().GetColor(outlineColorName, Foundation::Color::Black)
                    : Foundation::Color::Black;
}

void Label::SetOutlineColor(const Foundation::Color &color) { Material()->SetColor(outlineColorName, color); }

float Label::OutlineWidth() const {
    const Hostside::Material *material = SharedMaterial();
    return material ? material->Values().GetFloat(outlineWidthName) : 0;
}

void Label::SetOutlineWidth(float width) { Material()->SetFloat(outlineWidthName, width); }

// --- Layout ---

void Label::OnTextChanged() {
    isShaped = false;
    isLaidOut = false;
    SetAllDirty();
}

// Shapes the text on the first call after OnTextChanged. Code that needs the current text must
// come through here or LaidOut instead of reading `layout` directly.
TextLayout &Label::Shaped() {
    if (!std::exchange(isShaped, true))
        layout.SetText(text, *this);
    return layout;
}

const TextLayout &Label::LaidOut() {
    // The positions are out of date after a change of the rectangle, which may have happened while the label was
    // switched off.
    if (!std::exchange(isLaidOut, true) || IsShapeDirty()) {
        Shaped().Arrange(GetRectTransform()->Rect());
        // The look may be the same as before, so Draw would not notice the new positions without
        // this.
        needsCorners = true;
    }
    return layout;
}

Vector2 Label::PreferredSize(float maxWidth) { return Shaped().Measure(maxWidth); }

// Measures in a layout of its own, so the glyphs on display stay as they are.
Vector2 Label::PreferredSize(std::string_view otherText, float maxWidth) const {
    TextLayout other;
    other.SetText(otherText, *this);
    return other.Measure(maxWidth);
}

// The glyphs themselves do not depend on the rectangle, so isShaped stays set and only the
// arrangement is repeated.
void Label::OnRectSizeChanged() {
    isLaidOut = false;
    SetShapeDirty();
}

void Label::MeasureLayout(RectTransform::Axis axis) {
    const bool isWidth = axis == RectTransform::Axis::Horizontal;
    // The width is measured without a limit. The height depends on the width, which is settled by then.
    const Vector2 size = PreferredSize(isWidth ? 0 : GetRectTransform()->Width());
    lengths[size_t(axis)] = {0, std::ceil(Along(size, axis)), -1};
}

// Arranges the text in any case, and raises the event last, so that listeners find the new
// positions.
void Label::Rebuild() {
    Graphic::Rebuild();
    isLaidOut = false;
    LaidOut();
    LayoutChanged.Raise();
}

int Label::FindLink(const Vector2 &screen, const Camera *camera) {
    const std::optional<Vector2> point = GetRectTransform()->ScreenToLocal(screen, camera);
    if (!point)
        return -1;
    for (const TextLine &line : LaidOut().Lines()) {
        // The upper edge is left out here, as is the right edge of a glyph below, so a point on a
        // shared border belongs to only one of the two.
        if (point->y < line.area.y || point->y >= line.area.YMax())
            continue;
        for (size_t i = line.firstGlyph; i < line.endGlyph; ++i) {
            const TextGlyph &glyph = layout.Glyphs()[i];
            if (point->x >= glyph.position.x && point->x < glyph.position.x + glyph.width)
                return glyph.link;
        }
    }
    return -1;
}

// --- Drawing ---

static float HeightOfUnit(const Transform &transform) {
    // The length of the up vector contains the scales of all parents, but neither rotation nor
    // position.
    return transform.LocalToWorld().MultiplyVector(Vector3::Up).Magnitude();
}

// Returns the scale for the pictures of the glyphs. They fit their pixels exactly while the label rests. While it grows
// or shrinks, the current pictures are stretched as long as that looks well.
float Label::FindScale(const Batch &batch) {
    const float scale = HeightOfUnit(*GetTransform()) * batch.PixelsPerUnit();
    const bool rests = std::exchange(seenScale, scale) == scale;
    // With pictures made for a scale of 2, a moving label keeps them from 0.5 up to 2.5.
    if (rests || (scale <= shown.scale * 1.25f && scale * 4 >= shown.scale))
        return rests ? scale : shown.scale;
    const Hostside::Canvas *canvas = Canvas();
    // A label that grows from almost nothing gets pictures for the canvas's full scale at once,
    // instead of new ones at every step.
    return std::max(scale, canvas ? HeightOfUnit(*canvas->Root()->GetTransform()) * batch.PixelsPerUnit() : 0);
}

// Collects what the corners depend on besides the layout. Draw compares the result with `shown`,
// so a setting that is missing here would not lead to new corners when it changes.
Label::Look Label::FindLook(const Batch &batch) {
    Look look{.atlas = Atlas::Current(), .scale = FindScale(batch), .color = Color()};
    if (const Hostside::Material *material = SharedMaterial()) {
        const MaterialProperties &values = material->Values();
        const Vector4 offset = values.GetVector(shadowOffsetName);
        look.outline = values.GetFloat(outlineWidthName);
        look.outlineColor = OutlineColor();
        look.shadowOffset = {offset.x, offset.y};
        look.shadowColor = values.GetColor(shadowColorName, Foundation::Color::Clear);
    }
    return look;
}

void Label::Draw(Batch &batch, const Camera *camera, float alpha) {
    // Must come before needsCorners is read below, because LaidOut sets it.
    if (IsShapeDirty())
        Rebuild();
    Foundation::Color by = Tint();
    by.a *= alpha;
    if (by.a * Color().a <= 0 || text.empty() || !Atlas::Current())
        return;
    const Look look = FindLook(batch);
    const bool isNew = std::exchange(needsCorners, false) || look != shown;
    if (isNew) {
        // BuildCorners and AddGlyphs read the scale and the colors from `shown`, so it is set
        // first.
        shown = look;
        BuildCorners();
    }
    const Placement placement{GetTransform()->Changes(), camera ? camera->GetTransform()->Changes() : 0, by};
    // After a move, the first drawing only places the corners. The second finds the same
    // placement, sets `rested` and snaps them to pixels; from the third on, placedCorners is used
    // again as it is.
    if (isNew || !rested || placement != placed) {
        rested = placement == placed;
        placed = placement;
        // Starts from the unchanged corners each time, so the shifts of SnapToPixels do not add
        // up.
        PlaceCorners(corners, by, placedCorners);
        if (rested)
            SnapToPixels(batch, camera);
    }
    size_t begin = 0;
    for (const Part &part : parts) {
        const std::span<const Vertex> shape = std::span(placedCorners).subspan(begin, part.end - begin);
        if (part.page >= 0)
            batch.DrawFromAtlas({nullptr, SharedMaterial()}, part.page, shape);
        else if (part.texture)
            batch.DrawQuads({part.texture.Get(), SharedMaterial()}, shape);
        // Also moves past a sprite without a texture, or the following parts would draw the wrong
        // corners.
        begin = part.end;
    }
}

// The corners lie on whole pixels relative to the pivot, so the pivot must lie on a whole pixel, too.
void Label::SnapToPixels(const Batch &batch, const Camera *camera) {
    const Matrix4x4 &world = GetTransform()->LocalToWorld();
    // The tolerance is relative to the scale, so small labels are judged like large ones. A turned
    // label is not snapped.
    const bool isUpright = std::abs(world(0, 1)) + std::abs(world(1, 0)) < 1e-5f * std::abs(world(0, 0));
    if (!isUpright || (camera && camera->GetTransform()->Rotation() != Quaternion::Identity))
        return;
    const Vector2 pivot = (camera ? camera->WorldToScreenPoint(world.Position()) : world.Position()).XY();
    // A pivot at 100.3 pixels moves by -0.3, which is -0.15 units at 2 pixels per unit.
    const Vector2 shift = (Vector2(Math::RoundToInt(pivot)) - pivot) / batch.PixelsPerUnit();
    for (Vertex &corner : placedCorners)
        corner.position += shift;
}

// Later corners cover earlier ones, so the shadow comes first, then the outline, then the text
// itself.
void Label::BuildCorners() {
    corners.clear();
    parts.clear();
    // The former sets are kept until the new ones are found, so that shared glyphs stay in the atlas.
    const auto former = std::ssize(glyphSets);
    const auto fade = [this](Foundation::Color color) { return color.WithAlpha(color.a * shown.color.a); };
    if (shown.shadowColor.a > 0)
        AddGlyphs(shown.outline, shown.shadowOffset, fade(shown.shadowColor));
    if (shown.outline > 0)
        AddGlyphs(shown.outline, {}, fade(shown.outlineColor));
    // Without a color, each glyph uses its own, and sprites are added; they have neither shadow
    // nor outline.
    AddGlyphs(0, {}, std::nullopt);
    glyphSets.erase(glyphSets.begin(), glyphSets.begin() + former);
}

void Label::AddGlyphs(float outline, const Vector2 &shift, const std::optional<Foundation::Color> &color) {
    const FontFace *face = nullptr;
    GlyphStyle style;
    GlyphSet *set = nullptr;
    for (const TextGlyph &glyph : layout.Glyphs()) {
        if (!glyph.isVisible)
            continue;
        if (!glyph.face) {
            if (!color && glyph.sprite)
                AddSprite(glyph);
            continue;
        }
        const GlyphStyle wanted{glyph.size * shown.scale, outline * shown.scale, glyph.isThickened, glyph.isSlanted};
        // Neighbouring glyphs mostly share face and style, so the set is looked up only when one
        // of these changes.
        if (!set || glyph.face != face || wanted != style) {
            face = glyph.face;
            style = wanted;
            // The list shares ownership of the set, so the plain pointer stays valid while the
            // list grows.
            set = glyphSets.emplace_back(GlyphSet::For(*face, style)).get();
        }
        // The pen's position as whole pixels, and the shift within the pixel.
        const Vector2 pen = (glyph.position + shift) * shown.scale;
        // A pen at 10.6 gives 42 steps: pixel 10 and shift 2, a half. At -0.3 it is -1 step:
        // rounding down gives pixel -1 and shift 3, so the shift is never negative.
        const int steps = Math::RoundToInt(pen.x * GlyphSet::shifts);
        const int pixel = Math::FloorToInt(float(steps) / GlyphSet::shifts);
        const GlyphSet::Image *image = set->Find(glyph.number, steps - pixel * GlyphSet::shifts);
        if (!image)
            continue;
        // Pictures differ only by their horizontal shift, so the height is rounded to a whole
        // pixel.
        const Vector2 corner = Vector2(float(pixel), std::round(pen.y)) + image->area.Position();
        const Foundation::Color own =
            glyph.color ? Foundation::Color(*glyph.color).WithAlpha(shown.color.a) : shown.color;
        // Pixels become the label's units again, since the label's transform is applied later.
        AddQuad(glyph, {corner / shown.scale, image->area.Size() / shown.scale}, image->image.Area(),
                color.value_or(own));
        AddPart(image->image.Page(), nullptr);
    }
}

void Label::AddSprite(const TextGlyph &glyph) {
    const Vector2 own = glyph.sprite->Rect().Size();
    // The height follows from the sprite's proportions: a sprite of 40 by 60 shown 20 wide becomes
    // 30 high.
    const Vector2 size(glyph.width, glyph.width * own.y / own.x);
    AddQuad(glyph, {glyph.position, size}, glyph.sprite->TextureArea(),
            Foundation::Color::White.WithAlpha(shown.color.a));
    AddPart(-1, glyph.sprite->Texture());
}

// Adds four corners, going round from the lower left by way of the upper left.
void Label::AddQuad(const TextGlyph &glyph, const Rect &area, const Rect &uv, const Color32 &color) {
    const Vector2 foot = glyph.Foot();
    const bool isMoved = glyph.angle != 0 || glyph.scale != Vector2::One || glyph.shift != Vector2::Zero;
    const Matrix4x4 effect =
        isMoved ? Matrix4x4::TRS(foot + glyph.shift, Quaternion::Euler(0, 0, glyph.angle), Vector3(glyph.scale, 1))
                : Matrix4x4::Identity;
    for (const Vector2 &place : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
        const Vector2 point = area.Min() + area.Size() * place;
        // The glyph turns and grows about its foot: with the foot at 10 and a scale of 2, a corner
        // at 12 goes to 14.
        corners.push_back({.position = isMoved ? effect.MultiplyPoint(point - foot) : Vector3(point),
                           .uv = uv.Min() + uv.Size() * place,
                           .color = color,
                           .detail = place});
    }
}

// Call it after AddQuad, because the end is taken from the number of corners. Only neighbours with
// the same page and texture are joined, which keeps the order of drawing.
void Label::AddPart(int page, Texture *texture) {
    if (parts.empty() || parts.back().page != page || parts.back().texture != texture)
        parts.push_back({page, texture, 0});
    parts.back().end = corners.size();
}

}

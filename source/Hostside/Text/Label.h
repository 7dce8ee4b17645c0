#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/Graphic.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Text/GlyphCache.h"
#include "Hostside/Text/TextLayout.h"

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Hostside {

// Text on a canvas; in the world it stands on an object with a canvas of its own.
//
// Its material, the font material, also gives the text an outline and a shadow, in canvas units: "_OutlineWidth",
// "_OutlineColor", "_ShadowOffset" and "_ShadowColor".
class Label final : public Graphic, public ILayoutElement, private TextOptions {
public:
    // Raised when the text has been laid out again. Handlers may still change the glyphs for the same frame.
    Signal<Label> LayoutChanged;

    const std::string &Text() const { return text; }
    void SetText(std::string_view newText);

    // Null for the default font.
    Hostside::Font *Font() const { return font.Get(); }
    void SetFont(Hostside::Font *newFont) { Change(font, newFont); }
    float FontSize() const { return fontSize; }
    void SetFontSize(float size) { Change(fontSize, size); }
    bool IsBold() const { return isBold; }
    void SetBold(bool is) { Change(isBold, is); }
    bool IsItalic() const { return isItalic; }
    void SetItalic(bool is) { Change(isItalic, is); }
    Hostside::Alignment Alignment() const { return alignment; }
    void SetAlignment(Hostside::Alignment newAlignment) { Change(alignment, newAlignment); }
    bool IsRich() const { return isRich; }
    void SetRich(bool is) { Change(isRich, is); }
    bool Wraps() const { return wraps; }
    void SetWraps(bool does) { Change(wraps, does); }
    TextOverflow Overflow() const { return overflow; }
    void SetOverflow(TextOverflow newOverflow) { Change(overflow, newOverflow); }
    float LineSpacing() const { return lineSpacing; }
    void SetLineSpacing(float factor) { Change(lineSpacing, factor); }
    // Whether the font becomes smaller if the text does not fit.
    bool HasBestFit() const { return hasBestFit; }
    void SetBestFit(bool has, float minSize = 10);
    // The sprites that tags can name; by default "fonts/Sprites".
    SpriteAtlas *Sprites() const { return sprites.Get(); }
    void SetSprites(SpriteAtlas *newSprites) { Change(sprites, newSprites); }

    // A property of the font material. Setting it gives this label a material of its own.
    Foundation::Color OutlineColor() const;
    void SetOutlineColor(const Foundation::Color &color);
    float OutlineWidth() const;
    void SetOutlineWidth(float width);

    // The room that the text takes, or that another text would take, in lines of at most this length. 0 is any length.
    Vector2 PreferredSize(float maxWidth = 0);
    Vector2 PreferredSize(std::string_view otherText, float maxWidth = 0) const;

    // The text's layout, with all positions relative to the pivot.
    const TextLayout &LaidOut();
    // Lets effects change the glyphs. They call OnGlyphsChanged afterwards.
    std::vector<TextGlyph> &Glyphs() { return LaidOut(), layout.Glyphs(); }
    void OnGlyphsChanged() { needsCorners = true; }

    // The index of the link under a point of the screen; -1 for none.
    int FindLink(const Vector2 &screen, const Camera *camera);
    // The name in the link's tag: <link="terms"> gives "terms".
    const std::string &LinkId(int link) { return LaidOut().Links().at(size_t(link)); }

    void MeasureLayout(RectTransform::Axis axis) override;
    LayoutLength Length(RectTransform::Axis axis) const override { return lengths[size_t(axis)]; }

    // Called when the text or style has changed, or the fallbacks of a font.
    void OnTextChanged();
    void OnFieldsChanged() override { OnTextChanged(); }

    static void Describe(TypeDescription<Label> type);

protected:
    void OnRectSizeChanged() override;
    void BuildShape(std::vector<Vertex> &) override {}
    void Rebuild() override;
    void Draw(Batch &batch, const Camera *camera, float alpha) override;

private:
    friend TypeDescription<Label>;

    // Successive corners that are drawn together, since they share a page of the atlas or show the same sprite. For
    // sprites the page is -1.
    struct Part {
        int page;
        Ref<Texture> texture;
        size_t end;
    };
    // What the text's vertices are made from, besides the layout.
    struct Look {
        const Atlas *atlas = nullptr;
        // Pixels for each canvas unit.
        float scale = 0;
        Foundation::Color color;
        float outline = 0;
        Foundation::Color outlineColor;
        Vector2 shadowOffset;
        Foundation::Color shadowColor;

        bool operator==(const Look &) const = default;
    };
    // When one of these values changes, the text's vertices are placed again.
    struct Placement {
        uint32_t moves = 0;
        uint32_t cameraMoves = 0;
        Foundation::Color color;

        bool operator==(const Placement &) const = default;
    };

    template <typename T>
    void Change(T &option, const std::type_identity_t<T> &value) {
        if (option == value)
            return;
        option = value;
        OnTextChanged();
    }
    TextLayout &Shaped();

    float FindScale(const Batch &batch);
    Look FindLook(const Batch &batch);
    void SnapToPixels(const Batch &batch, const Camera *camera);
    void BuildCorners();
    void AddGlyphs(float outline, const Vector2 &shift, const std::optional<Foundation::Color> &color);
    void AddSprite(const TextGlyph &glyph);
    void AddQuad(const TextGlyph &glyph, const Rect &area, const Rect &uv, const Color32 &color);
    void AddPart(int page, Texture *texture);

    std::string text;

    TextLayout layout;
    bool isShaped = false;
    bool isLaidOut = false;
    std::array<LayoutLength, 2> lengths;

    // Whether the vertices in `corners` must be made again. `shown` is the look for which they were last made.
    bool needsCorners = true;
    Look shown;
    float seenScale = 0;
    // The glyphs stay in the atlas as long as these sets are held.
    std::vector<std::shared_ptr<GlyphSet>> glyphSets;
    std::vector<Part> parts;
    std::vector<Vertex> corners;
    Placement placed;
    bool rested = false;
    std::vector<Vertex> placedCorners;
};

}

using namespace Hostside;

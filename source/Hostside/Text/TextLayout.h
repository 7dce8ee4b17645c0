#pragma once

#include "Hostside/Canvas/Alignment.h"
#include "Hostside/Drawing/SpriteAtlas.h"
#include "Hostside/Text/Font.h"
#include "Hostside/Text/RichText.h"

#include <string>
#include <vector>

namespace Hostside {

// What happens to text that is higher than its area, or wider and not wrapped.
enum class TextOverflow { Overflow, Truncate, Ellipsis };

struct TextOptions {
    Ref<Hostside::Font> font;
    float fontSize = 36;
    bool isBold = false;
    bool isItalic = false;
    // Whether the text may contain tags.
    bool isRich = true;
    bool wraps = true;
    TextOverflow overflow = TextOverflow::Overflow;
    Hostside::Alignment alignment = Hostside::Alignment::UpperLeft;
    // As a multiple of the usual distance.
    float lineSpacing = 1;
    // Whether the font gets the largest size, from the minimum up to the font size, at which the whole text fits.
    bool hasBestFit = false;
    float minSize = 10;
    // The sprites that tags can name.
    Ref<SpriteAtlas> sprites;
};

// A glyph or sprite with its position, relative to the area's origin.
struct TextGlyph {
    // Null for a sprite.
    const FontFace *face = nullptr;
    Ref<Hostside::Sprite> sprite;
    uint32_t number = 0;
    bool isThickened = false;
    bool isSlanted = false;
    bool isVisible = true;

    // The position in the text without tags where the glyph's characters begin.
    size_t place = 0;
    int link = -1;
    std::optional<Color32> color;

    // The pen's position on the baseline. After the glyph it moves on by `width`.
    Vector2 position;
    float size = 0;
    float width = 0;

    // Set by effects: the glyph is turned and scaled about its Foot(), and then shifted.
    float angle = 0;
    Vector2 scale = Vector2::One;
    Vector2 shift;

    Vector2 Foot() const { return {position.x + width / 2, position.y}; }
};

struct TextLine {
    // The index of the line's first glyph, and the index after its last one. `begin` and `end` are positions in the
    // text without tags.
    size_t firstGlyph = 0;
    size_t endGlyph = 0;
    size_t begin = 0;
    size_t end = 0;
    Rect area;
    float baseline = 0;
};

// Text cut into lines. Shaping it is the costly part, and is done again only when the text or its font changes.
class TextLayout {
public:
    void SetText(std::string_view newSource, const TextOptions &newOptions);
    // Places all lines and glyphs in the area.
    void Arrange(const Rect &area);

    // The room that the text takes if its lines may not be longer than maxWidth. 0 sets no limit.
    Vector2 Measure(float maxWidth) const;

    const std::string &Text() const { return styled.text; }
    const std::vector<std::string> &Links() const { return styled.links; }
    const std::vector<TextLine> &Lines() const { return lines; }
    const std::vector<TextGlyph> &Glyphs() const { return glyphs; }
    std::vector<TextGlyph> &Glyphs() { return glyphs; }
    // The size in use. With hasBestFit, it may be smaller than the requested one.
    float FontSize() const { return fontSize; }

    // The upright line of a caret that stands before a position in the text. PlaceAt returns the position that is
    // nearest to a point.
    Rect CaretAt(size_t place) const;
    size_t PlaceAt(const Vector2 &point) const;

private:
    // A shaped glyph that has no position yet. Lengths are fractions of the font size.
    struct Piece {
        TextGlyph glyph;
        TextStyle style;
        Vector2 offset;
        float advance = 0;
        float ascent = 0;
        float descent = 0;
        float lineHeight = 0;
        bool endsLine = false;
        bool mayBreakBefore = false;

        float SizeIn(float fontSize) const { return style.size > 0 ? style.size : fontSize * style.sizeFactor; }
        float WidthIn(float fontSize) const { return advance * SizeIn(fontSize); }
    };
    // The pieces of one line, and its measures.
    struct Line {
        size_t begin = 0;
        size_t end = 0;
        // The width without spaces at the end.
        float width = 0;
        float ascent = 0;
        float descent = 0;
        float height = 0;
        bool isShortened = false;
    };

    void Shape();
    void ShapeText(size_t begin, size_t end, const TextStyle &style);
    void ShapePart(size_t begin, size_t end, const TextStyle &style, const Font::Choice &face);
    void AddSprite(size_t place, const TextStyle &style, const TextSprite &wanted);
    void AddLineEnd(size_t place, const TextStyle &style);
    void FindBreaks();

    std::vector<Line> CutLines(float maxWidth, float size) const;
    Line MakeLine(size_t begin, size_t end, float size) const;
    float HeightOf(const std::vector<Line> &cut) const;
    float FindBestSize(const Vector2 &room) const;
    bool Fits(const Vector2 &room, float size) const;
    void HideOverflow(std::vector<Line> &cut, const Vector2 &room) const;
    void PlaceLine(const Line &line, const Vector2 &start, float height);
    void PlacePiece(const Piece &piece, Vector2 &pen);

    std::string source;
    TextOptions options;
    Ref<const Font> font;
    StyledText styled;
    std::vector<Piece> pieces;
    // The glyphs that replace text that does not fit.
    std::vector<Piece> ellipsis;

    float fontSize = 0;
    std::vector<TextLine> lines;
    std::vector<TextGlyph> glyphs;
};

}

using namespace Hostside;

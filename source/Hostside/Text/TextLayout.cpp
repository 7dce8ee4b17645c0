/*
 * Shapes text into pieces with lengths relative to the font size, then cuts these into lines and
 * places them in an area. SetText() does the shaping, and Arrange() chooses the size, cuts the
 * lines, hides what does not fit and fills the lists of lines and glyphs. Those lists keep their
 * old content after SetText() until Arrange() is called again, and the carets are found from them.
 * Measure() cuts the same pieces without touching the placed result. Positions in the text are
 * byte offsets into the text without tags, and y grows upwards.
 */
#include "Hostside/Text/TextLayout.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/ContentLoader.h"

#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/utext.h>

#include <algorithm>
#include <cmath>

namespace Hostside {

DESCRIBED_ENUM(TextOverflow, "Hostside.TextOverflow", {"Overflow", TextOverflow::Overflow},
               {"Truncate", TextOverflow::Truncate}, {"Ellipsis", TextOverflow::Ellipsis})

// Overwrites `styled` and so reuses its memory, since the rows of a list may get other texts in every frame.
static void SetPlainText(StyledText &styled, std::string_view text) {
    styled.text = text;
    styled.runs.assign(1, {0, {}});
    styled.links.clear();
    styled.sprites.clear();
}

void TextLayout::SetText(std::string_view newSource, const TextOptions &newOptions) {
    source = newSource;
    // Compares with the old options, so it must come before they are replaced. While no font is
    // held, each call tries again to get one.
    if (!font || newOptions.font != options.font)
        font = newOptions.font ? newOptions.font : Ref(Font::Default());
    options = newOptions;
    // Text without '<' cannot contain a tag, so it skips the parser.
    if (options.isRich && Contains(source, "<"))
        styled = ParseRichText(source);
    else
        SetPlainText(styled, source);
    Shape();
}

// --- Shaping ---

void TextLayout::Shape() {
    ellipsis.clear();
    pieces.clear();
    // Without a font there are no pieces, and Arrange() places one line without glyphs or height.
    if (!font)
        return;
    if (options.overflow == TextOverflow::Ellipsis) {
        std::string text = "…";
        // ShapeText() reads from styled.text and appends to `pieces`, so the ellipsis takes the
        // place of both for a moment. It gets the label's style, but not that of any tag.
        styled.text.swap(text);
        ShapeText(0, styled.text.size(), {});
        styled.text.swap(text);
        ellipsis = pieces;
        pieces.clear();
    }
    for (size_t i = 0; i < styled.runs.size(); ++i) {
        const StyledText::Run &run = styled.runs[i];
        const size_t end = i + 1 < styled.runs.size() ? styled.runs[i + 1].begin : styled.text.size();
        if (run.sprite >= 0)
            AddSprite(run.begin, run.style, styled.sprites[size_t(run.sprite)]);
        else
            ShapeText(run.begin, end, run.style);
    }
    FindBreaks();
}

// Splits the text into parts, each for the first font that has its characters.
void TextLayout::ShapeText(size_t begin, size_t end, const TextStyle &style) {
    const bool isBold = options.isBold || style.isBold;
    const bool isItalic = options.isItalic || style.isItalic;
    size_t partBegin = begin;
    Font::Choice part;
    std::string_view rest = std::string_view(styled.text).substr(begin, end - begin);
    while (!rest.empty()) {
        // Taken before TakeCharacter() shortens `rest`, so it is the offset where the character
        // begins.
        const size_t place = end - rest.size();
        const char32_t character = TakeCharacter(rest);
        if (character == '\n') {
            // The line break itself is never shaped. "ab\ncd" gives the part 0 to 2, a line end at
            // 2, and the part 3 to 5.
            ShapePart(partBegin, place, style, part);
            AddLineEnd(place, style);
            partBegin = place + 1;
            continue;
        }
        // Spaces and marks keep the font of the character before them if that font has them.
        constexpr uint32_t dependent = U_GC_M_MASK | U_GC_Z_MASK | U_GC_CF_MASK;
        // The format characters include the joiner U+200D, so a joined sequence is not cut at the
        // joiner if the font has it.
        if (place > partBegin && part.face && (U_GET_GC_MASK(UChar32(character)) & dependent) &&
            part.face->Has(character))
            continue;
        Font::Choice next = font->FindFace(character, isBold, isItalic);
        // A character that no font has is still shaped, with the font's own face.
        if (!next.face)
            next = font->OwnFace(isBold, isItalic);
        if (next == part)
            continue;
        // At the first character the part is still empty, and ShapePart() returns at once.
        ShapePart(partBegin, place, style, part);
        partBegin = place;
        part = next;
    }
    ShapePart(partBegin, end, style, part);
}

void TextLayout::ShapePart(size_t begin, size_t end, const TextStyle &style, const Font::Choice &choice) {
    if (begin == end || !choice.face)
        return;
    thread_local std::vector<FontFace::Glyph> shaped;
    shaped.clear();
    choice.face->Shape(styled.text, begin, end, shaped);
    for (const FontFace::Glyph &glyph : shaped) {
        Piece piece;
        piece.glyph.face = choice.face;
        piece.glyph.number = glyph.number;
        piece.glyph.isThickened = choice.needsThickening;
        piece.glyph.isSlanted = choice.needsSlant;
        piece.glyph.place = glyph.place;
        std::string_view rest = std::string_view(styled.text).substr(glyph.place);
        // White space counts as invisible: it takes up width, but neither starts a new line nor
        // counts at the end of one.
        piece.glyph.isVisible = !IsWhiteSpace(TakeCharacter(rest));
        piece.style = style;
        piece.offset = glyph.offset;
        piece.advance = glyph.advance;
        // Centres the glyph in its fixed width: with 0.75 and an advance of 0.5, it moves by
        // 0.125. Glyphs without an advance, such as combining marks, are left alone, as they would
        // otherwise take a width of their own.
        if (style.fixedAdvance > 0 && glyph.advance > 0) {
            piece.offset.x += (style.fixedAdvance - glyph.advance) / 2;
            piece.advance = style.fixedAdvance;
        }
        piece.ascent = choice.face->Ascent();
        piece.descent = choice.face->Descent();
        piece.lineHeight = choice.face->LineHeight();
        pieces.push_back(piece);
    }
}

// Adds a piece without width, face or sprite, which is how PlaceAt() recognises a line break. Its
// measures give an empty line its height, and follow a size tag around it.
void TextLayout::AddLineEnd(size_t place, const TextStyle &style) {
    Piece piece;
    piece.glyph.place = place;
    piece.glyph.isVisible = false;
    piece.style = style;
    if (const FontFace *face = font->OwnFace(false, false).face) {
        piece.ascent = face->Ascent();
        piece.descent = face->Descent();
        piece.lineHeight = face->LineHeight();
    }
    piece.endsLine = true;
    pieces.push_back(piece);
}

void TextLayout::AddSprite(size_t place, const TextStyle &style, const TextSprite &wanted) {
    const SpriteAtlas *atlas =
        options.sprites ? options.sprites.Get() : ContentLoader::Current().Load<SpriteAtlas>("fonts/Sprites").Get();
    if (!atlas)
        return;
    const std::vector<Ref<Sprite>> &all = atlas->Sprites();
    Sprite *sprite = atlas->GetSprite(wanted.name);
    if (wanted.name.empty() && wanted.index >= 0 && size_t(wanted.index) < all.size())
        sprite = all[size_t(wanted.index)].Get();
    // The height is a divisor below. A sprite that is not found gets no piece, though its
    // character stays in the text.
    if (!sprite || sprite->Rect().height <= 0)
        return;
    Piece piece;
    piece.glyph.sprite = sprite;
    piece.glyph.place = place;
    piece.style = style;
    // Sprites are as high as a line of letters, and reach a little below them.
    static constexpr float height = 1.1f;
    // A sprite of 64 by 32 gets an advance of 2.2 font sizes. Its ascent and line height stay 0,
    // so it does not make a line of letters higher.
    piece.advance = height * sprite->Rect().width / sprite->Rect().height;
    piece.offset = {0, -0.2f};
    pieces.push_back(piece);
}

namespace {

// Finds where the lines of any language may be broken.
class LineBreaker {
public:
    LineBreaker() : breaks(ubrk_open(UBRK_LINE, "", nullptr, 0, &status)) {}
    ~LineBreaker() {
        ubrk_close(breaks);
        utext_close(&text);
    }
    LineBreaker(const LineBreaker &) = delete;

    template <typename F>
    void ForEach(const std::string &source, F &&action) {
        // ICU reports breaks in the units of the text it is given, here UTF-8 bytes, so they can
        // be compared with the places of glyphs.
        utext_openUTF8(&text, source.data(), int64_t(source.size()), &status);
        ubrk_setUText(breaks, &text, &status);
        // Without breaks, CutLines() can still cut a line before any visible piece.
        if (U_FAILURE(status))
            return;
        for (int32_t place = ubrk_next(breaks); place != UBRK_DONE; place = ubrk_next(breaks))
            action(size_t(place));
    }

private:
    // Must be declared before `breaks`, whose initialiser writes to it.
    UErrorCode status = U_ZERO_ERROR;
    UText text = UTEXT_INITIALIZER;
    UBreakIterator *breaks;
};
constinit ProcessWide<LineBreaker> lineBreaker;

}

void TextLayout::FindBreaks() {
    if (!options.wraps)
        return;
    // One pass is enough as long as places and breaks both ascend. In "ab cd" the break at 3 marks
    // the piece of "c", while the one at 5 is the text's end and marks none. A break inside a
    // ligature finds no piece that begins there and is skipped.
    auto piece = pieces.begin();
    lineBreaker.Get().ForEach(styled.text, [&](size_t place) {
        while (piece != pieces.end() && piece->glyph.place < place)
            ++piece;
        if (piece != pieces.end() && piece->glyph.place == place)
            piece->mayBreakBefore = true;
    });
}

// --- Lines ---

namespace {

// Lines for measuring, which are soon dropped. Their memory is reused for the next such lines, since a text is cut into
// lines several times.
template <typename Line>
struct PassingLines : std::vector<Line> {
    explicit PassingLines(std::vector<Line> cut) : std::vector<Line>(std::move(cut)) {}
    PassingLines(const PassingLines &) = delete;
    ~PassingLines() {
        this->clear();
        this->swap(spare);
    }

    static inline thread_local std::vector<Line> spare;
};

}

TextLayout::Line TextLayout::MakeLine(size_t begin, size_t end, float size) const {
    Line line{.begin = begin, .end = end};
    float width = 0;
    for (size_t i = begin; i < end; ++i) {
        const Piece &piece = pieces[i];
        const float pieceSize = piece.SizeIn(size);
        width += piece.WidthIn(size);
        // With widths of 10, 5, 10 and 5 for "a b ", the line is 25 wide: the inner space counts,
        // the last one does not.
        if (piece.glyph.isVisible)
            line.width = width;
        line.ascent = std::max(line.ascent, piece.ascent * pieceSize);
        line.descent = std::max(line.descent, piece.descent * pieceSize);
        line.height = std::max(line.height, piece.lineHeight * pieceSize);
    }
    // A line without letters, empty or with sprites alone, is as high as one with letters.
    if (const FontFace *face = line.height > 0 || !font ? nullptr : font->OwnFace(false, false).face) {
        line.ascent = face->Ascent() * size;
        line.descent = face->Descent() * size;
        line.height = face->LineHeight() * size;
    }
    return line;
}

std::vector<TextLayout::Line> TextLayout::CutLines(float maxWidth, float size) const {
    const bool isCut = options.wraps && maxWidth > 0;
    // Allows a little more than `maxWidth`, since text that was measured must fit into the same width when it is laid
    // out.
    const float room = maxWidth + 0.01f;
    // Taking the spare memory leaves an empty vector behind, so two sets of lines never share it.
    // The callers wrap the result in PassingLines, which gives it back.
    std::vector<Line> cut = std::exchange(PassingLines<Line>::spare, {});
    size_t begin = 0;
    size_t lastBreak = 0;
    float width = 0;
    const auto end = [&](size_t place) {
        cut.push_back(MakeLine(begin, place, size));
        // While `lastBreak` equals `begin`, the current line has no place to break.
        begin = lastBreak = place;
        width = 0;
    };
    for (size_t i = 0; i < pieces.size(); ++i) {
        const Piece &piece = pieces[i];
        if (piece.mayBreakBefore)
            lastBreak = i;
        width += piece.WidthIn(size);
        // Spaces may stick out of the room. The check of `begin` leaves at least one piece in each
        // line, however narrow the room is.
        if (isCut && width > room && piece.glyph.isVisible && i > begin) {
            // A word that is too long for any line is broken anywhere.
            end(lastBreak > begin ? lastBreak : i);
            // The pieces after the break have moved to the new line. With a room of 100 and 20 for
            // each character, "aaa bbb" overflows at the second "b"; the line ends after the
            // space, and the new one starts with a width of 40.
            for (size_t j = begin; j <= i; ++j)
                width += pieces[j].WidthIn(size);
        }
        if (piece.endsLine)
            end(i + 1);
    }
    // Also adds the empty line after a final line break, and the only line of an empty text.
    end(pieces.size());
    return cut;
}

float TextLayout::HeightOf(const std::vector<Line> &cut) const {
    float height = 0;
    // The spacing applies to all lines but the first: three lines of 40 with a spacing of 1.5 take
    // 160. Arrange() must use the same rule.
    for (size_t i = 0; i < cut.size(); ++i)
        height += cut[i].height * (i > 0 ? options.lineSpacing : 1);
    return height;
}

Vector2 TextLayout::Measure(float maxWidth) const {
    // Uses the requested size, even if best fit would choose a smaller one.
    const PassingLines cut(CutLines(maxWidth, options.fontSize));
    float width = 0;
    for (const Line &line : cut)
        width = std::max(width, line.width);
    return {width, HeightOf(cut)};
}

bool TextLayout::Fits(const Vector2 &room, float size) const {
    const PassingLines cut(CutLines(room.x, size));
    return HeightOf(cut) <= room.y + 0.01f &&
           std::ranges::all_of(cut, [&](const Line &line) { return line.width <= room.x + 0.01f; });
}

float TextLayout::FindBestSize(const Vector2 &room) const {
    if (!options.hasBestFit || Fits(room, options.fontSize))
        return options.fontSize;
    // Looks for the largest whole size that fits, between one that fits and one that does not.
    float fitting = std::min(options.minSize, options.fontSize);
    float tooLarge = options.fontSize;
    while (tooLarge - fitting > 1) {
        const float middle = std::floor((fitting + tooLarge) / 2);
        // Rounding down can reach the lower bound if that is no whole number: 10.2 and 11.5 give
        // 10.
        if (middle <= fitting)
            break;
        (Fits(room, middle) ? fitting : tooLarge) = middle;
    }
    return fitting;
}

// Removes the lines that don't fit, but never the first one.
void TextLayout::HideOverflow(std::vector<Line> &cut, const Vector2 &room) const {
    if (options.overflow == TextOverflow::Overflow || cut.empty())
        return;
    const size_t all = cut.size();
    while (cut.size() > 1 && HeightOf(cut) > room.y + 0.01f)
        cut.pop_back();
    // Stays 0 for Truncate, since Shape() fills the ellipsis only for its own mode. `fontSize`
    // must already be set.
    float endWidth = 0;
    for (const Piece &piece : ellipsis)
        endWidth += piece.WidthIn(fontSize);
    for (Line &line : cut) {
        // The last line left is shortened even if it fits, so that the ellipsis shows that text is
        // missing.
        const bool losesLines = &line == &cut.back() && cut.size() < all;
        if (line.width <= room.x + 0.01f && !losesLines)
            continue;
        size_t end = line.end;
        // Drops invisible pieces at the end, then more until the ellipsis fits too. With a room of
        // 100, an ellipsis of 20 and six letters of 20, four letters stay. If none fits, the
        // ellipsis stands alone.
        while (end > line.begin && (!pieces[end - 1].glyph.isVisible ||
                                    MakeLine(line.begin, end, fontSize).width + endWidth > room.x + 0.01f))
            --end;
        line = MakeLine(line.begin, end, fontSize);
        line.width += endWidth;
        line.isShortened = true;
    }
}

// --- Placing ---

void TextLayout::Arrange(const Rect &area) {
    lines.clear();
    glyphs.clear();
    // Comes first, since hiding and placing both read `fontSize`.
    fontSize = FindBestSize(area.Size());
    PassingLines cut(CutLines(area.width, fontSize));
    HideOverflow(cut, area.Size());

    const Vector2 before = SpareBefore(options.alignment);
    // `before` is the share of the spare room that lies before the text. In an area from 0 to 100,
    // text 40 high with a share of 0.5 starts at 70. If the text is too high, the spare room is
    // negative and the text sticks out by the same shares.
    float top = area.YMax() - (area.height - HeightOf(cut)) * before.y;
    for (size_t i = 0; i < cut.size(); ++i) {
        const float height = cut[i].height * (i > 0 ? options.lineSpacing : 1);
        PlaceLine(cut[i], {area.x + (area.width - cut[i].width) * before.x, top}, height);
        top -= height;
    }
}

void TextLayout::PlaceLine(const Line &line, const Vector2 &start, float height) {
    // Spare height is divided above and below the letters.
    const float baseline = start.y - (height - line.ascent - line.descent) / 2 - line.ascent;
    const auto placeOf = [&](size_t piece) {
        // The end of the last line is no piece, so the text's length stands for it.
        return piece < pieces.size() ? pieces[piece].glyph.place : styled.text.size();
    };
    TextLine &placed = lines.emplace_back();
    placed.begin = placeOf(line.begin);
    placed.end = placeOf(line.end);
    placed.area = {start.x, start.y - height, line.width, height};
    placed.baseline = baseline;
    placed.firstGlyph = glyphs.size();
    Vector2 pen(start.x, baseline);
    for (size_t i = line.begin; i < line.end; ++i)
        PlacePiece(pieces[i], pen);
    if (line.isShortened) {
        for (const Piece &piece : ellipsis)
            PlacePiece(piece, pen);
    }
    placed.endGlyph = glyphs.size();
}

void TextLayout::PlacePiece(const Piece &piece, Vector2 &pen) {
    TextGlyph &glyph = glyphs.emplace_back(piece.glyph);
    glyph.size = piece.SizeIn(fontSize);
    // The offset moves only the glyph. The pen stays on the baseline and advances by the width
    // alone.
    glyph.position = pen + piece.offset * glyph.size;
    glyph.width = piece.WidthIn(fontSize);
    glyph.color = piece.style.color;
    glyph.link = piece.style.link;
    pen.x += glyph.width;
}

// --- Carets ---

Rect TextLayout::CaretAt(size_t place) const {
    if (lines.empty())
        return {};
    const auto after = std::ranges::find_if(lines, [place](const TextLine &line) { return line.begin > place; });
    // The last line that begins at or before the place. With lines that begin at 0 and 4, place 4
    // is at the start of the second line, not the end of the first.
    const TextLine &line = *std::prev(after == lines.begin() ? std::next(after) : after);
    float x = line.area.x;
    for (size_t i = line.firstGlyph; i < line.endGlyph && glyphs[i].place < place; ++i)
        x += glyphs[i].width;
    return {x, line.area.y, 0, line.area.height};
}

size_t TextLayout::PlaceAt(const Vector2 &point) const {
    if (lines.empty())
        return 0;
    // Lines run from top to bottom, so a point above them all finds the first line, and one below
    // them all gets the last.
    const auto below = std::ranges::find_if(lines, [&](const TextLine &line) { return point.y >= line.area.y; });
    const TextLine &line = below == lines.end() ? lines.back() : *below;
    for (size_t i = line.firstGlyph; i < line.endGlyph; ++i) {
        // The last glyph of a line is its line break, and a caret can only stand before that.
        if (point.x < glyphs[i].Foot().x || (!glyphs[i].face && !glyphs[i].sprite))
            return glyphs[i].place;
    }
    return line.end;
}

}

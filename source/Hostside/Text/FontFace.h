#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Errors.h"
#include "Foundation/Geometry.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Hostside {

// A picture of one glyph in white; the pen stands at the origin, on the baseline.
struct GlyphPicture {
    Vector2Int size;
    // The lower left corner of the picture, in pixels from the pen.
    Vector2Int corner;
    std::vector<Color32> pixels;
};

// How glyphs are drawn into pictures.
struct GlyphStyle {
    // The height of the em.
    float pixels = 0;
    // The number of pixels by which the glyph is grown all round, for outlines.
    float outline = 0;
    // These imitate a bold or italic style for fonts that have none.
    bool isThickened = false;
    bool isSlanted = false;

    auto operator<=>(const GlyphStyle &) const = default;
};

// One font file. Lengths are given as multiples of the font size.
class FontFace {
public:
    // Throws a FormatError if the file is no font.
    explicit FontFace(std::string file);
    ~FontFace();

    float Ascent() const { return ascent; }
    float Descent() const { return descent; }
    float LineHeight() const { return lineHeight; }

    bool Has(char32_t character) const;

    struct Glyph {
        uint32_t number;
        // The position in the text where the glyph's characters begin.
        uint32_t place;
        float advance;
        Vector2 offset;
    };
    // Adds the glyphs of a part of the text, in the order in which they are displayed.
    void Shape(std::string_view text, size_t begin, size_t end, std::vector<Glyph> &glyphs) const;

    // The shift moves the glyph to the right by a part of a pixel.
    GlyphPicture Draw(uint32_t glyph, const GlyphStyle &style, float shift) const;

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
    float ascent = 0;
    float descent = 0;
    float lineHeight = 0;
};

}

using namespace Hostside;

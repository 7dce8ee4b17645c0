#pragma once

#include "Hostside/Drawing/Atlas.h"
#include "Hostside/Text/FontFace.h"

#include <memory>
#include <unordered_map>

namespace Hostside {

// The pictures of one face's glyphs at one size, in the atlas. They stay there while a label shows them.
class GlyphSet {
public:
    struct Image {
        AtlasImage image;
        // The picture's area, in pixels from the pen.
        Rect area;
    };

    // Returns the set that other labels use already, or a new one.
    static std::shared_ptr<GlyphSet> For(const FontFace &face, const GlyphStyle &style);
    GlyphSet(const FontFace &face, const GlyphStyle &style) : face(face), style(style) {}

    // The number of pen positions within a pixel for which a glyph has a picture of its own.
    static constexpr int shifts = 4;
    // Null if there is nothing to see.
    const Image *Find(uint32_t glyph, int shift);

private:
    const FontFace &face;
    const GlyphStyle style;
    std::unordered_map<uint32_t, Image> images;
};

}

using namespace Hostside;

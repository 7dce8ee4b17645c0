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
        // In pixels from the pen.
        Rect area;
    };

    // The one that others use already, if there is one.
    static std::shared_ptr<GlyphSet> For(const FontFace &face, const GlyphStyle &style);
    GlyphSet(const FontFace &face, const GlyphStyle &style) : face(face), style(style) {}

    // Pictures are made for so many places of the pen within a pixel.
    static constexpr int shifts = 4;
    // None where there is nothing to see.
    const Image *Find(uint32_t glyph, int shift);

private:
    const FontFace &face;
    const GlyphStyle style;
    std::unordered_map<uint32_t, Image> images;
};

}

using namespace Hostside;

/*
 * Reads one font file with FreeType and HarfBuzz: Shape turns text into glyph numbers and
 * advances, and Draw turns such a number into a picture. Both libraries read the same bytes, which
 * is why the numbers of one are valid for the other. Shape divides by the em, so its results hold
 * for any font size, while Draw sets the size anew at each call. Both are const but change the
 * buffer, the face or the stroker in Parts, so calls for one face must not overlap.
 */
#include "Hostside/Text/FontFace.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include <hb.h>

#include <cmath>

namespace Hostside {

namespace {

template <typename T, auto end>
struct EndWith {
    void operator()(T *object) const { end(object); }
};
template <typename T, auto end>
using Handle = std::unique_ptr<T, EndWith<T, end>>;

using Library = std::remove_pointer_t<FT_Library>;

// The font library is shared, and ends with its last user.
std::shared_ptr<Library> OpenLibrary() {
    // Weak, so that this variable does not keep the library alive; after its last user the next
    // call starts it again.
    static std::weak_ptr<Library> opened;
    std::shared_ptr<Library> library = opened.lock();
    if (!library) {
        FT_Library created = nullptr;
        if (FT_Init_FreeType(&created) != 0)
            throw InvalidOperationError("The font library does not start");
        opened = library = std::shared_ptr<Library>(created, &FT_Done_FreeType);
    }
    return library;
}

// The library's numbers have 26 bits before the point and 6 after it.
FT_Pos ToFixed(float value) { return FT_Pos(std::lround(value * 64)); }

GlyphPicture ToPicture(const FT_BitmapGlyph glyph) {
    const FT_Bitmap &bitmap = glyph->bitmap;
    GlyphPicture picture;
    picture.size = {int(bitmap.width), int(bitmap.rows)};
    // FreeType gives the top edge above the baseline: with top 10 and 13 rows the lower edge is at
    // -3.
    picture.corner = {glyph->left, glyph->top - int(bitmap.rows)};
    picture.pixels.reserve(size_t(bitmap.width) * bitmap.rows);
    // The bitmap begins with its top row, but a picture with its lowest one.
    for (int row = int(bitmap.rows) - 1; row >= 0; --row) {
        const uint8_t *line = bitmap.buffer + ptrdiff_t(row) * bitmap.pitch;
        for (unsigned x = 0; x < bitmap.width; ++x)
            picture.pixels.emplace_back(line[x], line[x], line[x], line[x]);
    }
    return picture;
}

}

// Members end in reverse order: the stroker and the face before the library, and the bytes last,
// since the face reads them until then.
struct FontFace::Parts {
    std::string file;
    std::shared_ptr<Library> library;
    Handle<FT_FaceRec_, FT_Done_Face> face;
    Handle<hb_font_t, hb_font_destroy> shaper;
    Handle<hb_buffer_t, hb_buffer_destroy> buffer;
    Handle<std::remove_pointer_t<FT_Stroker>, FT_Stroker_Done> stroker;
};

FontFace::FontFace(std::string file) : parts(std::make_unique<Parts>()) {
    parts->file = std::move(file);
    parts->library = OpenLibrary();
    const std::string &bytes = parts->file;
    FT_Face face = nullptr;
    // FreeType does not copy the bytes, so parts->file must stay unchanged from here on.
    if (FT_New_Memory_Face(parts->library.get(), reinterpret_cast<const FT_Byte *>(bytes.data()), FT_Long(bytes.size()),
                           0, &face) != 0)
        throw FormatError("This is no font");
    parts->face.reset(face);
    if (!FT_IS_SCALABLE(face) || face->units_per_EM == 0)
        throw FormatError("Fonts must be made of outlines");
    const float em = face->units_per_EM;
    ascent = float(face->ascender) / em;
    // The descender is negative below the baseline: -200 of an em of 1000 becomes 0.2.
    descent = float(-face->descender) / em;
    lineHeight = float(face->height) / em;

    // HarfBuzz counts references, so the shaper keeps the blob and the face after these handles
    // end.
    const Handle<hb_blob_t, hb_blob_destroy> blob(
        hb_blob_create(bytes.data(), unsigned(bytes.size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr));
    const Handle<hb_face_t, hb_face_destroy> shapedFace(hb_face_create(blob.get(), 0));
    parts->shaper.reset(hb_font_create(shapedFace.get()));
    parts->buffer.reset(hb_buffer_create());

    FT_Stroker stroker = nullptr;
    FT_Stroker_New(parts->library.get(), &stroker);
    parts->stroker.reset(stroker);
}

FontFace::~FontFace() = default;

bool FontFace::Has(char32_t character) const { return FT_Get_Char_Index(parts->face.get(), character) != 0; }

void FontFace::Shape(std::string_view text, size_t begin, size_t end, std::vector<Glyph> &glyphs) const {
    hb_buffer_t *buffer = parts->buffer.get();
    hb_buffer_clear_contents(buffer);
    // Passing the whole text lets HarfBuzz see the neighbouring characters, and makes the clusters
    // count from the start of the text, not of the part.
    hb_buffer_add_utf8(buffer, text.data(), int(text.size()), unsigned(begin), int(end - begin));
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(parts->shaper.get(), buffer, nullptr, 0);

    unsigned count = 0;
    const hb_glyph_info_t *infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t *positions = hb_buffer_get_glyph_positions(buffer, &count);
    const float em = parts->face->units_per_EM;
    for (unsigned i = 0; i < count; ++i)
        glyphs.push_back({infos[i].codepoint, infos[i].cluster, float(positions[i].x_advance) / em,
                          Vector2(float(positions[i].x_offset), float(positions[i].y_offset)) / em});
}

GlyphPicture FontFace::Draw(uint32_t number, const GlyphStyle &style, float shift) const {
    const FT_Face face = parts->face.get();
    // At 72 dots per inch a point is a pixel, so the size is given in pixels.
    FT_Set_Char_Size(face, 0, ToFixed(style.pixels), 72, 72);
    // Light hinting aligns only rows to pixels: the advances must stay as they were laid out.
    if (FT_Load_Glyph(face, number, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0 ||
        face->glyph->format != FT_GLYPH_FORMAT_OUTLINE)
        return {};
    FT_Outline &outline = face->glyph->outline;
    if (style.isThickened)
        FT_Outline_Embolden(&outline, ToFixed(style.pixels / 24));
    if (style.isSlanted) {
        // In 16.16 numbers this is 0.21875: a point 32 pixels above the baseline moves 7 to the
        // right, and the baseline stays.
        const FT_Matrix slant{0x10000, 0x3800, 0, 0x10000};
        FT_Outline_Transform(&outline, &slant);
    }

    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(face->glyph, &glyph) != 0)
        return {};
    if (style.outline > 0) {
        FT_Stroker_Set(parts->stroker.get(), ToFixed(style.outline), FT_STROKER_LINECAP_ROUND,
                       FT_STROKER_LINEJOIN_ROUND, 0);
        // Takes the outer border, which is filled when drawn, and replaces the former glyph.
        FT_Glyph_StrokeBorder(&glyph, parts->stroker.get(), false, true);
    }
    FT_Vector origin{ToFixed(shift), 0};
    GlyphPicture picture;
    // On success the bitmap replaces the glyph, on failure the glyph remains; either way one call
    // below frees it.
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, &origin, true) == 0)
        picture = ToPicture(reinterpret_cast<FT_BitmapGlyph>(glyph));
    FT_Done_Glyph(glyph);
    return picture;
}

}

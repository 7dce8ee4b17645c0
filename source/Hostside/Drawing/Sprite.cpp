/*
 * Loads pictures as sprites and cuts sprites into quads for drawing. OnLoaded finds a texture if
 * the fields gave none and fills in a missing rectangle. AddSpriteQuads maps that rectangle to
 * texture coordinates; for sliced and tiled sprites, Cut divides each axis into pieces, and every
 * pair of a column and a row becomes a quad through AddQuad.
 */
#include "Hostside/Drawing/Sprite.h"

#include "Foundation/AssetLoader.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Batch.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/ContentLoader.h"

#include <algorithm>

namespace Hostside {

// LoadPicture tries these in order and stops at the first file that exists, so an .svg wins over a
// .png of the same name.
static constexpr std::string_view pictureExtensions[] = {".svg", ".png", ".jpg"};

static const PlainAssets svgPictures(".svg", "Hostside.Sprite");
static const PlainAssets pngPictures(".png", "Hostside.Sprite");
static const PlainAssets jpgPictures(".jpg", "Hostside.Sprite");

void Sprite::Describe(TypeDescription<Sprite> type) {
    type.Base<DataAsset>()
        .Fields<&Sprite::texture, &Sprite::rect, &Sprite::pivot, &Sprite::pixelsPerUnit, &Sprite::border>();
}
DESCRIBED_TYPE(Sprite, "Hostside.Sprite")

Owned<Sprite> Sprite::Create(Hostside::Texture *texture, const Foundation::Rect &rect, const Vector2 &pivot,
                             float pixelsPerUnit, const Vector4 &border) {
    Owned<Sprite> sprite = CreateAsset<Sprite>(texture ? texture->Name() : "");
    sprite->texture = texture;
    sprite->rect = rect;
    sprite->pivot = pivot;
    sprite->pixelsPerUnit = pixelsPerUnit;
    sprite->border = border;
    return sprite;
}

void Sprite::OnLoaded() {
    // Whether the texture belongs to a copy of this sprite that an editor has made. It will be destroyed with the copy,
    // so this sprite needs one of its own.
    const bool isOfCopy = texture && texture.Get() != ownTexture.get() && texture->Name() == Identifier();
    if (!texture || (isOfCopy && !Identifier().empty()))
        LoadPicture();
    // A rectangle given by the fields is kept; an empty one becomes the whole texture.
    if (texture && rect == Foundation::Rect())
        rect = {Vector2::Zero, texture->Size()};
}

void Sprite::LoadPicture() {
    for (const std::string_view extension : pictureExtensions) {
        const std::string path = Identifier() + std::string(extension);
        const std::optional<std::string> file = ContentLoader::Current().LoadText(path);
        if (!file)
            continue;
        try {
            // The texture is decoded under the sprite's identifier, the name by which OnLoaded
            // recognises the texture of a copy.
            ownTexture = Texture2D::Decode(*file, Identifier());
            texture = ownTexture.get();
        } catch (const FormatError &error) {
            // A picture that can't be decoded is reported and ends the search; the other
            // extensions are not tried.
            Console::ContentError(path + ": " + error.Message());
        }
        return;
    }
    Console::ContentError("There is no picture for the sprite \"" + Identifier() + "\"");
}

// The pivot lies at the origin. A rectangle of 128 by 64 pixels with a centred pivot and 128
// pixels per unit gives {-0.5, -0.25, 1, 0.5}.
Rect Sprite::Area() const { return {-Pivot() / pixelsPerUnit, rect.Size() / pixelsPerUnit}; }

Rect Sprite::TextureArea() const {
    if (!texture)
        return {0, 0, 1, 1};
    const auto [width, height] = std::pair(float(texture->Width()), float(texture->Height()));
    // In a texture of 256 by 128, the rectangle {64, 0, 64, 64} becomes {0.25, 0, 0.25, 0.5}.
    return {rect.x / width, rect.y / height, rect.width / width, rect.height / height};
}

// --- Quads ---

namespace {

// A column or row into which a sprite is cut: where it is shown, and which part of the texture it shows.
struct Piece {
    float from, to;
    float uvFrom, uvTo;
};

// One axis of the area to fill, and of the sprite that fills it. Borders are in pixels of the texture; with a pixel
// size of 0 they take no room.
struct Axis {
    float start, length;
    float uvStart, uvLength;
    // The length of the sprite's rectangle along this axis, borders included.
    float pixels;
    float lowBorder, highBorder;
};

// The largest number of tiles: more could not be told apart on any screen.
constexpr int mostTiles = 256;

// Returns up to one piece for each border, with the middle between them as one stretched piece or
// as tiles. For 128 pixels with borders of 40, a pixel size of 1 and a length of 200 from 0, the
// stretched pieces are 0 to 40, 40 to 160 and 160 to 200.
std::vector<Piece> Cut(const Axis &axis, float pixelSize, bool isTiled) {
    // Borders that don't fit are shown smaller.
    const float borders = (axis.lowBorder + axis.highBorder) * pixelSize;
    // Both borders shrink by the same factor. Two of 40 in a length of 60 get a unit of 0.75, so
    // each takes 30 and no middle is left.
    const float unit = borders > axis.length ? pixelSize * axis.length / borders : pixelSize;
    const float uvPerPixel = axis.uvLength / axis.pixels;
    const float low = axis.start + axis.lowBorder * unit;
    const float high = axis.start + axis.length - axis.highBorder * unit;
    const float uvLow = axis.uvStart + axis.lowBorder * uvPerPixel;
    const float uvHigh = axis.uvStart + axis.uvLength - axis.highBorder * uvPerPixel;

    std::vector<Piece> pieces;
    pieces.reserve(3);
    if (low > axis.start)
        pieces.push_back({axis.start, low, axis.uvStart, uvLow});
    const float tile = (axis.pixels - axis.lowBorder - axis.highBorder) * unit;
    // Also keeps the loop from running forever: a tile of size 0 fails this test, and the middle
    // is stretched instead. So do tiles so small that 256 of them would not overfill the middle.
    if (isTiled && tile * mostTiles > high - low) {
        for (float from = low; from < high; from += tile) {
            // The last tile is cut off, not squeezed. With tiles of 48 from 40 to 160, the third
            // has room for 24 and shows half of the middle's texture range.
            const float shown = std::min(tile, high - from);
            pieces.push_back({from, from + shown, uvLow, uvLow + (uvHigh - uvLow) * shown / tile});
        }
    } else if (high > low) {
        pieces.push_back({low, high, uvLow, uvHigh});
    }
    if (axis.start + axis.length > high)
        pieces.push_back({high, axis.start + axis.length, uvHigh, axis.uvStart + axis.uvLength});
    return pieces;
}

void AddQuad(const Piece &x, const Piece &y, const Rect &area, const Color32 &color, std::vector<Vertex> &vertices) {
    const auto add = [&](float right, float up, float u, float v) {
        // Runs from 0 to 1 over the whole area, not over the single piece, so it continues
        // smoothly from quad to quad.
        const Vector2 detail((right - area.x) / area.width, (up - area.y) / area.height);
        vertices.push_back({{right, up}, {u, v}, color, detail});
    };
    // The corners go round the quad: lower left, upper left, upper right, lower right.
    add(x.from, y.from, x.uvFrom, y.uvFrom);
    add(x.from, y.to, x.uvFrom, y.uvTo);
    add(x.to, y.to, x.uvTo, y.uvTo);
    add(x.to, y.from, x.uvTo, y.uvFrom);
}

}

void AddSpriteQuads(const Sprite &sprite, SpriteDrawMode mode, const Rect &area, float pixelSize, const Color &color,
                    std::vector<Vertex> &vertices) {
    const Rect uv = sprite.TextureArea();
    if (mode == SpriteDrawMode::Simple) {
        AddQuad({area.x, area.XMax(), uv.x, uv.XMax()}, {area.y, area.YMax(), uv.y, uv.YMax()}, area, color, vertices);
        return;
    }
    const Vector4 &border = sprite.Border();
    const bool isTiled = mode == SpriteDrawMode::Tiled;
    // The border is ordered left, bottom, right, top, so the horizontal axis takes x and z and the
    // vertical one y and w.
    const Axis across{area.x, area.width, uv.x, uv.width, sprite.Rect().width, border.x, border.z};
    const Axis up{area.y, area.height, uv.y, uv.height, sprite.Rect().height, border.y, border.w};
    const std::vector<Piece> columns = Cut(across, pixelSize, isTiled);
    for (const Piece &row : Cut(up, pixelSize, isTiled)) {
        for (const Piece &column : columns)
            AddQuad(column, row, area, color, vertices);
    }
}

}

#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Drawing/Texture.h"

namespace Hostside {

// A part of a texture, with a size in the world. Every picture below content/ is a sprite, named by its path without
// the extension. A JSON file of the same name can change its pivot, border or size:
//
//     { "type": "Sprite", "border": [40, 40, 40, 40], "pivot": [0.5, 0], "pixelsPerUnit": 100 }
//
// It can also cut a part out of another picture: "texture": "pictures/sheet", "rect": [0, 0, 64, 64].
class Sprite final : public DataAsset {
public:
    // Chosen for the board, whose cells are 128 pixels wide.
    static constexpr float usualPixelsPerUnit = 128;

    // The rectangle is in pixels of the texture, the pivot in parts of the rectangle.
    static Owned<Sprite> Create(Hostside::Texture *texture, const Rect &rect, const Vector2 &pivot = {0.5f, 0.5f},
                                float pixelsPerUnit = usualPixelsPerUnit, const Vector4 &border = {});

    // Null if the texture has been destroyed.
    Hostside::Texture *Texture() const { return texture.Get(); }
    const Foundation::Rect &Rect() const { return rect; }
    // In pixels from the lower left of the rectangle.
    Vector2 Pivot() const { return pivot * rect.Size(); }
    float PixelsPerUnit() const { return pixelsPerUnit; }
    // Left, bottom, right, top, in pixels: they keep their size when the sprite is stretched.
    const Vector4 &Border() const { return border; }

    // In units of the world, around the pivot.
    Foundation::Rect Area() const;
    // The part of the texture, in texture coordinates.
    Foundation::Rect TextureArea() const;

    static void Describe(TypeDescription<Sprite> type);

protected:
    void OnLoaded() override;

private:
    void LoadPicture();

    Ref<Hostside::Texture> texture;
    Owned<Hostside::Texture> ownTexture;
    Foundation::Rect rect;
    Vector2 pivot{0.5f, 0.5f};
    float pixelsPerUnit = usualPixelsPerUnit;
    Vector4 border;
};

enum class SpriteDrawMode { Simple, Sliced, Tiled };

struct Vertex;

// Adds the corners of the quads that show the sprite in the area, for a Batch. Simple stretches the whole sprite.
// Sliced stretches only its middle; the border's pixels have the size pixelSize. Tiled repeats the middle instead.
void AddSpriteQuads(const Sprite &sprite, SpriteDrawMode mode, const Rect &area, float pixelSize, const Color &color,
                    std::vector<Vertex> &vertices);

}

using namespace Hostside;

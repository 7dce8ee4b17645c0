#pragma once

#include "Hostside/Drawing/Renderer.h"
#include "Hostside/Drawing/Sprite.h"

#include <vector>

namespace Hostside {

class SpriteRenderer final : public Renderer {
public:
    Hostside::Sprite *Sprite() const { return sprite.Get(); }
    void SetSprite(Hostside::Sprite *newSprite) { sprite = newSprite; }
    const Foundation::Color &Color() const { return color; }
    void SetColor(const Foundation::Color &newColor) { color = newColor; }

    // Whether the sprite is mirrored about its pivot.
    bool FlipX() const { return flipX; }
    void SetFlipX(bool flip) { flipX = flip; }
    bool FlipY() const { return flipY; }
    void SetFlipY(bool flip) { flipY = flip; }

    SpriteDrawMode DrawMode() const { return drawMode; }
    void SetDrawMode(SpriteDrawMode mode) { drawMode = mode; }
    // In units, for sliced and tiled sprites. Simple sprites have their own size.
    Vector2 Size() const { return Area().Size(); }
    void SetSize(const Vector2 &newSize) { size = newSize; }

    Foundation::Bounds LocalBounds() const override;

    static void Describe(TypeDescription<SpriteRenderer> type);

protected:
    void Draw(Batch &batch, const Camera *camera) override;

private:
    // Everything that decides how the quads look. It is compared before each drawing, since animations set the fields
    // directly.
    struct Look {
        Ref<Hostside::Sprite> sprite;
        Foundation::Color color;
        bool flipX = false;
        bool flipY = false;
        SpriteDrawMode drawMode = SpriteDrawMode::Simple;
        Vector2 size;
        uint32_t moves = 0;

        bool operator==(const Look &) const = default;
    };

    Rect Area() const;
    void BuildShape();

    Ref<Hostside::Sprite> sprite;
    Foundation::Color color = Foundation::Color::White;
    bool flipX = false;
    bool flipY = false;
    SpriteDrawMode drawMode = SpriteDrawMode::Simple;
    Vector2 size = Vector2::One;

    // The look and the quads that were drawn last.
    Look shown;
    std::vector<Vertex> shape;
};

}

using namespace Hostside;

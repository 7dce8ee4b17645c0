#pragma once

#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Drawing/Batch.h"
#include "Hostside/Drawing/Material.h"

#include <vector>

namespace Hostside {

class Canvas;

// The base class of everything visible on a canvas. Subclasses add their corners in BuildShape.
class Graphic : public RectComponent, public Painted {
public:
    const Foundation::Color &Color() const { return color; }
    void SetColor(const Foundation::Color &newColor) { color = newColor; }
    // Multiplied with the colour, to show states that come and go, such as a press.
    const Foundation::Color &Tint() const { return tint; }
    void SetTint(const Foundation::Color &newTint) { tint = newTint; }

    // Whether the graphic can be touched. Otherwise touches go through it.
    bool IsRaycastTarget() const { return isRaycastTarget; }
    void SetRaycastTarget(bool is) { isRaycastTarget = is; }
    // Whether a touch at this point of the screen hits the graphic. The point is inside its rectangle.
    virtual bool IsTouchedAt(const Vector2 &screen, const Camera *camera) const { return true; }

    Hostside::Canvas *Canvas() const;

    // SetShapeDirty has the corners rebuilt before the next drawing; SetLayoutDirty has the layout around the graphic
    // calculated again.
    void SetShapeDirty();
    void SetLayoutDirty() const;
    void SetAllDirty();

    static void Describe(TypeDescription<Graphic> type);

    void OnFieldsChanged() override { SetAllDirty(); }
    // A new colour needs no rebuilding: Draw looks at the colour in every frame.
    void OnFieldAnimated(const void *field) override {
        if (field != &color)
            OnFieldsChanged();
    }

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnRectSizeChanged() override { SetShapeDirty(); }

    // Adds corners in fours, from the lower left clockwise, relative to the pivot. Their colours are multiplied with
    // that of the graphic.
    virtual void BuildShape(std::vector<Vertex> &corners) = 0;
    virtual Texture *MainTexture() const { return nullptr; }

    // Builds the graphic anew. Called before a frame is drawn if the graphic has changed.
    virtual void Rebuild();
    virtual void Draw(Batch &batch, const Camera *camera, float alpha);

    // Converts corners to positions in the world, and multiplies their colours with the given one.
    void PlaceCorners(const std::vector<Vertex> &from, const Foundation::Color &by, std::vector<Vertex> &to) const;
    bool IsShapeDirty() const { return isShapeDirty; }

private:
    friend Hostside::Canvas;
    friend class CanvasLoop;

    Foundation::Color color = Foundation::Color::White;
    Foundation::Color tint = Foundation::Color::White;
    bool isRaycastTarget = true;

    bool isShapeDirty = false;
    std::vector<Vertex> shape;

    // The corners as they were drawn last.
    std::vector<Vertex> placed;
    Foundation::Color placedColor;
    uint32_t placedMoves = 0;
};

}

using namespace Hostside;

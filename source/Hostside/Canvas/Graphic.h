#pragma once

#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Drawing/Batch.h"
#include "Hostside/Drawing/Material.h"

#include <vector>

namespace Hostside {

class Canvas;

// Something visible on a canvas. A graphic of one's own derives from this and gives its corners in BuildShape.
class Graphic : public RectComponent, public Painted {
public:
    const Foundation::Color &Color() const { return color; }
    void SetColor(const Foundation::Color &newColor) { color = newColor; }
    // Multiplied with the colour: for states that come and go.
    const Foundation::Color &Tint() const { return tint; }
    void SetTint(const Foundation::Color &newTint) { tint = newTint; }

    // Whether it can be touched. Otherwise touches go through it.
    bool IsRaycastTarget() const { return isRaycastTarget; }
    void SetRaycastTarget(bool is) { isRaycastTarget = is; }
    // Of a point of the screen inside its rectangle.
    virtual bool IsTouchedAt(const Vector2 &screen, const Camera *camera) const { return true; }

    Hostside::Canvas *Canvas() const;

    // The corners are built again before the next drawing, or the layout around it is worked out again.
    void SetShapeDirty();
    void SetLayoutDirty() const;
    void SetAllDirty();

    static void Describe(TypeDescription<Graphic> type);

    void OnFieldsChanged() override { SetAllDirty(); }
    // Colours are looked at in every frame anyway.
    void OnFieldAnimated(const void *field) override {
        if (field != &color)
            OnFieldsChanged();
    }

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnRectSizeChanged() override { SetShapeDirty(); }

    // Adds corners in fours, from the lower left clockwise, as seen from the pivot. Their colours are multiplied with
    // that of the graphic.
    virtual void BuildShape(std::vector<Vertex> &corners) = 0;
    virtual Texture *MainTexture() const { return nullptr; }

    // What changed is worked out here, once before each frame is drawn.
    virtual void Rebuild();
    virtual void Draw(Batch &batch, const Camera *camera, float alpha);

    // Puts corners where the rectangle stands, in the given colour.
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

    // As it was drawn last.
    std::vector<Vertex> placed;
    Foundation::Color placedColor;
    uint32_t placedMoves = 0;
};

}

using namespace Hostside;

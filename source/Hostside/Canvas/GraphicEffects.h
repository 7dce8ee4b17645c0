#pragma once

#include "Hostside/Canvas/Graphic.h"

#include <span>

// Components that change how the graphic on their object is drawn.
namespace Hostside {

// Changes the vertices of a graphic, such as their colours, whenever the graphic has built them. Labels are built in
// another way, and stay as they are.
class ShapeEffect : public RectComponent {
public:
    virtual void ModifyShape(std::span<Vertex> corners) const = 0;

    void OnFieldsChanged() override;

protected:
    void OnEnabled() override { OnFieldsChanged(); }
    void OnDisabled() override { OnFieldsChanged(); }
};

// Shades the graphic from the top to the bottom of its rectangle, or from the left to the right.
class TwoColorGradient final : public ShapeEffect {
public:
    const Color &FirstColor() const { return firstColor; }
    const Color &SecondColor() const { return secondColor; }
    void SetColors(const Color &first, const Color &second);

    void ModifyShape(std::span<Vertex> corners) const override;

    static void Describe(TypeDescription<TwoColorGradient> type);

private:
    Color firstColor = Color::White;
    Color secondColor = Color::White;
    bool isHorizontal = false;
};

// Shows its object's children only where the object's own graphic is at least half opaque, as for a round portrait.
// Costs draw calls; for a rectangle take a RectMask.
class ShapeMask final : public RectComponent {
public:
    // Whether the graphic is visible, too. Otherwise it only gives the shape.
    bool ShowsGraphic() const { return showsGraphic; }
    void SetShowsGraphic(bool does) { showsGraphic = does; }

    static void Describe(TypeDescription<ShapeMask> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    bool showsGraphic = true;
};

}

using namespace Hostside;

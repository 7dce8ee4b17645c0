#pragma once

#include "Hostside/Drawing/Drawable.h"
#include "Hostside/Drawing/Material.h"

namespace Hostside {

// A component that shows something in the world.
class Renderer : public Drawable, public Painted {
public:
    // Values that take the place of the material's, for this renderer only.
    const MaterialProperties &Overrides() const { return overrides; }
    void SetOverrides(MaterialProperties values) { overrides = std::move(values); }

    // A material can ask for it too, with "_StencilComp": 4 inside, 5 outside.
    SpriteMaskInteraction MaskInteraction() const override;
    void SetMaskInteraction(SpriteMaskInteraction interaction) { maskInteraction = interaction; }

    // In the world. Without anything to show, no size at its position.
    Foundation::Bounds Bounds() const;
    // The same before the object's placement.
    virtual Foundation::Bounds LocalBounds() const = 0;

    static void Describe(TypeDescription<Renderer> type);

protected:
    bool IsInView(const Camera &camera) const override;

    Paint PaintWith(Texture *texture) const {
        return {texture, material.Get(), overrides.IsEmpty() ? nullptr : &overrides};
    }

private:
    MaterialProperties overrides;
    SpriteMaskInteraction maskInteraction = SpriteMaskInteraction::None;

    mutable Foundation::Bounds boundsInWorld;
    mutable Foundation::Bounds boundsBefore;
    mutable uint32_t boundsMoves = 0;
    mutable bool hasBounds = false;
};

}

using namespace Hostside;

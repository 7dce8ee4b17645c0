#pragma once

#include "Hostside/Drawing/Drawable.h"
#include "Hostside/Drawing/Material.h"

namespace Hostside {

// A component that shows something in the world.
class Renderer : public Drawable, public Painted {
public:
    // Values that replace those of the material, for this renderer only.
    const MaterialProperties &Overrides() const { return overrides; }
    void SetOverrides(MaterialProperties values) { overrides = std::move(values); }

    // If it wasn't set, the material decides: 4 in its "_StencilComp" stands for inside masks, 5 for outside.
    SpriteMaskInteraction MaskInteraction() const override;
    void SetMaskInteraction(SpriteMaskInteraction interaction) { maskInteraction = interaction; }

    // The bounds in the world. If there is nothing to show, a box without any size at the object's position.
    Foundation::Bounds Bounds() const;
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

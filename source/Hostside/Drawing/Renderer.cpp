/*
 * Works out how a renderer interacts with masks and which box it fills in the world. The box is
 * computed from LocalBounds and the transform, kept until one of them changes, and used by
 * IsInView to ask the camera.
 */
#include "Hostside/Drawing/Renderer.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Scene/Transform.h"

#include <cmath>

namespace Hostside {

static const PropertyName stencilComparison("_StencilComp");

void Renderer::Describe(TypeDescription<Renderer> type) {
    type.Base<Drawable>().Abstract().Fields<&Renderer::material, &Renderer::overrides, &Renderer::maskInteraction>();
}
DESCRIBED_TYPE(Renderer, "Hostside.Renderer")

SpriteMaskInteraction Renderer::MaskInteraction() const {
    // An interaction set on the renderer wins over the material.
    if (maskInteraction != SpriteMaskInteraction::None || !material || material->Values().IsEmpty())
        return maskInteraction;
    const float comparison = material->Values().GetFloat(stencilComparison);
    return comparison == 4   ? SpriteMaskInteraction::VisibleInsideMask
           : comparison == 5 ? SpriteMaskInteraction::VisibleOutsideMask
                             : SpriteMaskInteraction::None;
}

// The absolute values make the new box enclose all turned corners. After a quarter turn about z,
// extents of (2, 1, 0) become (1, 2, 0). Only the centre is affected by the translation.
static Bounds Transformed(const Matrix4x4 &matrix, const Bounds &bounds) {
    const Vector3 &extents = bounds.extents;
    const auto reach = [&](int row) {
        return std::abs(matrix(row, 0)) * extents.x + std::abs(matrix(row, 1)) * extents.y +
               std::abs(matrix(row, 2)) * extents.z;
    };
    return {matrix.MultiplyPoint(bounds.center), {reach(0), reach(1), reach(2)}};
}

Bounds Renderer::Bounds() const {
    const Foundation::Bounds local = LocalBounds();
    const Transform &transform = *GetTransform();
    const uint32_t moves = transform.Changes();
    // Without `hasBounds`, a first call could match the initial values of the other fields and
    // return a box that was never computed.
    if (moves != boundsMoves || local != boundsBefore || !hasBounds) {
        boundsInWorld = Transformed(transform.LocalToWorld(), local);
        boundsBefore = local;
        boundsMoves = moves;
        hasBounds = true;
    }
    return boundsInWorld;
}

bool Renderer::IsInView(const Camera &camera) const { return camera.MaySee(Bounds()); }

}

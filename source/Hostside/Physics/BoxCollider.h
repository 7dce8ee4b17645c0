#pragma once

#include "Foundation/Geometry.h"
#include "Hostside/Scene/Component.h"

#include <limits>
#include <optional>
#include <vector>

namespace Hostside {

// A box that rays can hit, for picking objects of the world through a camera:
//
//     const auto hit = BoxCollider::Raycast(Camera::Main()->ScreenPointToRay(Input::PointerPosition()));
class BoxCollider final : public Component {
public:
    // Centre and size are in the object's local space. Rays also hit a box that is flat.
    const Vector3 &Center() const { return center; }
    void SetCenter(const Vector3 &point) { center = point; }
    const Vector3 &Size() const { return size; }
    void SetSize(const Vector3 &newSize) { size = newSize; }

    struct Hit {
        BoxCollider *collider;
        Vector3 point;
        // The distance from the ray's origin, in lengths of the ray's direction.
        float distance;
    };
    // The first box on the ray's way. A box that the ray begins in is not hit.
    static std::optional<Hit> Raycast(const Ray &ray, float maxDistance = std::numeric_limits<float>::infinity(),
                                      uint32_t layerMask = ~0u);
    // All hits, nearest first.
    static std::vector<Hit> RaycastAll(const Ray &ray, float maxDistance = std::numeric_limits<float>::infinity(),
                                       uint32_t layerMask = ~0u);
    // Replaces the content of `hits`, and reuses its memory: for code that calls this in every frame.
    static void RaycastAll(const Ray &ray, float maxDistance, uint32_t layerMask, std::vector<Hit> &hits);

    static void Describe(TypeDescription<BoxCollider> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    std::optional<float> DistanceOn(const Ray &ray) const;

    Vector3 center;
    Vector3 size = Vector3::One;
};

}

using namespace Hostside;

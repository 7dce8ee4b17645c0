/*
 * Finds the boxes that a ray enters by testing it against each enabled box in a process-wide list.
 * Boxes join the list when enabled and leave it when disabled, so its plain pointers stay valid.
 * The RaycastAll() that fills a given vector does the work, and the other two queries build on it.
 */
#include "Hostside/Physics/BoxCollider.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

#include <algorithm>

namespace Hostside {

static constinit ProcessWide<std::vector<BoxCollider *>> boxes;

void BoxCollider::Describe(TypeDescription<BoxCollider> type) {
    type.Base<Component>().Fields<&BoxCollider::center, &BoxCollider::size>();
}
DESCRIBED_TYPE(BoxCollider, "Hostside.BoxCollider")

void BoxCollider::OnEnabled() { boxes.Get().push_back(this); }
void BoxCollider::OnDisabled() { std::erase(boxes.Get(), this); }

// Intersects the stretches of the ray that lie between each pair of opposite sides. For a unit box
// at the origin, a ray from z = -2 along +z enters at 1.5 and leaves at 2.5.
std::optional<float> BoxCollider::DistanceOn(const Ray &ray) const {
    // In the space of the box its sides lie along the axes. Distances along the ray stay the same.
    const Matrix4x4 toBox = GetTransform()->WorldToLocal();
    const Vector3 origin = toBox.MultiplyPoint(ray.origin) - center;
    const Vector3 direction = toBox.MultiplyVector(ray.direction);
    float enter = -std::numeric_limits<float>::infinity(), leave = std::numeric_limits<float>::infinity();
    for (const auto axis : {&Vector3::x, &Vector3::y, &Vector3::z}) {
        const float half = std::abs(size.*axis) / 2;
        // A ray parallel to these sides is between them everywhere or nowhere. Dividing by zero
        // could give NaN here.
        if (direction.*axis == 0) {
            if (std::abs(origin.*axis) > half)
                return std::nullopt;
            continue;
        }
        // A negative direction reaches the far side first, so the two distances are sorted by min
        // and max.
        const float one = (-half - origin.*axis) / direction.*axis, other = (half - origin.*axis) / direction.*axis;
        enter = std::max(enter, std::min(one, other));
        leave = std::min(leave, std::max(one, other));
    }
    // A negative `enter` means that the ray begins in or beyond the box. Equality lets flat boxes
    // be hit.
    return enter >= 0 && enter <= leave ? std::optional(enter) : std::nullopt;
}

std::vector<BoxCollider::Hit> BoxCollider::RaycastAll(const Ray &ray, float maxDistance, uint32_t layerMask) {
    std::vector<Hit> hits;
    RaycastAll(ray, maxDistance, layerMask, hits);
    return hits;
}

void BoxCollider::RaycastAll(const Ray &ray, float maxDistance, uint32_t layerMask, std::vector<Hit> &hits) {
    hits.clear();
    for (BoxCollider *box : boxes.Get()) {
        const std::optional<float> distance =
            layerMask >> box->Host()->Layer() & 1 ? box->DistanceOn(ray) : std::nullopt;
        // Inserting at the upper bound keeps the hits sorted, with equally distant boxes in the
        // order of enabling.
        if (distance && *distance <= maxDistance)
            hits.insert(std::ranges::upper_bound(hits, *distance, {}, &Hit::distance),
                        {box, ray.PointAt(*distance), *distance});
    }
}

std::optional<BoxCollider::Hit> BoxCollider::Raycast(const Ray &ray, float maxDistance, uint32_t layerMask) {
    const std::vector<Hit> hits = RaycastAll(ray, maxDistance, layerMask);
    return hits.empty() ? std::nullopt : std::optional(hits.front());
}

}

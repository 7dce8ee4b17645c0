/*
 * Turns a screen point into a ray of the camera on the same object and appends the boxes it hits,
 * nearest first, to the caller's list. Only layers that the camera draws count, up to its far
 * plane. `found` is a member so that its memory is reused.
 */
#include "Hostside/Physics/ColliderRaycaster.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/Camera.h"

namespace Hostside {

void ColliderRaycaster::Describe(TypeDescription<ColliderRaycaster> type) { type.Base<GraphicRaycaster>(); }
DESCRIBED_TYPE(ColliderRaycaster, "Hostside.ColliderRaycaster")

void ColliderRaycaster::Raycast(const Vector2 &screen, std::vector<RaycastHit> &hits) {
    Camera *camera = GetComponent<Camera>();
    if (!camera || !camera->IsActiveAndEnabled())
        return;
    const Ray ray = camera->ScreenPointToRay(screen);
    BoxCollider::RaycastAll(ray, camera->FarClip(), camera->CullingMask(), found);
    for (const BoxCollider::Hit &hit : found)
        hits.push_back({.object = hit.collider->Host(),
                        .camera = camera,
                        .cameraDepth = camera->Depth(),
                        .distance = hit.distance});
}

}

#include "Hostside/Physics/ColliderRaycaster.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Physics/BoxCollider.h"

namespace Hostside {

void ColliderRaycaster::Describe(TypeDescription<ColliderRaycaster> type) { type.Base<GraphicRaycaster>(); }
DESCRIBED_TYPE(ColliderRaycaster, "Hostside.ColliderRaycaster")

void ColliderRaycaster::Raycast(const Vector2 &screen, std::vector<RaycastHit> &hits) {
    Camera *camera = GetComponent<Camera>();
    if (!camera || !camera->IsActiveAndEnabled())
        return;
    const Ray ray = camera->ScreenPointToRay(screen);
    for (const BoxCollider::Hit &hit : BoxCollider::RaycastAll(ray, camera->FarClip(), camera->CullingMask()))
        hits.push_back({.object = hit.collider->Host(),
                        .camera = camera,
                        .cameraDepth = camera->Depth(),
                        .distance = hit.distance});
}

}

#pragma once

#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Physics/BoxCollider.h"

namespace Hostside {

// Lets objects of the world take pointer events through their box colliders. It belongs on the object of the camera
// that sees them.
class ColliderRaycaster final : public GraphicRaycaster {
public:
    void Raycast(const Vector2 &screen, std::vector<RaycastHit> &hits) override;

    static void Describe(TypeDescription<ColliderRaycaster> type);

private:
    std::vector<BoxCollider::Hit> found;
};

}

using namespace Hostside;

#include "Foundation/Describe.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {

// Keeps a sign on the map away from the sides of the screen, where badges would cover it.
class StaysBetweenBadges final : public Component {
public:
    static void Describe(TypeDescription<StaysBetweenBadges> type) {
        type.Base<Component>().Fields<&StaysBetweenBadges::margin, &StaysBetweenBadges::reach>();
    }

protected:
    void OnCreated() override { rest = GetTransform()->LocalPosition(); }

    void OnLateUpdate() override {
        const SceneObject *world = SceneObject::FindWithTag("WorldCamera");
        const auto *camera = world ? world->GetComponent<Camera>() : nullptr;
        if (!camera)
            return;
        GetTransform()->SetLocalPosition(rest);
        Vector3 point = camera->WorldToScreenPoint(GetTransform()->Position());
        const auto width = float(Screen::Width());
        const float side = margin * std::min(width, float(Screen::Height()));
        point.x = std::clamp(point.x, side, width - side);
        const float there = GetTransform()->Parent()->InverseTransformPoint(camera->ScreenToWorldPoint(point)).x;
        GetTransform()->SetLocalPosition({rest.x + std::clamp(there - rest.x, -reach, reach), rest.y, rest.z});
    }

private:
    // The sign's least distance from the sides of the screen, as a fraction of the screen's shorter side.
    float margin = 0.3f;
    // How far the sign may move to either side of its place, in units of its parent.
    float reach = 2;

    Vector3 rest;
};
DESCRIBED_TYPE(StaysBetweenBadges, "Tarrowby.StaysBetweenBadges")

}

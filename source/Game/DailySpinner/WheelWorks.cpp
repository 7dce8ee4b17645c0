#include "Game/DailySpinner/WheelAngle.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Physics/Body2D.h"

namespace Tarrowby {

// The physical bodies of a wheel, its pegs and its flapper. The pictures are measured in pixels, and physics could
// hardly move anything that large. The bodies have the same small size in every window, so the flapper always behaves
// alike.
class WheelWorks final : public Component {
public:
    static void Describe(TypeDescription<WheelWorks> type) {
        type.Base<Component>()
            .Fields<&WheelWorks::wheel, &WheelWorks::wheelBody, &WheelWorks::flapper, &WheelWorks::flapperBody>();
    }

protected:
    void OnEnabled() override { KeepSize(); }
    void OnLateUpdate() override {
        KeepSize();
        if (wheelBody->IsSimulated())
            TurnWheel();
        if (flapperBody->IsSimulated())
            flapper->SetLocalRotation(flapperBody->GetTransform()->LocalRotation());
    }

private:
    static constexpr float unitSize = 0.01f;

    void KeepSize() {
        const float outside = GetTransform()->Parent()->LossyScale().x;
        if (const float scale = unitSize / outside; outside > 0 && GetTransform()->LocalScale().x != scale)
            GetTransform()->SetLocalScale({scale, scale, 1});
    }
    void TurnWheel() {
        const HingeJoint2D *hinge = wheelBody->GetComponent<HingeJoint2D>();
        if (hinge && hinge->UsesMotor())
            TurnWheelTo(*wheel, WheelAngleOf(*wheelBody->GetTransform()));
        else
            FollowWheel();
    }
    // Gives the wheel's body the speed at which the picture turns, so that its pegs push the flapper as fast as they
    // seem to move.
    void FollowWheel() {
        const float angle = WheelAngleOf(*wheel);
        const float way = NormalizedWheelAngle(angle - std::exchange(shownAngle, angle) + 180) - 180;
        TurnWheelTo(*wheelBody->GetTransform(), angle);
        wheelBody->SetAngularVelocity(FrameTime::Delta() > 0 ? way / FrameTime::Delta() : 0);
    }

    Ref<Transform> wheel;
    Ref<Body2D> wheelBody;
    Ref<Transform> flapper;
    Ref<Body2D> flapperBody;
    float shownAngle = 0;
};
DESCRIBED_TYPE(WheelWorks, "Tarrowby.WheelWorks")

}

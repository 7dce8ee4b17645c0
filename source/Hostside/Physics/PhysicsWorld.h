#pragma once

#include "Foundation/Geometry.h"
#include "Hostside/Physics/Collider2D.h"

#include <memory>
#include <vector>

namespace Hostside {

class HingeJoint2D;
class Scene;

// The space in which bodies and colliders meet. All scenes share one world, which moves by itself in fixed steps. A
// scene can get a world of its own, which moves only when Step is called. The same steps from the same start give the
// same motion.
class PhysicsWorld final : public Target {
public:
    static PhysicsWorld &Of(const Scene *scene);
    static PhysicsWorld &CreateFor(const Scene &scene);

    static Vector2 Gravity();
    // Changes the gravity of existing worlds, too.
    static void SetGravity(const Vector2 &acceleration);

    PhysicsWorld();
    ~PhysicsWorld() override;

    // Moves the bodies, and calls all listeners to their touches before it returns.
    void Step(float seconds);

    // The frontmost collider at the point, triggers included; null if there is none.
    Collider2D *ColliderAt(const Vector2 &point, uint32_t layerMask = ~0u);

private:
    struct Parts;

    // Bring the physics world in line with the scene.
    void Update();
    void Update(Body2D &body);
    void Update(Collider2D &collider);
    void Update(HingeJoint2D &hinge);
    void PlaceObjects();
    void TellOfTouches();

    const std::unique_ptr<Parts> parts;
};

}

using namespace Hostside;

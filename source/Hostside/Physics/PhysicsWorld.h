#pragma once

#include "Foundation/Geometry.h"
#include "Hostside/Physics/Collider2D.h"

#include <memory>
#include <vector>

namespace Hostside {

class HingeJoint2D;
class Scene;

// Where bodies and colliders meet. All scenes share one world, which moves on with the fixed steps; a scene can get one
// of its own, which moves only when somebody steps it. The same steps from the same start give the same motion.
class PhysicsWorld final : public Target {
public:
    static PhysicsWorld &Of(const Scene *scene);
    static PhysicsWorld &CreateFor(const Scene &scene);

    static Vector2 Gravity();
    // Also for worlds that exist.
    static void SetGravity(const Vector2 &acceleration);

    PhysicsWorld();
    ~PhysicsWorld() override;

    // Whoever has touched hears of it before this returns.
    void Step(float seconds);

    // The frontmost one there, triggers included.
    Collider2D *ColliderAt(const Vector2 &point, uint32_t layerMask = ~0u);

private:
    struct Parts;

    // Brings it in line with the scene.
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

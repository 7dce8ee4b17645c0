#pragma once

#include "Foundation/Geometry.h"
#include "Hostside/Scene/Component.h"

#include <vector>

class b2Body;
class b2Joint;

namespace Hostside {

class Collider2D;

// Dynamic bodies fall and are pushed, kinematic ones move as their velocity says, static ones only when they are
// placed.
enum class BodyKind { Static, Kinematic, Dynamic };

// Lets physics move its object in the plane, with all colliders on it and below. Setting the transform puts the body
// there.
class Body2D final : public Component {
public:
    BodyKind Kind() const { return kind; }
    void SetKind(BodyKind newKind) { kind = newKind; }
    // Whether the body takes part in physics. Otherwise it stays where it is, and nothing touches it.
    bool IsSimulated() const { return isSimulated; }
    void SetSimulated(bool simulated) { isSimulated = simulated; }

    // In units a second.
    Vector2 Velocity() const;
    void SetVelocity(const Vector2 &newVelocity);
    // In degrees a second, counterclockwise.
    float AngularVelocity() const;
    void SetAngularVelocity(float degrees);

    float Mass() const { return mass; }
    void SetMass(float newMass) { mass = newMass; }
    float GravityScale() const { return gravityScale; }
    void SetGravityScale(float factor) { gravityScale = factor; }
    void SetDrag(float linear, float angular) {
        linearDrag = linear;
        angularDrag = angular;
    }
    void SetRotationFrozen(bool frozen) { isRotationFrozen = frozen; }

    // The colliders that touch the body's own colliders now.
    std::vector<Collider2D *> Touching() const;

    static void Describe(TypeDescription<Body2D> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class PhysicsWorld;

    void LeaveWorld();
    // Spreads the mass over the body's colliders.
    void SpreadMass();

    BodyKind kind = BodyKind::Dynamic;
    bool isSimulated = true;
    bool isRotationFrozen = false;
    float mass = 1;
    float gravityScale = 1;
    float linearDrag = 0;
    float angularDrag = 0.05f;

    b2Body *body = nullptr;
    // The velocities while there is no physics body.
    Vector2 velocity;
    float angularVelocity = 0;
    // The result of the transform's Changes() when the object and its physics body were last in the same place.
    uint32_t moves = 0;
};

struct JointMotor {
    // In degrees a second, counterclockwise.
    float speed = 0;
    float maxTorque = 10'000;

    static void Describe(TypeDescription<JointMotor> type);
};

// Lets the body on its object turn about a point, which is fixed in the world or on another body. A motor can drive it.
class HingeJoint2D final : public Component {
public:
    Body2D *ConnectedBody() const { return connectedBody.Get(); }
    void SetConnectedBody(Body2D *body) { connectedBody = body; }
    // In units of the object.
    const Vector2 &Anchor() const { return anchor; }
    void SetAnchor(const Vector2 &point) { anchor = point; }

    bool UsesMotor() const { return usesMotor; }
    void SetUsesMotor(bool uses) { usesMotor = uses; }
    const JointMotor &Motor() const { return motor; }
    void SetMotor(const JointMotor &newMotor) { motor = newMotor; }

    static void Describe(TypeDescription<HingeJoint2D> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class PhysicsWorld;

    Ref<Body2D> connectedBody;
    Vector2 anchor;
    bool usesMotor = false;
    JointMotor motor;

    b2Joint *joint = nullptr;
};

}

using namespace Hostside;

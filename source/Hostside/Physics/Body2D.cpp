/*
 * Gives access to a body's motion whether or not Box2D currently holds a body for it, and
 * describes the body, motor and hinge types. Velocities are read from the Box2D body while there
 * is one, and from the component's own fields otherwise. The setters write both, so a value set
 * early is not lost: the physics world starts the new Box2D body with it.
 */
#include "Hostside/Physics/Body2D.h"

#include "Foundation/Describe.h"
#include "Foundation/Math.h"
#include "Hostside/Physics/Collider2D.h"

#include <box2d/box2d.h>

namespace Hostside {

DESCRIBED_ENUM(BodyKind, "Hostside.BodyKind", {"Static", BodyKind::Static}, {"Kinematic", BodyKind::Kinematic},
               {"Dynamic", BodyKind::Dynamic})

void Body2D::Describe(TypeDescription<Body2D> type) {
    type.Base<Component>()
        .Fields<&Body2D::kind>()
        .Field<&Body2D::isSimulated>("simulated")
        .Field<&Body2D::isRotationFrozen>("rotationFrozen")
        .Fields<&Body2D::mass, &Body2D::gravityScale, &Body2D::linearDrag, &Body2D::angularDrag>();
}
DESCRIBED_TYPE(Body2D, "Hostside.Body2D")

void JointMotor::Describe(TypeDescription<JointMotor> type) {
    type.Fields<&JointMotor::speed, &JointMotor::maxTorque>();
}

void HingeJoint2D::Describe(TypeDescription<HingeJoint2D> type) {
    using Self = HingeJoint2D;
    type.Base<Component>().Fields<&Self::connectedBody, &Self::anchor, &Self::usesMotor, &Self::motor>();
}
DESCRIBED_TYPE(HingeJoint2D, "Hostside.HingeJoint2D")

Vector2 Body2D::Velocity() const {
    return body ? Vector2(body->GetLinearVelocity().x, body->GetLinearVelocity().y) : velocity;
}

void Body2D::SetVelocity(const Vector2 &newVelocity) {
    velocity = newVelocity;
    if (body)
        body->SetLinearVelocity({velocity.x, velocity.y});
}

// Box2D counts in radians, so a body that turns by pi radians a second reads as 180 here.
float Body2D::AngularVelocity() const {
    return body ? body->GetAngularVelocity() * Math::DegreesPerRadian : angularVelocity;
}

void Body2D::SetAngularVelocity(float degrees) {
    angularVelocity = degrees;
    if (body)
        body->SetAngularVelocity(degrees * Math::RadiansPerDegree);
}

// Needs a Box2D body, and must run after its fixtures are made, since their shapes decide how the
// mass is distributed.
void Body2D::SpreadMass() {
    b2MassData data;
    // The fixtures only supply proportions: if they weigh 4 with an inertia of 2, a mass of 1
    // gives an inertia of 0.5.
    body->GetMassData(&data);
    // Without colliders the body turns like a ring with a radius of one unit.
    data.I = data.mass > 0 && data.I > 0 ? data.I * mass / data.mass : mass;
    data.mass = mass;
    body->SetMassData(&data);
}

// Without a Box2D body the result is empty. A collider that touches two of the body's own
// colliders appears twice, since Box2D keeps a contact for each pair of fixtures.
std::vector<Collider2D *> Body2D::Touching() const {
    std::vector<Collider2D *> touching;
    // The contact list also holds pairs whose bounding boxes merely overlap, hence the check of
    // IsTouching() below.
    for (b2ContactEdge *edge = body ? body->GetContactList() : nullptr; edge; edge = edge->next) {
        b2Fixture *const first = edge->contact->GetFixtureA();
        // The body's own fixture can be on either side of the contact.
        b2Fixture *const other = first->GetBody() == body ? edge->contact->GetFixtureB() : first;
        if (edge->contact->IsTouching())
            touching.push_back(reinterpret_cast<Collider2D *>(other->GetUserData().pointer));
    }
    return touching;
}

}

/*
 * Runs the 2D physics by mirroring enabled components into Box2D worlds. The components register
 * in process-wide lists; each step first brings the Box2D bodies, fixtures and joints up to date
 * with them, then simulates, writes the new places back to the transforms and finally tells
 * listeners of touches. Scenes use a shared world unless one was created for them. Components
 * point to their Box2D objects, whose user data points back, so both directions must be cleared
 * together.
 */
#include "Hostside/Physics/PhysicsWorld.h"

#include "Foundation/Math.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Physics/Body2D.h"
#include "Hostside/Scene/Stage.h"

#include <box2d/box2d.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <tuple>

namespace Hostside {

static b2Vec2 ToBox(const Vector2 &vector) { return {vector.x, vector.y}; }
static Vector2 FromBox(const b2Vec2 &vector) { return {vector.x, vector.y}; }

// The type must be the one whose address was stored as user data, as nothing checks it. The ground
// body has no user data and yields null.
template <typename T>
static T *OwnerOf(uintptr_t pointer) {
    return reinterpret_cast<T *>(pointer);
}

// --- Worlds and members ---

namespace {

// The state shared by all worlds: one gravity, and lists of the enabled components of all scenes,
// which each world filters for its own.
class Physics : public Target {
public:
    Physics() { FrameLoop::Current().AddStep(FramePhase::FixedStep, Delegate(this, &Physics::Step)); }

    template <typename T>
    std::vector<T *> &Members() {
        return std::get<std::vector<T *>>(members);
    }

    Vector2 gravity{0, -9.81f};
    PhysicsWorld shared;
    std::vector<std::pair<Ref<const Scene>, std::unique_ptr<PhysicsWorld>>> owned;

private:
    // Advances only the shared world; worlds made by CreateFor() are not stepped from here.
    // Without an enabled body nothing could move, so the step is skipped.
    void Step() {
        if (!Members<Body2D>().empty())
            shared.Step(FrameTime::FixedDelta());
    }

    // In the order of enabling, which can influence the result of a step.
    std::tuple<std::vector<Body2D *>, std::vector<Collider2D *>, std::vector<HingeJoint2D *>> members;
};

constinit ProcessWide<Physics> physics;

}

PhysicsWorld &PhysicsWorld::Of(const Scene *scene) {
    for (const auto &[owner, world] : physics.Get().owned) {
        // The check for null matters because the reference to a destroyed scene also compares
        // equal to null, and would hand out its world.
        if (owner == scene && scene)
            return *world;
    }
    return physics.Get().shared;
}

PhysicsWorld &PhysicsWorld::CreateFor(const Scene &scene) {
    auto &owned = physics.Get().owned;
    // Drops the worlds of destroyed scenes along with an earlier world of this scene. The returned
    // reference survives growth of the vector, since each world is allocated on its own.
    std::erase_if(owned, [&](const auto &entry) { return !entry.first || entry.first == &scene; });
    return *owned.emplace_back(&scene, std::make_unique<PhysicsWorld>()).second;
}

Vector2 PhysicsWorld::Gravity() { return physics.Get().gravity; }
void PhysicsWorld::SetGravity(const Vector2 &acceleration) { physics.Get().gravity = acceleration; }

// Removes the fixture or joint from its world, if it is in one.
static void Release(b2Fixture *&fixture) {
    // Box2D does not call SayGoodbye() for a fixture or joint that is destroyed directly, so the
    // pointer is cleared here. Destroying a touching fixture does call EndContact().
    if (b2Fixture *released = std::exchange(fixture, nullptr))
        released->GetBody()->DestroyFixture(released);
}

static void Release(b2Joint *&joint) {
    if (b2Joint *released = std::exchange(joint, nullptr))
        released->GetBodyA()->GetWorld()->DestroyJoint(released);
}

void Collider2D::OnEnabled() { physics.Get().Members<Collider2D>().push_back(this); }
void Collider2D::OnDisabled() {
    std::erase(physics.Get().Members<Collider2D>(), this);
    Release(fixture);
}

void HingeJoint2D::OnEnabled() { physics.Get().Members<HingeJoint2D>().push_back(this); }
void HingeJoint2D::OnDisabled() {
    std::erase(physics.Get().Members<HingeJoint2D>(), this);
    Release(joint);
}

void Body2D::OnEnabled() { physics.Get().Members<Body2D>().push_back(this); }
void Body2D::OnDisabled() {
    std::erase(physics.Get().Members<Body2D>(), this);
    LeaveWorld();
}

// The velocities are saved first, because they can be read only while the body exists. A body that
// enters a world again continues with them. Destroying the body also clears the pointers of its
// fixtures and joints through SayGoodbye().
void Body2D::LeaveWorld() {
    velocity = Velocity();
    angularVelocity = AngularVelocity();
    if (b2Body *released = std::exchange(body, nullptr))
        released->GetWorld()->DestroyBody(released);
}

// --- Callbacks of the physics library ---

struct PhysicsWorld::Parts : b2ContactListener, b2DestructionListener {
    // Holds references instead of pointers, since a collider may be destroyed before the touch is
    // reported.
    struct Touch {
        std::array<Ref<Collider2D>, 2> colliders;
        bool begins;
        Vector2 point;
        // Points away from the first collider.
        Vector2 normal;
        float speed = 0;
    };

    Parts() {
        world.SetContactListener(this);
        world.SetDestructionListener(this);
        // The ground is a static body at the origin. It carries colliders that have no body, and
        // holds hinges that are not connected to another one.
        const b2BodyDef definition;
        ground = world.CreateBody(&definition);
    }

    static Touch Describe(b2Contact &contact, bool begins) {
        const auto collider = [](b2Fixture *fixture) { return OwnerOf<Collider2D>(fixture->GetUserData().pointer); };
        return {{collider(contact.GetFixtureA()), collider(contact.GetFixtureB())}, begins};
    }

    void BeginContact(b2Contact *contact) override {
        Touch touch = Describe(*contact, true);
        // Nothing is reported for colliders that parted only because one of them was made again: they still touch.
        const auto left = std::ranges::find_if(touches, [&](const Touch &other) {
            // A fixture that was made again may have changed sides in the contact, so the order of
            // the pair is ignored.
            return !other.begins && std::ranges::is_permutation(other.colliders, touch.colliders);
        });
        if (left != touches.end()) {
            touches.erase(left);
            return;
        }
        // Contacts with a trigger have no manifold points, so their point, normal and speed stay
        // zero.
        if (contact->GetManifold()->pointCount > 0) {
            b2WorldManifold manifold;
            contact->GetWorldManifold(&manifold);
            const b2Vec2 point = manifold.points[0];
            touch.point = FromBox(point);
            touch.normal = FromBox(manifold.normal);
            const auto velocityOf = [&](b2Fixture *fixture) {
                return fixture->GetBody()->GetLinearVelocityFromWorldPoint(point);
            };
            // This runs before the solver changes the velocities for this contact. Bodies moving
            // at 3 and -1 along the same line meet at a speed of 4; sliding motion counts as well.
            touch.speed = (velocityOf(contact->GetFixtureA()) - velocityOf(contact->GetFixtureB())).Length();
        }
        touches.push_back(touch);
    }
    // Also called when a fixture is destroyed outside a step. The entry then waits for the next
    // report, unless the same pair touches again first.
    void EndContact(b2Contact *contact) override { touches.push_back(Describe(*contact, false)); }

    // The physics library removes joints and fixtures together with their body, so the pointers to them are cleared
    // here.
    void SayGoodbye(b2Joint *joint) override { OwnerOf<HingeJoint2D>(joint->GetUserData().pointer)->joint = nullptr; }
    void SayGoodbye(b2Fixture *fixture) override {
        OwnerOf<Collider2D>(fixture->GetUserData().pointer)->fixture = nullptr;
    }

    b2World world{{0, 0}};
    b2Body *ground;
    // The touches of a step. They are reported after it, since listeners may change anything.
    std::vector<Touch> touches;
    std::vector<Vector2> corners;
};

PhysicsWorld::PhysicsWorld() : parts(std::make_unique<Parts>()) {}

PhysicsWorld::~PhysicsWorld() {
    // Components may outlive the world, so their bodies leave it first.
    for (b2Body *body = parts->world.GetBodyList(); body;) {
        // Leaving the world destroys the body, so its successor is fetched beforehand.
        b2Body *const next = body->GetNext();
        if (auto *owner = OwnerOf<Body2D>(body->GetUserData().pointer))
            owner->LeaveWorld();
        else
            parts->world.DestroyBody(body);
        body = next;
    }
}

// --- Simulation step ---

void PhysicsWorld::Step(float seconds) {
    // The order matters: changes to components must reach Box2D before it simulates, and objects
    // must be in their new places before listeners run.
    Update();
    parts->world.SetGravity(ToBox(Gravity()));
    // The last two numbers are the solver's iterations for velocities and positions. More make
    // stacks and joints stiffer but cost time.
    parts->world.Step(seconds, 8, 3);
    PlaceObjects();
    TellOfTouches();
}

void PhysicsWorld::Update() {
    const auto updateAll = [this](const auto &members) {
        for (auto *member : members) {
            if (&Of(member->Host()->GetScene()) == this)
                Update(*member);
        }
    };
    // Bodies come first because fixtures and joints attach to them. Masses come last, since making
    // or destroying a fixture lets Box2D compute the mass anew.
    updateAll(physics.Get().Members<Body2D>());
    updateAll(physics.Get().Members<Collider2D>());
    updateAll(physics.Get().Members<HingeJoint2D>());
    for (Body2D *member : physics.Get().Members<Body2D>()) {
        // A mismatch shows that Box2D has recomputed the mass or that the component's value was
        // changed. A 2 by 2 box of density 1 makes the body weigh 4, for example, until
        // SpreadMass() restores a mass of 1.
        if (member->body && member->kind == BodyKind::Dynamic && member->body->GetMass() != member->mass)
            member->SpreadMass();
    }
}

void PhysicsWorld::Update(Body2D &member) {
    // The object may have moved to a scene with another world. Its body is then made again in this
    // one, with the same velocities.
    if (member.body && member.body->GetWorld() != &parts->world)
        member.LeaveWorld();
    // Indexed by BodyKind, so the order must match that enum.
    constexpr b2BodyType kinds[] = {b2_staticBody, b2_kinematicBody, b2_dynamicBody};
    const b2BodyType kind = kinds[size_t(member.kind)];
    const bool isNew = !member.body;
    if (isNew) {
        b2BodyDef definition;
        definition.type = kind;
        definition.linearVelocity = ToBox(member.velocity);
        definition.angularVelocity = member.angularVelocity * Math::RadiansPerDegree;
        definition.userData.pointer = reinterpret_cast<uintptr_t>(&member);
        member.body = parts->world.CreateBody(&definition);
    }
    b2Body &body = *member.body;
    const Transform &transform = *member.GetTransform();
    // A different count means that something other than PlaceObjects() has moved the object, so
    // the body is put there. Otherwise the body is left alone, which lets it fall asleep.
    if (isNew || transform.Changes() != member.moves) {
        member.moves = transform.Changes();
        body.SetTransform(ToBox(transform.Position().XY()), transform.EulerAngles().z * Math::RadiansPerDegree);
        body.SetAwake(true);
    }
    // Repeated in each update so that changed settings take effect. Box2D returns early from the
    // first three calls if nothing has changed.
    body.SetType(kind);
    body.SetEnabled(member.isSimulated);
    body.SetFixedRotation(member.isRotationFrozen);
    body.SetGravityScale(member.gravityScale);
    body.SetLinearDamping(member.linearDrag);
    body.SetAngularDamping(member.angularDrag);
}

// Whether the shape is large enough. The physics library treats smaller ones as an error, though they occur, as when a
// popup grows out of nothing.
static bool IsSolid(std::span<const Vector2> corners) {
    // Adds up signed triangles around the first corner, so either winding works. A box of 1 by
    // 0.005 has an area of 0.005, which is below the limit of about 0.01 with Box2D's default slop
    // of 0.005, and counts as too thin.
    float area = 0, length = 0;
    for (size_t i = 0; i < corners.size(); ++i) {
        const Vector2 from = corners[i] - corners[0], to = corners[(i + 1) % corners.size()] - corners[0];
        area += (from.x * to.y - from.y * to.x) / 2;
        length = std::max(length, from.Magnitude());
    }
    return std::abs(area) > 2 * b2_linearSlop * length;
}

// Whether the shape may add to its body's mass. A tiny shape far from the body must not: rounding would leave nothing
// of the shape's own inertia, which the library treats as an error.
static bool MayWeigh(const b2Shape &shape) {
    // The inertia is about the body's origin; subtracting mass times squared distance leaves the
    // shape's own share. For a circle of radius 0.01 at distance 10 that is 0.00005 of about 100
    // per unit of mass, too little to pass. With a radius of 0.5 it is 0.125, which passes.
    b2MassData weight;
    shape.ComputeMass(&weight, 1);
    return weight.I - weight.mass * weight.center.LengthSquared() > 1e-5f * weight.I;
}

void PhysicsWorld::Update(Collider2D &collider) {
    const Body2D *owner = collider.Body();
    // A collider also goes to the ground while its body component has no Box2D body, as when that
    // component is disabled.
    b2Body *const carrier = owner && owner->body ? owner->body : parts->ground;
    const Transform &transform = *collider.GetTransform();
    std::vector<Vector2> &corners = parts->corners;
    corners.clear();
    collider.AddCorners(corners);
    // Corners go from the object to the world and on into the carrier's space. They therefore stay
    // the same while object and body move together, and the fixture can be kept.
    for (Vector2 &corner : corners)
        corner = FromBox(carrier->GetLocalPoint(ToBox(transform.TransformPoint(corner).XY())));
    // The cut must come before the corners are copied below into an array of just this size.
    corners.resize(std::min(corners.size(), size_t(b2_maxPolygonVertices)));
    const Vector3 scale = transform.LossyScale();
    // A circle stays a circle under uneven scale and takes the larger factor: radius 0.5 at a
    // scale of (2, -3) becomes 1.5.
    const float radius = collider.Radius() * std::max(std::abs(scale.x), std::abs(scale.y));

    // Builds the shape anew only if it has changed relative to its body by more than rounding errors.
    constexpr float tolerance = 1e-3f;
    const auto isNear = [](const Vector2 &a, const Vector2 &b) {
        return (a - b).SqrMagnitude() < tolerance * tolerance;
    };
    // Compares with the shape as built, not with that of the last step, so slow growth adds up
    // until it exceeds the tolerance.
    const bool isSame = collider.fixture && collider.fixture->GetBody() == carrier &&
                        std::abs(radius - collider.builtRadius) < tolerance &&
                        std::ranges::equal(corners, collider.builtCorners, isNear);
    if (!isSame) {
        Release(collider.fixture);
        collider.builtCorners = corners;
        collider.builtRadius = radius;
        b2CircleShape circle;
        b2PolygonShape polygon;
        b2FixtureDef definition;
        definition.userData.pointer = reinterpret_cast<uintptr_t>(&collider);
        // One corner with a radius makes a circle, and three or more make a polygon. Anything else
        // leaves the collider without a fixture, and the next update tries again.
        if (corners.size() == 1 && radius > 0) {
            circle.m_p = ToBox(corners[0]);
            circle.m_radius = radius;
            definition.shape = &circle;
        } else if (corners.size() > 2 && IsSolid(corners)) {
            std::array<b2Vec2, b2_maxPolygonVertices> points;
            std::ranges::transform(corners, points.begin(), &ToBox);
            polygon.Set(points.data(), int(corners.size()));
            definition.shape = &polygon;
        }
        if (!definition.shape)
            return;
        // The density only sets each shape's share by area, as SpreadMass() scales the total to
        // the component's mass.
        definition.density = MayWeigh(*definition.shape) ? 1 : 0;
        collider.fixture = carrier->CreateFixture(&definition);
    }
    collider.fixture->SetSensor(collider.isTrigger);
    collider.fixture->SetFriction(collider.friction);
    collider.fixture->SetRestitution(collider.bounciness);
}

void PhysicsWorld::Update(HingeJoint2D &hinge) {
    const Body2D *own = hinge.GetComponent<Body2D>();
    b2Body *const turned = own ? own->body : nullptr;
    // If the connected body has no Box2D body yet, the holder is null and no joint is made; the
    // ground stands in only when no body is connected.
    b2Body *const holder = hinge.connectedBody ? hinge.connectedBody->body : parts->ground;
    // A joint cannot change its bodies, so it is removed here and made again below if both are
    // present.
    if (hinge.joint && (hinge.joint->GetBodyA() != holder || hinge.joint->GetBodyB() != turned))
        Release(hinge.joint);
    if (!turned || !holder || turned->GetWorld() != holder->GetWorld())
        return;
    if (!hinge.joint) {
        b2RevoluteJointDef definition;
        // The anchor is fixed to both bodies at this moment, at the hinge's present place in the
        // world. The holder becomes body A, which the comparison above relies on.
        definition.Initialize(holder, turned, ToBox(hinge.GetTransform()->TransformPoint(hinge.anchor).XY()));
        definition.userData.pointer = reinterpret_cast<uintptr_t>(&hinge);
        hinge.joint = parts->world.CreateJoint(&definition);
    }
    auto &joint = static_cast<b2RevoluteJoint &>(*hinge.joint);
    // The motor drives the turned body relative to the holder.
    joint.SetMotorSpeed(hinge.motor.speed * Math::RadiansPerDegree);
    joint.SetMaxMotorTorque(hinge.motor.maxTorque);
    joint.EnableMotor(hinge.usesMotor);
}

void PhysicsWorld::PlaceObjects() {
    for (Body2D *member : physics.Get().Members<Body2D>()) {
        const b2Body *body = member->body;
        // Static, disabled and sleeping bodies have not been moved by the step, so their
        // transforms are left untouched.
        if (!body || body->GetWorld() != &parts->world || body->GetType() == b2_staticBody || !body->IsEnabled() ||
            !body->IsAwake())
            continue;
        Transform &transform = *member->GetTransform();
        const Vector2 position = FromBox(body->GetPosition());
        // Depth is kept, as physics knows only the plane. Rotation about x and y is reset to zero.
        transform.SetPosition({position.x, position.y, transform.Position().z});
        transform.SetEulerAngles({0, 0, body->GetAngle() * Math::DegreesPerRadian});
        // Must follow both writes above. Otherwise the next update would take them for a move from
        // outside, set the body's place again and keep it awake.
        member->moves = transform.Changes();
    }
}

static void Tell(const Contact2D &contact, bool begins) {
    std::vector<IContactListener *> listeners = contact.own->GetComponents<IContactListener>();
    // Listeners on the body's object hear of its colliders below too. If both are the same object,
    // they are already in the list and must not be told twice.
    if (const Body2D *body = contact.own->Body(); body && body->Host() != contact.own->Host())
        std::ranges::copy(body->GetComponents<IContactListener>(), std::back_inserter(listeners));
    const bool isTrigger = contact.own->IsTrigger() || contact.other->IsTrigger();
    for (IContactListener *listener : listeners) {
        Guarded([&] {
            if (isTrigger)
                begins ? listener->OnTriggerEnter(*contact.other) : listener->OnTriggerExit(*contact.other);
            else
                begins ? listener->OnCollisionEnter(contact) : listener->OnCollisionExit(contact);
        });
    }
}

void PhysicsWorld::TellOfTouches() {
    // The list is emptied before anyone is told, so touches that arise while listeners run are
    // kept for the next report.
    for (const Parts::Touch &touch : std::exchange(parts->touches, {})) {
        for (const size_t side : {0, 1}) {
            // Looked up for each side anew, because listeners of the first side may have destroyed
            // a collider. The normal is turned round for the second side, so that it points away
            // from that listener's own collider.
            const Ref<Collider2D> own = touch.colliders[side], other = touch.colliders[1 - side];
            if (own && other)
                Tell({own.Get(), other.Get(), touch.point, side == 0 ? touch.normal : -touch.normal, touch.speed},
                     touch.begins);
        }
    }
}

// Updates first, so that colliders are found where their objects are now, even between steps.
// Where several overlap, the smallest z wins, and at equal depth the one enabled first.
Collider2D *PhysicsWorld::ColliderAt(const Vector2 &point, uint32_t layerMask) {
    Update();
    Collider2D *found = nullptr;
    float nearest = std::numeric_limits<float>::infinity();
    for (Collider2D *collider : physics.Get().Members<Collider2D>()) {
        const b2Fixture *fixture = collider->fixture;
        const float depth = collider->GetTransform()->Position().z;
        // Colliders without a fixture, such as those too small for one, cannot be found. The exact
        // test of the shape comes last, after the cheaper checks.
        if (fixture && fixture->GetBody()->GetWorld() == &parts->world &&
            (layerMask >> collider->Host()->Layer() & 1) && depth < nearest && fixture->TestPoint(ToBox(point))) {
            found = collider;
            nearest = depth;
        }
    }
    return found;
}

}

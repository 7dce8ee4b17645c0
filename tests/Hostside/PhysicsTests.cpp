/*
 * Checks falling bodies, triggers, joints, separate physics worlds and the search for colliders by
 * point or ray. Objects made by the fixture's Add carry a Listener, which writes their contacts as
 * short sentences into a shared list that the tests compare. Time passes either through the frames
 * of the stage, which run fixed steps of 0.02 seconds, or through direct calls of Step on a world
 * of its own. The rays at the end hit BoxCollider, which is separate from the flat BoxCollider2D.
 */
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Physics/Body2D.h"
#include "Hostside/Physics/BoxCollider.h"
#include "Hostside/Physics/ColliderRaycaster.h"
#include "Hostside/Physics/PhysicsWorld.h"
#include "Hostside/StageFixture.h"
#include "Hostside/Window/Screen.h"

namespace {

using testing::ElementsAre;
using testing::FloatNear;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// Holds entries such as "Ball hits Floor": the listener's name, the verb and the name of the other
// object. It is shared by all listeners and has to be emptied before each test.
std::vector<std::string> touches;

class Listener : public Component, public IContactListener {
public:
    void OnCollisionEnter(const Contact2D &contact) override { Add("hits", *contact.other); }
    void OnCollisionExit(const Contact2D &contact) override { Add("leaves", *contact.other); }
    void OnTriggerEnter(Collider2D &other) override {
        // The name has to be noted before the object is destroyed. The destruction then happens in
        // the middle of the report, which the world has to survive.
        Add("enters", other);
        if (destroys)
            DestroyImmediate(other.Host());
    }
    void OnTriggerExit(Collider2D &other) override { Add("exits", other); }

    bool destroys = false;

private:
    void Add(std::string_view verb, const Collider2D &other) {
        touches.push_back(Name() + " " + std::string(verb) + " " + other.Name());
    }
};

class PhysicsTest : public StageTest {
protected:
    PhysicsTest() { touches.clear(); }

    template <typename T>
    static T *Add(std::string_view name, const Vector2 &position, Transform *parent = nullptr) {
        SceneObject *object = SceneObject::New(name, parent);
        object->GetTransform()->SetPosition(position);
        // The listener is added ahead of the collider, so it is there for the first contact.
        object->AddComponent<Listener>();
        return object->AddComponent<T>();
    }
    static Body2D *AddBall(std::string_view name, const Vector2 &position) {
        // What has a body falls. The floor and the gates get a collider alone and stay where they
        // are put.
        return Add<CircleCollider2D>(name, position)->AddComponent<Body2D>();
    }
    static BoxCollider2D *AddFloor(const Vector2 &position) {
        auto *floor = Add<BoxCollider2D>("Floor", position);
        floor->SetSize({10, 1});
        return floor;
    }
    static Vector2 PositionOf(const Component *component) { return component->GetTransform()->Position().XY(); }
};

TEST_F(PhysicsTest, BodiesFallWithTheFixedStepsAndComeToRest) {
    Body2D *ball = AddBall("Ball", {0, 3});
    ball->GetTransform()->SetPosition({0, 3, 7});
    AddFloor({0, -0.5f});
    StepSeconds(0.1);
    // Each step adds 9.81 * 0.02 to the speed and then moves the ball by the new speed * 0.02.
    // After five steps it has fallen 15 such portions of 0.003924, about 0.059 units.
    const float afterFiveSteps = 3 - 9.81f * 0.02f * 0.02f * (1 + 2 + 3 + 4 + 5);
    EXPECT_FLOAT_EQ(PositionOf(ball).y, afterFiveSteps);
    // With a time scale of 0 the frames go on, but no fixed step is run.
    FrameTime::SetScale(0);
    Step(10);
    EXPECT_FLOAT_EQ(PositionOf(ball).y, afterFiveSteps);
    FrameTime::SetScale(1);
    Step(180);
    // The floor is 1 high and centred at -0.5, so its top is at 0 and a ball with a radius of 0.5
    // rests at 0.5.
    EXPECT_NEAR(PositionOf(ball).y, 0.5, 0.02);
    // The simulation is flat and has to leave the depth alone.
    EXPECT_EQ(ball->GetTransform()->Position().z, 7);
    EXPECT_THAT(touches, ElementsAre("Floor hits Ball", "Ball hits Floor"));
    ASSERT_EQ(ball->Touching().size(), 1u);
    EXPECT_EQ(ball->Touching()[0]->Name(), "Floor");

    // A body that isn't simulated stays exactly where it is put, without falling.
    ball->SetSimulated(false);
    ball->GetTransform()->SetPosition({1, 2});
    Step(10);
    EXPECT_EQ(PositionOf(ball), Vector2(1, 2));
    ball->SetSimulated(true);
    ball->SetGravityScale(0);
    ball->SetVelocity({1, 0});
    Step(60);
    // At 1 unit per second, 60 frames take the ball from 1 to 2. The tolerance is a little more
    // than the 0.02 units of one fixed step.
    EXPECT_NEAR(PositionOf(ball).x, 2, 0.03);
    EXPECT_EQ(ball->Velocity(), Vector2(1, 0));
}

TEST_F(PhysicsTest, ACollidersDistanceFromItsBodyIsNoMistake) {
    Body2D *ball = AddBall("Ball", {0, 0});
    // The collider belongs to the ball's body, which is itself at the origin, so the great
    // distance must not keep the body from being simulated.
    Add<CircleCollider2D>("Far", {20'000, 0}, ball->GetTransform());
    StepSeconds(0.02);
    EXPECT_LT(PositionOf(ball).y, 0);
}

TEST_F(PhysicsTest, TriggersReportWhatFallsThroughAndListenersMayDestroyIt) {
    Body2D *ball = AddBall("Ball", {0, 2});
    auto *gate = Add<BoxCollider2D>("Gate", {0, 0});
    gate->SetTrigger(true);
    // The tail is a part of the body, so the body's object is notified of its touches, too.
    Add<CircleCollider2D>("Tail", {0, 3}, ball->GetTransform());
    // Moving the gate while something touches it doesn't count as a new touch.
    for (int i = 0; i < 60; ++i) {
        // The gate jumps between 0 and 0.01 from frame to frame, which is too little to end a
        // touch.
        gate->GetTransform()->SetPosition({0.01f * float(i % 2), 0});
        Step();
    }
    Step(30);
    // "Ball enters Gate" is expected twice, once for the ball's own collider and once for the
    // tail. The order of the reports isn't fixed, so it isn't compared.
    EXPECT_THAT(touches,
                UnorderedElementsAre("Gate enters Ball", "Ball enters Gate", "Gate exits Ball", "Ball exits Gate",
                                     "Gate enters Tail", "Tail enters Gate", "Ball enters Gate", "Gate exits Tail",
                                     "Tail exits Gate", "Ball exits Gate"));

    // The reference turns empty when its object is destroyed, which is how the test learns of it.
    const Ref<Body2D> doomed = AddBall("Doomed", {0, 1.5f});
    gate->GetComponent<Listener>()->destroys = true;
    Step(60);
    EXPECT_FALSE(doomed);
}

TEST_F(PhysicsTest, AMotorTurnsTheWheelAboutItsHinge) {
    Body2D *wheel = AddBall("Wheel", {3, 0});
    auto *hinge = wheel->AddComponent<HingeJoint2D>();
    hinge->SetUsesMotor(true);
    hinge->SetMotor({.speed = -90});
    StepSeconds(1);
    EXPECT_NEAR(wheel->AngularVelocity(), -90, 0.5);
    // A turn of -90 degrees is read back as 270, since the angles are given from 0 to 360.
    EXPECT_NEAR(wheel->GetTransform()->EulerAngles().z, 270, 3);
    EXPECT_LT(Math::Distance(PositionOf(wheel), {3, 0}), 0.01f);

    hinge->SetUsesMotor(false);
    // The first number slows the movement and the second the turning. The first stays 0 so that
    // nothing holds up the fall below.
    wheel->SetDrag(0, 5);
    StepSeconds(3);
    EXPECT_NEAR(wheel->AngularVelocity(), 0, 1);
    DestroyImmediate(hinge);
    StepSeconds(0.5);
    // Without the hinge the wheel falls freely, by about 9.81 * 0.5 * 0.5 / 2 = 1.2 units.
    EXPECT_LT(PositionOf(wheel).y, -1);
}

// Falls that were recorded in advance must go exactly the same way when the game shows them.
TEST_F(PhysicsTest, AWorldOfItsOwnRepeatsEveryFallExactly) {
    Scene *scene = Stage::Current().CreateScene("Board");
    PhysicsWorld &world = PhysicsWorld::CreateFor(*scene);
    SceneObject *board = SceneObject::New("Board");
    const auto addTo = [&](Collider2D *collider) { collider->GetTransform()->SetParent(board->GetTransform()); };
    // Five rows of seven pins, with every other row shifted by one unit. Pin 8 is the second in
    // the second row: its x is 1 * 2 - 6 + 1 = -3 and its y is -2.
    for (int i = 0; i < 35; ++i)
        addTo(Add<CircleCollider2D>("Pin", {float(i % 7) * 2 - 6 + float(i / 7 % 2), float(i / 7) * -2}));
    Body2D *ball = AddBall("Ball", {});
    addTo(ball->GetComponent<Collider2D>());
    ball->GetComponent<CircleCollider2D>()->SetRadius(0.3f);
    ball->GetComponent<Collider2D>()->SetBounciness(0.5f);
    // The frame runs while the board is still in the ordinary scene, so the move below has to take
    // colliders that are already in use from one world to another.
    Step();
    Stage::Current().MoveToScene(board, scene);

    const auto fall = [&](float speed) {
        ball->SetSimulated(false);
        ball->GetTransform()->SetPosition({0.3f, 4});
        ball->GetTransform()->SetEulerAngles({});
        // A step without the ball lets the world forget the contacts of the previous fall.
        // Together with the reset of position, angle and both speeds, this makes every fall start
        // from the same state.
        world.Step(0.02f);
        ball->SetSimulated(true);
        ball->SetVelocity({speed, 0});
        ball->SetAngularVelocity(0);
        for (int i = 0; i < 400; ++i)
            world.Step(0.02f);
        return PositionOf(ball);
    };
    const Vector2 once = fall(0.25f);
    EXPECT_LT(once.y, -8);
    EXPECT_NE(fall(-0.4f), once);
    // The comparison is exact on purpose. A different fall lies in between, so anything left over
    // from it would show.
    EXPECT_EQ(fall(0.25f), once);

    const Vector2 before = PositionOf(ball);
    Step(10);
    EXPECT_EQ(PositionOf(ball), before) << "only its own steps move it";
}

TEST_F(PhysicsTest, PointsAndRaysFindWhatLiesInFront) {
    auto *back = Add<CircleCollider2D>("Back", {0, 0});
    auto *front = Add<PolygonCollider2D>("Front", {0, 0});
    front->SetPoints({{0, 0}, {1, 0}, {0, 1}});
    front->GetTransform()->SetPosition({0, 0, -1});
    // A box scaled to nothing lies at the origin. It must neither be found nor disturb the search.
    Add<BoxCollider2D>("Vanished", {0, 0})->GetTransform()->SetLocalScale({});
    PhysicsWorld &world = PhysicsWorld::Of(nullptr);
    // The triangle has the smaller z and so wins where both shapes cover the point. The point
    // (0.7, 0.7) is outside the triangle, as 0.7 + 0.7 > 1, and about 0.99 from the centre of the
    // circle.
    EXPECT_EQ(world.ColliderAt({0.2f, 0.2f}), front);
    EXPECT_EQ(world.ColliderAt({-0.2f, 0.2f}), back);
    EXPECT_EQ(world.ColliderAt({0.7f, 0.7f}), nullptr);
    EXPECT_EQ(world.ColliderAt({0.2f, 0.2f}, 0), nullptr);

    auto *camera = SceneObject::New("Camera")->AddComponent<Camera>();
    camera->GetTransform()->SetPosition({0, 0, -10});
    const auto addBox = [](std::string_view name, const Vector3 &position, const Vector3 &size) {
        auto *box = SceneObject::New(name)->AddComponent<BoxCollider>();
        box->GetTransform()->SetPosition(position);
        box->SetSize(size);
        return box;
    };
    auto *far = addBox("Far", {0, 0, 5}, {4, 4, 0});
    auto *turned = addBox("Turned", {0, 0, 0}, {1, 1, 1});
    turned->GetTransform()->SetEulerAngles({0, 0, 45});
    const auto hitAt = [&](const Vector2 &viewport) {
        return BoxCollider::Raycast(camera->ViewportPointToRay(viewport));
    };
    ASSERT_TRUE(hitAt({0.5f, 0.5f}));
    EXPECT_EQ(hitAt({0.5f, 0.5f})->collider, turned);
    // The box is 1 deep and centred at 0, so the ray meets its front at -0.5.
    EXPECT_THAT(hitAt({0.5f, 0.5f})->point.z, FloatNear(-0.5f, 1e-4f));
    // Turned by 45 degrees, the box reaches 0.7 units above its centre, but doesn't cover the point (0.6, 0.6).
    EXPECT_EQ(hitAt({0.5f, 0.56f})->collider, turned);
    EXPECT_EQ(BoxCollider::Raycast({{0.6f, 0.6f, -10}})->collider, far);
    // The far box reaches from -2 to 2, so a ray at 3 passes it. In the next check a ray of length
    // 5 ends at a depth of -5, before the first box.
    EXPECT_FALSE(BoxCollider::Raycast({{3, 0, -10}}));
    EXPECT_FALSE(BoxCollider::Raycast({{0, 0, -10}}, 5));
    EXPECT_EQ(BoxCollider::RaycastAll({{0, 0, -10}}).size(), 2u);

    auto *events = SceneObject::New("Events")->AddComponent<EventSystem>();
    camera->AddComponent<ColliderRaycaster>();
    const std::vector<RaycastHit> touched = events->RaycastAll(Vector2(Screen::Size()) / 2);
    ASSERT_EQ(touched.size(), 2u);
    // The event system finds both boxes in the middle of the screen, the nearest first.
    EXPECT_EQ(touched[0].object, turned->Host());

    turned->SetEnabled(false);
    EXPECT_EQ(hitAt({0.5f, 0.5f})->collider, far);
}

}

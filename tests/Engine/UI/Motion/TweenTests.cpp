/*
 * Flies single objects from point to point and checks where they are and when their callbacks
 * come. Activate hands a flight to a tweener, Step moves the clock by frames of a chosen length,
 * and Log gives callbacks that note their name and the time in one shared list. The order and the
 * times in that list are the main evidence, so the frame lengths are part of each expected result.
 * FireworkView and CubicBezierPath are tested without the shared tweener.
 */
#include "Engine/UI/Motion/CubicBezierPath.h"
#include "Engine/UI/Motion/TweenViews.h"
#include "Engine/UI/Motion/Tweener.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/ContentFixture.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"

using namespace Norvex;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct TweenTest : ContentTest {
    Transform &NewPiece() { return *SceneObject::New("Piece")->GetTransform(); }
    // The time is read when the callback runs, not when Log is called, and is rounded to a tenth
    // of a second.
    Action Log(std::string text) {
        return [this, text] { log.push_back(text + " at " + ToText(FrameTime::SinceStart(), "0.0")); };
    }
    // Creates a view from components in the format of content files.
    template <typename T>
    T *LoadView(std::string_view components) {
        // The text stands right before the closing braces of the object, so it may run on past the
        // components, as the firework does with its "children".
        auto *found = Load<Template>("View", R"({"type": "Template", "object": {"components": )" +
                                                 std::string(components) + "}}");
        return Instantiate(found->Root()->GetComponent<T>());
    }

    PlaneTweener &tweener = *SceneObject::New("Tweener")->AddComponent<PlaneTweener>();
    std::vector<std::string> log;
};

TEST_F(TweenTest, WaitsFliesAndRests) {
    PlaneTween tween;
    tween.startDelay = 0.5f;
    tween.endDelay = 0.4f;
    tween.curves.yCurve.animationCurve = AnimationCurve({{0, 0}, {0.5f, 0.25f}, {1, 0}});
    Transform &piece = NewPiece();
    tweener.Activate(tween, piece, {4, 0}, {.onStart = Log("starts"), .onComplete = Log("lands")});
    Step(1, TimeSpan::FromSeconds(0.3));
    EXPECT_THAT(log, IsEmpty());
    // The delay of 0.5 s ended within this frame. The flight has had 0.1 s of its 1 s, so x is 0.1
    // * 4, and the start is logged with the time of the frame, 0.6.
    Step(1, TimeSpan::FromSeconds(0.3));
    EXPECT_NEAR(piece.LocalPosition().x, 0.4f, 1e-4f);
    // Half way, yCurve is at 0.25 and the way along x is 4 long, so the bend is 0.25 * 4 = 1.
    Step(1, TimeSpan::FromSeconds(0.4));
    EXPECT_EQ(piece.LocalPosition(), Vector3(2, 1)) << "Bends are parts of the way along the other axis";
    Step(10, TimeSpan::FromSeconds(0.1));
    EXPECT_EQ(piece.LocalPosition(), Vector3(4, 0));
    EXPECT_THAT(log, ElementsAre("starts at 0.6", "lands at 1.8"));
}

TEST_F(TweenTest, ABurstLeavesAndLandsOneByOne) {
    // Departures 0.1 s apart would bring landings at 1.0, 1.1 and 1.2 s. The longer arrival
    // interval holds the later ones back to 1.2 and 1.4 s, and tweensComplete follows the last of
    // them.
    auto *burst = LoadView<PlaneTweener>(R"({"Norvex.PlaneTweener": {"minimumDepartureInterval": 0.1,
        "minimumArrivalInterval": 0.2, "tweenPrototype": {"duration": 1}}})");
    burst->tweensComplete.Set(Log("all"));
    for (const char *name : {"first", "second", "third"})
        burst->Activate(NewPiece(), {1, 0}, {.onStart = Log(name), .onComplete = Log(name)});
    Step(20, TimeSpan::FromSeconds(0.1));
    EXPECT_THAT(log, ElementsAre("first at 0.0", "second at 0.1", "third at 0.2", "first at 1.0", "second at 1.2",
                                 "third at 1.4", "all at 1.4"));
}

TEST_F(TweenTest, EndsAtOnceOrWithoutAWord) {
    tweener.tweensComplete.Set(Log("all"));
    tweener.Activate(NewPiece(), {1, 0}, {.onComplete = Log("killed")});
    // KillAll drops the flight without calling its onComplete or tweensComplete, so neither
    // "killed" nor "all" is in the log.
    tweener.KillAll();
    EXPECT_FALSE(tweener.IsFlying());
    tweener.tweenPrototype.startDelay = 100;
    tweener.Activate(NewPiece(), {1, 0}, {.onComplete = [&] {
                         Log("first")();
                         tweener.Activate(NewPiece(), {1, 0}, {.onComplete = Log("second")});
                     }});
    // Disabling ends waiting flights at once and does call their onComplete, whatever is left of
    // the delay. The callback starts another flight in the middle of this, and that one has to be
    // ended too.
    tweener.SetEnabled(false);
    EXPECT_THAT(log, ElementsAre("first at 0.0", "second at 0.0"));
}

TEST_F(TweenTest, AFireworkShowsItsEffectsOnTheWay) {
    auto *firework = LoadView<FireworkView>(R"({"Norvex.FireworkView": {"tween": {"duration": 2}, "viewEvents": [
        {"view": "Trail", "normalizedStart": 0.25, "normalizedEnd": 0.75}]}}, "children": [
        {"name": "Trail", "components": {"Norvex.View": {}}}])");
    const SceneObject *trail = firework->GetTransform()->Find("Trail")->Host();
    firework->OnShown().Set(Log("shown"));
    firework->OnHidden().Set(Log("hidden"));
    firework->Show({.origin = {1, 1}, .destination = {3, 1}});
    std::string seen;
    // Of the 2 s flight, the trail shows from 0.25 * 2 = 0.5 s up to 1.5 s: it comes on in the
    // fifth frame and is gone again in the fifteenth.
    for (int i = 0; i < 25; i++) {
        Step(1, TimeSpan::FromSeconds(0.1));
        seen += trail->IsActiveInHierarchy() ? 'x' : '.';
    }
    EXPECT_EQ(seen, "....xxxxxxxxxx...........");
    EXPECT_EQ(firework->GetTransform()->LocalPosition(), Vector3(3, 1));
    EXPECT_THAT(log, ElementsAre("shown at 2.0", "hidden at 2.0"));
}

TEST_F(TweenTest, FliesOtherWays) {
    const CubicBezierPath path({{0, 0}, {2, 0}, {2, 2}}, CubicBezierPath::Type::Closed);
    // Indexes of a closed path wrap around its three points: 4 is point 1, and -1 is point 2.
    EXPECT_EQ(path.GetPoint(4), Vector3(2, 0));
    EXPECT_EQ(path.GetPoint(-1), Vector3(2, 2));

    const auto *bounce = Load<Vector3EaseDefinition>("Bounce", R"({"type": "Norvex.BounceTrajectoryDefinition"})");
    PlaneTween tween;
    tween.positionEaseDefinition = const_cast<Vector3EaseDefinition *>(bounce);
    Transform &piece = NewPiece();
    tweener.Activate(tween, piece, {2, 2});
    Step(1, TimeSpan::FromSeconds(0.5));
    EXPECT_EQ(piece.LocalPosition(), Vector3(1, 5)) << "Three cells above the higher end";

    CurveTween curve;
    curve.rotateTowardsDirection = true;
    // The start is given outright, as the piece is at (1, 5) by now.
    tweener.Activate(curve, piece, Vector3::Zero, {4, 0});
    Step(1, TimeSpan::FromSeconds(0.5));
    // Angles are read from 0 to 360 degrees, so a turn of -22.5 reads as 337.5.
    EXPECT_NEAR(piece.LocalEulerAngles().z, 337.5f, 0.1f);
}

}

/*
 * Builds small objects from JSON text, lets measured amounts of time pass and checks where
 * flights, waves of clips, fades, films and idle movements have got to. Make returns the component
 * under test, piece is the object it sits on, and Part reaches children by name. Expected values
 * often come from sampling a movement between its start and its end, so the order and size of the
 * Pass calls belong to what is expected. The test of the curves needs neither objects nor time.
 */
#include "Engine/UI/PieceFixture.h"
#include "Game/Map/AmbientMotion.h"
#include "Game/UI/Lines/LineCurves.h"
#include "Game/UI/Lines/UIBezierLine.h"
#include "Game/UI/Motion/ClipControls.h"
#include "Game/UI/Motion/EnableDisableVideo.h"
#include "Game/UI/Motion/IdleMotions.h"
#include "Game/UI/Motion/MaterialAnimators.h"
#include "Game/UI/Motion/Reactions.h"
#include "Game/UI/Motion/SpriteRendererFader.h"
#include "Game/UI/Motion/StaggeredLegacyAnimationController.h"
#include "Game/UI/Motion/TweenerBinders.h"
#include "Game/UI/Motion/Tweens.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/ScrollView.h"

namespace Tarrowby {
namespace {

using MotionPiecesTest = Norvex::PieceTest;

TEST_F(MotionPiecesTest, ASequenceEndsOnceAfterItsLastStepAndOnlyJumpsAhead) {
    auto &binder = Make<SequencedTweenerBinder>(
        R"({"components": {"SequencedTweenerBinder": {"tweener": "."}, "SequencedTweener": {"tweens": [
        {"endPoint": [10, 0, 0], "tween": {}}, {"startPoint": [10, 0, 0], "endPoint": [20, 0, 0], "tween": {}},
        {"startPoint": [20, 0, 0], "endPoint": [30, 0, 0], "tween": {}}]}}})");
    auto &tweener = *piece->GetComponent<SequencedTweener>();
    std::string log;
    // The index is copied because the callbacks run after the loop has ended. The log is shared,
    // so one string shows the order of all calls.
    for (size_t i = 0; i < 3; ++i)
        tweener.tweens[i].onComplete = [&log, i] { log += ToText(i); };
    binder.Animate({}, [&] { log += "."; });
    Pass(1.5);
    // Step 0 has been started long before, so this jump is ignored. If it began the step anew, its
    // digit would stand in the log twice.
    tweener.JumpToTween(0);
    Pass(2);
    EXPECT_EQ(log, "012.");
    EXPECT_EQ(tweener.GetTransform()->Position(), Vector3(30, 0)) << "Points are in the world, also for a local flight";
    binder.Animate({}, [&] { log += "!"; });
    // Skipping reports the last step and the end of the sequence, which adds "2!", but not steps 0
    // and 1, which are jumped over. The time that follows must add nothing.
    binder.SkipToEnd();
    Pass(3);
    EXPECT_EQ(log, "012.2!");
}

TEST_F(MotionPiecesTest, AWaveIsInterruptedOnlyWhereThatIsAllowed) {
    auto &wave = Make<StaggeredLegacyAnimationController>(
        R"({"components": {"StaggeredLegacyAnimationController": {}}, "children": [
        {"name": "A", "components": {"ClipPlayer": {"clips": ["#hop"]}}}, {"name": "B", "components": {"ClipPlayer": {"clips": ["#nod"]}}}]})",
        R"("#hop": {"type": "AnimationClip", "length": 1}, "#nod": {"type": "AnimationClip", "length": 1})");
    std::string log;
    const auto play = [&](char name) {
        wave.Play({Asset<AnimationClip>("#hop"),
                   {&Part<ClipPlayer>("A"), &Part<ClipPlayer>("B")},
                   0.3f,
                   Asset<AnimationClip>("#nod"),
                   false,
                   {},
                   [&log, name] { log += name; }});
    };
    play('a');
    // While interruption is off, a second wave is dropped together with its callback, so b never
    // reaches the log.
    play('b');
    EXPECT_FALSE(Part<ClipPlayer>("B").IsPlaying());
    // With a delay of 0.3 and a clip of length 1, B is busy from about 0.3 to 1.3. It is therefore
    // still playing at 1.1, and the wave is over at 1.6.
    Pass(1.1);
    EXPECT_TRUE(Part<ClipPlayer>("B").IsPlaying("nod"));
    Pass(0.5);
    wave.allowInterrupt = true;
    play('c');
    // Now d replaces the running c. A wave that is cut off does not report its end, hence the log
    // goes from a to d.
    play('d');
    Pass(1.6);
    EXPECT_EQ(log, "ad");
}

TEST_F(MotionPiecesTest, AStateIsAwaitedUntilItHasBegunAndPlayed) {
    auto &animator = Make<Animator>(
        R"({"components": {"Animator": {"controller": "#states"}}})",
        R"("#hop": {"type": "AnimationClip", "length": 1}, "#states": {"type": "AnimatorController", "states": [{"name": "Rest"}, {"name": "Hop", "clip": "#hop"}]})");
    // The controller has no state of this name. The wait is over at once, as it would otherwise
    // never end.
    EXPECT_TRUE(WaitForAnimatorToFinish(animator, "Fly").IsOver());
    // The wait begins while the animator still rests. Not being in the awaited state yet must not
    // count as having finished it.
    const WaitForAnimatorToFinish wait(animator, "Hop");
    Pass(0.1);
    EXPECT_FALSE(wait.IsOver());
    animator.Play("Hop");
    // Counted from Play, 0.9 lies within the clip of length 1 and the next check, at 1.1, behind
    // it.
    Pass(0.9);
    EXPECT_FALSE(wait.IsOver());
    Pass(0.2);
    EXPECT_TRUE(wait.IsOver());
}

TEST_F(MotionPiecesTest, FadesAndScrollsEndOnTheirTargets) {
    auto &fader =
        Make<SpriteRendererFader>(R"({"components": {"ScrollView": {"content": "Page", "movement": "Unrestricted"},
        "SpriteRendererFader": {"RenderersToFade": ["Star"]}}, "children": [{"name": "Star", "components": {"SpriteRenderer": {}}},
        {"name": "Page", "anchoredPosition": [7, 0], "components": {"Image": {"color": "red"}}}]})");
    fader.FadeOut(1);
    // The curve ends at 2 instead of 1, so plain interpolation from alpha 1 to 0.5 would arrive at
    // 1 - 2 * 0.5 = 0. The check for exactly 0.5 shows that the target is set at the end. The
    // callback starts the fade-in while the fade-out, which takes 1, is still under way.
    fader.StartRoutine(Tweens::DoAlpha(
        Part<Image>("Page"), 0.5f, 0.5f, [&] { fader.FadeIn(0.1f); }, AnimationCurve::Linear(0, 0, 1, 2)));
    fader.StartRoutine(Tweens::EaseOutScrollToVertical(*piece->GetComponent<ScrollView>(), 400, 0.8f));
    Pass(0.4);
    EXPECT_LT(Part<SpriteRenderer>("Star").Color().a, 0.7f);
    // Half of the 0.8 has passed, and easing out gives 400 * (1 - 0.5 * 0.5) = 300.
    EXPECT_NEAR(Part<RectTransform>("Page").AnchoredPosition().y, 300, 12);
    Pass(0.7);
    // The fade-out would have reached 0 by now. A full alpha means that the later fade-in has
    // stopped it rather than run beside it.
    EXPECT_EQ(Part<SpriteRenderer>("Star").Color().a, 1);
    EXPECT_EQ(Part<Image>("Page").Color(), Color(1, 0, 0, 0.5f));
    EXPECT_EQ(Part<RectTransform>("Page").AnchoredPosition(), Vector2(7, 400));
}

TEST_F(MotionPiecesTest, AFilmPlaysAgainAfterItWasSwitchedOffWhileLoading) {
    Make<EnableDisableVideo>(
        R"({"components": {"Image": {}, "VideoPlayer": {}, "EnableDisableVideo": {"videoPlayer": ".", "videoClip": "#film",
        "loadingImage": "Wait"}}, "children": [{"name": "Wait"}]})",
        R"("#film": {"type": "VideoClip", "frameRate": 2, "frames": ["pictures/ui/coin", "pictures/ui/heart"]})");
    // Both switches happen before any time passes, so the first attempt to start the film is
    // broken off and the second has to begin afresh.
    piece->SetActive(false);
    piece->SetActive(true);
    EXPECT_TRUE(IsOn("Wait"));
    // At 2 frames per second the pictures change at 0.5 and the film ends at 1. The samples at
    // 0.4, 0.8 and 1.2 show the first picture, the second, and the second again, since the last
    // picture stays.
    for (const char *picture : {"coin", "heart", "heart"}) {
        Pass(0.4);
        EXPECT_EQ(Ref(piece->GetComponent<Image>()->Sprite())->Name(), picture);
    }
    EXPECT_FALSE(IsOn("Wait"));
}

TEST_F(MotionPiecesTest, ALineHasCleanCornersAlsoWhereItFoldsBack) {
    auto &line = Make<UIBezierLine>(
        R"({"pivot": [0, 0], "components": {"UIBezierLine": {"controlPoints": ["A", "B", "C"], "lineThickness": 10}},
        "children": [{"name": "A"}, {"name": "B", "position": [100, 0, 0]}, {"name": "C", "position": [100, 100, 0]}]})");
    std::vector<Vertex> corners;
    line.BuildShape(corners);
    // Two stretches with four corners each. Half the thickness is 5, so at B, which lies at (100,
    // 0), the inner edges meet in (95, 5) and the outer ones in (105, -5).
    ASSERT_EQ(corners.size(), 8u);
    EXPECT_LT(Math::Distance(corners[2].position, {95, 5}), 0.01f);
    EXPECT_LT(Math::Distance(corners[4].position, {105, -5}), 0.01f);
    // The second stretch now runs back almost on top of the first. Extending the edges until they
    // meet would put a corner some 2000 units away, as 5 is divided by the sine of half a tiny
    // angle, so the joint must be limited.
    Part("C").SetLocalPosition({0, 0.5f});
    line.BuildShape(corners);
    for (const Vertex &corner : corners)
        EXPECT_LT(corner.position.Magnitude(), 150);
}

TEST(LineCurves, PathsPassTheirKnotsAndCablesSagByTheirSlack) {
    BezierPath path;
    // Seven points make two cubic pieces that share the knot (100, 0). Ten steps for each piece
    // and one starting point give 21 points, with the shared knot counted once.
    path.SetControlPoints({{0, 0}, {0, 50}, {100, -50}, {100, 0}, {100, 50}, {200, 50}, {200, 0}});
    EXPECT_EQ(path.GetDrawingPoints0().size(), 21u);
    const std::vector<Vector2> quick = path.GetDrawingPoints2();
    // The first piece is S-shaped: its middle has x = (3 * 100 + 100) / 8 = 50 and y = (3 * 50 - 3
    // * 50) / 8 = 0, so it lies on the straight line between the knots and must still be among the
    // points.
    EXPECT_THAT(quick, testing::IsSupersetOf({Vector2(0, 0), Vector2(50, 0), Vector2(100, 0), Vector2(200, 0)}));
    EXPECT_TRUE(std::ranges::is_sorted(quick, {}, &Vector2::x));

    CableCurve cable({300, 40}, {0, 0});
    cable.SetSteps(200);
    // The ends are hypot(300, 40), about 302.7, apart, so a slack of 20 asks for a curve about
    // 322.7 long. Many steps keep the sum of the straight pieces close to the length of the curve.
    // The cable runs from right to left, and slack 0 is a straight line.
    for (const float slack : {0.0f, 20.0f, 400.0f}) {
        cable.SetSlack(slack);
        const std::vector<Vector2> &points = cable.Points();
        float length = 0;
        for (size_t i = 1; i < points.size(); ++i)
            length += Math::Distance(points[i - 1], points[i]);
        EXPECT_NEAR(length, std::hypot(300, 40) + slack, 0.5);
        EXPECT_LT(Math::Distance(points.front(), {300, 40}) + points.back().Magnitude(), 0.01f);
    }
}

TEST_F(MotionPiecesTest, AFlightIsChosenByItsTypeAndCanBeCutShort) {
    struct Hop : TweenerDef {
        std::string TweenerType() const override { return "hop"; }
    };
    struct Hopper : AbstractSequencedPlaneTweenerBinder {
        using AbstractSequencedPlaneTweenerBinder::tweenerDefList;
    };
    const auto hop = std::make_shared<Hop>();
    hop->planeTweener = SceneObject::New("Tweener")->AddComponent<Norvex::PlaneTweener>();
    // One entry is null, and finishing the flight has to cope with it.
    hop->onCompleteTweenParticles = {SceneObject::New("Dust")->GetTransform(), nullptr};
    Hopper &hopper = *SceneObject::New("Hopper")->AddComponent<Hopper>();
    // The first definition of the same type gets no tweener here. The flight must nevertheless
    // reach its target.
    hopper.tweenerDefList = {std::make_shared<Hop>(), hop};
    std::string ended;
    // No definition has the type "fly", so that request starts nothing and its callback is not
    // called.
    for (const std::string type : {"fly", "hop"})
        hopper.Animate({{type, {}, {10, 0, 0}}}, [&ended, type] { ended += type; });
    Pass(0.1);
    EXPECT_EQ(ended, "");
    hopper.SkipToEnd();
    EXPECT_EQ(ended, "hop");
    EXPECT_EQ(hopper.GetTransform()->Position(), Vector3(10, 0));
    EXPECT_EQ(hopper.GetTransform()->ChildCount(), 1);
}

TEST_F(MotionPiecesTest, IdleMotionsGoRoundAndAFollowerTurnsAgainstItsSource) {
    Make<UvScroller>(
        R"({"components": {"RawImage": {}, "UvScroller": {"scrollParams": [{}, {"rawImage": ".", "scrollSpeed": [-1, 0.5]}]},
        "LineRend_RibbonRig": {"lineMaterial": "drawing/FlashMaterial", "processMats": true, "matTimers": [1],
            "matCurves": [[[0, 0], [1, 1]], [[0, 1], [1, 1]]], "matParams": ["_FlashAmount", "_Desaturate"]},
        "CTRL_UIFollowTransform": {"sourceTransform": "Island", "targetRectTransform": "Shadow", "rotateOffset": 90}}, "children": [
        {"name": "Island", "rotation": [0, 0, 30], "scale": [2, 3, 1], "components": {"SimpleFloatAnimation": {"speed": 10}}},
        {"name": "Shadow", "components": {"RectTransform": {}}}]})");
    Pass(0.1);
    EXPECT_EQ(Part("Island").LocalPosition().y, 0);
    // The switch is static, so it belongs to the class and not to this island. Until it is on, the
    // height stays 0 although time passes.
    SimpleFloatAnimation::SetAnimate(true);
    Pass(1.4);
    EXPECT_NEAR(Part("Island").LocalPosition().y, 5, 0.3f);
    // After 1.5 the scroll is (-1.5, 0.75). Whole turns are taken off, which leaves -0.5 with its
    // sign kept. The empty first entry of the parameters has no image and is passed over.
    EXPECT_NEAR(Math::Distance(piece->GetComponent<RawImage>()->UvRect().Position(), Vector2(-0.5f, 0.75f)), 0, 0.02f);
    const Ref<Material> material = ContentLoader::Current().Load<Material>("drawing/FlashMaterial");
    // The timer of 1 is in its second round: 1.5 leaves 0.5, where the first curve has the value
    // 0.5.
    EXPECT_NEAR(material->GetFloat("_FlashAmount"), 0.5f, 0.05f);
    EXPECT_EQ(material->GetFloat("_Desaturate"), 0) << "It has no timer";
    // The shadow turns the other way: 90 - 30 = 60. With an offset of a quarter turn, width and
    // height change places, so the scale (2, 3) becomes (3, 2).
    EXPECT_NEAR(Part("Shadow").EulerAngles().z, 60, 0.01f);
    EXPECT_EQ(Part("Shadow").LocalScale(), Vector3(3, 2, 1));
}

TEST_F(MotionPiecesTest, AClipIsPlayedOrSampledAndItsCallsArePassedOn) {
    auto &player = Make<AnimPlayer>(
        R"({"components": {"ClipPlayer": {"clips": ["#move"]}, "AnimPlayer": {"animationComponent": "."}, "ABStateTester": {"stateClip": "#move"},
        "AnimEventRelay": {"targets": [[], [{"target": "Dot", "call": "SetActive", "with": false}]]}}, "children": [{"name": "Dot"}]})",
        R"("#move": {"type": "AnimationClip", "animate": {"Dot": {"position.x": {"0": 1, "1": 9}}},
        "calls": [{"at": 0.1, "call": "RelayEvent", "int": 2}, {"at": 0.5, "call": "RelayEvent", "int": 1}]})");
    // Sampling puts the object at the end or the start of the clip directly, without playing it,
    // so no time has to pass.
    piece->GetComponent<ABStateTester>()->TestStateB();
    EXPECT_EQ(Part("Dot").LocalPosition().x, 9);
    piece->GetComponent<ABStateTester>()->TestStateA();
    EXPECT_EQ(Part("Dot").LocalPosition().x, 1);
    player.PlayAnimClip(Asset<AnimationClip>("#move"));
    const WaitForAnimationToFinish wait(*piece->GetComponent<ClipPlayer>(), *Asset<AnimationClip>("#move"));
    // The call at 0.1 carries 2, which lies beyond the two target lists with the indexes 0 and 1,
    // and does nothing. The call at 0.5 carries 1 and switches the dot off.
    Pass(0.3);
    EXPECT_TRUE(IsOn("Dot"));
    EXPECT_FALSE(wait.IsOver());
    Pass(0.8);
    EXPECT_FALSE(IsOn("Dot"));
    EXPECT_TRUE(wait.IsOver());
}

}
}

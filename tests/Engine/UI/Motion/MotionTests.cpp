#include "Engine/UI/Motion/AnimationEventSystems.h"
#include "Engine/UI/Motion/ClipCommands.h"
#include "Engine/UI/Motion/Directors.h"
#include "Engine/UI/Motion/MotionController.h"
#include "Engine/UI/Motion/RewardTweenOrganizer.h"
#include "Engine/UI/PieceFixture.h"

namespace Norvex {
namespace {

using MotionTest = PieceTest;

constexpr std::string_view motionParts = R"(
    "#straight": {"type": "MotionCurves", "posXCurve": [[0, 0], [1, 0]], "posYCurve": [[0, 0], [1, 0]]},
    "#up": {"type": "MotionCurves", "posXCurve": [[0, 0], [1, 0]], "posYCurve": [[0, 0], [0.5, 10], [1, 0]]},
    "#bob": {"type": "MotionLoop", "modTime": {"constantValue": 2}, "motionCurves": "#up", "offsetTimers": true},
    "#fly": {"type": "MotionTweenObject", "modTime": {"constantValue": 1}, "motionCurves": "#straight",
             "offsetTimers": true, "tweenDelayOffset": {"constantValue": 0.2}})";

TEST_F(MotionTest, TargetsLoopOutOfPhaseAndFlyInTurnToWhereTheDestinationIsThen) {
    auto &motion = Make<MotionController>(R"({"components": {"MotionController": {"motionGroups": [{
        "groupTargets": ["A", "B"], "groupDestination": "Goal", "loopModifer": "#bob", "tweenModifer": "#fly",
        "tweenEvents": {"tweenEndEvent": [{"target": "Flag", "call": "SetActive", "with": true}]}}]}},
        "children": [{"name": "A"}, {"name": "B"}, {"name": "Goal", "position": [100, 0, 0]}, {"name": "Flag", "active": false}]})",
                                          motionParts);
    Pass(0.01);
    EXPECT_NEAR(Part("A").LocalPosition().y, 0, 0.5f);
    EXPECT_NEAR(Part("B").LocalPosition().y, 10, 0.5f);

    motion.TweenAllMotionGroups();
    Pass(0.5);
    EXPECT_NEAR(Part("A").LocalPosition().x, 50, 2);
    EXPECT_NEAR(Part("B").LocalPosition().x, 30, 2);
    motion.TweenSingleMotionGroup(0);
    Part("Goal").SetLocalPosition({200, 0});
    Pass(0.4);
    EXPECT_NEAR(Part("A").LocalPosition().x, 180, 4) << "A second start is passed over";
    EXPECT_FALSE(IsOn("Flag"));
    Pass(0.15);
    EXPECT_TRUE(IsOn("Flag"));
    EXPECT_EQ(Part("A").LocalPosition().x, 0) << "The loop has it again";
    EXPECT_THROW(motion.TweenSingleMotionGroup(1), OutOfRangeError);
}

TEST_F(MotionTest, RewardsFlyToTheSlotsOfTheirLayoutAndThoseBeyondTheLargestStay) {
    auto &organizer = Make<RewardTweenOrganizer>(R"({"children": [
        {"name": "Organizer", "components": {"RewardTweenOrganizer": {"rewardObject": "Model",
            "destinations": [{"destination": ["Left"]}, {"destination": ["Left", "Right"]}]}}},
        {"name": "Left", "anchoredPosition": [-100, 0], "components": {"RectTransform": {}}},
        {"name": "Right", "anchoredPosition": [100, 0], "components": {"RectTransform": {}}},
        {"name": "Model", "active": false, "components": {"Label": {}, "MotionController": {"tweenOnAwakeType": "First",
            "motionGroups": [{"groupTargets": ["."], "tweenModifer": "#fly"}]}}}]})",
                                                 motionParts);
    for (const char *text : {"x1", "x2", "x3"})
        organizer.AddReward(nullptr, text);
    organizer.SpawnRewards(false, true);
    Pass(1.1);
    const std::vector<Label *> flown = piece->GetComponentsInChildren<Label>();
    ASSERT_EQ(flown.size(), 2u);
    EXPECT_EQ(flown[1]->Text(), "x2");
    EXPECT_NEAR(Math::Distance(flown[1]->GetTransform()->Position(), Part("Right").Position()), 0, 0.01f);
    organizer.DeleteTweenObjects();
    organizer.SpawnRewards(false, true);
    Step();
    EXPECT_THAT(piece->GetComponentsInChildren<Label>(), testing::IsEmpty());
}

TEST_F(MotionTest, ASoloCommandLetsTheLoopEndItsRoundAndAChainCallsBackAtItsEnd) {
    auto &controller = Make<Commands::AnimationController>(
        R"({"components": {"Norvex.Commands.AnimationController": {"clipSet": "#set"}}})", R"(
        "#idle": {"type": "AnimationClip", "length": 1}, "#jump": {"type": "AnimationClip", "length": 1},
        "#land": {"type": "AnimationClip", "length": 0.5},
        "#set": {"type": "ClipSet", "members": [
            {"command": "#idle", "clip": "#idle", "wrapMode": "Loop"},
            {"command": "#jump", "clip": "#jump", "solo": true, "transitionTime": 0.1, "nextCommand": "#land"},
            {"command": "#land", "clip": "#land"}]})");
    std::string ended;
    controller.Execute(Asset<Object>("#set"), [&] { ended += "unknown "; });
    controller.Execute(Asset<Object>("#idle"), [&] { ended += "idle "; });
    Pass(2.5);
    controller.Execute(Asset<Object>("#jump"), [&] { ended += "jump"; });
    Pass(0.4);
    EXPECT_EQ(ended, "unknown ");
    Pass(1);
    EXPECT_EQ(ended, "unknown idle ");
    EXPECT_EQ(piece->GetComponent<ClipPlayer>()->State("idle")->Wrap(), ClipWrap::Loop);
    Pass(0.2);
    EXPECT_EQ(ended, "unknown idle jump");
}

TEST_F(MotionTest, CallsOfClipsPickTheirTargetByNumber) {
    Make<AnimatorEventSystem>(
        R"({"components": {"AnimatorEventSystem": {"objects": ["A", "B"]}, "ClipPlayer": {"clip": "#clip"}},
        "children": [{"name": "A"}, {"name": "B"}]})",
        R"("#clip": {"type": "AnimationClip", "calls": [
        {"at": 0.1, "call": "SetInactive", "int": 1}, {"at": 0.1, "call": "SetInactive", "int": 2},
        {"at": 0.1, "call": "ParticleSystemPlay", "int": -1}]})");
    Pass(0.2);
    EXPECT_TRUE(IsOn("A"));
    EXPECT_FALSE(IsOn("B"));
}

TEST_F(MotionTest, ASeriesStartsItsMembersInTurnAndIsHurriedToItsLimit) {
    // Three members of 2.5 s are taken for 4 s.
    for (const auto &[limit, second, end] : {std::tuple(-1.0f, 0.5, 3.5), {2.0f, 0.25, 1.75}}) {
        SeriesDirector &series = *SceneObject::New("Series")->AddComponent<SeriesDirector>();
        series.maxDuration = limit;
        for (int i = 0; i < 3; ++i)
            series.Enqueue(Make<PlayableDirectorController>(
                R"({"components": {"TimelineDirector": {"timeline": "#line"},
                "PlayableDirectorController": {}, "TransformTweenParameters": {"Target": "Star", "Destination": "Goal"}},
                "children": [{"name": "Star"}, {"name": "Goal", "position": [40, 0, 0]}]})",
                R"("#line": {"type": "Timeline", "tracks": [{"type": "CurveTransformTweenTrack", "clips": [
                {"type": "CurveTransformTweenClip", "duration": 2.5, "template": {"positionOffset": [0, 2, 0], "scalarOffset": 3}}]}]})"));
        std::vector<double> times;
        const float start = FrameTime::SinceStart();
        series.OnPlayMember.Add([&](IDirector *) { times.push_back(FrameTime::SinceStart() - start); });
        series.OnStop.Set([&] { times.push_back(FrameTime::SinceStart() - start); });
        series.Play();
        Pass(4);
        EXPECT_THAT(times, testing::Pointwise(testing::DoubleNear(0.07), {0.0, second, 2 * second, end}));
        EXPECT_EQ(Part("Star").LocalPosition(), Vector3(40, 2));
        EXPECT_EQ(Part("Star").LocalScale(), Vector3::One * 3);
    }
}

}
}

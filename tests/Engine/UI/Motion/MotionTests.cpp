/*
 * Builds pieces of UI from JSON text and checks what their motion, clip and event components do to
 * them as time passes. Make writes the text to a content file and puts an instance on the canvas,
 * Pass runs frames of 10 ms, and Part then reads the state of the piece made last. Many of the
 * expected numbers follow from the curves, lengths and delays in the JSON of the same test or in
 * motionParts, so a change there changes the results below.
 */
#include "Engine/Services/ActorRegistry.h"
#include "Engine/UI/Motion/AnimationEventSystems.h"
#include "Engine/UI/Motion/ClipCommands.h"
#include "Engine/UI/Motion/Directors.h"
#include "Engine/UI/Motion/MotionController.h"
#include "Engine/UI/Motion/RewardTweenOrganizer.h"
#include "Engine/UI/PieceFixture.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Drawing/LineRenderer.h"
#include "Hostside/Drawing/ParticleSystem.h"

namespace Norvex {
namespace {

using MotionTest = PieceTest;

// Make puts the comma before this text, so it starts straight with a name. #up rises to 10 at half
// of its length and comes back, #bob takes 2 s for a round of it, and #fly takes 1 s and lets the
// next target start 0.2 s after the one before.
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
    // One frame is enough to see the phases. The offset spreads the two targets over the round of
    // 2 s, so B is half a round ahead, at the peak of #up, while A is at its start.
    Pass(0.01);
    EXPECT_NEAR(Part("A").LocalPosition().y, 0, 0.5f);
    EXPECT_NEAR(Part("B").LocalPosition().y, 10, 0.5f);

    motion.TweenAllMotionGroups();
    // A has half of its 1 s flight behind it, 50 of 100. B left 0.2 s later and has flown for 0.3
    // s, so it is at 30.
    Pass(0.5);
    EXPECT_NEAR(Part("A").LocalPosition().x, 50, 2);
    EXPECT_NEAR(Part("B").LocalPosition().x, 30, 2);
    motion.TweenSingleMotionGroup(0);
    // The destination moves during the flight and is followed: 0.9 s after the start A is at 0.9 *
    // 200 = 180. A flight restarted by the call above would be at 0.4 * 200 = 80.
    Part("Goal").SetLocalPosition({200, 0});
    Pass(0.4);
    EXPECT_NEAR(Part("A").LocalPosition().x, 180, 4) << "A second start is passed over";
    EXPECT_FALSE(IsOn("Flag"));
    // At 1.05 s A has landed, while B is due at 1.2 s, so the end event does not wait for the last
    // target.
    Pass(0.15);
    EXPECT_TRUE(IsOn("Flag"));
    EXPECT_EQ(Part("A").LocalPosition().x, 0) << "The loop has it again";
    // The controller has one group, so 1 is the first index out of range.
    EXPECT_THROW(motion.TweenSingleMotionGroup(1), OutOfRangeError);

    // The screen is closed and reopened during the motion.
    motion.TweenAllMotionGroups();
    // Goal is still at 200. The start after reopening must count as a fresh one, which brings A to
    // about 100 in half a second. If the interrupted flight were held to be still running, that
    // start would be passed over like the second one above.
    Pass(0.5);
    motion.Host()->SetActive(false);
    motion.Host()->SetActive(true);
    motion.TweenAllMotionGroups();
    Pass(0.5);
    EXPECT_GT(Part("A").LocalPosition().x, 90);
}

TEST_F(MotionTest, RewardsFlyToTheSlotsOfTheirLayoutAndThoseBeyondTheLargestStay) {
    // An entry of "destinations" is the layout for as many rewards as it has names: one reward
    // goes to Left, two go to Left and Right. Model is the inactive pattern for the flying copies,
    // and its own controller starts the flight once a copy is there.
    auto &organizer = Make<RewardTweenOrganizer>(R"({"children": [
        {"name": "Organizer", "components": {"RewardTweenOrganizer": {"rewardObject": "Model",
            "destinations": [{"destination": ["Left"]}, {"destination": ["Left", "Right"]}]}}},
        {"name": "Left", "anchoredPosition": [-100, 0], "components": {"RectTransform": {}}},
        {"name": "Right", "anchoredPosition": [100, 0], "components": {"RectTransform": {}}},
        {"name": "Model", "active": false, "components": {"Label": {}, "MotionController": {"tweenOnAwakeType": "First",
            "motionGroups": [{"groupTargets": ["."], "tweenModifer": "#fly"}]}}}]})",
                                                 motionParts);
    // Three rewards are more than the largest layout has room for, so x1 and x2 fly and x3 is left
    // out.
    for (const char *text : {"x1", "x2", "x3"})
        organizer.AddReward(nullptr, text);
    organizer.SpawnRewards(false, true);
    Pass(1.1);
    // Inactive objects are not searched here, so the label of Model itself is not in the count.
    const std::vector<Label *> flown = piece->GetComponentsInChildren<Label>();
    ASSERT_EQ(flown.size(), 2u);
    EXPECT_EQ(flown[1]->Text(), "x2");
    EXPECT_NEAR(Math::Distance(flown[1]->GetTransform()->Position(), Part("Right").Position()), 0, 0.01f);
    organizer.DeleteTweenObjects();
    // Nothing was added since the first round, so an empty result shows that neither the flown
    // rewards nor the leftover x3 is kept for a second one.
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
    // No member of the set has the set itself as its command. The callback of such an unknown
    // command is still called, so a caller that waits for it is not left hanging.
    controller.Execute(Asset<Object>("#set"), [&] { ended += "unknown "; });
    controller.Execute(Asset<Object>("#idle"), [&] { ended += "idle "; });
    Pass(2.5);
    controller.Execute(Asset<Object>("#jump"), [&] { ended += "jump"; });
    // At 2.9 s the third round of idle is still running, so its end has not been reported. A
    // command that cut the loop off would have reported it at 2.5 s.
    Pass(0.4);
    EXPECT_EQ(ended, "unknown ");
    Pass(1);
    EXPECT_EQ(ended, "unknown idle ");
    // The state must be left looping after its last round, or a later idle command would play the
    // clip just once.
    EXPECT_EQ(piece->GetComponent<ClipPlayer>()->State("idle")->Wrap(), ClipWrap::Loop);
    Pass(0.2);
    EXPECT_EQ(ended, "unknown idle jump");
}

TEST_F(MotionTest, CallsOfClipsPickTheirTargetByNumber) {
    // Numbers count from 0, so 1 is B. The 2 lies past the end of "objects", and -1 is no place in
    // a list of particle systems that is not even set; both calls must pass without effect, which
    // leaves A on.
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
    // Three members of 2.5 s start at intervals of 0.5 s. Duration() counts three intervals and one member, 4 s, so a
    // limit of 2 s doubles the speed.
    for (const auto &[limit, second, end] : {std::tuple(-1.0f, 0.5, 3.5), {2.0f, 0.25, 1.75}}) {
        SeriesDirector &series = *SceneObject::New("Series")->AddComponent<SeriesDirector>();
        // A negative limit leaves the speed alone: the third member starts at 1 s and takes 2.5 s,
        // so the series ends at 3.5 s. At double speed the same times are halved, to 0.25, 0.5 and
        // 1.75 s.
        series.maxDuration = limit;
        // The timeline names neither the object to move nor its goal. Both come from the
        // TransformTweenParameters beside the director, so the members can share the same timeline
        // text and still move their own Star.
        for (int i = 0; i < 3; ++i)
            series.Enqueue(Make<PlayableDirectorController>(
                R"({"components": {"TimelineDirector": {"timeline": "#line"},
                "PlayableDirectorController": {}, "TransformTweenParameters": {"Target": "Star", "Destination": "Goal"}},
                "children": [{"name": "Star"}, {"name": "Goal", "position": [40, 0, 0]}]})",
                R"("#line": {"type": "Timeline", "tracks": [{"type": "CurveTransformTweenTrack", "clips": [
                {"type": "CurveTransformTweenClip", "duration": 2.5, "template": {"positionOffset": [0, 2, 0], "scalarOffset": 3}}]}]})"));
        std::vector<double> times;
        const float start = FrameTime::SinceStart();
        // The stop goes into the same list as the starts, so the fourth entry is the end of the
        // series.
        series.OnPlayMember.Add([&](IDirector *) { times.push_back(FrameTime::SinceStart() - start); });
        series.OnStop.Set([&] { times.push_back(FrameTime::SinceStart() - start); });
        series.Play();
        Pass(4);
        EXPECT_THAT(times, testing::Pointwise(testing::DoubleNear(0.07), {0.0, second, 2 * second, end}));
        // Part looks in the piece made last, so this is the member that starts last. Star ends at
        // the goal plus the offset of the clip, (40, 0) + (0, 2), at three times its scale.
        EXPECT_EQ(Part("Star").LocalPosition(), Vector3(40, 2));
        EXPECT_EQ(Part("Star").LocalScale(), Vector3::One * 3);
    }
}

TEST_F(MotionTest, CallsOfClipsReachAnimatorsParticlesPlayersBrokersAndActors) {
    // PieceTest binds no ActorRegistry, so one is bound here before a piece with RegisterAsActor
    // is made.
    Services::Container().BindInstance(std::make_shared<ActorRegistry>());
    // The same clip is played to one component that keeps a list for each kind of target, and then
    // to five components with one kind each. The checks are shared, so both ways must give the
    // same results.
    const std::string general = R"("AnimatorEventSystem": {"animators": ["It"], "particleSystems": ["It"],
        "legacyAnimators": ["It"], "brokers": ["It"], "actors": ["#hero"]})";
    const std::string special = R"("AnimatorAnimationEventSystem": {"targets": ["It"]},
        "ParticleAnimationEventSystem": {"targets": ["It"]}, "LegacyAnimationEventSystem": {"targets": ["It"]},
        "EventBrokerAnimationEventSystem": {"targets": ["It"]}, "ActorAnimationEventSystem": {"targets": ["#hero"]})";
    for (const std::string &systems : {general, special}) {
        // "It" is also the actor #hero, so calls to actors arrive at the same animator and broker
        // as the direct ones. Two calls lack what they need and must do nothing: the trigger
        // without a text, and the event whose object is a clip instead of an EventDefinition.
        Make<ClipPlayer>(R"({"components": {"ClipPlayer": {"clip": "#calls"}, )" + systems + R"(}, "children": [
            {"name": "It", "components": {"Animator": {"controller": "#states"}, "ParticleSystem": {}, "EventBroker": {},
            "ClipPlayer": {"clips": ["#hop"]}, "RegisterAsActor": {"id": "#hero"}}}]})",
                         R"("#hero": {"type": "Actor"}, "#news": {"type": "EventDefinition"},
            "#hop": {"type": "AnimationClip", "length": 9}, "#states": {"type": "AnimatorController",
                "parameters": {"A": "trigger", "B": "trigger", "Pace": 0.5}, "states": [{"name": "Rest"}]},
            "#calls": {"type": "AnimationClip", "calls": [
                {"at": 0.1, "call": "AnimatorSetTrigger", "text": "A"}, {"at": 0.1, "call": "AnimatorSetTrigger"},
                {"at": 0.1, "call": "AnimatorSetFloat", "text": "Pace", "float": 3},
                {"at": 0.1, "call": "ActorAnimatorSetTrigger", "text": "B", "object": "#news"},
                {"at": 0.1, "call": "LegacyAnimatorPlayClip", "text": "hop"},
                {"at": 0.1, "call": "BrokerHandleEventWithFloat", "object": "#news", "float": 1},
                {"at": 0.1, "call": "ActorHandleEventWithFloat", "object": "#news", "float": 2},
                {"at": 0.1, "call": "BrokerHandleEvent", "object": "#hop"},
                {"at": 0.1, "call": "ParticleSystemKill"}, {"at": 0.3, "call": "ParticleSystemPlay"}]})");
        std::string heard;
        Part<EventBroker>("It").AddHandler(*Asset<EventDefinition>("#news"),
                                           [&](const Value &value) { heard += Format("{0};", Convert<float>(value)); });
        // This takes in the calls at 0.1 s but not the one at 0.3 s, so the particle system is
        // seen stopped before it is played again.
        Pass(0.2);
        EXPECT_THAT(Part<Animator>("It").PendingTriggers(), testing::ElementsAre("A", "B"));
        EXPECT_EQ(Part<Animator>("It").GetFloat("Pace"), 3);
        EXPECT_TRUE(Part<ClipPlayer>("It").IsPlaying());
        // The broker hears 1 from the direct call and 2 by way of the actor, in the order of the
        // clip.
        EXPECT_EQ(heard, "1;2;");
        EXPECT_TRUE(Part<ParticleSystem>("It").IsStopped());
        Pass(0.2);
        EXPECT_TRUE(Part<ParticleSystem>("It").IsEmitting());
    }
}

TEST_F(MotionTest, AFlightDrivesItsMaterialParticlesAndTrailAndPutsAllBack) {
    auto &motion = Make<MotionController>(
        R"({"components": {"MotionController": {"motionGroups": [{"groupTargets": ["A"], "groupDestination": "Goal",
        "tweenModifer": "#fly", "materialModifer": "#glow"}]}}, "children": [{"name": "Goal", "position": [100, 0, 0]},
        {"name": "A", "components": {"Image": {}, "TrailRenderer": {"time": 0.5}, "ParticleSystem": {"settings": {"rate": 4, "duration": 1}}}}]})",
        R"("#glow": {"type": "MaterialVariable", "sourceMaterial": "drawing/FlashMaterial", "matParam": "_FlashAmount",
            "instanceMaterial": true, "startValue": 0.25},
        "#burst": {"type": "Template", "object": {"components": {"ParticleSystem": {"settings": {"duration": 0.5}}}}},
        "#curves": {"type": "MotionCurves", "posXCurve": [[0, 0], [1, 0]], "posYCurve": [[0, 0], [1, 0]],
            "scaleCurve": [[0, 1], [1, 3]], "materialCurve": [[0, 0], [1, 1]], "particleCurve": [[0, 0], [1, 1]]},
        "#fly": {"type": "MotionTweenObject", "modTime": {"constantValue": 1}, "motionCurves": "#curves",
            "particleContinuousRateMax": 10, "useTrailRenderers": true, "resetTween": true, "particlesEnd": "#burst"})");
    // The image has a material instance of its own, so the flight changes this one while the
    // loaded FlashMaterial keeps its 0. Material, trail and rate are held by reference, and the
    // checks below read their current values.
    const Material &material = *Part<Image>("A").SharedMaterial();
    const auto &trail = Part<TrailRenderer>("A");
    const ParticleValue &rate = Part<ParticleSystem>("A").Main().rate;
    const float width = trail.WidthMultiplier();
    motion.TweenAllMotionGroups();
    Pass(0.5);
    EXPECT_NEAR(material.GetFloat("_FlashAmount"), 0.5f, 0.05f);
    EXPECT_EQ(ContentLoader::Current().Load<Material>("drawing/FlashMaterial")->GetFloat("_FlashAmount"), 0);
    // Half way the curve adds half of the maximum of 10 to the system's own rate: 4 + 0.5 * 10 =
    // 9.
    EXPECT_NEAR(rate.max, 9, 0.5f);
    // The trail widens with the scale curve, which is at 2 half way from 1 to 3.
    EXPECT_NEAR(trail.WidthMultiplier() / width, 2, 0.1f);
    Pass(0.6);
    // Just after landing the rate is held at 0 instead of going back to 4 at once, and the effect
    // made from #burst hangs under Goal.
    EXPECT_EQ(rate.max, 0);
    EXPECT_EQ(Part("Goal").ChildCount(), 1);
    // By 2.2 s the burst of 0.5 s is gone and the target is as it was before the flight. The
    // material goes back to the startValue of #glow, 0.25, and not to the 0 of its source.
    Pass(1.1);
    EXPECT_EQ(Part("Goal").ChildCount(), 0);
    EXPECT_FALSE(trail.IsEnabled());
    EXPECT_EQ(trail.WidthMultiplier(), width);
    EXPECT_EQ(rate.max, 4);
    EXPECT_EQ(material.GetFloat("_FlashAmount"), 0.25f);
    EXPECT_EQ(Part("A").LocalPosition(), Vector3::Zero);
}

}
}

/*
 * Runs sequences of tween steps frame by frame and compares positions and callbacks with the times
 * at which they are due. Most tests move one object and let callbacks write to a log, whose order
 * shows what happened when. A sequence runs on without its handle, so tests can start one from a
 * temporary.
 */
#include "Foundation/Describe.h"
#include "Hostside/Animation/TweenSequence.h"
#include "StageFixture.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct FadingGroup : Component {
    static void Describe(TypeDescription<FadingGroup> type) { type.Base<Component>().Fields<&FadingGroup::alpha>(); }
    float alpha = 1;

    // The sequence lives in the frame of the routine and stays alive while that waits. The log is
    // a reference, so it has to outlive the routine.
    Routine FadeOut(std::vector<std::string> &log) {
        TweenSequence fade;
        fade.Append(TweenStep::Change(this, "alpha", 0, 0.5f));
        co_await fade;
        log.push_back("faded");
    }
};
DESCRIBED_TYPE(FadingGroup, "Tests.FadingGroup")

class TweenTest : public StageTest {
protected:
    Action Log(std::string text) {
        return [this, text] { log.push_back(text); };
    }
    float X() const { return transform->LocalPosition().x; }

    SceneObject *object = SceneObject::New("Icon");
    Transform *transform = object->GetTransform();
    std::vector<std::string> log;
};

}

TEST_F(TweenTest, AWayLeadsThroughItsPointsAtAnEvenPace) {
    // The points lie 2, 2 and 4 apart, yet each quarter of a second has to cover 2 of the 8.
    TweenSequence().Append(
        TweenStep::MoveAlong(transform, {{2, 0, 0}, {4, 0, 0}, {8, 0, 0}}, 1).SetEase(EaseKind::Linear));
    for (const float x : {2, 4, 6, 8}) {
        StepSeconds(0.25);
        EXPECT_NEAR(X(), x, 0.01f);
    }
    // Goes from (8, 0, 0) to the corner at (8, 4, 0) and then across. The way is a curve through
    // the points, so y passes 4.
    TweenSequence().Append(TweenStep::MoveAlong(transform, {{8, 4, 0}, {0, 4, 0}}, 1));
    StepSeconds(0.5);
    EXPECT_GT(transform->LocalPosition().y, 4) << "it swings out at the corner";
    StepSeconds(0.5);
    EXPECT_EQ(transform->LocalPosition(), Vector3(0, 4, 0));
}

TEST_F(TweenTest, StepsRunInTheirOrder) {
    TweenSequence sequence;
    // The move lasts from 0 to 1. The joined scaling starts with it, but its delay shifts it to
    // 0.5 until 1. The interval leads to 1.5, where "landed" is logged and the way back begins,
    // which ends at 2.5. Insert() counts from the start of the sequence instead, so the rotation
    // runs from 2 to 2.5. That makes the five half seconds below.
    sequence.Append(TweenStep::MoveLocal(transform, {4, 0, 0}, 1).SetEase(EaseKind::Linear))
        .Join(TweenStep::Scale(transform, {3, 3, 3}, 0.5f).SetEase(EaseKind::Linear).SetDelay(0.5f))
        .AppendInterval(0.5f)
        .AppendCallback(Log("landed"))
        .Append(TweenStep::MoveLocal(transform, {0, 0, 0}, 1).SetEase(EaseKind::Linear))
        .InsertCallback(0, Log("started"))
        .Insert(2, TweenStep::Rotate(transform, {0, 0, 90}, 0.5f).SetEase(EaseKind::Linear))
        .OnComplete(Log("complete"))
        .OnEnded(Log("ended"));
    const struct {
        float x, scale, angle;
        std::vector<std::string> log;
    } halfSeconds[] = {
        {2, 1, 0, {"started"}}, {4, 3, 0, {}}, {4, 3, 0, {"landed"}}, {2, 3, 0, {}}, {0, 3, 90, {"complete", "ended"}}};
    for (const auto &[x, scale, angle, expected] : halfSeconds) {
        StepSeconds(0.5);
        EXPECT_FLOAT_EQ(X(), x);
        EXPECT_FLOAT_EQ(transform->LocalScale().x, scale);
        EXPECT_NEAR(transform->LocalEulerAngles().z, angle, 0.001f);
        EXPECT_EQ(std::exchange(log, {}), expected);
    }
    EXPECT_FALSE(sequence.IsPlaying());
}

TEST_F(TweenTest, LoopsBeginAnewOrGoBack) {
    const struct {
        bool goesBack;
        std::vector<float> positions;
    } cases[] = {{false, {0.5f, 1, 0.5f, 1, 0.5f, 1}}, {true, {0.5f, 1, 0.5f, 0, 0.5f, 1}}};
    for (const auto &[goesBack, positions] : cases) {
        for (const bool isStep : {false, true}) {
            transform->SetLocalPosition({});
            TweenStep step = TweenStep::Change(transform, "position.x", 1, 1).SetEase(EaseKind::Linear);
            TweenSequence sequence;
            // Either the step or the whole sequence repeats, and both must look the same. At the
            // end of a round its last position is shown: 1, and not yet the 0 of the next.
            isStep ? sequence.Append(step.SetLoops(3, goesBack)) : sequence.Append(step).SetLoops(3, goesBack);
            for (const float x : positions) {
                EXPECT_TRUE(sequence.IsPlaying());
                StepSeconds(0.5);
                EXPECT_FLOAT_EQ(X(), x) << goesBack << isStep;
            }
            EXPECT_FALSE(sequence.IsPlaying());
        }
    }

    TweenSequence endless;
    endless.Append(TweenStep::Change(transform, "position.x", 2, 0.001f)).SetLoops(-1);
    // A single frame spans a million rounds of 0.001 seconds, and the sequence still has to be
    // playing afterwards.
    StepSeconds(1000);
    EXPECT_TRUE(endless.IsPlaying());
    endless.Complete();
    EXPECT_FALSE(endless.IsPlaying());
}

TEST_F(TweenTest, EndsByIdByTargetAndWithTheObject) {
    SceneObject *other = SceneObject::New("Other");
    const auto make = [&](std::string name) {
        TweenSequence sequence;
        sequence.Append(TweenStep::MoveLocal(transform, {1, 0, 0}, 1))
            .SetId(name)
            .OnComplete(Log("complete"))
            .OnEnded(Log(name));
        return sequence;
    };
    const TweenSequence byId = make("id"), byObject = make("object"), byComponent = make("component");
    TweenSequence linked = make("linked"), lost = make("lost");
    TweenSequence unrelated;
    unrelated.Append(TweenStep::MoveLocal(other->GetTransform(), {1, 0, 0}, 1));
    linked.LinkTo(other);

    KillTweens("id");
    // Ended early, so OnEnded is called but not OnComplete.
    EXPECT_THAT(std::exchange(log, {}), ElementsAre("id"));
    // Of the sequences, only "unrelated" moves the other object. "linked" is tied to it but moves
    // the first one, so it goes on.
    KillTweens(other->GetTransform());
    EXPECT_FALSE(unrelated.IsPlaying());
    EXPECT_THAT(log, IsEmpty());
    Destroy(other);
    Step(2);
    EXPECT_THAT(std::exchange(log, {}), ElementsAre("linked"));
    Destroy(object);
    // The remaining three move the destroyed object and end in the order in which they were made.
    Step(2);
    EXPECT_THAT(log, ElementsAre("object", "component", "lost"));
}

TEST_F(TweenTest, AStepMayEndTheSequence) {
    TweenSequence sequence;
    // Ends the sequence from within its own step, as soon as a 0 comes after something was shown.
    // One round takes 0.2 seconds, so 60 frames leave plenty of time for that.
    const auto stop = [&](float value) {
        if (value == 0 && !log.empty())
            sequence.Kill();
        log.push_back("shown");
    };
    sequence.Append(TweenStep::Number(0, 1, 0.1f, stop)).Append(TweenStep::Number(0, 1, 0.1f, stop)).SetLoops(-1);
    Step(60);
    EXPECT_TRUE(sequence.IsOver());
}

TEST_F(TweenTest, ARoutineWaitsForIt) {
    FadingGroup *group = object->AddComponent<FadingGroup>();
    group->StartRoutine(group->FadeOut(log));
    // 30 frames of 166,667 ticks are 10 ticks more than half a second, so the 30th ends the fade.
    Step(29);
    EXPECT_THAT(log, IsEmpty());
    Step(1);
    EXPECT_THAT(log, ElementsAre("faded"));
    EXPECT_EQ(group->alpha, 0);
    EXPECT_THROW(TweenStep::Change(group, "beta", 0, 1), ArgumentError);
}

TEST_F(TweenTest, CompletingShowsTheEndAndCallsOnTheWay) {
    TweenSequence sequence;
    sequence.SetDelay(1)
        .Append(TweenStep::Change(transform, "position.x", 5, 1))
        .AppendCallback(Log("called"))
        .OnComplete(Log("complete"));
    // Skips the delay and the time of the step, but not the callbacks.
    sequence.Complete();
    EXPECT_EQ(X(), 5);
    EXPECT_THAT(log, ElementsAre("called", "complete"));

    // A sequence that is over can begin anew, and a callback may end its own run.
    sequence.Append(TweenStep::Change(transform, "position.x", 1, 1).SetEase(EaseKind::Linear))
        .InsertCallback(0.5f, [&sequence] { sequence.Kill(); });
    // The new run starts at 5 and without the old delay. Halfway to 1 it is at 3, where the
    // callback ends it, so more frames change nothing.
    StepSeconds(0.5);
    Step(10);
    EXPECT_EQ(X(), 3);
}

TEST_F(TweenTest, JumpsPunchesAndShakesComeToRest) {
    const Vector3 target(2, 1, 0);
    // Two jumps of height 3 on a way that rises to 1: the second peaks at about 0.75 + 3 = 3.75.
    // Punch and shake end where they began.
    const struct {
        std::string_view what;
        TweenStep step;
        Vector3 end;
        float highest;
    } cases[] = {
        {"jump", TweenStep::JumpLocal(transform, target, 3, 2, 1).SetEase(EaseKind::Linear), target, 3.75f},
        {"punch", TweenStep::Punch(transform, "position", {0, 2, 0}, 1, 3, 0.5f), {}, 2},
        {"shake", TweenStep::Shake(transform, "position", {1, 1, 0}, 1), {}, 1},
    };
    for (const auto &[what, step, end, highest] : cases) {
        transform->SetLocalPosition({});
        TweenSequence().Append(step);
        float top = 0;
        for (int i = 0; i < 40; ++i) {
            StepSeconds(0.025);
            top = std::max(top, transform->LocalPosition().y);
        }
        EXPECT_EQ(transform->LocalPosition(), end) << what;
        EXPECT_GT(top, 0.1f) << what;
        EXPECT_LE(top, highest + 0.01f) << what;
    }
}

TEST(EasesTest, LeadFromZeroToOne) {
    // Relies on the kinds being numbered from 0 without gaps, with InOutBounce as the last.
    for (int kind = 0; kind <= int(EaseKind::InOutBounce); ++kind) {
        const std::string name = NameOf(EaseKind(kind));
        EXPECT_EQ(Eased(EaseKind(kind), 0), 0) << name;
        EXPECT_EQ(Eased(EaseKind(kind), 1), 1) << name;
        // Hold is checked at its two ends only, not for being steady next to them.
        if (kind == int(EaseKind::Hold))
            continue;
        EXPECT_NEAR(Eased(EaseKind(kind), 0.0001f), 0, 0.02f) << name;
        EXPECT_NEAR(Eased(EaseKind(kind), 0.9999f), 1, 0.02f) << name;
        if (name.starts_with("InOut")) {
            EXPECT_NEAR(Eased(EaseKind(kind), 0.5f), 0.5f, 0.001f) << name;
        }
    }
    // 0.5 squared is 0.25, and the Out form mirrors it: 1 - 0.25 = 0.75. The Back kinds leave the
    // range between 0 and 1 on their way.
    EXPECT_FLOAT_EQ(Eased(EaseKind::InQuad, 0.5f), 0.25f);
    EXPECT_FLOAT_EQ(Eased(EaseKind::OutQuad, 0.5f), 0.75f);
    EXPECT_GT(Eased(EaseKind::OutBack, 0.7f), 1);
    EXPECT_LT(Eased(EaseKind::InBack, 0.3f), 0);
}

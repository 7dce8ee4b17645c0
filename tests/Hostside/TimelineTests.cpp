/*
 * Plays a timeline made from JSON and checks what it does at which time. Clips, signals and the
 * director's events all add to one list of strings, which the tests empty with TakeEvents() to see
 * what a step caused and in which order. The animated object is a child of the host that carries
 * the director.
 */
#include "ContentFixture.h"
#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Hostside/Animation/TimelineDirector.h"
#include "Hostside/Scene/Transform.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Global, because the clips are created from JSON by the name of their type and get no reference
// to the test.
std::vector<std::string> played;

// A kind of clip that a module adds.
struct LoggingClip : TimelineClip {
    struct Behaviour : TimelineBehaviour {
        void ProcessFrame(const TimelineFrame &frame) override {
            played.push_back(ToText(frame.time) + " of " + ToText(frame.duration));
        }
        void OnBehaviourPause(const TimelineFrame &) override { played.push_back("pause"); }
        void OnGraphStop() override { played.push_back("stop"); }
    };

    static void Describe(TypeDescription<LoggingClip> type) { type.Base<TimelineClip>(); }
    std::unique_ptr<TimelineBehaviour> CreatePlayable(TimelineDirector &, SceneObject &) const override {
        return std::make_unique<Behaviour>();
    }
};
DESCRIBED_TYPE(LoggingClip, "Tests.LoggingClip")

struct SignalListener : SignalReceiver {
    void OnSignal(const std::string &name) override { played.push_back(name); }
};

class TimelineTest : public ContentTest {
protected:
    TimelineTest() {
        played.clear();
        Write("Rise", R"({"type": "AnimationClip", "animate": { ".": { "position.y": { "0": 0, "1 Linear": 2 } } }})");
        director->SetTimeline(Load<Timeline>("Fall", R"({"type": "Timeline",
            "tracks": [{ "clips": [{ "type": "AnimationTimelineClip", "start": 0.5, "clip": "Rise", "target": "Star" }] },
                       { "muted": true, "clips": [{ "type": "Tests.LoggingClip", "duration": 9 }] },
                       { "clips": [{ "type": "Tests.LoggingClip", "start": 0.5, "duration": 0.5 }] }],
            "signals": [{ "at": 2, "signal": "late" }, { "at": 0, "signal": "early" }]})"));
        director->OnPlayed.Add([](TimelineDirector *) { played.push_back("played"); });
        director->OnStopped.Add([](TimelineDirector *) { played.push_back("stopped"); });
        host->AddComponent<SignalListener>();
    }
    static std::vector<std::string> TakeEvents() { return std::exchange(played, {}); }

    SceneObject *host = SceneObject::New("Host");
    Transform *star = SceneObject::New("Star", host->GetTransform())->GetTransform();
    TimelineDirector *director = host->AddComponent<TimelineDirector>();
};

}

TEST_F(TimelineTest, PlaysClipsAndSignalsAtTheirTimes) {
    // The last signal at 2 decides on the length: the clips end at 1.5 and 1, and the muted one of
    // 9 doesn't count.
    EXPECT_EQ(director->Duration(), 2);
    director->Play();
    StepSeconds(0.25);
    EXPECT_THAT(TakeEvents(), ElementsAre("played", "early"));
    // Now at 0.75, which is 0.25 in the clips that start at 0.5. The animation rises by 2 each
    // second, so y is 0.5.
    StepSeconds(0.5);
    EXPECT_THAT(TakeEvents(), ElementsAre("0.25 of 0.5"));
    EXPECT_FLOAT_EQ(star->LocalPosition().y, 0.5f);
    // Jumps from 0.75 to 1.75, past both ends. The logging clip still gets a frame at its very end
    // before it pauses.
    StepSeconds(1);
    EXPECT_THAT(TakeEvents(), ElementsAre("0.5 of 0.5", "pause"));
    EXPECT_FLOAT_EQ(star->LocalPosition().y, 2) << "a clip ends in its last pose";
    // 0.125 seconds at double speed reach the end at 2. Stopping sets the speed back to 1.
    director->SetRootSpeed(2);
    StepSeconds(0.125);
    EXPECT_THAT(TakeEvents(), ElementsAre("late", "stop", "stopped"));
    EXPECT_FALSE(director->IsPlaying());
    EXPECT_EQ(director->RootSpeed(), 1);
}

TEST_F(TimelineTest, ShowsAnyTimeWithoutPlaying) {
    director->SetUpdateMode(TimelineUpdate::Manual);
    director->SetTime(1);
    // In this mode neither a new time nor a frame moves the star, only Evaluate() does: time 1 is
    // 0.5 in the clip, so y is 1.
    Step();
    EXPECT_EQ(star->LocalPosition().y, 0);
    director->Evaluate();
    EXPECT_FLOAT_EQ(star->LocalPosition().y, 1);
    TakeEvents();
    host->SetActive(false);
    EXPECT_THAT(TakeEvents(), ElementsAre("stop")) << "it did not play";
    director->Stop();
    EXPECT_THAT(TakeEvents(), IsEmpty());
}

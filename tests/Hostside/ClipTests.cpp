/*
 * Plays animation clips on a small tree of objects and checks the poses, calls and messages that
 * come of it. Each clip is written as JSON, loaded as an asset, and then played by a clip player
 * or by an animator's state. The tests advance the time in chosen steps, so that the expected
 * values can be worked out from the keys. Paths in a clip start at the object that plays it, where
 * "." is that object itself.
 */
#include "ContentFixture.h"
#include "Foundation/Describe.h"
#include "Foundation/Math.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Scene/Transform.h"

using testing::ElementsAre;
using testing::FloatNear;
using testing::HasSubstr;

namespace {

// Has everything that clips can move or call.
struct Figure : Component {
    // Clips find members by the names given here. Height goes through its getter and setter under
    // the name "height", the others go by their own names.
    static void Describe(TypeDescription<Figure> type) {
        type.Base<Component>()
            .Fields<&Figure::color, &Figure::size, &Figure::coins, &Figure::isLit>()
            .Property<&Figure::Height, &Figure::SetHeight>("height")
            .Methods<&Figure::Hit, &Figure::Say, &Figure::Hear, &Figure::Hide>();
    }
    void OnFieldsChanged() override { ++changes; }
    float Height() const { return height; }
    void SetHeight(float newHeight) { height = newHeight; }
    void Hit(int strength) { calls.push_back("hit " + std::to_string(strength)); }
    void Say(std::string text) { calls.push_back(text); }
    void Hear(const ClipCall &call) { calls.push_back(call.text + " at " + std::to_string(call.number)); }
    // Deactivates its own object, to test a call that stops what is calling it.
    void Hide() { Host()->SetActive(false); }

    Color color = Color::White;
    Vector2 size;
    int coins = 0;
    bool isLit = false;
    float height = 0;
    int changes = 0;
    std::vector<std::string> calls;
};
DESCRIBED_TYPE(Figure, "Tests.Figure")

class ClipTest : public ContentTest {
protected:
    // Supplies the opening brace and the type, so `fields` is the rest of the JSON object. The
    // name is also that of the file, by which a controller can find the clip.
    AnimationClip *Clip(std::string_view name, std::string_view fields) {
        return Load<AnimationClip>(name, R"({"type": "AnimationClip", )" + std::string(fields) + "}");
    }

    // These four are set up in the order of their declaration, and each may use only those above
    // it: the star needs the hero, the figure needs the star.
    SceneObject *hero = SceneObject::New("Hero");
    Transform *star =
        SceneObject::New("Star", SceneObject::New("Icon", hero->GetTransform())->GetTransform())->GetTransform();
    Figure *figure = star->Host()->AddComponent<Figure>();
    ClipPlayer *player = hero->AddComponent<ClipPlayer>();
};

}

TEST_F(ClipTest, MovesEveryKindOfMember) {
    // A key is a time, followed if need be by the way in which the value gets there from the key
    // before. A member may be named with its component or without.
    player->AddClip(Clip("All", R"("animate": { "Icon/Star": {
        "position.y": { "0": 0, "1 Linear": 4 },
        "rotation": { "0": 0, "1 Linear": 900 },
        "scale": { "0": 1, "1 Linear": 3 },
        "Figure.color": { "0": "#FF0000", "1 Linear": "#0000FF80" },
        "size": { "0": [0, 2], "1 Linear": [2, 2] },
        "coins": { "0": 0, "1 Linear": 10 },
        "height": { "0": 1, "1 InQuad": 2 },
        "isLit": { "0": true, "0.2": false, "0.75": true },
        "Figure.enabled": { "0": true, "0.2": false }
    } })"));
    star->SetLocalPosition({7, 0, 0});
    player->Play("All");
    StepSeconds(0.5);
    // The clip moves only y, so x keeps the 7 it was given.
    EXPECT_EQ(star->LocalPosition(), Vector3(7, 2, 0));
    // Half of 900 is 450 degrees, a full turn and 90 more.
    EXPECT_NEAR(star->LocalEulerAngles().z, 90, 0.001f);
    EXPECT_EQ(star->LocalScale(), Vector3(2, 2, 2));
    // The alpha goes from 1 to 128 / 255, and half way it is 191.5 / 255, the same as 0.75 + 0.25
    // / 255.
    EXPECT_EQ(figure->color, Color(0.5f, 0, 0.5f, 0.75f + 0.25f / 255));
    EXPECT_EQ(figure->size, Vector2(1, 2));
    EXPECT_EQ(figure->coins, 5);
    // InQuad squares the time: 1 + 0.5 * 0.5 = 1.25.
    EXPECT_FLOAT_EQ(figure->height, 1.25f);
    EXPECT_FALSE(figure->isLit) << "a switch keeps its value up to the next key";
    EXPECT_GT(figure->changes, 0);
    EXPECT_FALSE(figure->IsActiveAndEnabled());
    StepSeconds(0.5);
    EXPECT_TRUE(figure->isLit);
    // No length is given, so the clip ends with its last key, at 1 second.
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_EQ(star->LocalPosition().y, 4) << "the last pose stays";
}

TEST_F(ClipTest, SmoothWaysPassTheirKeysWithoutACorner) {
    const ClipTrack &track =
        Clip("Smooth", R"("animate": { ".": { "scale": { "0": 0, "1": 1, "2": 2, "3": 0 } } })")->Tracks()[0];
    const auto valueAt = [&track](float time) { return track.ValueAt(time)[0]; };
    // Before the first key and after the last one, the value of that key holds.
    const std::pair<float, float> expected[] = {{-1, 0}, {0, 0}, {1, 1}, {2, 2}, {3, 0}, {9, 0}};
    for (const auto &[time, value] : expected)
        EXPECT_FLOAT_EQ(valueAt(time), value) << time;
    // The slope at 1 is that between its neighbors, (2 - 0) / (2 - 0) = 1. The key at 2 is a peak,
    // where the same sum would give -0.5 and carry the curve above 2, so there it has to be 0.
    EXPECT_NEAR((valueAt(1.001f) - valueAt(0.999f)) / 0.002f, 1, 0.01f) << "goes on through the key";
    EXPECT_NEAR((valueAt(2.001f) - valueAt(1.999f)) / 0.002f, 0, 0.01f) << "turns round at the top";
    for (float time = 0; time < 3; time += 0.05f)
        EXPECT_LE(valueAt(time), 2.0001f);
}

TEST_F(ClipTest, CallsMethodsAtTheirMoments) {
    // Calls go to the object that plays the clip, not to the star, so the hero needs a figure of
    // its own.
    Figure *own = hero->AddComponent<Figure>();
    player->AddClip(Clip("Calls", R"("length": 1, "wrap": "Loop", "calls": [
        { "at": 1, "call": "Say", "text": "end" }, { "at": 0, "call": "Say", "text": "start" },
        { "at": 0.5, "call": "Hit", "int": 3 }, { "at": 0.5, "call": "Hear", "text": "half", "int": 2 }])"));
    player->Play("Calls");
    const auto taken = [own] { return std::exchange(own->calls, {}); };
    // A step of no length already makes the call at 0.
    StepSeconds(0);
    EXPECT_THAT(taken(), ElementsAre("start"));
    StepSeconds(0.5);
    EXPECT_THAT(taken(), ElementsAre("hit 3", "half at 2"));
    // Reaches exactly 1. The call at the end is due, but the one at the start of the next round
    // must wait.
    StepSeconds(0.5);
    EXPECT_THAT(taken(), ElementsAre("end"));
    StepSeconds(0.25);
    EXPECT_THAT(taken(), ElementsAre("start"));
    // Goes from 1.25 to 2.25, across the end of a round: the calls left in the old round come
    // first, then those of the new one.
    StepSeconds(1);
    EXPECT_THAT(taken(), ElementsAre("hit 3", "half at 2", "end", "start"));

    // A call may deactivate the object that makes it.
    player->AddClip(
        Clip("Hides", R"("calls": [{ "at": 0.1, "call": "Hide" }, { "at": 0.1, "call": "Say", "text": "gone" }])"));
    player->Play("Hides");
    StepSeconds(1);
    EXPECT_FALSE(hero->IsActiveSelf());
}

TEST_F(ClipTest, FadesFromOneClipToTheNext) {
    // Both clips last 9 seconds, so neither can end during the fade. Low alone sets y and High
    // alone sets z.
    player->AddClip(
        Clip("Low", R"("length": 9, "animate": { ".": { "position.x": { "0": 0 }, "position.y": { "0": 1 } } })"));
    player->AddClip(
        Clip("High", R"("length": 9, "animate": { ".": { "position.x": { "0": 8 }, "position.z": { "0": 4 } } })"));
    player->Play("Low");
    StepSeconds(0.1);
    player->CrossFade("High", 1);
    for (const float part : {0.25f, 0.5f, 0.75f}) {
        StepSeconds(0.25);
        EXPECT_THAT(hero->GetTransform()->LocalPosition().x, FloatNear(8 * part, 0.001f));
        // Low doesn't move z, so High fades in over the 0 that the object had before.
        EXPECT_THAT(hero->GetTransform()->LocalPosition().z, FloatNear(4 * part, 0.001f)) << "over what was there";
        EXPECT_TRUE(player->IsPlaying("Low"));
    }
    StepSeconds(0.25);
    // y stays at 1, where Low left it, since High never touches it.
    EXPECT_EQ(hero->GetTransform()->LocalPosition(), Vector3(8, 1, 4));
    EXPECT_FALSE(player->IsPlaying("Low"));

    // An Animator fades between two states as `player` does between two clips.
    Animator *animator = SceneObject::New("Hero")->AddComponent<Animator>();
    animator->SetController(Load<AnimatorController>("Machine", R"({ "type": "AnimatorController", "states": [
        { "name": "A", "clip": "Low" }, { "name": "B", "clip": "High" }] })"));
    // Enters the first state, A, so that there is something to fade from.
    animator->Advance(0);
    animator->CrossFade("B", 1);
    animator->Advance(0.25f);
    animator->Advance(0.25f);
    // Half of the fade is over: x = (0 + 8) / 2, and z is half way from 0 to 4.
    EXPECT_EQ(animator->GetTransform()->LocalPosition(), Vector3(4, 1, 2));
}

TEST_F(ClipTest, WhatFadesInLeavesNoTraceOfItsWay) {
    player->AddClip(Clip("Flash", R"("animate": { ".": { "position.x": { "0": 0, "0.1": 8, "0.5": 0 } } })"));
    player->Blend("Flash");
    StepSeconds(0.25);
    EXPECT_GT(hero->GetTransform()->LocalPosition().x, 1);
    // The clip is started again before it has faded in, and then ends before the fade does.
    player->Blend("Flash");
    StepSeconds(0.25);
    EXPECT_FALSE(player->IsPlaying());
    // The two steps make up the clip's 0.5 seconds. Its last key must hold in full, with nothing
    // left of the x above 1 that was seen on the way.
    EXPECT_EQ(hero->GetTransform()->LocalPosition().x, 0);
}

TEST_F(ClipTest, AClipEndsInItsLastPoseWhenItsStateIsLeft) {
    // The result isn't needed here, but the clip has to be written before the controller names it.
    Clip("Rise", R"("animate": { ".": { "position.y": { "0": 0, "0.5": 2 } } })");
    Animator *animator = hero->AddComponent<Animator>();
    animator->SetController(Load<AnimatorController>("Machine", R"({ "type": "AnimatorController", "states": [
        { "name": "Rise", "clip": "Rise", "to": { "Up": "end" } }, { "name": "Up" }] })"));
    animator->Advance(0.4f);
    // Goes from 0.4 to 0.8, past the end at 0.5. The last pose shown was that of 0.4, so the end
    // has to be shown before the state is left.
    animator->Advance(0.4f);
    EXPECT_EQ(hero->GetTransform()->LocalPosition().y, 2);
    // Once the clip has ended, the object can be moved freely.
    hero->GetTransform()->SetLocalPosition({0, 9, 0});
    Step();
    EXPECT_EQ(hero->GetTransform()->LocalPosition().y, 9);
}

TEST_F(ClipTest, PlaysByNameInTurn) {
    for (const char *name : {"One", "Two"})
        player->AddClip(Clip(name, R"("length": 0.5, "animate": { ".": { "scale": { "0": 1, "0.5 Linear": 2 } } })"));
    EXPECT_FALSE(player->Play("Three"));
    player->Play("One");
    player->PlayQueued("Two");
    player->PlayQueued("One");
    // Strings together the names of all states that are switched on, so two clips playing at once
    // would show as a longer name.
    const auto playing = [this] {
        std::string names;
        for (const ClipState *state : player->States())
            names += state->IsEnabled() ? state->Name() : "";
        return names;
    };
    EXPECT_EQ(playing(), "One");
    StepSeconds(0.5);
    // The queued clip takes over in the very step in which the one before it ends.
    EXPECT_EQ(playing(), "Two");
    StepSeconds(0.5);
    EXPECT_EQ(playing(), "One");
    player->Stop();
    EXPECT_EQ(playing(), "");

    // Shows one pose without playing: the clip stands still at its end.
    player->State("One")->SetSpeed(0);
    player->State("One")->SetNormalizedTime(1);
    player->Play("One");
    // Puts the pose on the object at once, without waiting for a frame. The end of the clip has
    // scale 2.
    player->Sample();
    EXPECT_EQ(hero->GetTransform()->LocalScale(), Vector3(2, 2, 2));
    Step();
    // At speed 0 the time never goes past the end, so the clip doesn't finish by itself.
    EXPECT_TRUE(player->IsPlaying());
}

TEST_F(ClipTest, WrapModesRunOnOrStop) {
    player->AddClip(Clip("Slide", R"("animate": { ".": { "position.x": { "0": 0, "1 Linear": 1 } } })"));
    const struct {
        ClipWrap wrap;
        float x;
        bool isPlaying;
    } cases[] = {{ClipWrap::Default, 1, false},
                 {ClipWrap::Once, 1, false},
                 {ClipWrap::Loop, 0.25f, true},
                 {ClipWrap::PingPong, 0.75f, true},
                 {ClipWrap::Hold, 1, true}};
    for (const auto &[wrap, x, isPlaying] : cases) {
        player->State("Slide")->SetWrap(wrap);
        player->Play("Slide");
        // A quarter of a second past the end: Loop is at 0.25 of its second round, PingPong on its
        // way back at 1 - 0.25 = 0.75.
        StepSeconds(1.25);
        EXPECT_FLOAT_EQ(hero->GetTransform()->LocalPosition().x, x) << int(wrap);
        EXPECT_EQ(player->IsPlaying(), isPlaying) << int(wrap);
        // Some of the modes are still playing, and the next one has to begin at 0 for its numbers
        // to hold.
        player->Stop();
    }
}

TEST_F(ClipTest, SwitchesObjectsAndTellsWhatItCannotMove) {
    std::vector<std::string> warnings;
    const Connection connection =
        Console::AddHandler([&warnings](const ConsoleEntry &entry) { warnings.push_back(entry.text); });
    // The clip has one part that works and three that can't: an object that isn't there, an
    // unknown member, and a position of two numbers instead of three.
    player->AddClip(
        Clip("Off", R"("animate": { "Icon": { "active": { "0": 1, "0.5": 0 } }, "Gone": { "scale": { "0": 1 } },
                                                 ".": { "mood": { "0": 1 }, "position": { "0": [1, 2] } } })"));
    player->Play("Off");
    StepSeconds(0.4);
    // The star is below Icon, so it goes out of sight with it, although the clip doesn't name it.
    EXPECT_TRUE(star->Host()->IsActiveInHierarchy());
    StepSeconds(0.1);
    EXPECT_FALSE(star->Host()->IsActiveInHierarchy());
    // Two steps have been played, yet each complaint comes only once.
    EXPECT_THAT(warnings, ElementsAre(HasSubstr("no Gone: scale"), HasSubstr("no mood"), HasSubstr("no position")));
    // The handler writes into a local vector, so it must be gone before the test returns.
    Console::RemoveHandler(connection);

    Clip("Bad", R"("animate": { ".": { "scale": { "soon": 1, "1 Wobble": 1, "2": "plaid" } } })");
    // Loading goes on after a mistake, so one clip reports a bad time, an unknown way and a bad
    // value together.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("scale.soon"), HasSubstr("1 Wobble"), HasSubstr("plaid")));
}

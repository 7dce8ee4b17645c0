/*
 * Drives animators built from short JSON texts and checks which states they enter and leave, in
 * which order and at what time. A test calls Make to write clips and a controller, then moves time
 * on with Advance or Step. Recorder behaviours append their callbacks to the shared list events,
 * and TakeEvents returns and empties it, so an expectation covers only what happened since the
 * list was last taken. The shared hook onExit lets a test run code in the middle of a transition.
 * The fixture's constructor clears both, so no test sees what another one left.
 */
#include "ContentFixture.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/LeadsOn.h"
#include "Hostside/Scene/Instantiate.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Global because the recorders are made from the controller's JSON, which can give them a label
// but no list to write to.
std::vector<std::string> events;
// Called at the next exit of a state, after the exit has been noted.
std::function<void(Animator &animator)> onExit;

// Described under a name so that a controller's "behaviours" can ask for it by "type". Only the
// label can be set from JSON; visits is left out of the description.
struct Recorder : AnimatorBehaviour {
    static void Describe(TypeDescription<Recorder> type) { type.Base<AnimatorBehaviour>().Fields<&Recorder::label>(); }

    std::string label;
    int visits = 0;

private:
    // Notes the state that the call is about and also the one that the animator reports as current
    // at that moment. The two differ during an exit: "exit Hidden in Shown" means that the
    // animator already stands in Shown while Hidden is being left. Without a current state the
    // entry ends after "in ".
    void Record(std::string_view event, const Animator &animator, const AnimatorStateInfo &state) {
        events.push_back(std::string(event) + " " + std::string(state.name) + " in " +
                         std::string(animator.CurrentState(state.layer).name));
    }
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &state) override {
        ++visits;
        Record("enter", animator, state);
    }
    void OnStateExited(Animator &animator, const AnimatorStateInfo &state) override {
        Record("exit", animator, state);
        // The hook is emptied before it runs, so an action that causes further exits, such as
        // Rebind followed by Advance, isn't called again from within itself. The local copy also
        // keeps the function alive while it runs, and nothing touches this object afterwards,
        // since the action may destroy the animator.
        if (const auto action = std::exchange(onExit, nullptr))
            action(animator);
    }
    void OnEnabled(Animator &) override { events.push_back("enabled " + label); }
    void OnDisabled(Animator &) override { events.push_back("disabled " + label); }
};
DESCRIBED_TYPE(Recorder, "Tests.Recorder")

class AnimatorTest : public ContentTest {
protected:
    AnimatorTest() {
        events.clear();
        onExit = nullptr;
    }

    // Makes an animator whose clips move nothing. They last a quarter and half a second; a third one is a loop of one
    // second.
    Animator *Make(std::string_view fields) {
        // The clips are written before the controller is loaded, as its states refer to them by
        // name.
        Write("Short", R"({"type": "AnimationClip", "length": 0.25})");
        Write("Long", R"({"type": "AnimationClip", "length": 0.5})");
        Write("Loop", R"({"type": "AnimationClip", "length": 1, "wrap": "Loop"})");
        // The fields are pasted behind "type", so they must be JSON members without a comma at the
        // end. The name is the same in each call; a test that calls this in a loop unloads
        // "Machine" between the rounds to have the new text read.
        auto *controller =
            Load<AnimatorController>("Machine", R"({"type": "AnimatorController", )" + std::string(fields) + "}");
        Animator *animator = SceneObject::New("Hero")->AddComponent<Animator>();
        animator->SetController(controller);
        return animator;
    }
    static std::string StateOf(const Animator *animator, int layer = 0) {
        return std::string(animator->CurrentState(layer).name);
    }
    static std::vector<std::string> TakeEvents() { return std::exchange(events, {}); }
};

// Begins in Hidden, its first state. Show leads to Shown from Hidden and, through "any", also from
// Shown itself, which lets a test enter the same state twice in a row. The labels tell the two
// recorders apart.
constexpr std::string_view popup = R"(
    "parameters": { "Show": "trigger", "Hide": "trigger" },
    "states": [
        { "name": "Hidden", "to": { "Shown": "Show" }, "behaviours": [{ "type": "Tests.Recorder", "label": "h" }] },
        { "name": "Shown", "clip": "Long", "to": { "Hidden": "Hide" },
          "behaviours": [{ "type": "Tests.Recorder", "label": "s" }] }
    ],
    "any": { "Shown": "Show" })";

// Only the way from A to B fades; the way back is immediate. The recorders have no label, so their
// entries are just "enabled " with the space at the end.
constexpr std::string_view fading = R"(
    "parameters": { "Go": "trigger" },
    "states": [
        { "name": "A", "to": { "B": "Go, fade 0.2" }, "behaviours": [{ "type": "Tests.Recorder" }] },
        { "name": "B", "clip": "Loop", "to": { "A": "Go" }, "behaviours": [{ "type": "Tests.Recorder" }] }
    ])";

}

TEST_F(AnimatorTest, TransitionsReadAsDesignersWriteThem) {
    // Each text is the condition for going from A to B. A comma joins conditions that must all
    // hold: "Moves != 5, Go" fails although Go is set, because Moves starts at 5. A lasts 0.5
    // seconds, so "end" isn't reached after 0.4, and "at 0.5" is a share of the length, reached
    // after 0.25 seconds. "end" still holds long after the clip is over. Setting an integer on the
    // float Offset is expected not to open "Offset > 0.5".
    const struct {
        std::string_view text;
        std::function<void(Animator &animator)> set;
        bool isTaken;
    } cases[] = {
        {"Go", [](Animator &a) { a.SetTrigger("Go"); }, true},
        {"Go", [](Animator &) {}, false},
        {"Go", [](Animator &a) { a.SetTrigger("Go"), a.ResetTrigger("Go"); }, false},
        {"!Paused", [](Animator &) {}, true},
        {"!Paused", [](Animator &a) { a.SetBool("Paused", true); }, false},
        {"Moves <= 4", [](Animator &a) { a.SetInteger("Moves", 4); }, true},
        {"Moves < 4", [](Animator &a) { a.SetInteger("Moves", 4); }, false},
        {"Moves != 5, Go", [](Animator &a) { a.SetTrigger("Go"); }, false},
        {"Offset = 0.1", [](Animator &a) { a.SetFloat("Offset", 0.1f); }, true},
        {"Offset > 0.5", [](Animator &a) { a.SetInteger("Offset", 1); }, false},
        {"end", [](Animator &a) { a.Advance(0.4f); }, false},
        {"end", [](Animator &a) { a.Advance(0.5f); }, true},
        {"at 0.5", [](Animator &a) { a.Advance(0.25f); }, true},
        {"end, Go", [](Animator &a) { a.Advance(3), a.SetTrigger("Go"); }, true},
    };
    for (const auto &[text, set, isTaken] : cases) {
        Animator *animator = Make(R"("parameters": { "Go": "trigger", "Paused": false, "Moves": 5, "Offset": "float" },
            "states": [{ "name": "A", "clip": "Long", "to": { "B": ")" +
                                  std::string(text) + R"(" } }, { "name": "B" }])");
        set(*animator);
        // Setting a parameter moves nothing by itself. An advance by no time has the conditions
        // looked at without bringing A nearer to its end.
        animator->Advance(0);
        EXPECT_EQ(StateOf(animator), isTaken ? "B" : "A") << text;
        // The animator goes before the controller that it uses is unloaded.
        DestroyImmediate(animator->Host());
        ContentLoader::Current().Unload("Machine");
    }
}

// Without a fade the old state is left and the new one entered in the same step, and the animator
// names the new state in both calls.
TEST_F(AnimatorTest, BothSeeTheNewStateWithoutAFade) {
    Animator *animator = Make(popup);
    // The first step enables the behaviours of all states, not just those of the first one, and
    // then enters Hidden.
    Step();
    EXPECT_THAT(TakeEvents(), ElementsAre("enabled h", "enabled s", "enter Hidden in Hidden"));

    animator->SetTrigger("Show");
    EXPECT_THAT(animator->PendingTriggers(), ElementsAre("Show"));
    EXPECT_EQ(StateOf(animator), "Hidden") << "a trigger moves nothing inside the call";
    Step();
    EXPECT_THAT(TakeEvents(), ElementsAre("exit Hidden in Shown", "enter Shown in Shown"));
    EXPECT_THAT(animator->PendingTriggers(), IsEmpty());
    // The time of the frame that makes the transition isn't added to the new state.
    EXPECT_EQ(animator->CurrentState().normalizedTime, 0) << "it begins in this frame";

    // A state has the same behaviour object each time it is entered.
    animator->SetTrigger("Hide");
    animator->Advance(0);
    animator->SetTrigger("Show");
    animator->Advance(0);
    // Index 1 is the recorder of Shown, the second state. It was entered once in the Step above
    // and once by the last Advance. A new object for each entry would have counted 1.
    EXPECT_EQ(animator->GetBehaviours<Recorder>()[1]->visits, 2);
}

TEST_F(AnimatorTest, AFadeKeepsTheOldStateToItsEnd) {
    Animator *animator = Make(fading);
    animator->SetTrigger("Go");
    // One advance enters A, takes Go at once and spends its 0.1 seconds on the fade of 0.2. B is
    // entered when the fade begins, but A has no exit yet.
    animator->Advance(0.1f);
    EXPECT_THAT(TakeEvents(), ElementsAre("enabled ", "enabled ", "enter A in A", "enter B in B"));
    EXPECT_TRUE(animator->IsInTransition());

    // A trigger that is set during the fade waits.
    animator->SetTrigger("Go");
    animator->Advance(0.05f);
    EXPECT_THAT(TakeEvents(), IsEmpty());
    EXPECT_THAT(animator->PendingTriggers(), ElementsAre("Go"));
    // 0.1 + 0.05 + 0.05 reaches the fade's 0.2 seconds. A gets its exit now, and the waiting Go is
    // used in the same advance, so B is left and A entered again right away.
    animator->Advance(0.05f);
    EXPECT_THAT(TakeEvents(), ElementsAre("exit A in B", "exit B in A", "enter A in A"));
}

TEST_F(AnimatorTest, AnInterruptedFadeLeavesBothStates) {
    Animator *animator = Make(fading);
    animator->SetTrigger("Go");
    animator->Advance(0.1f);
    TakeEvents();
    // Halfway through the fade both visits are still open. The one to A, which is fading out, is
    // closed first, then the one to B, and only then does A begin a new visit.
    animator->Play("A");
    animator->Advance(0);
    EXPECT_THAT(TakeEvents(), ElementsAre("exit A in B", "exit B in A", "enter A in A"));
    EXPECT_FALSE(animator->IsInTransition());
}

// Takes one animator through a chain of events that end a visit or let it go on. The parts build
// on each other, so their order matters, and TakeEvents between them drops what isn't being
// checked.
TEST_F(AnimatorTest, EveryVisitHasOneExit) {
    Animator *animator = Make(popup);
    animator->SetTrigger("Show");
    animator->Advance(0);
    TakeEvents();

    animator->SetTrigger("Show");
    animator->Advance(0);
    EXPECT_THAT(TakeEvents(), ElementsAre("exit Shown in Shown", "enter Shown in Shown")) << "triggered again";
    // The arguments are the layer and the normalized time to begin at. The advance by 0 must leave
    // it at exactly 0.5.
    animator->Play("Shown", 0, 0.5f);
    animator->Advance(0);
    EXPECT_THAT(TakeEvents(), ElementsAre("exit Shown in Shown", "enter Shown in Shown")) << "played again";
    EXPECT_EQ(animator->CurrentState().normalizedTime, 0.5f);

    // Switching the component off and on keeps the state: the behaviours are disabled and enabled,
    // but there is neither an exit nor an entry.
    animator->SetEnabled(false);
    animator->SetEnabled(true);
    Step();
    EXPECT_THAT(TakeEvents(), ElementsAre("disabled h", "disabled s", "enabled h", "enabled s"))
        << "switched off and on";

    animator->SetKeepsState(true);
    animator->Host()->SetActive(false);
    EXPECT_THAT(TakeEvents(), ElementsAre("disabled h", "disabled s")) << "deactivated, keeping the state";
    animator->Host()->SetActive(true);
    // Set back only after the object is active again, so the next deactivation is the first one
    // that gives up the state.
    animator->SetKeepsState(false);
    Step();
    TakeEvents();
    animator->Host()->SetActive(false);
    // The exit comes before the behaviours are disabled, and by then the animator has no current
    // state, hence the empty name.
    EXPECT_THAT(TakeEvents(), ElementsAre("exit Shown in ", "disabled h", "disabled s")) << "deactivated";

    // A trigger that is set while the object is inactive takes effect when the object is active again.
    animator->SetTrigger("Show");
    animator->Host()->SetActive(true);
    Step();
    // The visit to Shown ended with the deactivation, and a fresh start would be in Hidden. Being
    // in Shown therefore shows that the trigger outlasted the inactive time.
    EXPECT_EQ(StateOf(animator), "Shown");
    TakeEvents();
    Destroy(animator->Host());
    Step();
    // Destroying the object brings the disabled calls alone, with no exit before them, unlike the
    // deactivation above.
    EXPECT_THAT(TakeEvents(), ElementsAre("disabled h", "disabled s")) << "destroyed";
}

TEST_F(AnimatorTest, AnExitMayDoAnything) {
    // Each action runs inside the exit of Hidden, when Shown is already current but not yet
    // entered. The first entry in each list is that exit. Where the action ends the machine, Shown
    // gets neither an entry nor an exit. Where the action advances or begins anew, the nested call
    // completes the way to Shown, and the interrupted outer one must not enter it a second time.
    const struct {
        std::string_view what;
        std::function<void(Animator &animator)> action;
        std::vector<std::string> after;
    } cases[] = {
        {"begin anew and go on",
         [](Animator &a) { a.Rebind(), a.SetTrigger("Show"), a.Advance(0.001f); },
         {"exit Hidden in Shown", "enter Hidden in Hidden", "exit Hidden in Shown", "enter Shown in Shown"}},
        {"advance", [](Animator &a) { a.Advance(0); }, {"exit Hidden in Shown", "enter Shown in Shown"}},
        {"deactivate",
         [](Animator &a) { a.Host()->SetActive(false); },
         {"exit Hidden in Shown", "disabled h", "disabled s"}},
        {"destroy",
         [](Animator &a) { DestroyImmediate(a.Host()); },
         {"exit Hidden in Shown", "disabled h", "disabled s"}},
        {"take the controller",
         [](Animator &a) { a.SetController(nullptr); },
         {"exit Hidden in Shown", "disabled h", "disabled s"}},
    };
    for (const auto &[what, action, after] : cases) {
        Animator *animator = Make(popup);
        Step();
        TakeEvents();
        onExit = action;
        animator->SetTrigger("Show");
        Step();
        EXPECT_EQ(TakeEvents(), after) << what;
        // Further frames run after the check to show that the interrupted transition leaves
        // nothing behind that fails later. Their events are dropped by the next round.
        Step(2);
        ContentLoader::Current().Unload("Machine");
    }
}

TEST_F(AnimatorTest, AnObjectThatKeepsItsStateEntersTheNextOneWhenItIsBack) {
    Animator *animator = Make(popup);
    animator->SetKeepsState(true);
    Step();
    TakeEvents();
    onExit = [](Animator &a) { a.Host()->SetActive(false); };
    animator->SetTrigger("Show");
    // The second frame passes while the object is inactive and must not bring the entry that is
    // still owed.
    Step(2);
    EXPECT_THAT(TakeEvents(), ElementsAre("exit Hidden in Shown", "disabled h", "disabled s"));
    animator->Host()->SetActive(true);
    Step(2);
    // Hidden isn't entered again and has no second exit. The kept state is Shown, whose entry was
    // held back until now.
    EXPECT_THAT(TakeEvents(), ElementsAre("enabled h", "enabled s", "enter Shown in Shown"));
}

TEST_F(AnimatorTest, TimeBeyondAClipGoesToTheNextState) {
    Animator *animator = Make(R"("states": [
        { "name": "A", "clip": "Short", "to": { "B": "end" } },
        { "name": "B", "to": { "C": "end" } },
        { "name": "C", "clip": "Long", "speed": 0.5, "to": { "D": "end" } },
        { "name": "D", "clip": "Loop" }])");
    // A takes 0.25 of the 0.75 seconds and B, which has no clip, takes none. C plays a clip of 0.5
    // seconds at half speed and so lasts 1 second; the remaining 0.5 brings it to its middle. The
    // reported length includes the speed.
    animator->Advance(0.75f);
    EXPECT_EQ(StateOf(animator), "C");
    EXPECT_FLOAT_EQ(animator->CurrentState().normalizedTime, 0.5f);
    EXPECT_FLOAT_EQ(animator->CurrentState().length, 1);
    // C needs 0.5 of the 3 seconds, and D gets the other 2.5. The normalized time of a loop goes
    // on counting past 1 instead of starting over.
    animator->Advance(3);
    EXPECT_EQ(StateOf(animator), "D");
    EXPECT_FLOAT_EQ(animator->CurrentState().normalizedTime, 2.5f);
    EXPECT_TRUE(animator->CurrentState().loops);

    // The first frame begins the clip, which lasts 15 more. Rounding of the frames' times must not add another.
    animator->Rebind();
    Step(1 + 15);
    // The frame that ends A also passes through B, which takes no time, so C is already current.
    EXPECT_EQ(StateOf(animator), "C");
}

TEST_F(AnimatorTest, WhoAppearsLateInAFrameIsSeenInTheFirstPose) {
    // The scale grows by 60 a second, which makes 1 in a frame of a sixtieth of a second. An error
    // of a single frame is thus easy to see.
    Write("Grow", R"({"type": "AnimationClip", "animate": { ".": { "scale": { "0": 0, "1 Linear": 60 } } }})");
    Ref<Animator> late;
    // The animator is made in the middle of a frame, in LateUpdate, and only once, as late is set
    // from then on.
    FrameLoop::Current().AddStep(FramePhase::LateUpdate, [&] {
        if (!late)
            late = Make(R"("states": [{ "name": "Growing", "clip": "Grow" }])");
    });
    Step();
    // The clip's value at time 0 must already be applied in the frame in which the animator
    // appeared.
    EXPECT_FLOAT_EQ(late->GetTransform()->LocalScale().x, 0);
    Step();
    EXPECT_NEAR(late->GetTransform()->LocalScale().x, 1, 0.001f);
}

// Neither state has a clip, so each is at its end as soon as it is entered, and the two would lead
// to each other forever without a limit.
TEST_F(AnimatorTest, AnAdvanceFollowsAtMost32Transitions) {
    Animator *animator = Make(R"("states": [
        { "name": "A", "to": { "B": "end" }, "behaviours": [{ "type": "Tests.Recorder" }] },
        { "name": "B", "to": { "A": "end" }, "behaviours": [{ "type": "Tests.Recorder" }] }])");
    Step();
    EXPECT_EQ(std::ranges::count_if(TakeEvents(), [](const std::string &event) { return event.starts_with("exit"); }),
              32);
    // The limit counts anew for each advance: the machine isn't stopped for good, and more time
    // doesn't allow more transitions.
    animator->Advance(0.1f);
    EXPECT_EQ(std::ranges::count_if(TakeEvents(), [](const std::string &event) { return event.starts_with("exit"); }),
              32);
}

TEST_F(AnimatorTest, ALoopIsLeftAtItsMark) {
    Animator *animator = Make(R"("parameters": { "Stop": false },
        "states": [{ "name": "Run", "clip": "Loop", "to": { "Stand": "end, Stop" } }, { "name": "Stand", "clip": "Loop" }])");
    // In a loop, "end" is met when a round is completed, not at all times after the first one.
    // Stop is set at 2.5 rounds, so at 2.75 the state still runs. The next 0.5 seconds pass the
    // mark at 3, and the 0.25 beyond it go to Stand.
    animator->Advance(2.5f);
    animator->SetBool("Stop", true);
    animator->Advance(0.25f);
    EXPECT_EQ(StateOf(animator), "Run");
    animator->Advance(0.5f);
    EXPECT_EQ(StateOf(animator), "Stand");
    EXPECT_FLOAT_EQ(animator->CurrentState().normalizedTime, 0.25f);
}

TEST_F(AnimatorTest, SubMachinesAreLeftFromAllTheirStates) {
    // Going to Level means going to its first state, Play. Level's own "Out" applies to its inner
    // states, but Won has an "Out" of its own, which comes first and leads to Shop.Map. That path
    // is needed to tell this Map from the outer one.
    Animator *animator = Make(R"("parameters": { "Next": "trigger", "Out": "trigger", "Up": "trigger" },
        "states": [
            { "name": "Map", "to": { "Level": "Next" } },
            { "name": "Level", "to": { "Map": "Out" }, "states": [
                { "name": "Play", "to": { "Won": "Next" } },
                { "name": "Won", "to": { "Play": "Up", "Shop.Map": "Out" } }
            ]},
            { "name": "Shop", "states": [{ "name": "Map" }] }
        ])");
    // Each step starts where the one before it ended. The paths begin with Base, the layer's name
    // when the controller gives none.
    const struct {
        const char *trigger;
        const char *path;
    } steps[] = {{"Next", "Base.Level.Play"}, {"Out", "Base.Map"},       {"Next", "Base.Level.Play"},
                 {"Next", "Base.Level.Won"},  {"Up", "Base.Level.Play"}, {"Next", "Base.Level.Won"},
                 {"Out", "Base.Shop.Map"}};
    for (const auto &[trigger, path] : steps) {
        animator->SetTrigger(trigger);
        animator->Advance(0);
        EXPECT_TRUE(animator->CurrentState().Is(path)) << path << ", but it is " << StateOf(animator);
    }
    EXPECT_TRUE(animator->HasState("Won"));
    // An inner state is found by its bare name, but Level is a machine and not a state that can be
    // current.
    EXPECT_FALSE(animator->HasState("Level"));
}

TEST_F(AnimatorTest, EveryLayerMayUseATrigger) {
    Animator *animator = Make(R"("parameters": { "Go": "trigger" }, "layers": [
        { "name": "Body", "states": [{ "name": "A", "to": { "B": "Go" } }, { "name": "B", "to": { "C": "Go" } }, { "name": "C" }] },
        { "name": "Badge", "states": [{ "name": "Off" }, { "name": "On" }], "any": { "On": "Go" } }])");
    animator->SetTrigger("Go");
    // Both layers use the one trigger in the same advance. Within Body it counts once: B also
    // leads on with Go, but the layer stops there instead of running through to C.
    animator->Advance(0.1f);
    EXPECT_EQ(StateOf(animator, 0), "B");
    EXPECT_EQ(StateOf(animator, 1), "On");
    EXPECT_EQ(animator->LayerName(1), "Badge");
}

TEST_F(AnimatorTest, TellsWhichTriggersLeadOn) {
    // The list under Room holds alternatives, and the conditions within one text must all hold.
    // The Clock layer moves by itself all the time, yet the answers for Hall below are definite,
    // so it doesn't make them unknown.
    Animator *animator = Make(R"("parameters": { "Go": "trigger", "Back": "trigger", "News": "trigger", "Open": false },
        "states": [
            { "name": "Hall", "to": { "Room": ["Go, Open", "Back, News"] } },
            { "name": "Room", "clip": "Long", "to": { "Hall": "end" } }
        ],
        "layers": [{ "name": "Clock", "states": [{ "name": "Tick", "clip": "Loop", "to": { "Tock": "end" } },
                                                 { "name": "Tock", "clip": "Loop", "to": { "Tick": "end" } }] }])");
    EXPECT_EQ(LeadsOn(*animator, "Go"), std::nullopt) << "before it has begun";
    animator->Advance(0);
    EXPECT_EQ(LeadsOn(*animator, "Go"), false) << "as long as the bool is unset";
    EXPECT_EQ(LeadsOn(*animator, "Back"), true) << "another trigger may still come";
    EXPECT_EQ(LeadsOn(*animator, "Unknown"), false);
    animator->SetBool("Open", true);
    EXPECT_EQ(LeadsOn(*animator, "Go"), true);
    animator->SetTrigger("Go");
    animator->Advance(0);
    EXPECT_EQ(LeadsOn(*animator, "Go"), std::nullopt) << "in a state that passes by itself";
}

TEST_F(AnimatorTest, OtherClipsLeaveTheMachineAsItIs) {
    Animator *animator = Make(popup);
    animator->SetTrigger("Show");
    // Show is taken at once and the whole 0.25 seconds go to Shown, which is then halfway through
    // Long.
    animator->Advance(0.25f);
    TakeEvents();

    // Shares the machine of the first controller and differs only in its clips. The animator is
    // given yet another controller before this one is released at the end of the test.
    const Owned<AnimatorController> other = AnimatorController::Over(*animator->Controller());
    AnimationClip *original = other->Clip("Long");
    other->SetClip("Long", ContentLoader::Current().Load<AnimationClip>("Loop").Get());
    animator->SetController(other.get());
    animator->Advance(0);
    EXPECT_EQ(animator->CurrentState().length, 1);
    other->SetClip("Long", nullptr);
    EXPECT_EQ(other->Clip("Long"), nullptr);
    // A state without a clip counts as being at its end. The position isn't lost, though: with the
    // original clip back, the state is at its middle again.
    EXPECT_EQ(animator->CurrentState().normalizedTime, 1);
    other->SetClip("Long", original);
    EXPECT_EQ(animator->CurrentState().normalizedTime, 0.5f);
    EXPECT_THAT(TakeEvents(), IsEmpty());

    // A controller file can replace clips of its base controller, too.
    animator->SetController(Load<AnimatorController>(
        "Bee", R"({"type": "AnimatorController", "base": "Machine", "clips": { "Long": "Loop" }})"));
    // The base brings the same machine, so the state stays Shown without an exit, and only the
    // clip under it changes to the loop.
    EXPECT_TRUE(animator->CurrentState().loops);
    EXPECT_THAT(TakeEvents(), IsEmpty());

    animator->SetController(
        Load<AnimatorController>("Other", R"({"type": "AnimatorController", "states": [{ "name": "Only" }]})"));
    // This controller has a machine of its own, so the old one is left and its behaviours are
    // disabled within the call. The new one begins in the next step.
    EXPECT_THAT(TakeEvents(), ElementsAre("exit Shown in ", "disabled h", "disabled s"));
    Step();
    EXPECT_EQ(StateOf(animator), "Only");
}

TEST_F(AnimatorTest, WhatDoesNotFitIsReportedOnce) {
    // Each of the four mistakes gives one message, in the order of the text, and the faulty parts
    // don't keep the controller from loading. The "end" beside them is valid and causes no
    // message.
    Make(R"("parameters": { "Go": "trigger" }, "states": [
        { "name": "A", "behaviours": [{ "type": "NoSuchBehaviour" }],
          "to": { "Nowhere": "Go", "B": ["Missing", "Go > 1", "end"] } }, { "name": "B" }])");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("NoSuchBehaviour"), HasSubstr("Nowhere"), HasSubstr("Missing"),
                                          HasSubstr("Go is no number")));

    // The line breaks in this text matter: the condition stands in its third line, which the
    // message has to name.
    Load<AnimatorController>("Broken", R"({"type": "AnimatorController",
        "states": [{ "name": "A",
                     "to": { "A": "Go > far" } }]})");
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::StartsWith("Broken.json:3: states[0].to: \"Go > far\"")));
}

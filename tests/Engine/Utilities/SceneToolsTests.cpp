/*
 * Tests the tools that content uses to act on a scene: event brokers, actors, state behaviours,
 * validators, and helpers for transforms, routines, bounds and animators. Most wiring is given as
 * JSON, loaded as templates, controllers or validators, and refers to the small types below by
 * their registered names. Whatever gets called writes to the global calls list, so the order of
 * its entries is what many tests check. Problems in the wiring are expected as reported errors,
 * taken with TakeErrors, while the rest of the scene goes on working.
 */
#include "Engine/Services/ActorRegistry.h"
#include "Engine/Utilities/SceneExtensions.h"
#include "Engine/Utilities/StateActions.h"
#include "Engine/Utilities/Validators.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/ContentFixture.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace Norvex {

namespace {

// All calls so far, in order.
std::vector<std::string> calls;

// The target for calls wired in content. Note and Ring are described as methods because the JSON
// picks them by name.
struct Recorder : Component {
    static void Describe(TypeDescription<Recorder> type) {
        type.Base<Component>().Methods<&Recorder::Note, &Recorder::Ring>();
    }
    void Note(const std::string &text) { calls.push_back(text); }
    void Ring() { calls.push_back("ring"); }
};

enum class Place { Home, Level };

struct FlowController : SceneStateController {
    static void Describe(TypeDescription<FlowController> type) {
        type.Base<SceneStateController>().Methods<&FlowController::Go>();
    }
    void Go(const std::string &how, Place place, bool isFast) {
        // Puts all three arguments into one text, so a wrong conversion shows: "walk", "Level" and
        // true give "walk level fast".
        calls.push_back(how + (place == Place::Level ? " level" : " home") + (isFast ? " fast" : ""));
    }
};

struct FlowEvent : ContextlessEvent {
    static void Describe(TypeDescription<FlowEvent> type) { type.Interface<IGameEvent>(); }
};

struct HasObject : ContextualAssetValidator {
    static void Describe(TypeDescription<HasObject> type) { type.Base<ContextualAssetValidator>(); }
    bool IsDataValid(const IContext *const &context) override {
        // Without a context the answer is false and not a crash, which the plain IsValid check
        // relies on.
        return context && context->Data().Has(GenericContext::OBJ_KEY);
    }
};

class SceneToolsTest : public ContentTest {
protected:
    // The list is global and outlives a test, so each one has to begin by emptying it.
    SceneToolsTest() { calls.clear(); }

    Services &services = Services::Container();
};

}

// The names given here are the ones the JSON and the expected errors use. Place also needs its
// values named, so that the text "Level" can be turned into an argument.
DESCRIBED_TYPE(Recorder, "Tests.Recorder")
DESCRIBED_ENUM(Place, "Tests.Place", {"Home", Place::Home}, {"Level", Place::Level})
DESCRIBED_TYPE(FlowController, "Tests.FlowController")
DESCRIBED_TYPE(FlowEvent, "Tests.FlowEvent")
DESCRIBED_TYPE(HasObject, "Tests.HasObject")

// --- Named events and roles ---

TEST_F(SceneToolsTest, ABrokerCallsWhatDesignersHaveWired) {
    auto *hit = Load<EventDefinition>("hit", R"({"type": "Norvex.EventDefinition", "argumentType": "String"})");
    auto *end = Load<EventDefinition>("end", R"({"type": "Norvex.EventDefinition"})");
    // Four handlers that differ in one point each. The first passes on the event's own argument;
    // the second is disabled; the third has no event name; the last calls a method without
    // arguments.
    auto *model = Load<Template>("view", R"({"type": "Template", "object": {"components": {
        "Recorder": {},
        "EventBroker": {"eventHandlers": [
            {"eventName": "hit", "calls": [{"target": ".", "call": "Note", "passes": true}]},
            {"eventName": "hit", "enabled": false, "calls": [{"target": ".", "call": "Note", "with": "off"}]},
            {"calls": [{"target": ".", "call": "Note", "with": "nameless"}]},
            {"eventName": "hit", "calls": [{"target": ".", "call": "Ring"}]}]}}}})");
    auto *broker = Instantiate(model->Root())->GetComponent<EventBroker>();
    // Told of every event after the handlers, whether or not a handler is wired: "end" has none
    // and is still recorded.
    broker->OnAnyEvent.Add(
        [](const EventDefinition &definition, const Value &) { calls.push_back(definition.Name()); });
    broker->HandleEvent(*hit, "ouch");
    broker->HandleEvent(*end);
    EXPECT_THAT(calls, ElementsAre("ouch", "ring", "hit", "end"));
}

TEST_F(SceneToolsTest, HandlersAreCountedAsTheyAre) {
    const Owned<EventDefinition> event = CreateAsset<EventDefinition>();
    IEventBroker broker;
    const IEventBroker::Handler handler = [](const Value &value) { calls.push_back(Convert<std::string>(value)); };
    const IEventBroker::Handler stranger = [](const Value &) { calls.push_back("stranger"); };
    broker.AddHandler(*event, handler);
    // Removing a handler that was never added must leave the others alone.
    broker.RemoveHandler(*event, stranger);
    broker.AddHandler(*event, handler);
    broker.HandleEvent(*event, 1);
    // The handler was added twice and takes one removal for each, so event 1 is heard twice and
    // event 2 once.
    broker.RemoveHandler(*event, handler);
    broker.HandleEvent(*event, 2);
    EXPECT_THAT(calls, ElementsAre("1", "1", "2"));
}

TEST_F(SceneToolsTest, TheLastOneWhoClaimsARolePlaysIt) {
    // Has to be in the container before any object is made, because the actors and the objects
    // that play them meet in this registry.
    services.BindInstance(std::make_shared<ActorRegistry>());
    auto *event = Load<EventDefinition>("wave", R"({"type": "Norvex.EventDefinition"})");
    auto *hero = Load<Actor>("hero", R"({"type": "Norvex.Actor"})");
    auto *crowd = Load<Actor>("crowd", R"({"type": "Norvex.MultiActor"})");
    const auto make = [&](std::string_view role, bool onEnabled) {
        // Doubled braces stand for single ones in Format; {0} and {1} take the role and the flag.
        const std::string text = Format(R"({{"type": "Template", "object": {{"components": {{"EventBroker": {{}},
            "RegisterAsActor": {{"id": "{0}", "RegisterOnEnabled": {1}}}}}}}}})",
                                        role, onEnabled ? "true" : "false");
        // Counts through the whole test, so each template has a name of its own and isn't mistaken
        // for one loaded before. The objects of the second part therefore begin at 3.
        static int count = 0;
        const std::string name = "player" + ToText(++count);
        SceneObject *object = Instantiate(Load<Template>(name, text)->Root());
        object->GetComponent<EventBroker>()->OnAnyEvent.Add(
            [name = name.substr(6)](const EventDefinition &, const Value &) { calls.push_back(name); });
        return object;
    };
    SceneObject *first = make("hero", false);
    SceneObject *second = make("hero", true);
    // The first object has already lost the role to the second, so its end must not take the role
    // away.
    DestroyImmediate(first);
    hero->HandleEvent(*event);
    second->SetActive(false);
    // Nobody hears this one: the second object registers when enabled and gives the role up when
    // it is switched off. Switching it on again claims the role anew, so two of the three events
    // arrive.
    hero->HandleEvent(*event);
    second->SetActive(true);
    hero->HandleEvent(*event);
    EXPECT_THAT(calls, ElementsAre("2", "2"));
    hero->SetAnimatorTrigger("Jump");
    EXPECT_THAT(TakeErrors(), ElementsAre("Attempt to set animator trigger: Jump on Object: player2(Clone) does not "
                                          "have an Animator attached"));

    calls.clear();
    // Unlike a single Actor, this role is played by all its holders at once, so later objects join
    // and don't replace.
    make("crowd", false);
    SceneObject *silent = make("crowd", false);
    make("crowd", false);
    // An object of the crowd without a broker is passed over, and those after it still hear the
    // event: 3 and 5, but not 4.
    DestroyImmediate(silent->GetComponent<EventBroker>());
    crowd->HandleEvent(*event);
    crowd->SetAnimatorTrigger("Jump");
    EXPECT_THAT(calls, ElementsAre("3", "5"));
}

TEST_F(SceneToolsTest, TurnsOnlyWhatFacesTheOtherWay) {
    auto *model = Load<Template>("view", R"({"type": "Template", "object": {"scale": [2, 3, 1],
        "components": {"TransformOrientator": {"target": "."}}}})");
    auto *orientator = Instantiate(model->Root())->GetComponent<TransformOrientator>();
    // A reference to the live scale, so the later checks see each change without asking again.
    const Vector3 &scale = orientator->GetTransform()->LocalScale();
    orientator->SetLeft();
    // Already facing left, so a second call must not mirror it back. Just the sign of x changes;
    // the size 2 is kept.
    orientator->SetLeft();
    EXPECT_EQ(scale, Vector3(-2, 3, 1));
    orientator->SetRight();
    EXPECT_EQ(scale, Vector3(2, 3, 1));
}

// --- Flow states ---

TEST_F(SceneToolsTest, StatesCallTheControllerAndSendEvents) {
    const auto events = std::make_shared<EventService>();
    // Bound before the controller runs, because the state behaviours send their events through the
    // container.
    services.BindInstance(events);
    events->AddEventHandler<FlowEvent>([] { calls.push_back("event"); });
    // Start calls Go on entering and on leaving, and sends the event on leaving only. Two entries
    // are wrong on purpose: an event class that doesn't exist, and the method Fly, which the
    // controller doesn't have.
    auto *controller = Load<AnimatorController>("flow", R"({"type": "AnimatorController",
        "parameters": {"Go": "trigger"},
        "states": [
            {"name": "Start", "to": {"Play": "Go"}, "behaviours": [
                {"type": "Norvex.SceneControllerDispatcher", "methodName": "Go", "argumentValues": ["walk", "Level", true],
                 "triggerOn": "Both"},
                {"type": "Norvex.StateEventDispatcher", "eventName": "Tests.FlowEvent", "triggerOn": "Exit"},
                {"type": "Norvex.StateEventDispatcher", "eventName": "Tests.NoSuchEvent"}]},
            {"name": "Play", "behaviours": [
                {"type": "Norvex.SceneControllerDispatcher", "methodName": "Fly"}]}]})");
    SceneObject *object = SceneObject::New("Flow");
    object->AddComponent<FlowController>();
    auto *animator = object->AddComponent<Animator>();
    animator->SetController(controller);
    // Advancing by no time is enough to enter the first state and, further down, to follow the
    // trigger.
    animator->Advance(0);
    EXPECT_THAT(calls, ElementsAre("walk level fast"));
    animator->SetTrigger("Go");
    animator->Advance(0);
    // Leaving Start runs its behaviours in the order they are listed: the controller call first,
    // then the event.
    EXPECT_THAT(calls, ElementsAre("walk level fast", "walk level fast", "event"));
    EXPECT_THAT(TakeErrors(),
                ElementsAre(testing::HasSubstr("There is no class \"Tests.NoSuchEvent\""), testing::HasSubstr("Fly")));
    // The two errors are reported but don't hold up the machine, which has reached Play.
    EXPECT_EQ(animator->CurrentState().name, "Play");
}

// With no validators the "and" holds and the "or" doesn't. The environment is compared with regard
// to case, so "Production" isn't "PRODUCTION".
TEST_F(SceneToolsTest, ValidatorsAskNoFurtherThanNeeded) {
    // Checking the validator "#broken" is an error, so the combiners must stop before it.
    const std::pair<const char *, bool> cases[] = {
        {R"({"type": "Norvex.AndValidatorCombiner"})", true},
        {R"({"type": "Norvex.OrValidatorCombiner"})", false},
        {R"({"type": "Norvex.AndValidatorCombiner", "validators": ["#yes", "#no", "#broken"]})", false},
        {R"({"type": "Norvex.OrValidatorCombiner", "validators": ["#no", "#yes", "#broken"]})", true},
        {R"({"type": "Norvex.InverseValidator", "validator": "#yes"})", false},
        {R"({"type": "Norvex.EnvironmentValidator", "expectedEnvironment": "PRODUCTION"})", true},
        {R"({"type": "Norvex.EnvironmentValidator", "expectedEnvironment": "Production"})", false},
        {R"({"type": "Norvex.InEditorValidator"})", false},
        {R"({"type": "Norvex.DebugBuildValidator"})", true},
        {R"({"type": "Tests.HasObject"})", false},
    };
    int number = 0;
    for (const auto &[text, expected] : cases) {
        const std::string parts = R"(, "#yes": {"type": "Norvex.ConstantValidator", "value": true},
            "#no": {"type": "Norvex.ConstantValidator"}, "#broken": {"type": "Norvex.InverseValidator"}})";
        // Takes off the closing brace of the case and adds the shared "#" objects, whose text ends
        // with a brace of its own. The broken one is an InverseValidator with nothing to invert.
        const std::string whole = std::string(text).substr(0, std::string_view(text).size() - 1) + parts;
        EXPECT_EQ(Load<AssetValidator>("v" + ToText(++number), whole)->IsValid(), expected) << text;
    }

    GenericContext context;
    EXPECT_TRUE(context.Object().IsNull());
    context.SetObject("firstRun");
    // A second object takes the place of the first.
    context.SetObject("map");
    EXPECT_EQ(context.Object(), Value("map"));
    EXPECT_TRUE(CreateAsset<HasObject>()->IsDataValid(&context));
}

// --- Scene objects ---

TEST_F(SceneToolsTest, HidingAMissingPartIsOnlyReported) {
    SceneObject *object = SceneObject::New("Badge");
    SceneExtensions::SetActive(object->GetTransform(), false);
    EXPECT_FALSE(object->IsActiveSelf());
    // A Ref notices that its component is gone, so the call below can tell and report it instead
    // of using a freed pointer.
    const Ref<Component> part = object->GetTransform();
    DestroyImmediate(object);
    SceneExtensions::SetActive(part, true);
    EXPECT_THAT(TakeErrors(), ElementsAre("SetActive called on a null or detached component"));
}

TEST_F(SceneToolsTest, MountingTakesOverWhatIsAsked) {
    Transform &parent = *SceneObject::New("Parent")->GetTransform();
    parent.SetLocalPosition({1, 1, 1});
    parent.SetLocalScale({2, 2, 2});
    Transform &child = *SceneObject::New("Child")->GetTransform();
    child.SetLocalPosition({3, 3, 3});
    child.SetLocalEulerAngles({0, 0, 90});
    SceneExtensions::MountTo(child, parent, false, false);
    EXPECT_EQ(child.Position(), Vector3(3, 3, 3));
    // With both flags false the child keeps its place and size in the world: under a parent scaled
    // by 2, a local scale of 0.5 gives 1 again. Its turn of 90 degrees isn't kept; the local
    // rotation is reset.
    EXPECT_EQ(child.LocalScale(), Vector3(0.5f, 0.5f, 0.5f));
    EXPECT_EQ(child.LocalRotation(), Quaternion::Identity);
    // With both flags true the child takes its position and scale from the parent.
    SceneExtensions::MountTo(child, parent, true, true);
    EXPECT_EQ(child.Position(), parent.Position());
    EXPECT_EQ(child.LocalScale(), Vector3::One);

    child.SetLocalPosition({1, 2, 3});
    SceneExtensions::SetLocalZ(child, 4);
    EXPECT_EQ(child.LocalPosition(), Vector3(1, 2, 4));
    SceneExtensions::SetLocalXPosition(child, 5);
    // SetLocalXPosition keeps y but also puts z to 0, unlike SetLocalZ, which leaves the other two
    // as they are.
    EXPECT_EQ(child.LocalPosition(), Vector3(5, 2, 0));

    // Without the last flag just the parent changes layer; with it the child follows.
    SceneExtensions::SetLayer(parent, 7, false);
    EXPECT_EQ(child.Host()->Layer(), 0);
    SceneExtensions::SetLayer(parent, 8, true);
    EXPECT_EQ(child.Host()->Layer(), 8);
}

TEST_F(SceneToolsTest, LaterCallsEndWithTheirComponent) {
    Component &staying = *SceneObject::New("Staying")->GetTransform();
    Component &going = *SceneObject::New("Going")->GetTransform();
    bool isReady = false;
    // The name is taken by value, since the action runs long after this call has returned.
    const auto note = [](std::string name) { return [name] { calls.push_back(name); }; };
    SceneExtensions::Invoke(staying, 0.5f, note("after"));
    SceneExtensions::Invoke(staying, [&] { return isReady; }, note("when"));
    SceneExtensions::Invoke(going, 0.5f, note("never"));
    Step(2);
    // Ends the component before its half second is over, so "never" must not appear.
    DestroyImmediate(going.Host());
    EXPECT_THAT(calls, IsEmpty());
    isReady = true;
    Step();
    StepSeconds(0.6);
    // The condition is looked at frame by frame and is met in the next step, while "after" still
    // has to wait for its time. So the later request comes first.
    EXPECT_THAT(calls, ElementsAre("when", "after"));
}

// Adds one step before each wait and one at the end, so it makes waits + 1 steps in all. A wait of
// 0 seconds still costs a frame. The counter is held by reference and must outlive the routine.
static Routine Count(int waits, int &steps) {
    for (int i = 0; i < waits; ++i) {
        ++steps;
        co_await WaitForSeconds(0);
    }
    ++steps;
}

TEST_F(SceneToolsTest, ListsOfRoutinesCallBackAtTheirEnd) {
    using Start = void (*)(Component &, std::vector<Routine>, Action);
    struct Case {
        Start start;
        std::vector<int> waits;
        // One more than the number of Step calls needed, so 1 means that the action ran at once.
        // Each routine takes waits + 1 frames. In sequence these add up: {1, 0} needs 2 + 1 = 3
        // steps and gives 4. In parallel the longest counts: {0, 2} needs 3 steps and also gives
        // 4.
        int frames;
    };
    const Case cases[] = {
        {&SceneExtensions::StartRoutinesSequential, {}, 1},     {&SceneExtensions::StartRoutinesParallel, {}, 1},
        {&SceneExtensions::StartRoutinesSequential, {0, 0}, 3}, {&SceneExtensions::StartRoutinesParallel, {0, 2}, 4},
        {&SceneExtensions::StartRoutinesSequential, {1, 0}, 4},
    };
    Component &component = *SceneObject::New("Runner")->GetTransform();
    for (const Case &test : cases) {
        int steps = 0, expectedSteps = 0, frames = 1;
        bool isComplete = false;
        std::vector<Routine> routines;
        for (const int waits : test.waits) {
            routines.push_back(Count(waits, steps));
            expectedSteps += waits + 1;
        }
        test.start(component, routines, [&] { isComplete = true; });
        // The limit of 10 turns a callback that never comes into a failed expectation instead of
        // an endless loop.
        for (; !isComplete && frames < 10; ++frames)
            Step();
        EXPECT_EQ(frames, test.frames) << &test - cases;
        EXPECT_EQ(steps, expectedSteps);
    }

    SceneExtensions::InvokeAfterFrames(component, 0, [] { calls.push_back("now"); });
    SceneExtensions::InvokeAfterFrames(component, 2, [] { calls.push_back("later"); });
    Step();
    // A delay of 0 frames is over by the first step, a delay of 2 not before the second.
    EXPECT_THAT(calls, ElementsAre("now"));
    Step();
    EXPECT_THAT(calls, ElementsAre("now", "later"));
}

TEST_F(SceneToolsTest, ChildrenAreHiddenAndEndedTogether) {
    SceneObject *parent = SceneObject::New("Parent");
    std::vector<SceneObject *> children;
    for (const char *name : {"a", "b", "c"})
        children.push_back(SceneObject::New(name, parent->GetTransform()));
    SceneObject *grandchild = SceneObject::New("d", children[0]->GetTransform());
    SceneExtensions::SetDirectChildrenActive(*parent, false);
    EXPECT_FALSE(children[0]->IsActiveSelf() || children[2]->IsActiveSelf());
    // The grandchild's own flag isn't touched; it is hidden merely because its parent is.
    EXPECT_TRUE(grandchild->IsActiveSelf());
    // Here true destroys at once, and the listed child is spared.
    SceneExtensions::DestroyAllChildren(*parent, true, {children[1]->GetTransform()});
    EXPECT_THAT(parent->GetTransform()->Children(), ElementsAre(children[1]->GetTransform()));
    SceneExtensions::DestroyAllChildren(*parent);
    // By default the destroying waits for the end of the frame, so the child still counts until
    // the next step.
    EXPECT_EQ(parent->GetTransform()->ChildCount(), 1);
    Step();
    EXPECT_EQ(parent->GetTransform()->ChildCount(), 0);
}

TEST_F(SceneToolsTest, FindsTheBoundsOfWhatIsShown) {
    Transform &root = *SceneObject::New("Root")->GetTransform();
    root.SetLocalPosition({2, 0, 0});
    // With nothing to draw, the result is an empty box at the transform's own position.
    EXPECT_EQ(SceneExtensions::GetRendererBounds(root), (Bounds{{2, 0, 0}, {}}));
    for (const float x : {-1.0f, 3.0f}) {
        SceneObject *part = SceneObject::New("Part", &root);
        part->GetTransform()->SetLocalPosition({x, 0, 0});
        part->AddComponent<SpriteRenderer>();
        // The second part is switched off, yet its renderer counts. At x = 2 + 3 = 5 it gives the
        // right end of the box, and the first part, at 2 - 1 = 1, gives the left.
        part->SetActive(x < 0);
    }
    EXPECT_EQ(SceneExtensions::GetRendererBounds(root), Bounds::MinMax({1, 0, 0}, {5, 0, 0}));

    // The camera shows 5 units above and below its centre, and looks towards -z.
    auto *camera = SceneObject::New("Camera")->AddComponent<Camera>();
    camera->GetTransform()->SetLocalPosition({0, 0, 10});
    camera->GetTransform()->SetLocalEulerAngles({0, 180, 0});
    const Rect onScreen = SceneExtensions::ToScreenRect(Bounds{{1, 0, 0}, {1, 1, 1}}, *camera);
    // The view is 10 world units high, so this is the number of pixels for one unit.
    const float unit = float(Screen::Height()) / 10;
    EXPECT_NEAR(onScreen.width, 2 * unit, 0.01f);
    // The box reaches from x = 0 to 2. The camera looks back from z = 10, so world +x lies to the
    // left on the screen, and the edge at x = 0 becomes the right one, in the middle of the
    // screen.
    EXPECT_NEAR(onScreen.XMax(), float(Screen::Width()) / 2, 0.01f);
    const Rect inView = SceneExtensions::ScreenToViewport(onScreen, *camera);
    EXPECT_NEAR(inView.XMax(), 0.5f, 1e-4f);
    // The box is 2 units high out of 10, which is 0.2 of the view.
    EXPECT_NEAR(inView.height, 0.2f, 1e-4f);

    auto *panel = SceneObject::New("Panel")->AddComponent<RectTransform>();
    panel->SetSizeDelta({1, 1});
    const std::tuple<float, bool, bool> places[] = {{0, true, true}, {0.5f, false, true}, {2, false, false}};
    for (const auto &[screensAside, isFully, isPartly] : places) {
        // Ten units times the aspect is the width of the view. Half of that puts the panel's
        // centre on the edge, so it is visible in part but not fully; two widths put it out of
        // sight.
        panel->SetPosition({screensAside * 10 * camera->Aspect(), 0, 0});
        EXPECT_EQ(SceneExtensions::IsFullyVisibleFrom(*panel, *camera), isFully) << screensAside;
        EXPECT_EQ(SceneExtensions::IsVisibleFrom(*panel, *camera), isPartly) << screensAside;
    }
}

TEST_F(SceneToolsTest, AnAnimatorSettlesAtTheEndOfItsState) {
    auto *controller = Load<AnimatorController>("machine", R"({"type": "AnimatorController",
        "parameters": {"Go": "trigger"},
        "states": [{"name": "Once", "clip": "#once", "to": {"Round": "Go"}}, {"name": "Round", "clip": "#round"}],
        "#once": {"type": "AnimationClip", "length": 1},
        "#round": {"type": "AnimationClip", "length": 1, "wrap": "Loop"}})");
    auto *animator = SceneObject::New("Machine")->AddComponent<Animator>();
    animator->SetController(controller);
    EXPECT_TRUE(SceneExtensions::HasParameter(*animator, "Go", AnimatorParameterType::Trigger));
    // A parameter must match in its type as well as its name.
    EXPECT_FALSE(SceneExtensions::HasParameter(*animator, "Go", AnimatorParameterType::Bool));
    animator->Advance(0.5f);
    EXPECT_FALSE(SceneExtensions::IsSettled(*animator));
    // This brings the time to 1.1 seconds in a clip of 1 second that doesn't repeat, so the state
    // is over.
    animator->Advance(0.6f);
    EXPECT_TRUE(SceneExtensions::IsSettled(*animator));
    animator->SetTrigger("Go");
    animator->Advance(3);
    // A looping clip has no end, so even 3 seconds don't settle it, unless the flag below lets
    // finished rounds count.
    EXPECT_FALSE(SceneExtensions::IsSettled(*animator));
    EXPECT_TRUE(SceneExtensions::IsSettled(*animator, true));
}

}

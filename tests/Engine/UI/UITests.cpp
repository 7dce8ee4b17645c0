/*
 * Exercises the UI layer on a stepped scene: views, animators, particle hiding, bindings, binders,
 * buttons, labels and counting numbers. Tests that need wired components write small JSON content
 * into a folder of their own, which the fixture sets as the content folder, and instantiate it
 * from there. Callbacks made by Log append to one shared list and TakeLog empties it, so an
 * expectation sees just what was logged since the previous TakeLog. Whatever needs time must be
 * stepped for, with Step or StepSeconds, before it is checked.
 */
#include "Engine/EngineFixture.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/Launch/PauseDispatcher.h"
#include "Engine/UI/Binding/BindableComponents.h"
#include "Engine/UI/Binding/ComponentBinderLogger.h"
#include "Engine/UI/Controls/SpamClickProtectedButton.h"
#include "Engine/UI/Text/TextUpdater.h"
#include "Engine/UI/Text/TextWidgets.h"
#include "Engine/UI/Views/AnimatorComponents.h"
#include "Engine/UI/Views/AnimatorView.h"
#include "Engine/UI/Views/Views.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Template.h"

#include <filesystem>
#include <fstream>

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class UITest : public EngineTest {
protected:
    UITest() {
        // The folder member is already initialised when the constructor body runs. It has to exist
        // on disk before a test opens a stream in it, because ofstream creates files but no
        // directories.
        std::filesystem::create_directories(folder);
        ContentLoader::SetFolder(folder);
    }
    ~UITest() override { std::filesystem::remove_all(folder); }

    template <typename T>
    T *Make(std::string_view name = "Thing", Transform *parent = nullptr) {
        return SceneObject::New(name, parent)->AddComponent<T>();
    }
    // Loads an object, given as in a content file, and returns its component.
    template <typename T>
    T *MakeWith(std::string_view object) {
        // The braces opened in the literal are closed after the object. The stream is a temporary,
        // so the file is flushed and closed at the end of this statement, before Load reads it.
        // Each call overwrites the same Thing.json.
        std::ofstream(folder / "Thing.json") << R"({"type": "Template", "object": )" << object << "}";
        const Ref<Template> made = ContentLoader::Current().Load<Template>("Thing");
        return Instantiate(made->Root())->template GetComponent<T>();
    }
    // The action keeps a pointer to the fixture, so it must not be called after the test has
    // ended. The text is captured by value and may come from a temporary.
    Action Log(std::string text) {
        return [this, text] { log.push_back(text); };
    }
    std::vector<std::string> TakeLog() { return std::exchange(log, {}); }

    // Named after the running test, so that content written by one test isn't found by another. It
    // is declared before log and needs current_test_info, which is set while a fixture is being
    // constructed.
    const std::filesystem::path folder =
        std::filesystem::path(testing::TempDir()) / testing::UnitTest::GetInstance()->current_test_info()->name();
    std::vector<std::string> log;
};

// --- Views ---

TEST_F(UITest, ViewsTellOnceWhenTheyAreShownAndHidden) {
    View *view = Make<View>();
    // Show with an action takes the place of this listener, so "replaced" must not turn up in the
    // log. The second Show finds the view already shown and the listener used up, and adds
    // nothing.
    view->OnShown().Set(Log("replaced"));
    view->OnHidden().Set(Log("hidden"));
    view->Show(Log("shown"));
    view->Show();
    EXPECT_THAT(TakeLog(), ElementsAre("shown"));
    view->ShowThenHide();
    EXPECT_FALSE(view->Host()->IsActiveSelf());
    EXPECT_THAT(TakeLog(), ElementsAre("hidden"));
    // The listener is set again from within its own call. It must be kept for the next showing and
    // not run in this one, hence the empty log.
    view->Show([&] { view->OnShown().Set(Log("for the next time")); });
    EXPECT_THAT(TakeLog(), IsEmpty());

    // A TextView stays up for a while before it hides: still active after 0.9 seconds, inactive
    // after 1.1.
    TextView *text = Make<TextView>();
    text->ShowThenHide();
    StepSeconds(0.9);
    EXPECT_TRUE(text->Host()->IsActiveSelf());
    StepSeconds(0.2);
    EXPECT_FALSE(text->Host()->IsActiveSelf());
}

TEST_F(UITest, AnimatorsShowAndHideTheirViews) {
    // Each trigger leads into a passing state, Showing or Hiding, which goes on by itself at its
    // end. The behaviours sit on those passing states, so the view hears of the change when the
    // state is left.
    std::ofstream(folder / "Machine.json") << R"({"type": "AnimatorController",
        "parameters": {"Show": "trigger", "Hide": "trigger"},
        "states": [{"name": "Hidden", "to": {"Showing": "Show"}},
            {"name": "Showing", "to": {"Shown": "end"}, "behaviours": [{"type": "Norvex.ShowStateExitBehavior"}]},
            {"name": "Shown", "to": {"Hiding": "Hide"}},
            {"name": "Hiding", "to": {"Hidden": "end"}, "behaviours": [{"type": "Norvex.HideStateExitBehavior"}]}]})";
    auto *view =
        MakeWith<AnimatorView>(R"({"components": {"Animator": {"controller": "Machine"}, "AnimatorView": {}}})");
    view->Show(Log("shown"));
    // Setting the trigger isn't enough: the callback waits until the animator has moved through
    // Showing, which takes the steps below.
    EXPECT_THAT(TakeLog(), IsEmpty());
    Step(2);
    EXPECT_THAT(TakeLog(), ElementsAre("shown"));
    view->Hide(Log("hidden"));
    Step(2);
    EXPECT_THAT(TakeLog(), ElementsAre("hidden"));
    // With no Animator to wait for, the callback comes at once, without a step.
    Make<AnimatorView>()->Show(Log("without an animator"));
    EXPECT_THAT(TakeLog(), ElementsAre("without an animator"));
}

TEST_F(UITest, AMultiViewEndsWithoutBeingShownOrHidden) {
    // Held by a Ref, which turns false once the component is destroyed; a plain pointer couldn't
    // be tested for that below. The particles emit for 0.1 seconds and live for 0.1, so the effect
    // is over well within the steps.
    const Ref<AsyncMultiView> view = MakeWith<AsyncMultiView>(R"({"components": {"AsyncMultiView": {}}, "children": [
        {"components": {"ParticleSystemView": {}, "ParticleSystem": {"settings": {"duration": 0.1, "lifetime": 0.1}}}}]})");
    view->OnHidden().Set(Log("hidden"));
    view->onComplete.Set(Log("complete"));
    view->Show(Log("shown"));
    Step(30);
    EXPECT_FALSE(view);
    // Ending calls just onComplete: neither the action given to Show nor the hidden listener is
    // told.
    EXPECT_THAT(TakeLog(), ElementsAre("complete"));
}

TEST_F(UITest, ProgressSetsAParameterOfAnAnimatorBehindAnotherComponent) {
    // Stands for a component that keeps its Animator elsewhere, here on the child Body. The object
    // that the reference "." points to has no Animator of its own, so it must be found through
    // IAnimator.
    struct Avatar : Component, IAnimator {
        Hostside::Animator *Animator() const override {
            return GetTransform()->Find("Body")->GetComponent<Hostside::Animator>();
        }
    };
    std::ofstream(folder / "Machine.json")
        << R"({"type": "AnimatorController", "parameters": {"Stage": 0}, "states": [{"name": "Idle"}]})";
    auto *progress = MakeWith<ProgressToAnimatorParameter>(R"({"components": {"ProgressToAnimatorParameter": {
        "animatorReference": {"animator": "."}, "progressToParameters": [
            {"progress": 0.3, "type": "Int", "parameter": "Stage", "intValue": 1},
            {"progress": 0.6, "type": "Int", "parameter": "Stage", "intValue": 2}]}},
        "children": [{"name": "Body", "components": {"Animator": {"controller": "Machine"}}}]})");
    // The Avatar isn't there yet, so no animator can be found; the call must do no harm and Stage
    // stays 0.
    progress->SetProgress(0);
    Animator &animator = *progress->AddComponent<Avatar>()->Animator();
    // The entry taken is the lowest one whose progress isn't below the value: 0.5 passes over 0.3
    // and takes 0.6, so Stage is 2, and 0.3 just fits the first entry, so it is 1. For 0.7 there
    // is no entry, and Stage keeps its 0.
    for (const auto &[value, stage] : {std::pair(0.7f, 0), {0.5f, 2}, {0.3f, 1}}) {
        progress->SetProgress(value);
        EXPECT_EQ(animator.GetInteger("Stage"), stage);
    }

    const auto parameter = CreateAsset<IntAnimatorViewParameter>("Other");
    parameter->value = 7;
    const Owned<AnimatorViewParameter> copy = parameter->Clone();
    // The asset's name is the name of the animator parameter it sets. Renaming the clone makes it
    // write to Stage, with the value 7 copied from the original.
    copy->SetName("Stage");
    copy->ApplyTo(animator);
    EXPECT_EQ(animator.GetInteger("Stage"), 7);
}

TEST_F(UITest, HidesParticlesAndTrailsTogether) {
    SceneObject *root = SceneObject::New("Effect");
    // With no particles or trails below the root there is nothing to wait for, so onHidden comes
    // within Hide.
    TransientViewHider nothing(*root);
    nothing.onHidden.Set(Log("nothing to hide"));
    nothing.Hide();
    EXPECT_THAT(TakeLog(), ElementsAre("nothing to hide"));

    Make<ParticleSystem>("Sparks", root->GetTransform());
    Make<TrailRenderer>("Trail", root->GetTransform())->SetTime(0.5f);
    TransientViewHider hider(*root);
    hider.onHidden.Set(Log("hidden"));
    hider.Hide();
    // Hiding again while the first hiding is under way must not lead to a second call; the log
    // expects a single "hidden".
    hider.Hide();
    // The trail lasts 0.5 seconds, so at 0.4 it is still fading. The three steps of 0.2 seconds
    // carry the time past its end.
    StepSeconds(0.4);
    EXPECT_THAT(TakeLog(), IsEmpty());
    Step(3, TimeSpan::FromSeconds(0.2));
    EXPECT_THAT(TakeLog(), ElementsAre("hidden"));
}

TEST_F(UITest, ProgressBarsCatchUp) {
    auto *bar = MakeWith<ProgressImageView>(R"({"components": {
        "ProgressImageView": {"image": ".", "startOffset": 0.2, "endOffset": 0.2}, "Image": {}}})");
    // The offsets keep 0.2 of the image free at each end, so progress moves within the remaining
    // 0.6. Empty gives 0.2, and 5 of 10 gives 0.2 + 0.5 * 0.6 = 0.5.
    bar->Reset(10);
    EXPECT_FLOAT_EQ(bar->GetComponent<Image>()->FillAmount(), 0.2f);
    bar->Increment(5);
    StepSeconds(0.3);
    // The value runs after its goal of 0.5 and has come to 0.3 after 0.3 seconds. ProgressValue
    // leaves out the offsets, while FillAmount has them in.
    EXPECT_NEAR(bar->ProgressValue(), 0.3f, 1e-5f);
    StepSeconds(0.3);
    EXPECT_NEAR(bar->GetComponent<Image>()->FillAmount(), 0.5f, 1e-5f);
}

// --- Bindings and sets ---

TEST_F(UITest, EventBindingsCallTheNewestFirst) {
    const Owned<BoolEventBinding> event = CreateAsset<BoolEventBinding>();
    // The flag true makes this a subscription for a single event. The first Raise gives "always"
    // and then "once", newest first; the second gives "always" alone, and the third reaches
    // nobody.
    event->Subscribe([this](bool) { Log("once")(); }, true);
    const Connection always = event->Subscribe([this](bool) { Log("always")(); });
    event->Raise(true);
    event->Raise(true);
    event->Unsubscribe(always);
    event->Raise(true);
    EXPECT_THAT(TakeLog(), ElementsAre("always", "once", "always"));
}

TEST_F(UITest, TheLastBinderWins) {
    const Owned<TransformBinding> binding = CreateAsset<TransformBinding>();
    Transform *first = SceneObject::New("First")->GetTransform();
    Transform *second = SceneObject::New("Second")->GetTransform();
    binding->Bind(first);
    binding->Bind(second);
    // The first transform has already been replaced, so its late unbinding must not clear the
    // value that the second one has set.
    binding->UnBind(first);
    EXPECT_EQ(binding->Value(), second);
    DestroyImmediate(second->Host());
    // The binding doesn't hand out a destroyed transform, although nobody called UnBind for it.
    EXPECT_EQ(binding->Value(), nullptr);
}

struct Part : DefinedComponent, IBoundComponent {
    Ref<DataAsset> BindingKey() const override { return key; }
    using DefinedComponent::Initialize;
    Ref<DataAsset> key;
};

TEST_F(UITest, SetsGiveTheLastPartOfAClass) {
    const Owned<BoolEventBinding> key = CreateAsset<BoolEventBinding>();
    const auto bound = std::make_shared<Part>();
    bound->key = key.get();
    const auto last = std::make_shared<Part>();
    // Both parts are of the same class. Asked without a key the set gives the later one; with a
    // key it gives the part whose BindingKey matches, wherever it stands.
    const ComponentSet set({bound, last});
    EXPECT_EQ(set.TryGetComponent<Part>(), last.get());
    EXPECT_EQ(set.TryGetComponent<Part>(key.get()), bound.get());
    EXPECT_EQ(set.TryGetComponent<View>(), nullptr);
}

TEST_F(UITest, AClonedPartIsOfItsClassAndGoesItsOwnWay) {
    const auto definition = CreateAsset<ComponentDefinitionOf<Part>>();
    const auto part = std::dynamic_pointer_cast<Part>(definition->CreateComponent());
    part->key = definition.get();
    const auto clone = std::dynamic_pointer_cast<Part>(part->Clone());
    // The original is changed after cloning, to show that the clone holds a key of its own.
    part->key = nullptr;
    EXPECT_EQ(clone->key, definition.get());
}

// Adds one for Bind and takes one off for Unbind, so 1 means bound exactly once and 0 means the
// calls balance. The check of the name keeps the late component from adding yet another.
struct Counter : AbstractBindableComponent {
    void Bind() override {
        bound++;
        // Registers another component while the first one is being bound.
        if (bound == 1 && Name() != "Late")
            SceneObject::New("Late", GetTransform())->AddComponent<Counter>();
    }
    void Unbind() override { bound--; }
    int bound = 0;
};

TEST_F(UITest, ComponentsAreBoundWithTheirScreen) {
    auto *binder = Make<AbstractComponentBinder>();
    auto *counter = binder->Host()->AddComponent<Counter>();
    binder->RegisterComponentToBind(*counter);
    EXPECT_EQ(counter->bound, 0);
    binder->BindComponents();
    EXPECT_EQ(binder->GetComponentsInChildren<Counter>().size(), 2u);
    for (const Counter *each : binder->GetComponentsInChildren<Counter>())
        EXPECT_EQ(each->bound, 1);
    // The destroyed counter must be passed over when unbinding. The one found afterwards is
    // "Late", which was added during the binding and must be unbound like the rest.
    DestroyImmediate(counter);
    binder->UnbindComponents();
    EXPECT_EQ(binder->GetComponentInChildren<Counter>()->bound, 0);
}

TEST_F(UITest, TheBinderLoggerReportsWhatDoesNotAddUp) {
    const auto &binder = *Make<AbstractComponentBinder>("Shop");
    const auto &sound = *Make<DisableBehaviourOnHide>(), &forgotten = *Make<DisableBehaviourOnHide>();
    // Both components are registered and bound, but sound alone is unbound before the binder is
    // destroyed. That leaves 0 missing binds and 1 missing unbind in the first report;
    // unregistering forgotten while it is still bound gives the second.
    for (const auto *component : {&sound, &forgotten}) {
        ComponentBinderLogger::OnRegisterComponentToBind(binder, *component);
        ComponentBinderLogger::BindComponent(binder, *component);
    }
    ComponentBinderLogger::UnbindComponent(binder, sound);
    ComponentBinderLogger::OnUnregisterComponentToBind(binder, sound);
    ComponentBinderLogger::OnOnDestroy(binder);
    ComponentBinderLogger::OnUnregisterComponentToBind(binder, forgotten);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("named Shop failed to call bind on 0 components and unbind on 1"),
                                          HasSubstr("failed to call Unbind on DisableBehaviourOnHide")));
}

// --- Small components ---

TEST_F(UITest, PausesAndResumesAreToldOnce) {
    Make<PauseDispatcher>();
    std::vector<int> heard;
    Services::Event()->AddEventHandler<ApplicationPauseEvent>(
        [&](ApplicationPauseEvent &event) { heard.push_back(event.paused); });
    Step();
    for (bool isPaused : {true, true, false})
        Stage::Current().SetPaused(isPaused);
    Stage::Current().Quit();
    // The first 0 comes with the Step. Of the two pauses in a row one is told, then the resume,
    // and quitting counts as a last pause.
    EXPECT_THAT(heard, ElementsAre(0, 1, 0, 1));
}

TEST_F(UITest, FastClicksArePassedOver) {
    auto *button = Make<SpamClickProtectedButton>();
    int clicks = 0;
    button->Clicked.Add([&] { clicks++; });
    // Seconds waited before a click, and the clicks counted after it. The clicks fall at 0.1,
    // 0.25, 0.4 and 0.45 seconds. The one at 0.4 is refused, being 0.15 after the last accepted
    // click; the one at 0.45 is accepted at a distance of 0.2, so a refused click doesn't start
    // the wait anew.
    const std::vector<std::pair<double, int>> clicksAfter{{0.1, 0}, {0.15, 1}, {0.15, 1}, {0.05, 2}};
    for (const auto &[seconds, expected] : clicksAfter) {
        StepSeconds(seconds);
        PointerEvent event;
        button->OnPointerClick(event);
        EXPECT_EQ(clicks, expected);
    }
}

// --- Numbers and texts ---

struct Purse : Observable {
    // Labels reach a model's values by the names described here, so coins is found as a field and
    // Name through its getter.
    static void Describe(TypeDescription<Purse> type) { type.Fields<&Purse::coins>().Property<&Purse::Name>("Name"); }
    std::string Name() const { return "gold"; }
    int32_t coins = 1200;
};
DESCRIBED_TYPE(Purse, "Tests.Purse")

TEST_F(UITest, LabelsFollowTheirModel) {
    Purse purse;
    // N0 writes 1200 with a thousands separator. The unknown field gems is reported and leaves its
    // place in the text empty.
    auto *updater = MakeWith<LabelTextUpdater>(R"({"components": {"LabelTextUpdater":
        {"textComponent": ".", "format": "{0:N0} {1}{2}", "fields": ["coins", "Name", "gems"]}, "Label": {}}})");
    updater->SetTarget(&purse);
    EXPECT_EQ(updater->GetComponent<Label>()->Text(), "1,200 gold");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("No field or property 'gems' found in target Tests.Purse")));
}

TEST_F(UITest, NumbersCountToTheirNewValue) {
    TweenedValueModel model;
    std::vector<int> shown;
    model.AddListener([&](Observable &) { shown.push_back(model.GetUIValue()); });
    model.AddUIValue(6);
    Step(2, TimeSpan::FromSeconds(0.25));
    EXPECT_EQ(model.GetUIValue(), 3);
    // Asked for while the first 6 is half counted. The goal becomes 6 - 6 = 0, and the count turns
    // back from 3 to reach it.
    model.AddUIValue(-6);
    Step(6, TimeSpan::FromSeconds(0.25));
    EXPECT_EQ(model.GetUIValue(), 0) << "Nothing that was asked for is lost";
    model.AddUIValue(100);
    // Setting a value drops the count towards the added 100: listeners see 7 in the next step.
    model.SetUIValue(7);
    Step();
    EXPECT_EQ(shown.back(), 7);
}

}

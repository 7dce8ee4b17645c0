/*
 * Runs the progress bar manager in the game fixture with fake events and checks whose bar is
 * shown, when it is replaced and when it goes. Add gives an event a definition, and Update
 * announces the models and lets the game run. The controllers that the definitions create note
 * their calls in a list, which Update hands back and empties. This list and the presenting flag
 * are shared by all controllers and outlive a test, so the fixture resets them.
 */
#include "Game/EventKit/ProgressBar/ProgressBarManager.h"

#include "Game/EventKit/FakeEvents.h"
#include "Game/EventKit/ProgressBar/BaseEventProgressBarViewController.h"
#include "Game/GameFixture.h"

#include "Engine/LiveEvents/GemEvents.h"
#include "Foundation/Describe.h"
#include "Foundation/SetField.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {
namespace {

using Norvex::Services;

struct BarEvent : FakeEventModel, Target, Norvex::IPriority {
    FAKE_PROPERTY(int32_t, Priority)
    int32_t MapBadgePriority() const override { return 0; }
    int32_t PopupPriority() const override { return 0; }
    int32_t WelcomeScreenPriority() const override { return 0; }
};
struct BarEventWithoutPriority : FakeEventModel, Target {};

std::vector<std::string> calls;
bool isPresenting = false;

struct TestController final : BaseEventProgressBarViewController<Norvex::IEventModel, Image> {
    bool IsPresenting() const override { return isPresenting; }
    // The id is copied here, so that the notes of OnShow and OnDismiss do not need the model.
    void Initialize() override {
        EXPECT_TRUE(View);
        id = EventModel->Id();
    }
    void OnShow() override { calls.push_back("show " + id); }
    void OnDismiss() override { calls.push_back("dismiss " + id); }
    std::string id;
};

struct TestDefinition final : EventProgressBarDefinition {
    // The definition neither keeps nor returns a model, so the controller has to get the one it
    // reads in Initialize from elsewhere.
    Norvex::IEventModel *EventModel() const override { return nullptr; }
    void SetEventModel(Norvex::IEventModel *) override {}
    bool ShouldDisplay() const override { return shouldDisplay; }
    std::unique_ptr<IEventProgressBarViewController> CreateProgressBarViewController() const override {
        return std::make_unique<TestController>();
    }
    bool shouldDisplay = true;
};

struct ProgressBarManagerTest : GameTest {
    ProgressBarManagerTest() {
        calls.clear();
        isPresenting = false;
        Services::Container().BindInstance<Norvex::IEventModelManager>(events);
    }

    template <typename T = BarEvent>
    TestDefinition &Add(const std::string &id, int32_t priority = 0, std::string view = "ui/kit/meters/Bar") {
        T &event = events->Add<T>(id);
        if constexpr (std::same_as<T, BarEvent>)
            event.thePriority = priority;
        Owned<TestDefinition> definition = CreateAsset<TestDefinition>();
        FieldOf<WeakReference>(definition.get(), "viewTemplateReference") = WeakReference(std::move(view));
        // Moving the owner into the event's components leaves the asset where it is, so this
        // reference stays valid as long as the event keeps it.
        TestDefinition &added = *definition;
        event.components.push_back(std::move(definition));
        return added;
    }
    std::vector<std::string> Update() {
        Services::Event()->Dispatch<Norvex::GemModelsUpdatedEvent>();
        Step(20);
        // Emptying the list means that each Update returns just the calls since the last one.
        return std::exchange(calls, {});
    }
    float ColumnHeight() const {
        return SceneObject::Find("Left")->GetTransform()->Find("Area")->GetComponent<RectTransform>()->Height();
    }

    const std::shared_ptr<FakeEventModelManager> events = std::make_shared<FakeEventModelManager>();
};

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(ProgressBarManagerTest, TheEventWithTheLowestNumberHasTheBar) {
    const float height = ColumnHeight();
    TestDefinition &second = Add("second", 3);
    TestDefinition &first = Add("first", 1);
    // This event has no priority and never gets the bar, not even below, when both others no
    // longer want it.
    Add<BarEventWithoutPriority>("none");
    EXPECT_THAT(Update(), ElementsAre("show first"));
    EXPECT_LT(ColumnHeight(), height);
    // An update dismisses and shows the bar again even if the choice stays the same.
    EXPECT_THAT(Update(), ElementsAre("dismiss first", "show first"));

    first.shouldDisplay = false;
    EXPECT_THAT(Update(), ElementsAre("dismiss first", "show second"));
    second.shouldDisplay = false;
    EXPECT_THAT(Update(), ElementsAre("dismiss second"));
    EXPECT_FLOAT_EQ(ColumnHeight(), height);

    // Before a bar appears, the last one is dismissed, even if it is already gone.
    second.shouldDisplay = true;
    EXPECT_THAT(Update(), ElementsAre("dismiss second", "show second"));
    EXPECT_LT(ColumnHeight(), height);

    // With its 1, "first" would now beat the 3 of "second", but the bar of "second" says that it
    // is presenting and so is left alone.
    isPresenting = first.shouldDisplay = true;
    EXPECT_THAT(Update(), IsEmpty()) << "It was cut short";
    // The flag is still set here: a presenting bar does go once no event wants to be displayed.
    second.shouldDisplay = first.shouldDisplay = false;
    EXPECT_THAT(Update(), ElementsAre("dismiss second"));
}

TEST_F(ProgressBarManagerTest, OnlyTheBarThatWasChosenLastAppears) {
    Add("late", 2);
    // No step follows, so "late" is chosen but its bar has not appeared yet when "early" arrives
    // with a lower number.
    Services::Event()->Dispatch<Norvex::GemModelsUpdatedEvent>();
    Add("early", 1);
    EXPECT_THAT(Update(), ElementsAre("show early"));

    // Priority 0 wins over "early", whose bar is dismissed. As the view cannot be loaded, no bar
    // appears and "early" does not come back in its place.
    Add("lost", 0, "ui/kit/meters/None");
    EXPECT_THAT(Update(), ElementsAre("dismiss early"));
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("viewInstanceTemplate is null")));
}

}
}

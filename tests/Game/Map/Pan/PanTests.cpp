/*
 * Plays the camera trip from the airship to the level where an event has its goal, and back again.
 * A fake event supplies the goal level and the marker; the fixture builds the map and the pan, and
 * the tests step frames and compare places on the screen, where (0, 0) is the spot the map is
 * centred on. The marker's scale tells whether the goal has appeared yet.
 */
#include "Game/EventKit/FakeEvents.h"
#include "Game/Map/Island/IslandFixture.h"
#include "Game/Map/Pan/PanToMapViewComponent.h"

#include "Engine/UI/Screens/CanvasFactories.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {
namespace {

// One object plays the event, its target on the map and the model of the pan, so the level set
// here steers them all.
struct EventWithGoal : FakeEventModel, Target, IOnMapProgression, IMapPanAnimationModel {
    bool CanShowForLevel(int32_t level, bool) const override { return level == theTargetLevelId; }
    bool ShowAllIcons() const override { return false; }
    Norvex::View *MapView() const override {
        return ContentLoader::Current().Load<SceneObject>("map/pan/Marker")->GetComponent<Norvex::View>();
    }
    bool ShouldPlayMapPanAnimation() const override { return true; }
    FAKE_PROPERTY(int32_t, TargetLevelId)
};

class PanTest : public IslandTest {
protected:
    PanTest() {
        // The event has to be registered and given its level before ShowMap, so that the map finds
        // it while it is set up.
        Norvex::Services::Container().BindInstance<Norvex::IEventModelManager>(events);
        event.theTargetLevelId = 14;
        ShowMap(7);
        const auto model = ContentLoader::Current().Load<SceneObject>("map/pan/Pan");
        pan = Instantiate(model, Norvex::ServiceRef<Norvex::PopupContainer>()->GetTransform())
                  ->GetComponent<PanToMapViewComponent>();
        pan->Setup();
    }
    // Plays the pan, and cleans up at its end, as a popup does when it closes.
    void Play() {
        std::ignore = pan->Play(event, [this] {
            ++completions;
            pan->Cleanup();
        });
    }
    static float MarkerSize() {
        return Island().GetComponentInChildren<PanTargetMapView>()->GetTransform()->Find("Goal")->LocalScale().x;
    }

    std::shared_ptr<FakeEventModelManager> events = std::make_shared<FakeEventModelManager>();
    EventWithGoal &event = events->Add<EventWithGoal>("goal");
    PanToMapViewComponent *pan = nullptr;
    int completions = 0;
};

TEST_F(PanTest, TheMapGoesToTheGoalWhichAppearsAndComesBack) {
    EXPECT_EQ(MarkerSize(), 0);
    Play();
    // Waits for the first frame in which the marker has grown at all, for at most 600 frames. At
    // that moment the map must stand at button 14, with the trip not yet reported as over.
    for (int frame = 0; frame < 600 && MarkerSize() == 0; ++frame)
        Step();
    EXPECT_THAT(PlaceOf(ButtonOf(14)), IsAt(0, 0));
    EXPECT_EQ(completions, 0);
    Step(400);
    EXPECT_NEAR(MarkerSize(), 1, 0.1);
    EXPECT_THAT(PlaceOf(*Island().Airship()), IsAt(0, 0));
    EXPECT_EQ(completions, 1);
}

TEST_F(PanTest, ATapSkipsIt) {
    Play();
    Step(10);
    PointerEvent tap;
    pan->GetComponentInChildren<PassthroughTapHandler>()->OnPointerUp(tap);
    Step(2);
    // Two frames after the tap the map is back at the airship; the marker still gets its full size
    // and the completion still comes once.
    EXPECT_THAT(PlaceOf(*Island().Airship()), IsAt(0, 0));
    Step(400);
    EXPECT_NEAR(MarkerSize(), 1, 0.1);
    EXPECT_EQ(completions, 1);
}

TEST_F(PanTest, AGoalOnAnotherIslandIsOnlyNamed) {
    const std::pair<int32_t, std::string> cases[] = {{16, "Level 16, On the next island"},
                                                     {46, "Level 46, 3 islands ahead"}};
    // The same pan is played twice, so Cleanup must leave it fit for another run. The counter
    // starts again for each case.
    for (const auto &[level, text] : cases) {
        event.theTargetLevelId = level;
        completions = 0;
        Play();
        Step(30);
        const std::vector<Label *> labels = pan->GetComponentsInChildren<Label>();
        EXPECT_EQ(labels.at(0)->Text() + ", " + labels.at(1)->Text(), text);
        Step(150);
        EXPECT_EQ(completions, 1);
        EXPECT_THAT(PlaceOf(*Island().Airship()), IsAt(0, 0));
    }
}

}
}

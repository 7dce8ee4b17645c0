/*
 * Checks three parts of the event screens with a fake portal model: which effect a controller
 * turns on, where the overlay's frame lies, and which event a loading screen keeps. The fixture
 * binds a fake event manager as the service. A test adds its portals there, builds scene objects
 * from JSON templates and drives them with direct calls or dispatched events. Changing a portal's
 * fields alone announces nothing, so a test raises or dispatches the matching event afterwards.
 */
#include "Engine/ScreensFixture.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/EventKit/Popups/EventCanvasViewContext.h"
#include "Game/Launch/LoadingScreens.h"
#include "Game/LiveEvents/NewMechanicsReveal/PortalEffects.h"

#include "Hostside/Drawing/Spline.h"

namespace Tarrowby {
namespace {

class EventScreensTest : public Norvex::ScreensTest {
protected:
    struct Portal : FakeEventModel, INewMechanicsRevealQuestModel {
        FAKE_PROPERTY(bool, IsPortalOpen)
        FAKE_PROPERTY(bool, IsPortalVisuallyOpen)
        FAKE_PROPERTY(bool, PortalWasOpenOnBeginningOfTheLastLevelPlayed)
        FAKE_PROPERTY(std::string, OpenPortalBehaviorKey)
        FAKE_PROPERTY(bool, WillLoseProgressOnLoss)
        FAKE_PROPERTY(bool, CanAutoPopProgressPopup)
        FAKE_PROPERTY(bool, IsPreWarmed)
        FAKE_PROPERTY(bool, AllowInSideContent)
        const NewMechanicsAssets &Assets() const override { return theAssets; }
        NewMechanicsAssets theAssets;
        // The field is set before the event is raised, so a listener that reads the property in
        // its handler already finds the portal open. It raises the event on a repeated call too.
        void Open() {
            theIsPortalVisuallyOpen = true;
            RaisePortalVisualStateChanged();
        }
    };

    EventScreensTest() { services.BindInstance<Norvex::IEventModelManager>(events); }
    SceneObject *Model(std::string_view name, const std::string &object) {
        return Load<SceneObject>(name, R"({"type": "Template", "object": )" + object + "}");
    }

    const std::shared_ptr<FakeEventModelManager> events = std::make_shared<FakeEventModelManager>();
};

TEST_F(EventScreensTest, TheFirstEffectThatFitsShowsThePortalOnceItsAssetsAreThere) {
    Portal &portal = events->Add<Portal>("portal");
    portal.theIsActive = false;
    // "Side" comes first in the list but is limited to side content, so it does not fit here.
    // "Map" is the next one, and "Last" has to stay off although its turn would come after it.
    const SceneObject *spot = Instantiate(Model("spot", R"({
        "components": {"Tarrowby.UiBindableEffectController": {"effectPriorityList": ["Side", "Map", "Last"]}},
        "children": [
            {"name": "Side", "components": {"NewMechanicsRevealUiBindablePlayButtonEffectMap": {"displayingPlaces": "SideContentOnly"}}},
            {"name": "Map", "components": {"NewMechanicsRevealUiBindablePlayButtonEffectMap": {}}},
            {"name": "Last", "components": {"NewMechanicsRevealUiBindableMapPlayButtonEffect": {}}}]})"));
    const auto on = [&] { return spot->GetComponentsInChildren<UiBindableEffect>(); };
    spot->GetComponent<UiBindableEffectController>()->Bind();
    EXPECT_TRUE(on().empty());
    portal.Open();
    ASSERT_EQ(on().size(), 1u);
    EXPECT_EQ(on()[0]->Name(), "Map");
    EXPECT_EQ(on()[0]->GetTransform()->ChildCount(), 0);

    // The effect has been on without a template, so it has no child yet. The finished pre-warming
    // has to add the glow to an effect that is already on.
    portal.theIsActive = true;
    portal.theAssets.MapPlayButtonVfxTemplate = Model("glow", "{}");
    FeaturePreWarmer::PreWarmingFinishedEvent warm;
    warm.EventModel = &portal;
    Norvex::Services::Event()->Dispatch(warm);
    EXPECT_EQ(on()[0]->GetTransform()->ChildCount(), 1);
    // Opening once more must not add a second glow.
    portal.Open();
    EXPECT_EQ(on()[0]->GetTransform()->ChildCount(), 1);
    spot->GetComponent<UiBindableEffectController>()->Unbind();
    EXPECT_TRUE(on().empty());
}

TEST_F(EventScreensTest, ThePortalsFrameLiesOnTheCornersOfItsEffect) {
    events->Add<Portal>("portal").theAssets.MapOpenPortalOverlayVfxTemplate = Model("frame", R"({"scale": [2, 2, 2],
        "components": {"SplineContainer": {"knots": [{}, {}, {}, {}]}, "SplineExtrude": {}}})");
    const SceneObject *effect = Instantiate(Model("effect", R"({"sizeDelta": [400, 200],
        "components": {"RectTransform": {}, "NewMechanicsRevealUiBindableMapOverlayEffect": {}}})"));
    effect->GetComponent<UiBindableEffect>()->TurnOn();
    // The effect measures 400 by 200, so this corner is 200 to the left of the middle and 100
    // above it. The frame's scale of 2 doubles its knots, which therefore hold half of that: -100
    // and 50.
    EXPECT_EQ(effect->GetComponentInChildren<SplineContainer>()->Knots()[1].position, Vector3(-100, 50));
}

TEST_F(EventScreensTest, ALoadingScreenWaitsForAnEventThatIsActiveAndKeepsIt) {
    const auto context = std::make_shared<EventCanvasViewContext>();
    services.BindInstance<IEventCanvasViewContext>(context);
    events->Add<Portal>("over").theIsActive = false;
    const Portal &first = events->Add<Portal>("first");
    events->Add<Portal>("second");
    auto &screen = *SceneObject::New("Loading")->AddComponent<StandardEventModelLoadingScreen<Portal>>();
    Step();
    // "unknown" has no model and "over" is inactive, so the screen passes over both and takes
    // "first". Neither the later registration nor SetEventId may replace it.
    for (const char *id : {"unknown", "over", "first", "second"})
        context->RegisterEvent(id);
    screen.SetEventId("second");
    EXPECT_EQ(screen.EventModel(), &first);
}

}
}

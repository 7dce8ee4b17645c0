/*
 * Checks one island of the map from the outside: where its buttons, dots and airship stand, what
 * its flows do over time, and how pointer, wheel and pinch move it. A test sets configuration and
 * progress first, then shows the map or returns from a win, and then drives a flow frame by frame
 * or posts input. Places are measured from the middle of the view, so IsAt(0, 0) means that the
 * view is centred on that object. Times are counted in frames of a sixtieth of a second. The last
 * tests leave the view aside and check event markers, the catalogue of islands and the object
 * factory.
 */
#include "Game/Configuration/GameConfig.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/Events/HudEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Map/Island/IslandDictionary.h"
#include "Game/Map/Island/IslandFactory.h"
#include "Game/Map/Island/IslandFixture.h"
#include "Game/Map/Island/MapProgression.h"
#include "Game/Map/Objects/IslandDot.h"
#include "Game/Map/Objects/IslandLandingPad.h"
#include "Game/Pets/DesignedPets.h"
#include "Game/Player/Levels.h"

#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Scene/Template.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

namespace {

using Norvex::Services;
using ButtonState = LevelButton::LevelButtonState;

// Counts the dots that lead to the level.
int CountDots(const IslandDefault &island, int32_t level, IslandDot::IslandDotState state) {
    return int(std::ranges::count_if(island.GetComponentsInChildren<IslandDot>(), [&](const IslandDot *dot) {
        return dot->ButtonID() == level && dot->DotState() == state;
    }));
}

// Level 7 is the second of three buttons, since this island begins at level 6. The view centres on
// it, so the others show their offset from it: 0.1 less in x puts level 6 to the left at -230.4,
// and 0.1 less in y puts level 8 above at 345.6, because the layout's y grows downwards. Turning
// the screen changes the scale of these offsets but not the centring.
TEST_F(IslandTest, TheNextLevelStandsInTheMiddleInBothOrientations) {
    Config().islandDisplayConfig = Config().islandDisplayConfigVertical =
        IslandCanvasLayoutConfig::IslandDisplayConfig();
    ContentLoader::Current().Load<MapLayoutDefinition>("map/islands/windmill-meadow/layout")->levelButtons = {
        {.x = 0.25f, .y = 0.8f}, {.x = 0.35f, .y = 0.8f}, {.x = 0.35f, .y = 0.7f}};
    Player().GetComponent<ILevelProgressionManager>()->Levels()[6].SetStars(2);
    ShowMap(7);

    EXPECT_EQ(Island().DisplayName(), "Windmill Meadow");
    ASSERT_EQ(Island().Buttons().size(), 3);
    EXPECT_THAT(PlaceOf(ButtonOf(7)), IsAt(0, 0));
    EXPECT_THAT(PlaceOf(*Island().Airship()), IsAt(0, 0));
    EXPECT_THAT(PlaceOf(ButtonOf(6)), IsAt(-230.4, 0));
    EXPECT_THAT(PlaceOf(ButtonOf(8)), IsAt(0, 345.6));
    EXPECT_EQ(ButtonOf(6).ButtonState(), ButtonState::Played);
    EXPECT_EQ(ButtonOf(6).NumberOfStars(), 2);
    EXPECT_EQ(ButtonOf(7).ButtonState(), ButtonState::Available);
    EXPECT_EQ(ButtonOf(8).ButtonState(), ButtonState::Locked);
    // These two counts are zero because the dots to the reached level are lit and those to the
    // locked level are not.
    EXPECT_EQ(CountDots(Island(), 7, IslandDot::IslandDotState::Off), 0);
    EXPECT_EQ(CountDots(Island(), 8, IslandDot::IslandDotState::On), 0);

    Turn({1920, 1080});
    EXPECT_THAT(PlaceOf(ButtonOf(6)), IsAt(-162, 0));
}

// The state before the flow matters as much as the one after it: on return from the win the
// airship is still at level 7 and level 8 is still locked. Only running EnterFlow lights the dots,
// moves the airship and opens the next button.
TEST_F(IslandTest, AfterAWinTheAirshipFliesOverTheDotsAndTheViewFollows) {
    using enum IslandDot::IslandDotState;
    ReturnFromWin(7);
    const int dots = CountDots(Island(), 8, Off);
    ASSERT_GT(dots, 1);
    EXPECT_EQ(CountDots(Island(), 8, On), 0);
    EXPECT_EQ(ButtonOf(8).ButtonState(), ButtonState::Locked);
    EXPECT_THAT(PlaceOf(ButtonOf(7)), IsAt(0, 0));
    EXPECT_THAT(PlaceOf(*Island().Airship()), IsAt(0, 0));

    const Routine flow = Manager().StartRoutine(Island().EnterFlow());
    int framesInTheAir = 0;
    std::set<int> litDots;
    // The limit of 600 frames ends the loop if the flow never finishes. Blocked input serves as
    // the sign that the airship is flying, so 0.9 seconds are about 54 blocked frames. The set
    // keeps each distinct number of lit dots.
    for (int frame = 0; frame < 600 && !flow.IsOver(); ++frame) {
        Step();
        framesInTheAir += IsInputBlocked();
        litDots.insert(CountDots(Island(), 8, On));
    }
    EXPECT_NEAR(framesInTheAir / 60.0, 0.9, 0.03);
    // With n dots the possible counts run from 0 to n, so n + 1 distinct values mean that the dots
    // were lit one at a time. Two dots lit in the same frame would leave a gap.
    EXPECT_EQ(litDots.size(), dots + 1);
    Step(20);
    EXPECT_EQ(ButtonOf(7).NumberOfStars(), 1);
    EXPECT_EQ(ButtonOf(8).ButtonState(), ButtonState::Available);
    EXPECT_THAT(PlaceOf(ButtonOf(8)), IsAt(0, 0));
    EXPECT_THAT(PlaceOf(*Island().Airship()), IsAt(0, 0));
}

// With two episodes level 15 is the last one. No flow is started here: the airship must already be
// at its button on return from the win.
TEST_F(IslandTest, TheLastLevelOfAllIsFollowedByNoFlight) {
    Services::Config()->Get<GameConfig>()->SetMaxEpisodes(2);
    ReturnFromWin(15);
    EXPECT_EQ(ButtonOf(15).ButtonState(), ButtonState::Available);
    EXPECT_EQ(Island().Airship()->Position(), ButtonOf(15).Position());
}

// Follows the unlocking of island 2 after the win on level 5. The handler has to be added before
// the return, because the bottom HUD is hidden during it. Each event is stamped with the value of
// now, which the loop below advances.
TEST_F(IslandTest, TheCloudsPartOverANewIsland) {
    using Hud = IslandHudUnlockEvent::IslandCanvasState;
    double now = 0;
    std::map<Hud, double> hudAt;
    Services::Event()->AddEventHandler<IslandHudUnlockEvent>(
        [&](IslandHudUnlockEvent &event) { hudAt[event.PlayState] = now; });
    ReturnFromWin(5, true);
    ASSERT_EQ(Island().Id(), 2);
    EXPECT_TRUE(hudAt.contains(Hud::HideBottomHud));
    EXPECT_EQ(Island().Airship()->Position(), Island().GetComponentInChildren<IslandLandingPad>()->Position());

    const ClipPlayer &cover = *Island().GetTransform()->Find("Cover")->GetComponent<ClipPlayer>();
    std::vector<double> parting;
    // The clock moves on before each step, so that events raised within a frame get that frame's
    // time. Ten seconds is only a limit; the flow itself should end at about 4.5.
    for (const Routine flow = Manager().StartRoutine(Island().UnlockFlow()); now < 10 && !flow.IsOver();) {
        now += 1.0 / 60;
        Step();
        if (cover.IsPlaying("Parting"))
            parting.push_back(now);
    }
    ASSERT_FALSE(parting.empty());
    // The clouds part from 1.0 to 2.5 seconds, and the HUD returns at 3.4, before the flow ends. A
    // tolerance of 0.06 allows for a little over three frames. An event that never came would read
    // as 0 and fail.
    EXPECT_NEAR(parting.front(), 1.0, 0.06);
    EXPECT_NEAR(parting.back(), 2.5, 0.06);
    EXPECT_NEAR(hudAt[Hud::TransInBottomHud], 3.4, 0.06);
    EXPECT_NEAR(now, 4.5, 0.06);
    EXPECT_THAT(PlaceOf(*Island().Airship()), IsAt(0, 0));

    // Entering is a separate flow that follows the unlocking. It takes the airship from the
    // landing pad to the first button of the island, level 6.
    Manager().StartRoutine(Island().EnterFlow());
    Step(240);
    EXPECT_EQ(Island().Airship()->Position(), ButtonOf(6).Position());
}

TEST_F(IslandTest, TheViewPansToAButtonAndFollowsAnObjectOnItsPath) {
    ShowMap(7);
    // Pips are counted from 0 within the island. This one has ten, for levels 6 to 15, so 10 is
    // one past the end. A speed of 0 could never arrive, so those requests yield no routine
    // either.
    EXPECT_FALSE(Island().IslandPanToLevelPip(10, 1));
    EXPECT_FALSE(Island().IslandPanToLevelPipSpeed(0, 0));
    EXPECT_FALSE(Island().IslandPanToAirshipSpeed(0));

    const float distance = Math::Distance(ButtonOf(7).Position(), ButtonOf(10).Position());
    // Pip 4 is level 10, as 6 + 4 = 10. At a speed of twice the distance per second the pan takes
    // half a second, whatever the layout.
    EXPECT_NEAR(SecondsOf(Island().IslandPanToLevelPipSpeed(4, distance * 2)), 0.5, 0.03);
    EXPECT_THAT(PlaceOf(ButtonOf(10)), IsAt(0, 0));

    const IslandDefault::Path path{&ButtonOf(7), &ButtonOf(8), &ButtonOf(9)};
    SecondsOf(Island().TweenObjectOnPath(Island().Airship(), path, true, TimeSpan::FromSeconds(1)));
    // Compares the airship with button 9 and not with the middle, so the check holds wherever the
    // view has ended up.
    EXPECT_THAT(PlaceOf(*Island().Airship()) - PlaceOf(ButtonOf(9)), IsAt(0, 0));
    EXPECT_EQ(Island().IslandScale(), Island().maxIslandScale());
    EXPECT_FALSE(IsInputBlocked());

    EXPECT_NEAR(SecondsOf(Island().LandAirshipOnObject(&ButtonOf(12))), 1.2, 0.1);
    EXPECT_EQ(Island().Airship()->Position(), ButtonOf(12).Position());
}

// With islandForceFrameAll the view must stay on the island as a whole, where it would otherwise
// centre on a button. This is checked after each step that could move the view: unlocking,
// entering and turning the screen.
TEST_F(IslandTest, TheConfigurationCanKeepTheWholeIslandInView) {
    Config().islandForceFrameAll = true;
    const auto expectWhole = [] {
        EXPECT_FLOAT_EQ(Island().IslandScale(), Island().CalculateFramedIslandScale());
        EXPECT_THAT(PlaceOf(Island()), IsAt(0, 0));
    };
    ReturnFromWin(5, true);
    SecondsOf(Island().UnlockFlow());
    expectWhole();
    SecondsOf(Island().EnterFlow());
    expectWhole();
    Turn({1920, 1080});
    expectWhole();
}

// Repeats the win on level 7 with levelButtonABTest set before the map is shown, and expects the
// same star and the same newly opened level.
TEST_F(IslandTest, TheOtherLookOfTheButtonsGetsThroughAWin) {
    Config().levelButtonABTest = true;
    ReturnFromWin(7);
    SecondsOf(Island().EnterFlow());
    EXPECT_EQ(ButtonOf(7).NumberOfStars(), 1);
    EXPECT_EQ(ButtonOf(8).ButtonState(), ButtonState::Available);
}

// Starts each test with level 7 in the middle of the screen and 60 frames gone by, so that a touch
// at the middle lands on that button.
class IslandInputTest : public IslandTest {
protected:
    IslandInputTest() {
        ShowMap(7);
        Step(60);
    }
    static Vector2 Middle() { return Vector2(Screen::Size()) / 2; }
    // Posts one touch event per frame: began, moved halfway, moved all the way, ended. For {100,
    // -60} the offsets are (0, 0), (50, -30), (100, -60) and (100, -60) again. A way of {0, 0}
    // makes a tap.
    void DragFromMiddle(const Vector2 &way) {
        for (const auto &[phase, part] : {std::pair(TouchPhase::Began, 0.f),
                                          {TouchPhase::Moved, 0.5f},
                                          {TouchPhase::Moved, 1.f},
                                          {TouchPhase::Ended, 1.f}}) {
            Input::PostTouch(phase, Middle() + way * part);
            Step();
        }
    }
    void TurnWheel(float notches) {
        Input::PostScroll({0, notches});
        Step(2);
    }
};

TEST_F(IslandInputTest, ADragFromAButtonMovesTheMapWithThePointerAndItDriftsBack) {
    int clicks = 0;
    Services::Event()->AddEventHandler<LevelButtonClicked>([&] { ++clicks; });
    for (const Vector2Int size : {Vector2Int(1080, 1920), {1280, 720}}) {
        Turn(size);
        DragFromMiddle({100, -60});
        // After 170 frames the map must still be where the pointer left it, and 80 frames later it
        // must be back. Changing the delay or the speed of the return means changing both numbers.
        Step(170);
        EXPECT_THAT(PlaceOf(ButtonOf(7)), IsAt(100, -60));
        Step(80);
        EXPECT_THAT(PlaceOf(ButtonOf(7)), IsAt(0, 0));
    }
    EXPECT_EQ(clicks, 0);
    // The counterpart of the drags above: a press at the same spot that doesn't move does count as
    // a click.
    DragFromMiddle({0, 0});
    EXPECT_EQ(clicks, 1);
}

TEST_F(IslandInputTest, WheelAndPinchZoomWithinTheLimits) {
    TurnWheel(-1);
    // One notch outwards divides the scale by 1.1, so 0.12 becomes about 0.109. Thirty notches the
    // other way would go far past the limit and must stop exactly at it.
    EXPECT_FLOAT_EQ(Island().IslandScale(), 0.12f / 1.1f);
    TurnWheel(30);
    EXPECT_EQ(Island().IslandScale(), Island().maxIslandScale());

    Input::SetMultiTouchEnabled(true);
    Input::PostTouch(TouchPhase::Began, Middle(), 0);
    Input::PostTouch(TouchPhase::Began, Middle() + Vector2(260, 0), 1);
    Step(3);
    // The fingers come closer by 60, from 260 to 200 apart, and each unit takes 0.0002 off the
    // scale, 0.012 in all. Starting from the maximum gives a known scale to subtract from.
    Input::PostTouch(TouchPhase::Moved, Middle() + Vector2(200, 0), 1);
    Step(2);
    EXPECT_FLOAT_EQ(Island().IslandScale(), Island().maxIslandScale() - 60 * 0.0002f);
}

TEST_F(IslandInputTest, ItStandsStillUnderABlockadeAndBehindTheBoard) {
    // Compares the whole matrix, so a change of place or of scale would show. The 300 frames are
    // longer than the map needs to drift back after a drag, so a late movement is caught too.
    const auto expectStill = [this] {
        const Matrix4x4 before = Island().GetTransform()->LocalToWorld();
        DragFromMiddle({100, 0});
        TurnWheel(-1);
        Step(300);
        EXPECT_EQ(Island().GetTransform()->LocalToWorld(), before);
    };
    {
        Norvex::BlockadeToken token(nullptr, int(Norvex::BlockadeType::Input));
        Services::Blockade()->Add(token);
        expectStill();
    }
    // Drags the island away, and waits until it has begun to return to the airship.
    DragFromMiddle({100, 0});
    // The return begins after more than 170 frames and is over by 250, so at 190 it is under way.
    // Entering a level must stop it, or the island would go on moving behind the board.
    Step(190);
    EnterLevel();
    EXPECT_TRUE(Island().Buttons().empty());
    EXPECT_FLOAT_EQ(Island().IslandScale(), 0.1f);
    expectStill();
}

// A map view that remembers the level it was set up for and counts its effects, so the test can
// tell the copies on the island apart.
struct RoadMarker : Norvex::View, IMapProgressView {
    void Initialize(int32_t at, Norvex::IComponentHolder &) override { level = at; }
    void PlayProgressionEffects() override { ++effects; }
    static void Describe(TypeDescription<RoadMarker> type) { type.Base<View>(); }
    int32_t level = 0, effects = 0;
};
DESCRIBED_TYPE(RoadMarker, "Tests.RoadMarker")

TEST_F(IslandTest, EventsAndPetsMarkTheirButtons) {
    // Agrees to levels 9 and 12, both on the island of levels 6 to 15. This shows whether just the
    // next place or each of them is marked.
    struct Hunt : FakeEventModel, IOnMapProgression {
        bool CanShowForLevel(int32_t level, bool) const override { return level == 9 || level == 12; }
        FAKE_PROPERTY(bool, ShowAllIcons)
        FAKE_PROPERTY(Norvex::View *, MapView)
    };
    const auto events = std::make_shared<FakeEventModelManager>();
    // One pet unlocks at level 10, on this island, and the other at 55, far beyond it. The box
    // marks the next unlock, so it stands at button 10 now and has no place here once the first
    // pet is unlocked.
    const DesignedPets pets(data,
                            "{avatars: ['#near', '#far'], nextUnlockMapView: '#Box', "
                            "'#near': {type: 'PetDefinition', storageId: 'near', unlockLevel: 10}, "
                            "'#far': {type: 'PetDefinition', storageId: 'far', unlockLevel: 55}, "
                            "'#Box': {type: 'Template', object: {name: 'Box', components: {'Norvex.View': {}}}}}");
    Services::Container().BindInstance<Norvex::IEventModelManager>(events);
    Hunt &hunt = events->Add<Hunt>("hunt");
    hunt.theMapView = SceneObject::New("Chest")->AddComponent<RoadMarker>();
    const auto markerAt = [](int32_t level) {
        return Island().FindButtonObject<RoadMarker>([=](const RoadMarker &marker) { return marker.level == level; });
    };

    ReturnFromWin(7);
    Manager().StartRoutine(Island().EnterFlow());
    Step(240);
    ASSERT_TRUE(markerAt(9));
    EXPECT_EQ(PlaceOf(*markerAt(9)), PlaceOf(ButtonOf(9)));
    EXPECT_EQ(markerAt(9)->effects, 1);
    EXPECT_FALSE(markerAt(12));
    EXPECT_EQ(PlaceOf(*Island().GetTransform()->Find("Box(Clone)")), PlaceOf(ButtonOf(10)));

    // With ShowAllIcons the refresh adds the marker at 12 to the one at 9. The hierarchy is
    // examined a frame after the changes.
    hunt.theShowAllIcons = true;
    Services::Event()->Dispatch<MapProgressionRefresh>();
    pets.Unlocks().UnlockPet(10);
    EXPECT_EQ(pets.Unlocked(), "near");
    Step();
    EXPECT_EQ(Island().GetComponentsInChildren<RoadMarker>().size(), 2);
    EXPECT_FALSE(Island().GetTransform()->Find("Box(Clone)"));
}

TEST_F(IslandTest, TheCatalogueListsTheIslandsUpToTheLastEpisode) {
    const IslandDictionary &catalogue = *Manager().IslandDictionary();
    Services::Config()->Get<GameConfig>()->SetMaxEpisodes(3);
    EXPECT_EQ(catalogue.GetIslandHeaders(WorldType::DEFAULT).size(), 3);
    EXPECT_EQ(catalogue.GetIslandHeaders(WorldType::RAINBOW_RUN).size(), 1);
    // The limit of three episodes shortens the list but not the lookup of a single island, so 8 is
    // still found.
    ASSERT_TRUE(catalogue.GetIslandHeader(WorldType::DEFAULT, 8));
    EXPECT_FALSE(catalogue.GetIslandHeader(WorldType::DEFAULT, 999));
}

TEST_F(IslandTest, TheFactoryUsesObjectsAgainAndRefusesWhatItCannotMake) {
    ContentLoader::Current().Mount("kinds",
                                   {{"Button.json", R"({"type": "IslandObjectFactoryDefinition", "templateType": 10})"},
                                    {"Dot.json", R"({"type": "IslandObjectFactoryDefinition", "templateType": 11})"}});
    const auto kind = [](const char *name) {
        return ContentLoader::Current().Load<IslandObjectFactoryDefinition>(name);
    };
    const auto button = ContentLoader::Current().Load<Template>("map/objects/LevelButton");
    // Type 10 gets a real button to copy, while type 11 gets a bare object without the component
    // of a dot, so that making a dot fails.
    IslandFactory factory(nullptr, std::vector{kind("kinds/Button"), kind("kinds/Dot")},
                          {{10, button->Root()}, {11, SceneObject::New("Nothing")}});

    IslandObject *first = factory.Create(std::make_shared<IslandLevelButtonData>());
    ASSERT_TRUE(first);
    factory.ReleaseToPool(*first);
    // The same address shows that the released object was taken from the pool and not made anew.
    EXPECT_EQ(factory.Create(std::make_shared<IslandLevelButtonData>()), first);

    EXPECT_FALSE(factory.Create(nullptr));
    EXPECT_FALSE(factory.Create(std::make_shared<IslandCloudData>()));
    EXPECT_FALSE(factory.Create(std::make_shared<IslandDotData>()));
    using testing::HasSubstr;
    // The errors come in the order of the three calls: no data at all, a kind without a
    // definition, and a prototype that lacks its component.
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("from null"), HasSubstr("IslandFactory could not locate"),
                                                   HasSubstr("does not contain a component")));
}

}

}

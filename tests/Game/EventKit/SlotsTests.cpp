/*
 * Checks how slots in the UI are filled with the objects of live events: which events get in, when
 * their objects arrive and when they leave. The tests put fake events into the shared
 * FakeEventModelManager, give them a supplier component that ties a template to a location, and
 * build slots from JSON for that location. The slots reach the events through the services bound
 * in the fixture's constructor, so a test changes a fake, a fact or the screen orientation and
 * then steps frames. Objects are loaded over several steps, so results are read after Step or
 * through Shown.
 */
#include "Engine/ScreensFixture.h"
#include "Game/KeysAsTexts.h"
#include "Game/LiveEvents/TreasureHunt/FakeTreasureHunts.h"

#include "Game/EventKit/Components/EventBindableObjectComponent.h"
#include "Game/EventKit/Level/DesperateBuyPopupsBannerManager.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/HudEvents.h"
#include "Game/LiveEvents/HoneyWords/IHintWordsQuestModel.h"
#include "Game/LiveEvents/SuperRainbow/ISuperRainbowCakeQuestModel.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/Utilities/Priority.h"
#include "Hostside/Text/Label.h"

#include <gmock/gmock.h>

namespace Tarrowby {
namespace {

using testing::ElementsAre;

// An event whose rank a test sets through thePriority. The lower number is the more important one:
// with room for two, 1 and 3 are shown and 5 is not.
struct RankedEvent : FakeEventModel, Target, Norvex::IPriority {
    FAKE_PROPERTY(int32_t, Priority)
    FAKE_PROPERTY(int32_t, MapBadgePriority)
    FAKE_PROPERTY(int32_t, PopupPriority)
    FAKE_PROPERTY(int32_t, WelcomeScreenPriority)
};
struct WordsInSlot : FakeEventModel, IHintWordsQuestModel, Target {
    // Ignores its argument, so theBonusActivated is the one switch for the bonus, whatever level
    // is asked about.
    bool BonusAppliesToCurrentLevel(bool) const override { return BonusActivated(); }
    FAKE_PROPERTY(Norvex::PlayerFacingStates, CurrentState)
    FAKE_PROPERTY(bool, IsTaskTerminated)
    FAKE_PROPERTY(bool, OnlyProgressOnFirstWin)
    FAKE_PROPERTY(bool, CanActivateBonus)
    FAKE_PROPERTY(bool, BonusAvailable)
    FAKE_PROPERTY(bool, BonusActivated)
    FAKE_PROPERTY(bool, BonusDBBannerEnabled)
    FAKE_PROPERTY(bool, HasLastChance)
    bool CanMakeProgressOnLevelWin() const override { return false; }
};
struct PortalInSlot : FakeEventModel, ISuperRainbowCakeQuestModel, Target {
    FAKE_PROPERTY(bool, IsPortalActive)
    FAKE_PROPERTY(bool, IsPortalActiveWorldAgnostic)
    FAKE_PROPERTY(bool, WillLoseProgressOnLoss)
    bool CanShowFtueOnPreLevelPopup() override { return false; }
    bool CanShowPortalCloseOnMapEntry() override { return false; }
    bool CanShowUnlockOnMapEntry() override { return false; }
    void TryTrackExpiration() override { ++expirations; }
    // Counts the calls of TryTrackExpiration, which lets a test tell a single report from one in
    // every frame.
    int expirations = 0;
};

class SlotsTest : public Norvex::ScreensTest {
protected:
    SlotsTest() {
        // The member initializer of events has already run here, although it stands at the end of
        // the class.
        services.BindInstance<Norvex::IEventModelManager>(events);
        services.Bind<Norvex::SecondTicker>();
        // NonLazy has ResolveRoots build the screen manager at once instead of at its first use.
        services.Bind<Norvex::IScreenManager, Norvex::ScreenManager>().NonLazy();
        services.ResolveRoots();
    }

    // Builds a slot of the given manager type. The fields are pasted behind a comma, so they must
    // be at least one JSON member, without a comma at the end. The slot is returned unbound: a
    // test calls Bind itself, unless the manager type fills itself. Without a "location" the slot
    // takes the events of PRE_LEVEL_BADGE.
    ModelBindableObjectManager &Slot(const std::string &fields,
                                     const std::string &type = "ModelBindableObjectManager") {
        // The counter gives each slot an asset name of its own, as a test may build several. Plain
        // lies beside the container, not in it, so hiding the container does not hide Plain.
        const auto *model = Load<SceneObject>("slot" + std::to_string(++slots), R"({"type": "Template", "object": {
            "components": {")" + type + R"(": {"container": "Objects", )" + fields + R"(}},
            "children": [{"name": "Objects"}, {"name": "Plain", "components": {"BasicModelBindableObject": {}}}]}})");
        return *Instantiate(model)->GetComponent<ModelBindableObjectManager>();
    }

    // Gives the event a component that offers the template named like the event at one location.
    // The template must be written under the event's id, and the component must be told its model,
    // as it is loaded from data that knows nothing of the fake.
    void Supply(FakeEventModel &event, const std::string &type, const std::string &location) {
        event.components.push_back(CopyOf(*Load<DataAsset>(
            event.Id() + "Supplier", R"({"type": ")" + type + R"(", "objectData": [{"ObjectWeakRef": ")" + event.Id() +
                                         R"(", "Locations": [")" + location + R"("]}]})")));
        event.GetComponent<Norvex::IEventModelHolder>()->SetEventModel(&event);
    }

    // Writes the template and adds the event that offers it. Shown reports first letters, so the
    // ids within a test should begin with different letters, and none with the P of Plain.
    RankedEvent &AddEvent(const std::string &id, int32_t priority, const std::string &location = "PRE_LEVEL_BADGE") {
        Write(id, R"({"type": "Template", "object": {"name": ")" + id +
                      R"(", "components": {"BasicModelBindableObject": {}}}})");
        RankedEvent &event = events->Add<RankedEvent>(id);
        event.thePriority = priority;
        Supply(event, "EventBindableObjectComponent", location);
        return event;
    }

    // Waits for pending loads, and then returns the first letters of the shown objects in alphabetical order.
    std::vector<char> Shown(const ModelBindableObjectManager &slot) {
        Step(5);
        std::vector<char> letters;
        // The search covers the whole slot, so the default object is found as well as those in the
        // container. Objects that are kept but hidden do not appear.
        for (const auto *object : slot.GetComponentsInChildren<ModelBindableObjectManager::BindableObject>())
            letters.push_back(object->Name()[0]);
        std::ranges::sort(letters);
        return letters;
    }

    std::shared_ptr<FakeEventModelManager> events = std::make_shared<FakeEventModelManager>();
    int slots = 0;
};

TEST_F(SlotsTest, TheMostImportantEventsAreShownAndTheirObjectsKept) {
    // There is room for two of the three events that follow. Plain fills the slot while there are
    // none and gives way when the first ones come.
    ModelBindableObjectManager &slot = Slot(R"("activeObjectLimit": 2, "defaultBindableObject": "Plain")");
    slot.Bind();
    EXPECT_THAT(Shown(slot), ElementsAre('P'));

    AddEvent("a", 5);
    RankedEvent &first = AddEvent("b", 1);
    AddEvent("c", 3);
    // A request for another location must leave this slot as it is, even though three events are
    // now waiting.
    ModelBindableObjectManager::RequestUpdateLayout(BindableObjectLocation::DB_BANNER);
    EXPECT_THAT(Shown(slot), ElementsAre('P'));
    // Two updates in a row, before the loads of the first can have ended, must still bring each
    // event once.
    slot.RefreshObjectLayout();
    ModelBindableObjectManager::RequestUpdateLayout(BindableObjectLocation::PRE_LEVEL_BADGE);
    EXPECT_THAT(Shown(slot), ElementsAre('b', 'c'));

    first.theIsActive = false;
    // The request comes from a shown object this time, not from the slot. With b inactive, a moves
    // up into the free place.
    slot.GetComponentInChildren<ModelBindableObjectManager::BindableObject>()->RequestLayoutUpdate();
    EXPECT_THAT(Shown(slot), ElementsAre('a', 'c'));
    first.theIsActive = true;
    slot.RefreshObjectLayout();
    EXPECT_THAT(Shown(slot), ElementsAre('b', 'c'));
    EXPECT_EQ(slot.ActiveObjectCount(), 2);
    // The container holds a, b and c, though two are shown. A fourth child would mean that b was
    // made again on its return, and only two that a was thrown away.
    EXPECT_EQ(slot.GetTransform()->Children()[0]->Children().size(), 3u);
}

TEST_F(SlotsTest, NothingComesAfterTheSlotWasHidden) {
    AddEvent("a", 1);
    ModelBindableObjectManager &slot = Slot(R"("hideContainerWhenDone": true)");
    slot.Bind();
    // Unbind follows while the object of a is still being loaded, so the late result must be
    // dropped.
    slot.Unbind();
    // The P is the Plain from the template itself. This slot names no default object, so nothing
    // has hidden it.
    EXPECT_THAT(Shown(slot), ElementsAre('P'));
    EXPECT_FALSE(slot.GetTransform()->Children()[0]->Host()->IsActiveSelf());
}

TEST_F(SlotsTest, OnlyTheSlotThatFitsTheScreenIsFilled) {
    AddEvent("a", 1);
    ModelBindableObjectManager &upright = Slot(R"("isPortrait": true)", "ScreenOrientedModelBindableObjectManager");
    ModelBindableObjectManager &wide = Slot(R"("isPortrait": false)", "ScreenOrientedModelBindableObjectManager");
    // Both slots stay alive through both turns. The second turn therefore also checks that the
    // upright slot is emptied, not just that the wide one is filled.
    for (const bool isPortrait : {true, false}) {
        Norvex::ServiceRef<Norvex::IScreenManager>()->ForceScreenOrientation(
            isPortrait ? ScreenOrientation::Portrait : ScreenOrientation::LandscapeLeft, true);
        Step(5);
        EXPECT_EQ(upright.ActiveObjectCount(), isPortrait ? 1 : 0);
        EXPECT_EQ(wide.ActiveObjectCount(), isPortrait ? 0 : 1);
    }
}

TEST_F(SlotsTest, EventsHaveTheOutOfMovesBannerWhileMovesAreForSale) {
    AddEvent("a", 3, "DB_BANNER");
    AddEvent("b", 1, "DB_BANNER");
    // Slot returns the base type, but SetupPopupStateOfBanner belongs to the derived manager. A
    // cast to a reference throws if the template made another type.
    auto &banners = dynamic_cast<DesperateBuyPopupsBannerManager &>(
        Slot(R"("location": "DB_BANNER", "activeObjectLimit": 1, "defaultBindableObject": "Plain")",
             "DesperateBuyPopupsBannerManager"));
    banners.Bind();
    using enum DesperateBuyPopupState;
    std::string shown;
    // AreYouSure comes twice, so that the banner must also return after LossAversion has taken it
    // away.
    for (const DesperateBuyPopupState state : {OutOfMoves, AreYouSure, LossAversion, AreYouSure, OutOfMoves_FTUE}) {
        banners.SetupPopupStateOfBanner(state);
        const std::vector<char> letters = Shown(banners);
        shown += std::string(letters.begin(), letters.end()) + " ";
    }
    // One group for each state: b for the first two, nothing at all for LossAversion, b again, and
    // Plain for OutOfMoves_FTUE. The event a never shows, as the limit is 1 and b ranks higher.
    EXPECT_EQ(shown, "b b  b P ");
}

TEST_F(SlotsTest, TimersWaitUntilTheLevelTheBoostersAndThePetAreThere) {
    const std::vector<Action> arrivals{
        [] { Norvex::Services::Event()->Dispatch<MatchGame::LevelLoadComplete>(); },
        [] { Norvex::Services::Event()->Dispatch<PreGameBoostersFlowComplete>(); },
        [] { Norvex::Services::Event()->Dispatch<GameboardUIAvatarEntranceComplete>(); }};
    AddEvent("a", 1, "LEVEL_CANVAS_PORTRAIT_EVENT_IN_LEVEL_TIMER");
    const ModelBindableObjectManager &timers = Slot(
        R"("location": "LEVEL_CANVAS_PORTRAIT_EVENT_IN_LEVEL_TIMER", "isPortrait": true)", "EventInLevelTimerManager");
    // Must start sorted, because next_permutation reports the end once it wraps round to the
    // sorted order. That gives all 6 orders of the three arrivals.
    std::vector<size_t> order{0, 1, 2};
    do {
        for (const size_t arrival : order) {
            // Checked before each arrival, so neither one nor two of them are enough. In later
            // rounds the first check also proves that quitting the level has emptied the slot.
            EXPECT_EQ(timers.ActiveObjectCount(), 0);
            arrivals[arrival]();
            Step(2);
        }
        EXPECT_EQ(timers.ActiveObjectCount(), 1);
        Norvex::Services::Event()->Dispatch<MatchGame::LevelQuitEvent>();
        // Turning the screen away and back makes the slot look at its orientation again. That
        // alone must not bring the timer back after the level was quit; all three arrivals are
        // needed anew.
        Norvex::ServiceRef<Norvex::IScreenManager>()->ForceScreenOrientation(ScreenOrientation::LandscapeLeft, true);
        Norvex::ServiceRef<Norvex::IScreenManager>()->ForceScreenOrientation(ScreenOrientation::Portrait, true);
        Step(2);
    } while (std::ranges::next_permutation(order).found);
}

TEST_F(SlotsTest, ThePlayButtonsIconsGoByThemselvesWhenTheirTimeIsOver) {
    Write("words", R"({"type": "Template", "object": {"components": {"HintWordsBonusIcon": {}}}})");
    Write("portal", R"({"type": "Template", "object": {"components": {"RenderToSprite": {},
        "SuperRainbowCakeButtonPortalVfx": {"renderToSprite": "."}}}})");
    WordsInSlot &words = events->Add<WordsInSlot>("words");
    Supply(words, "HintWordsBindableAssetsComponent", "PLAY_BUTTON_ICON");
    PortalInSlot &portal = events->Add<PortalInSlot>("portal");
    Supply(portal, "EventBindableObjectComponent", "PLAY_BUTTON_ICON");
    ModelBindableObjectManager &slot = Slot(R"("location": "PLAY_BUTTON_ICON")");

    words.theBonusActivated = true;
    slot.Bind();
    Step(130);
    EXPECT_EQ(slot.ActiveObjectCount(), 2);
    // Nobody refreshes the slot from here on. The icon has to notice the change itself and ask to
    // be taken out, while the portal's icon stays.
    words.theBonusActivated = false;
    Step(130);
    EXPECT_EQ(slot.ActiveObjectCount(), 1);
    portal.theTimeLeft = 0;
    portal.theIsActive = false;
    Step(200);
    EXPECT_EQ(slot.ActiveObjectCount(), 0);
    // The icon lives on for some frames after its time is over, yet the expiration may be tracked
    // just once.
    EXPECT_EQ(portal.expirations, 1);
}

TEST_F(SlotsTest, TheChestHuntOffersItsTimerNearItsGoal) {
    FakeTreasureHunt &hunt = events->Add<FakeTreasureHunt>("hunt");
    Supply(hunt, "TreasureHuntV2BindableAssetsComponent", "LEVEL_CANVAS_PORTRAIT_EVENT_IN_LEVEL_TIMER");
    ModelBindableObjectManager &slot = Slot(R"("location": "LEVEL_CANVAS_PORTRAIT_EVENT_IN_LEVEL_TIMER")");
    // Facts that are added to a hunt which otherwise qualifies. A maximum of levels that is not
    // set reads as 0 and means no limit, so 9 levels left are fine. A maximum of 3 includes 3 and
    // shuts out 4, and task index 1 is below the minimum tier 2.
    const std::pair<std::string, bool> cases[] = {
        {"LevelsLeft=9", true},
        {"InLevelTimerMaxLevelsLeft=3 LevelsLeft=3", true},
        {"InLevelTimerMaxLevelsLeft=3 LevelsLeft=4", false},
        {"InLevelTimerMinTier=2 CurrentTaskIndex=1", false},
        {"IsGoalCompletable=0", false},
        {"EventWasStarted=0", false},
    };
    for (const auto &[facts, isOffered] : cases) {
        // The facts of the case stand last, so that IsGoalCompletable=0 overrides the plain
        // IsGoalCompletable before it.
        Facts::Are("EventWasStarted InLevelTimerEnabled IsGoalCompletable " + facts);
        EXPECT_EQ(slot.GetSortedActiveModels().size(), isOffered ? 1u : 0u) << facts;
    }
}

TEST_F(SlotsTest, TheChestHuntsTimerComesWhenTimeIsShortAndGoesWhenItIsOver) {
    services.BindInstance<Norvex::ITranslationService>(std::make_shared<KeysAsTexts>());
    Write("chests", R"({"type": "TreasureHuntV2SharedAssets"})");
    // A "." refers to the object that the component itself is on, so the Image and the Animator
    // must be on the same object as the timer.
    Write("hunt", R"({"type": "Template", "object": {"components": {"Image": {}, "Animator": {},
        "TreasureHuntV2InLevelTimer": {"timerText": "Text", "tooltip": "Tip", "animator": ".", "chestImage": ".", "sharedAssets": "chests"}},
        "children": [{"name": "Text", "components": {"Label": {}}},
                     {"name": "Tip", "active": false, "components": {"Label": {}, "GenericRewardTooltip": {"title": "."}}}]}})");
    Supply(events->Add<FakeTreasureHunt>("hunt"), "TreasureHuntV2BindableAssetsComponent",
           "LEVEL_CANVAS_PORTRAIT_EVENT_IN_LEVEL_TIMER");
    std::string told;
    Norvex::Services::Event()->AddEventHandler<EventInLevelTimerShownEvent>([&] { told += "in "; });
    Norvex::Services::Event()->AddEventHandler<EventInLevelTimerRemovedEvent>([&] { told += "out "; });

    // The window is 3500 ms longer than the maximum at which the timer may show. Nothing may be
    // told in the first 170 steps, and the timer must come within the next 20.
    Facts::Are("EventWasStarted InLevelTimerEnabled IsGoalCompletable InLevelTimerMaxTimeLeftMs=60000 "
               "GoalWindowTimeLeft=63500");
    Slot(R"("location": "LEVEL_CANVAS_PORTRAIT_EVENT_IN_LEVEL_TIMER")").Bind();
    Step(170);
    EXPECT_EQ(told, "");
    Step(20);
    EXPECT_EQ(told, "in ");
    Facts::Of("GoalWindowTimeLeft") = 0;
    Step(200);
    EXPECT_EQ(told, "in out ");
    // The labels have no font here, which is logged as an error. Errors of that kind are accepted
    // and any other fails the test.
    EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("There is no Font")));
}

}
}

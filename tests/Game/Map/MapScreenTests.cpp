/*
 * Checks the map screen as a whole: turning pages, the buttons and counters of the HUD, the store,
 * the daily tab and the social panel. The main fixture loads the screen once, moves to the
 * player's island and waits until input is free, and the tests then act through events, popups or
 * the controls themselves. Many steps between an action and its check are there because the screen
 * catches up over several frames. The tests at the end build single pieces from short JSON
 * descriptions, without the map around them.
 */
#include "Engine/UI/PieceFixture.h"
#include "Game/Campaigns/ICRMv3Manager.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Daily/DailyPage.h"
#include "Game/Daily/DailyRewardConfig.h"
#include "Game/EventKit/SlotFiller.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/PlayerEvents.h"
#include "Game/Events/SocialPanelEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/GameFixture.h"
#include "Game/Map/Panel/IslandProgressObject.h"
#include "Game/Map/Panel/SocialPanel.h"
#include "Game/Map/Screen/IslandCanvasViewV2.h"
#include "Game/Map/Screen/IslandPagination.h"
#include "Game/Map/Screen/MapHudButtons.h"
#include "Game/Map/Screen/MapHudNavigation.h"
#include "Game/Map/Worlds/IslandManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Levels.h"
#include "Game/Player/Records/DailyRecords.h"
#include "Game/Store/StoreContext.h"
#include "Game/Store/StorePage.h"
#include "Game/Teams/Guides/TeamsFTUEUiController.h"
#include "Game/Teams/TeamsFTUEPopup.h"
#include "Game/UI/Controls/ButtonStateManager.h"
#include "Game/UI/Layout/PortraitInLandscapeCanvases.h"
#include "Game/UnlimitedBoosters/UnlimitedBoostersButton.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Rewards/UnifiedRewardPopupConfig.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Layout/ScreenManager.h"

#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Hostside/Canvas/EventSystem.h"

namespace Tarrowby {
namespace {

using Norvex::ServiceRef;
using Norvex::Services;

// The map, for a player on the third island.
struct MapScreenTest : GameTest {
    MapScreenTest() {
        Player().SetUnlockedLevel(18);
        ShowMap();
    }
    // Can be called again within a test to enter the map anew: the root view is loaded only if
    // there is none yet, while the change to the player's island is made each time.
    void ShowMap() {
        const auto config = std::make_shared<Norvex::CanvasViewConfig>();
        config->type = CanvasViewType::ISLAND_CANVAS_V2;
        config->useOverlay = false;
        if (!IslandPagination::Find())
            ServiceRef<Norvex::IUserInterfaceService>()->LoadRootCanvasView(config);
        Step(10);
        ServiceRef<IslandManager>()->TransitionToIsland(WorldType::DEFAULT);
        Settle();
    }
    // Waits until nothing blocks the input, at most 6000 frames, so that a blockade that is never
    // lifted fails the test and doesn't hang it. The 45 frames after that give closing animations
    // time to end.
    void Settle() {
        for (int frame = 0; frame < 6000 && Services::Blockade()->IsBlocked(Norvex::BlockadeType::Input); ++frame)
            Step();
        Step(45);
    }

    IslandPagination &Pagination() { return *IslandPagination::Find(); }
    int32_t ShownIsland() { return ServiceRef<IslandManager>()->CurrentIsland()->Id(); }
    // Looks among inactive objects as well, so a page that is out of view is found too.
    template <typename T>
    T &OnScreen() {
        return *Ref<T>(Pagination().GetComponentInChildren<T>(true));
    }
    template <typename T>
    static T &Below(const Component &owner, std::string_view path) {
        const Ref<Transform> part = owner.GetTransform()->Find(path);
        return *Ref<T>(part->GetComponent<T>());
    }
    ICurrency &Currency(std::string_view key) { return *Player().GetComponent<Inventory>()->GetCurrency(key); }
    // Starts a timed event of the given length in seconds. The tests use it for rewards that last
    // a while, such as unlimited lives.
    void GiveTime(std::string id, int64_t seconds) {
        ServiceRef<Norvex::ITimeboxService>()->AddEvent({.Id = std::move(id), .Duration = seconds});
    }
};

TEST_F(MapScreenTest, AChosenPageStaysUntilTheMapIsEnteredAgain) {
    Pagination().LoadPrevious();
    // Has no effect, since the first change of islands still blocks the input.
    Pagination().LoadPrevious();
    Settle();
    EXPECT_EQ(ShownIsland(), 2);

    // There is no page 0, so the second request leaves the player on page 1.
    for (const auto &[asked, shown] : {std::pair(1, 1), {0, 1}}) {
        RequestJumpToEpisode jump;
        jump.episodeId = asked;
        Services::Event()->Dispatch(jump);
        Settle();
        EXPECT_EQ(ShownIsland(), shown);
    }
    // Already on the first page, so nothing changes. The page is read at once, without waiting for
    // a change of islands.
    Pagination().LoadPrevious();
    EXPECT_EQ(Pagination().Current(), 1);

    // Entering the map again forgets the chosen page and returns to the island of level 18, the
    // third.
    ShowMap();
    EXPECT_EQ(ShownIsland(), 3);

    Player().SetUnlockedLevel(Player().MaxLevel());
    (*Player().GetComponent<Tarrowby::Levels>())[Player().MaxLevel()].SetScore(100);
    ServiceRef<ILevelProgressionManager>()->SwitchModel(WorldType::RAINBOW_RUN, true, false);
    RequestJumpToEpisode jump;
    jump.episodeId = 3;
    Services::Event()->Dispatch(jump);
    EXPECT_EQ(Pagination().Current(), 1) << "The run has no other page";
}

TEST_F(MapScreenTest, PagesAreLaidOutAsAskedAndTheStoreOpensAtASection) {
    auto &pages = OnScreen<IslandCanvasViewV2PageScrollerManager>();
    // Two of the requests can't be met. The mastery page is left out, which puts home at index 1
    // right after teams, and since daily isn't in the list the first page is shown.
    pages.SetupLayout({"teams", "mastery", "home", "store"}, "daily");
    Step(3);
    EXPECT_TRUE(pages.IsCurrentLocation("teams"));
    EXPECT_EQ(pages.GetPageIndex("home"), 1);

    // Without hearts, and with this feature on, the way to the store leads to the popup for lost
    // lives. Declining it must leave the store out of view.
    Currency("Hearts").SetQuantity(0);
    Services::Config()->Get<WendalSmallFeatureConfig>()->enableOutOfLivesV1 = true;
    pages.NavigateToStore("boosters");
    Answer(CanvasViewType::OUT_OF_LIFE, false);
    EXPECT_FALSE(OnScreen<IslandCanvasViewV2>().IsStorePageInView());

    // The hearts are still at 0, but unlimited lives count as having some, so the same call now
    // reaches the store and passes on the section.
    GiveTime("UnlimitedLives", 600);
    pages.NavigateToStore("boosters");
    EXPECT_TRUE(OnScreen<IslandCanvasViewV2>().IsStorePageInView());
    EXPECT_EQ(OnScreen<IslandCanvasV2StorePage>().StoreContext()->TargetSectionToShow(), "boosters");

    // A new layout without the store must also switch off the store page that was just in view.
    pages.SetupLayout({"mastery"}, "home");
    Step(3);
    EXPECT_FALSE(OnScreen<IslandCanvasV2StorePage>().Host()->IsActiveInHierarchy());
}

TEST_F(MapScreenTest, OnlyAPurchaseTakesTheWholeScreenOutOfReach) {
    const CanvasGroup &group = *Pagination().GetComponent<CanvasGroup>();
    // The second mask has the same bit as the first and the lowest one as well. The group is out
    // of reach for the first mask alone; with the further bit it stays usable. Removing the token
    // must restore both interaction and raycasts.
    for (const auto &[mask, isUsable] : {std::pair(1024, false), {1025, true}}) {
        Norvex::BlockadeToken token(nullptr, mask);
        Services::Blockade()->Add(token);
        EXPECT_EQ(group.IsInteractable(), isUsable) << mask;
        Services::Blockade()->Remove(token);
        EXPECT_TRUE(group.IsInteractable() && group.BlocksRaycasts());
    }
}

TEST_F(MapScreenTest, TheDailyTabRemindsOnceForEachTimeThatSomethingIsDue) {
    const auto config = Services::Config()->Get<DailyRewardConfig>();
    config->BypassClockValidation = config->BypassConnectionValidation = true;
    const auto &calendar = *Player().GetComponent<BiscaneCalendarUserData>();
    // Puts the next claim out of reach, so that only the free continue set in the loop can make
    // something due.
    calendar.SetNextClaimAvailableTimeUtcSeconds(INT64_MAX);
    Player().Sessions().SetTimesDailyPageReminderSeen(0);
    OnScreen<IslandCanvasViewV2PageScrollerManager>().SwitchLayout(2);
    auto &tab = OnScreen<IslandCanvasV2DailyButton>();
    for (int time = 1; time <= 7; ++time) {
        // Going through false first makes each pass a fresh change to due. That change is what
        // counts as a new reminder, not the state itself.
        for (const bool isDue : {false, true}) {
            calendar.SetHasFreeContinue(isDue);
            tab.RefreshNotificationPipState();
        }
        // The reminder appears for the first six times and no more, while the pip goes on showing
        // at the seventh.
        EXPECT_EQ(Below<Transform>(tab, "Above/Reminder").Host()->IsActiveSelf(), time <= 6);
        // Refreshing again while the same thing is still due must not count twice, so the number
        // seen equals the pass, up to 6.
        tab.RefreshNotificationPipState();
        EXPECT_EQ(Player().Sessions().TimesDailyPageReminderSeen(), std::min(time, 6));
        EXPECT_TRUE(Below<Transform>(tab, "Pip").Host()->IsActiveSelf());
    }
}

TEST_F(MapScreenTest, TheHeartsShowTheirTimeAndAskTheCampaignsOnlyWhenGone) {
    // Holds back the callback, so the test decides when the check of the campaigns is complete.
    struct Campaigns : ICRMv3Manager {
        void CheckTrigger(const std::string &, Action onCheckComplete) override { done = onCheckComplete; }
        Action done;
    };
    const auto campaigns = std::make_shared<Campaigns>();
    Services::Container().BindInstance<ICRMv3Manager>(campaigns);
    int requests = 0;
    const Connection counting = Services::Event()->AddEventHandler<RequestStoreOpen>([&] { ++requests; });
    auto &hearts = OnScreen<HeartsButton>();
    const Label &time = Below<Label>(hearts, "Time"), &count = Below<Label>(hearts, "Count");
    EXPECT_EQ(time.Text(), "Full");

    Currency("Hearts").Consume(5);
    EXPECT_EQ(count.Text(), "0");
    // Only looks for the minutes, as the exact time left depends on how many frames have passed.
    EXPECT_TRUE(time.Text().find('m') != std::string::npos) << time.Text();
    PointerEvent tap;
    hearts.OnPointerClick(tap);
    // The tap alone must not open the store: the request waits for the campaigns to answer and
    // follows as soon as they do.
    EXPECT_EQ(requests, 0);
    campaigns->done();
    EXPECT_EQ(requests, 1);
    // The handler refers to a local variable, so it is removed before the rest of the test and the
    // end of the function.
    Services::Event()->RemoveEventHandler<RequestStoreOpen>(counting);

    // Two days and an hour and a half. After 70 frames about 2d 1h 29m are left, and the label
    // shows the two largest units, cut off and not rounded.
    GiveTime("UnlimitedLives", 2 * 86400 + 5400);
    Step(70);
    EXPECT_EQ(time.Text(), "2d 1h");
    EXPECT_FALSE(count.IsEnabled());
    EXPECT_TRUE(Below<Image>(hearts, "Unlimited").IsEnabled());
}

TEST_F(MapScreenTest, EventsHaveTheirPlacesAtThePlayButton) {
    using enum BindableObjectLocation;
    StartEventThatFillsEverySlot();
    // The map is entered again after the event has started, so that the slots are filled with it
    // in place.
    ShowMap();
    EXPECT_THAT(FilledSlotsOf(Pagination()),
                testing::ElementsAre(PLAY_BUTTON_MAP_TRACKERS, PLAY_BUTTON_MAP_DEFAULT, PLAY_BUTTON_ICON));
}

TEST_F(MapScreenTest, CoinsAreCountedOnceTheirRewardWasSeen) {
    const Label &count = Below<Label>(OnScreen<CoinsButton>(), "Count");
    Currency("Coins").SetQuantity(1500);
    // The label still shows the old amount and catches up with the balance within the next 60
    // frames.
    EXPECT_EQ(count.Text(), "300");
    Step(60);
    EXPECT_EQ(count.Text(), "1500");
    // Any popup will do as the store.
    const auto store = std::make_shared<Norvex::GenericPopupConfig>();
    store->type = CanvasViewType::SETTINGS;
    Services::Popup()->DisplayImmediate(store);
    Step(45);

    // Spending shows at once, 1500 - 100 = 1400, but the 500 coins gained are held back until
    // their reward popup has been seen.
    Currency("Coins").Consume(100);
    Currency("Coins").Add(500);
    EXPECT_EQ(count.Text(), "1400");
    Currency("Coins").Consume(50);
    const auto reward = std::make_shared<Norvex::UnifiedRewardPopupConfig>();
    reward->SetRewards(
        {std::make_shared<Norvex::RewardFlowData>(std::make_shared<Norvex::RewardModel>("Coins", 500), nullptr)});
    Services::Popup()->DisplayImmediate(reward);
    // The balance is already 1400 + 500 - 50 = 1850, yet the label stays at 1400 while the reward
    // is on screen. Closing the popup releases the full amount.
    EXPECT_EQ(count.Text(), "1400");
    Answer(CanvasViewType::Id(reward->type), false);
    Step(1);
    EXPECT_EQ(count.Text(), "1850");
}

TEST_F(MapScreenTest, TheBadgeOfUnlimitedRewardsCountsThemAndFollowsTheFirstToEnd) {
    auto &badge = OnScreen<UnlimitedBoostersButton>();
    std::vector<bool> changes;
    badge.OnHasActiveBoostersChanged.Add([&](bool has) { changes.push_back(has); });
    GiveTime("UnlimitedBomb", 7200);
    // Ends first, so the badge follows it: 630 seconds are 10:30, and only the minutes are
    // compared because the seconds run on.
    GiveTime("DailyDouble", 630);
    Step();
    EXPECT_EQ(Below<Label>(badge, "Count/Number").Text(), "2");
    EXPECT_TRUE(Below<Label>(badge, "Time").Text().starts_with("10:"));
    for (const char *id : {"DailyDouble", "UnlimitedBomb"})
        ServiceRef<Norvex::ITimeboxService>()->RemoveEvent(id);
    // One change each way for two rewards: neither the second to arrive nor the first to leave is
    // announced, as the player had an active reward before and after.
    EXPECT_EQ(changes, (std::vector{true, false}));
}

TEST_F(MapScreenTest, TheListOpensAtTheShownIslandAndAFullOneHasItsTrophy) {
    // Levels 16 to 30 are the third island. Three stars on each of its 15 levels make the 45 that
    // the trophy needs; the other islands stay incomplete.
    for (int32_t level = 16; level <= 30; ++level)
        Player().GetComponent<Tarrowby::Levels>()->GetLevelData(level).SetStars(3);
    Services::Event()->Dispatch<RequestSocialPanelOpenEvent>();
    Step(30);
    std::vector<std::string> complete;
    for (const IslandProgressObject *row : Pagination().GetComponentsInChildren<IslandProgressObject>()) {
        if (Below<Transform>(*row, "Trophy").Host()->IsActiveSelf())
            complete.push_back(Below<Label>(*row, "Stars").Text());
    }
    EXPECT_EQ(complete, std::vector<std::string>{"45 of 45"});
}

TEST_F(MapScreenTest, TheOpenPageOfThePanelStaysOpenWhenTheScreenIsTurned) {
    const ServiceRef<Norvex::IScreenManager> screen;
    // Lists the pages that are showing as panel and page name. There are two panels, one for each
    // shape of the screen, so the name of the panel tells which one is in use.
    const auto shownPages = [&] {
        std::vector<std::string> pages;
        for (const SocialPanelCanvasView *page : Pagination().GetComponentsInChildren<SocialPanelCanvasView>(true)) {
            if (page->IsShowing())
                pages.push_back(page->GetComponentInParent<SocialPanel>()->Name() + "/" + page->Name());
        }
        return pages;
    };
    const auto ask = [](SocialPanelType type) {
        RequestSocialPanelOpenEvent request;
        request.PanelType = type;
        Services::Event()->Dispatch(request);
    };
    screen->ForceScreenOrientation(ScreenOrientation::Portrait, true);
    Step(3);
    // Settings has no page in this panel, so nothing opens and the next request starts from a
    // closed panel.
    ask(SocialPanelType::Settings);
    EXPECT_THAT(shownPages(), testing::IsEmpty());
    ask(SocialPanelType::Messages);
    Step(30);
    EXPECT_TRUE(Flow().IsInState(GameControllerState::SOCIAL_PANEL_STATE));
    EXPECT_THAT(shownPages(), testing::ElementsAre("Panel/Messages"));
    // Turning the screen hands the open page over to the wide panel. Exactly one entry in the list
    // means that the upright panel no longer shows it.
    screen->ForceScreenOrientation(ScreenOrientation::LandscapeLeft);
    Step(3);
    EXPECT_THAT(shownPages(), testing::ElementsAre("Wide panel/Messages"));

    // Asking for the panel that is open closes it.
    ask(SocialPanelType::Messages);
    Step(45);
    EXPECT_TRUE(Flow().IsInState(GameControllerState::WAIT_FOR_INPUT_STATE));
    EXPECT_THAT(shownPages(), testing::IsEmpty());
}

struct LatePagesTest : GameTest {
    // The place of a page in the row exists from the start and is empty until the page is made, so
    // it is the children that tell.
    static bool IsThere(std::string_view page) {
        const Transform *row = IslandPagination::Find()->GetTransform()->Find("Safe/Pages/Window/Row");
        return row->Find(page)->ChildCount() > 0;
    }
};

TEST_F(LatePagesTest, APageIsMadeForWhoeverTellsItSomethingAndOnceTheMapHasStoodForAWhile) {
    EXPECT_FALSE(IsThere("Teams"));
    Services::Popup()->DisplayImmediate(std::make_shared<TeamsFTUEPopupConfig>());
    // The cast to a reference throws if another popup has come up, so the test can't go on with
    // the wrong one.
    dynamic_cast<TeamsFTUEPopup &>(*Await(CanvasViewType::TEAMS_FTUE_POPUP)).XClose();
    Step(60);
    // Closing the popup has something to tell the teams page, which is therefore made early. The
    // shop has had no such call and appears only after a further 300 frames.
    EXPECT_TRUE(IsThere("Teams"));
    EXPECT_EQ(Player().GetComponent<Teams>()->FTUEProcessTrackNumber(), TeamsFTUEUiController::PROCESS_JOIN)
        << "The prompt would come again";
    EXPECT_FALSE(IsThere("Shop"));
    Step(300);
    EXPECT_TRUE(IsThere("Shop"));
}

// --- Pieces ---

using MapPiecesTest = Norvex::PieceTest;

// Half a second of pulsing, a pause of 0.3 and another half second. The pause doesn't count and
// the pulse goes on from where it was, which leaves the scale at half of the offset, 1 + 0.1 / 2 =
// 1.05.
TEST_F(MapPiecesTest, AButtonBreathesOnFromWhereItStopped) {
    auto &button = Make<ButtonStateManager>(R"({"components": {"RectTransform": {}, "ButtonStateManager":
        {"rootTransform": ".", "startPulseOnEnable": true, "duration": 1, "pulseScaleOffset": 0.1}}})");
    Pass(0.5);
    button.StopPulse();
    Pass(0.3);
    button.StartPulse();
    Pass(0.5);
    EXPECT_NEAR(button.GetTransform()->LocalScale().x, 1.05, 0.005);
}

TEST_F(MapPiecesTest, AColumnShowsTheArrowsThatLeadSomewhere) {
    auto &fade = Show<MapHud_ArrowFade>(R"({"sizeDelta": [100, 300], "components": {"ScrollView": {"content": "Items"},
        "MapHud_ArrowFade": {"ArrowUp": "Up", "ArrowDown": "Down", "BadgeScrollRect": ".", "alphaOffset": -0.8}},
        "children": [{"name": "Items", "components": {"RectTransform": {}}}, {"name": "Up", "components": {"Image": {}}},
        {"name": "Down", "components": {"Image": {}}}]})");
    // The column is empty and has nothing to scroll to, so both arrows are invisible.
    EXPECT_EQ(Part<Image>("Up").Color().a + Part<Image>("Down").Color().a, 0);
    Part<RectTransform>("Items").SetSize({100, 900});
    // The content is now three times as high as the window. At 0.75 a quarter of the scrolling
    // lies above and three quarters below, and the arrows get 0.8 of these shares: 0.25 * 0.8 =
    // 0.2 and 0.75 * 0.8 = 0.6.
    fade.UpdateArrowOpacity({0, 0.75f});
    EXPECT_FLOAT_EQ(Part<Image>("Up").Color().a, 0.2f);
    EXPECT_FLOAT_EQ(Part<Image>("Down").Color().a, 0.6f);
}

TEST_F(MapPiecesTest, AnUprightLayoutStandsInAColumnOnAWideScreen) {
    Services::Container().BindInstance<Norvex::IScreenManager>(
        std::make_shared<Norvex::ScreenManager>(*Services::Async()));
    auto &column = Show<PortraitInLandscapeCanvases>(R"({"sizeDelta": [2400, 1080], "components": {"RectTransform": {},
        "CanvasScaler": {}, "PortraitInLandscapeCanvases": {"canvasScaler": ".", "canvases": ["Page"]}}, "children": [
        {"name": "Page", "anchorMin": [0, 0], "anchorMax": [1, 1], "components": {"RectTransform": {}}}]})");
    // On a screen of 2400 by 1080 an inset of 660 on either side leaves a column 1080 wide, as
    // 2400 - 2 * 660 = 1080. Coming last, the upright case also shows that an inset already
    // applied is taken back.
    for (const auto &[orientation, inset] : {std::pair(ScreenOrientation::LandscapeRight, 660),
                                             {ScreenOrientation::PortraitUpsideDown, 660},
                                             {ScreenOrientation::Portrait, 0}}) {
        column.ChangeOrientation(orientation);
        Step(2);
        EXPECT_EQ(Part<RectTransform>("Page").OffsetMin().x, inset);
        EXPECT_EQ(Part<RectTransform>("Page").OffsetMax().x, -inset);
    }
}

}
}

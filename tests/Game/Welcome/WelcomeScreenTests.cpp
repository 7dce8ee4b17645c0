/*
 * Checks which events, tips and banners the welcome service picks from a JSON configuration, and
 * what the welcome screen makes of them. The service tests configure, start and question the
 * service directly. The screen tests go through Open, which starts the service at its first call,
 * announces the opening and then shows or refreshes one screen that later calls use again. Events
 * go into the shared events list, where their tile type, running state and components decide the
 * outcome.
 */
#include "Game/Welcome/WelcomeFixture.h"

#include "Game/EventKit/Flow/IEventUIFlows.h"
#include "Game/Welcome/WelcomeCanvasView.h"
#include "Game/Welcome/WelcomeFeaturedEvent.h"
#include "Game/Welcome/WelcomeTemplateComponents.h"

#include "Engine/LiveEvents/TimeboxModelManager.h"
#include "Foundation/Text.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct WelcomeServiceTest : WelcomeTest {
    // The ids are joined without a separator, so a whole order can be compared as one short word.
    std::string Plan() const {
        std::string plan;
        for (const auto &layout : welcome->CurrentFeaturedLayouts())
            plan += layout->featuredLayoutId;
        return plan;
    }
};

TEST_F(WelcomeServiceTest, ThePlanGoesThroughSectionsByPriorityAndMeetsEachLayoutOnce) {
    Start();
    // Top and In contain each other, Top names B twice, and "gone" and "" name no layout. The walk
    // must therefore not enter a section again and must pass over unknown ids.
    const std::string layouts = R"("featuredLayouts": [
        {"featuredLayoutId": "A", "priority": 1}, {"featuredLayoutId": "B", "priority": 2},
        {"featuredLayoutId": "E", "type": "WelcomeFeaturedEventItemLayout", "eventModelType": "E"},
        {"featuredLayoutId": "T", "type": "WelcomeFeaturedGameTipItemLayout"},
        {"featuredLayoutId": "In", "type": "WelcomeFeaturedSectionDefinition", "featuredLayoutIds": ["Top", "A", "T"]},
        {"featuredLayoutId": "Top", "type": "WelcomeFeaturedSectionDefinition",
            "featuredLayoutIds": ["E", "B", "In", "gone", "B", ""]}])";
    // From Top, B comes first with its priority 2, since E and In have none and follow in the
    // order of the list. In then yields A with priority 1 and T, but not Top again: B, E, A, T.
    // The sections leave no id of their own in the plan.
    const std::pair<const char *, const char *> cases[] = {{"A", "A"}, {"Top", "BEAT"}, {"gone", ""}, {"", ""}};
    for (const auto &[root, plan] : cases) {
        // The braces of the outer object are doubled for Format. Those in layouts are not, because
        // that text goes in as an argument.
        Configure(Format(R"({{"featuredSectionLayoutId": "{0}", {1}}})", root, layouts));
        EXPECT_EQ(Plan(), plan) << root;
    }
    // The last case left the root empty, so these lookups work on all configured layouts and not
    // on the plan.
    EXPECT_EQ(welcome->GetFeaturedEventItemLayout("E")->featuredLayoutId, "E");
    EXPECT_FALSE(welcome->GetFeaturedEventItemLayout("F"));
    EXPECT_EQ(welcome->CurrentGameTipLayouts().size(), 1u) << "Also one that the plan doesn't reach";
}

TEST_F(WelcomeServiceTest, FaultyLayoutsAndTemplatesDontKeepTheGameFromStarting) {
    // X and Y claim the same event class. Neither is in the plan, which consists of the root A
    // alone.
    Configure(R"({"featuredSectionLayoutId": "A", "featuredLayouts": [{"featuredLayoutId": "A"},
        {"featuredLayoutId": "X", "type": "WelcomeFeaturedEventItemLayout", "eventModelType": "Same"},
        {"featuredLayoutId": "Y", "type": "WelcomeFeaturedEventItemLayout", "eventModelType": "Same"}]})");
    Make<SceneObject>(R"({"type": "Template", "object": {}})");
    // Two factories claim the template type T, and the third names a template that can't be found.
    Start(R"("#a", "#b", "#c")", "", R"(,
        "#a": {"type": "WelcomeEventFactoryDefinition", "templateType": "T", "template": "popup"},
        "#b": {"type": "WelcomeEventFactoryDefinition", "templateType": "T", "template": "popup"},
        "#c": {"type": "WelcomeEventFactoryDefinition", "templateType": "U", "template": "missing"})");
    // A loading blockade still in place would mean that the start got stuck at one of the faults.
    EXPECT_FALSE(Services::Blockade()->IsBlocked(BlockadeType::Loading));
    EXPECT_EQ(Plan(), "A");
    const std::string errors = Join("\n", TakeErrors());
    EXPECT_THAT(errors, HasSubstr("of the class Same"));
    EXPECT_THAT(errors, HasSubstr("Welcome Manager Duplicate Key Detected! T"));
    EXPECT_TRUE(welcome->CreateWelcomeScreenFactory(nullptr));
}

// The test fixes the remaining time, and being active follows from it alone, so a model made with
// 0 is over from the beginning.
struct ShownTimebox final : AbstractTimeboxModel {
    ShownTimebox(std::string id = {}, int64_t timeLeft = 0) : timeLeft(timeLeft) { SetId(std::move(id)); }
    bool IsActive() const override { return timeLeft > 0; }
    int64_t TimeLeft() const override { return timeLeft; }
    static void Describe(TypeDescription<ShownTimebox> type) { type.Base<AbstractTimeboxModel>(); }
    int64_t timeLeft;
};

TEST_F(WelcomeServiceTest, OfTheRewardsForATimeOnlyTheOneThatEndsFirstIsTold) {
    const auto add = [&](std::string id, int64_t timeLeft) {
        events->models.push_back(std::make_shared<ShownTimebox>(std::move(id), timeLeft));
    };
    // UnlimitedLives with 50 and DailyDouble with 20 compete, and the one with 20 stays. "other"
    // has the most time left but isn't one of these rewards, so it stays too.
    add("UnlimitedLives", 50);
    add("over", 0);
    add("DailyDouble", 20);
    add("other", 70);
    auto &later = events->Add<ShownEvent>("later");
    later.theIsActive = false;
    Start();
    // Three timeboxes are running by now, but they don't count here.
    EXPECT_FALSE(welcome->HasActiveEvents());
    later.WithTile("T");
    EXPECT_FALSE(welcome->HasActiveEvents()) << "It has a tile, but has not begun";
    later.theIsActive = true;
    EXPECT_TRUE(welcome->HasActiveEvents());

    Services::Event()->Dispatch<WelcomeScreenStartEvent>();
    std::vector<std::string> shown;
    // The cast to a reference throws if a holder is no event model, so a wrong entry fails the
    // test instead of being passed over.
    for (const Ref<IComponentHolder> &model : welcome->CurrentEvents())
        shown.push_back(dynamic_cast<IEventModel &>(*model).Id());
    // DailyDouble was added before "other" and "later" but is listed after them: the remaining
    // reward goes to the end.
    EXPECT_THAT(shown, ElementsAre("other", "later", "DailyDouble"));
}

// --- The screen ---

struct BannerEvent : ShownEvent, IFeaturedEvent {
    FeaturedEventType IsFeatured() const override { return FeaturedEventType::WelcomeScreen; }
};

// The constructor writes the templates that the factories in Open refer to by name, so they exist
// before the service starts.
struct WelcomeScreenTest : WelcomeTest {
    WelcomeScreenTest() {
        Write("tile", R"({"type": "Template", "object": {"components": {"WelcomeEventItem": {"eventTitle": "Title"}},
            "children": [{"name": "Title", "components": {"Label": {}}}]}})");
        // It has no label, so Tiles reports it as "-".
        Write("once",
              R"({"type": "Template", "object": {"components": {"WelcomeEventItem": {"disallowDuplicates": true}}}})");
        // The label has a text of its own, which lets a test see whether a layout's title has
        // replaced it.
        Write("banner",
              R"({"type": "Template", "object": {"components": {"WelcomeFeaturedEvent": {"eventTitle": "Title"}},
            "children": [{"name": "Title", "components": {"Label": {"text": "own"}}}]}})");
        Write("tip", R"({"type": "Template", "object": {"components": {"WelcomeFeaturedGameTip": {}}}})");
        Write("empty", R"({"type": "Template", "object": {}})");
    }
    // The first call starts the service and builds the screen. A later call keeps both: after
    // Close it shows the screen again, without Close it refreshes the open one.
    void Open() {
        if (!screen) {
            // The first list holds the factories for tiles, the second those for banners, so
            // BANNER and TIP are unknown as tile types.
            Start(R"("#tile", "#once", "#empty")", R"("#banner", "#tip")", R"(,
                "#tile": {"type": "WelcomeEventFactoryDefinition", "templateType": "TILE", "template": "tile"},
                "#once": {"type": "WelcomeEventFactoryDefinition", "templateType": "ONCE", "template": "once"},
                "#empty": {"type": "WelcomeEventFactoryDefinition", "templateType": "EMPTY", "template": "empty"},
                "#banner": {"type": "WelcomeFeaturedFactoryDefinition", "templateType": "BANNER", "template": "banner"},
                "#tip": {"type": "WelcomeFeaturedFactoryDefinition", "templateType": "TIP", "template": "tip"})");
            // With "." each section is its own container, so the items hang directly below
            // "Banners" and "Tiles".
            screen = Instantiate(Load<SceneObject>("screen", R"({"type": "Template", "object": {
                "components": {"WelcomeCanvasView": {}}, "children": [
                    {"name": "Banners", "components": {"WelcomeFeaturedSection": {"contentContainer": "."}}},
                    {"name": "Tiles", "components": {"WelcomeEventSection": {"contentContainer": "."}}}]}})"))
                         ->GetComponent<WelcomeCanvasView>();
        }
        Services::Event()->Dispatch<WelcomeScreenStartEvent>();
        screen->Setup();
        if (screen->IsShowing())
            screen->RefreshView();
        else
            screen->ShowView();
        Step();
    }
    // Needs an earlier Open, because there is no screen before it. The screen object stays for the
    // next Open.
    void Close() {
        screen->HideView();
        screen->Cleanup();
    }
    // The titles of the tiles; "-" for a tile without one.
    std::vector<std::string> Tiles() const {
        std::vector<std::string> titles;
        for (const auto *tile : PartOf(*screen, "Tiles").GetComponentsInChildren<WelcomeEventItem>())
            titles.push_back(tile->GetComponentInChildren<Label>() ? TextAt(*tile, "Title") : "-");
        return titles;
    }
    size_t CountBanners() const {
        return PartOf(*screen, "Banners").GetComponentsInChildren<WelcomeFeaturedItem>().size();
    }

    Ref<WelcomeCanvasView> screen;
};

TEST_F(WelcomeScreenTest, TheListHasATileForEachEventAndUsesItAgain) {
    // Five events give three tiles: b and c share a template that disallows duplicates and get one
    // between them, and "none" has no tile type.
    events->Add<ShownEvent>("a").WithTile("TILE", "first");
    events->Add<ShownEvent>("b").WithTile("ONCE");
    events->Add<ShownEvent>("c").WithTile("ONCE");
    events->Add<ShownEvent>("none");
    events->Add<ShownEvent>("d").WithTile("TILE", "last");
    Open();
    EXPECT_THAT(Tiles(), ElementsAre("first", "-", "last"));
    // The same number of children at the end shows that the later openings made no new tiles.
    const int children = PartOf(*screen, "Tiles").ChildCount();
    Close();
    EXPECT_THAT(Tiles(), IsEmpty());
    // The first call shows the closed screen again, the second refreshes it while it is open.
    Open();
    Open();
    EXPECT_THAT(Tiles(), ElementsAre("first", "-", "last"));
    EXPECT_EQ(PartOf(*screen, "Tiles").ChildCount(), children);
}

TEST_F(WelcomeScreenTest, WhatCantBeMadeIsLoggedAndLeftOut) {
    // Each type fails in its own way: an empty type, a type without a factory, a template without
    // the needed component, and a type known only for banners.
    const char *types[] = {"", "UNKNOWN", "EMPTY", "BANNER"};
    for (const char *type : types)
        events->Add<ShownEvent>("event").WithTile(type);
    events->Add<ShownEvent>("good").WithTile("TILE", "good");
    Open();
    EXPECT_THAT(Tiles(), ElementsAre("good"));
    // ElementsAre fixes the number and order of the errors too, so the one about the font must be
    // listed although it concerns none of the four types.
    EXPECT_THAT(TakeErrors(),
                ElementsAre(HasSubstr("Cannot create WelcomeScreenEventConfig \"\" with empty type"),
                            HasSubstr("UNKNOWN"), HasSubstr("does not contain a component of type WelcomeEventItem"),
                            HasSubstr("BANNER"), HasSubstr("There is no Font")));
}

TEST_F(WelcomeScreenTest, TheCarouselIsFilledByItsPlan) {
    // The text in rest becomes further members of the same object, so it has no braces around it.
    const auto layout = [](std::string_view id, std::string_view rest) {
        return Format(R"({{"featuredLayoutId": "{0}", {1}}})", id, rest);
    };
    const std::string common =
        layout(
            "event",
            R"("type": "WelcomeFeaturedEventItemLayout", "featuredType": "BANNER", "eventModelType": "ShownEvent")") +
        "," + layout("tip1", R"("type": "WelcomeFeaturedGameTipItemLayout", "featuredType": "TIP")") + "," +
        layout("tip2", R"("type": "WelcomeFeaturedGameTipItemLayout", "featuredType": "TIP")") + "," +
        layout("tips", R"("type": "WelcomeFeaturedGameTipLayoutGroup", "maxLayouts": 5, "priority": 9)") + "," +
        layout("three", R"("type": "WelcomeFeaturedEventLayoutGroup", "maxLayouts": 3, "priority": 2)") + "," +
        layout("one", R"("type": "WelcomeFeaturedEventLayoutGroup", "maxLayouts": 1, "priority": 1)");
    for (const char *id : {"a", "b", "c", "d"})
        events->Add<ShownEvent>(id);

    struct Case {
        int max;
        const char *contents;
        size_t banners;
    };
    // Smaller priorities go first, whatever the order in the list: one, three, tips. With the
    // limit 2, "one" makes 1 banner, which is still below it, "three" raises that to 4, and "tips"
    // is stopped. "tips" allows 5 layouts, but there are two tips, so together with "one" it makes
    // 3.
    const Case cases[] = {
        // The limit is checked only before each group, so "three" adds all its banners, and "tips" none.
        {2, R"("one", "three", "tips")", 4},
        {1, R"("one", "three")", 1},
        // The group "one" shows one event, and "three" shows three others: four banners.
        {8, R"("one", "three")", 4},
        {8, R"("tips", "one")", 3},
        {0, R"("tips")", 0},
    };
    // The screen stays open through all cases, so each Open below is a refresh that must also
    // remove banners, as from 4 down to 1 between the first two.
    Open();
    for (const Case &each : cases) {
        Configure(Format(R"({{"maxFeaturedBanners": {0}, "featuredSectionLayoutId": "top", "featuredLayouts": [{1},
            {{"featuredLayoutId": "top", "type": "WelcomeFeaturedSectionDefinition", "featuredLayoutIds": [{2}]}}]}})",
                         each.max, common, each.contents));
        Open();
        EXPECT_EQ(CountBanners(), each.banners) << each.max << each.contents;
    }
}

TEST_F(WelcomeScreenTest, EventsOfOneClassHaveABannerEachWhileTheyRun) {
    // The root is a group here, without a section around it. One item layout serves every running
    // event of its class, so two banners come from it, within the limit of 3.
    Configure(R"({"featuredSectionLayoutId": "all", "featuredLayouts": [
        {"featuredLayoutId": "all", "type": "WelcomeFeaturedEventLayoutGroup", "maxLayouts": 3},
        {"featuredLayoutId": "event", "type": "WelcomeFeaturedEventItemLayout", "featuredType": "BANNER",
            "eventModelType": "ShownEvent"}]})");
    // The string_view makes the condition compare texts and not pointers, so only "over" isn't
    // running.
    for (const char *id : {"over", "first", "second"})
        events->Add<ShownEvent>(id).theIsActive = id != std::string_view("over");
    Open();
    std::vector<std::string> shown;
    for (const auto *banner : screen->GetComponentsInChildren<WelcomeFeaturedEvent>())
        shown.push_back(dynamic_cast<IEventModel &>(*banner->EventModel()).Id());
    EXPECT_THAT(shown, ElementsAre("first", "second"));
}

// An event that can be joined, but has not begun.
struct Invitation final : ShownEvent, FakeAchievement {
    // Hands out the very list that the test fills, so components added later are seen as well.
    const std::vector<Owned<DataAsset>> &Components() const override { return components; }
    std::string Id() const override { return "invitation"; }
    bool IsActive() const override { return false; }
};

TEST_F(WelcomeScreenTest, AnAchievementThatIsAnEventTooIsAnnouncedFromItsInvitationOn) {
    auto &invitation = ProvideAchievement<Invitation>();
    invitation.WithTile("TILE", "join");
    // The event brings its own banner template and layout, so the configuration below needs no
    // item layout for it.
    invitation.components.push_back(CopyOf(*Load<DataAsset>(
        "component", R"({"type": "WelcomeFeaturedComponent", "templateGuid": "banner", "layout": "#layout",
            "#layout": {"type": "WelcomeFeaturedEventItemLayout"}})")));
    UITemplateComponent::LoadUITemplateComponentAssets(invitation);
    Configure(R"({"featuredSectionLayoutId": "all", "featuredLayouts": [
        {"featuredLayoutId": "all", "type": "WelcomeFeaturedEventLayoutGroup", "maxLayouts": 3}]})");
    // The bool is also the expected number: no tile and no banner at false, one of each at true.
    // IsActive is false in both turns, so only theCanShowComponents makes the difference.
    for (const bool canShow : {false, true}) {
        invitation.theCanShowComponents = canShow;
        Open();
        Step(5);
        EXPECT_EQ(welcome->HasActiveEvents(), canShow);
        EXPECT_EQ(Tiles().size(), canShow);
        EXPECT_EQ(CountBanners(), canShow);
        Close();
    }
}

TEST_F(WelcomeScreenTest, ATemplateOfTheEventsOwnMayComeLaterButNotToAnotherOpening) {
    Configure(R"({"featuredSectionLayoutId": "all", "featuredLayouts": [
        {"featuredLayoutId": "all", "type": "WelcomeFeaturedEventLayoutGroup", "maxLayouts": 3}]})");
    auto &event = events->Add<BannerEvent>("event");
    event.WithTile("TILE", "first");
    // The key "hello" is what the banner must show in the end instead of the template's own text.
    event.components.push_back(CopyOf(*Load<DataAsset>(
        "component", R"({"type": "WelcomeFeaturedComponent", "templateGuid": "banner", "layout": "#layout",
            "#layout": {"type": "WelcomeFeaturedEventItemLayout", "titleTextKey": "hello"}})")));
    event.components.push_back(
        CopyOf(*Load<DataAsset>("own", R"({"type": "WelcomeEventComponent", "templateGuid": "tile"})")));
    Open();
    EXPECT_EQ(CountBanners(), 0u) << "Nobody has asked for it";
    EXPECT_FALSE(welcome->HasActiveEvents());
    events->Add<ShownEvent>("next").WithTile("TILE", "second");
    // The templates are asked for while the screen is open, so the next Open is a refresh. The
    // banner is looked for only after Close and a new opening.
    UITemplateComponent::LoadUITemplateComponentAssets(event);
    Open();
    EXPECT_THAT(Tiles(), ElementsAre("first", "second")) << "It has its own place";
    Close();
    Open();
    Step(5);
    EXPECT_EQ(CountBanners(), 1u);
    EXPECT_EQ(Tiles().size(), 2u);
    EXPECT_EQ(TextAt(*screen, "Banners/banner(Clone)/Title"), "hello");
    // The pointer is still used after Close: the banner's object is kept for another use, and only
    // its event is taken away.
    auto *banner = screen->GetComponentInChildren<WelcomeFeaturedEvent>();
    EXPECT_EQ(banner->EventModel(), &event);
    Close();
    EXPECT_FALSE(banner->EventModel()) << "It may be another event's next";
}

// --- Taps on tiles ---

struct OpensGift final : DataAsset, IDefaultPopupFlow {
    // Keeps the callback instead of calling it, so the flow stays unfinished until the test calls
    // complete.
    void Begin(Action onComplete, std::string) override {
        complete = std::move(onComplete);
        Services::Popup()->DisplayImmediate(std::make_shared<TestConfig>(Quiz));
    }
    static void Describe(TypeDescription<OpensGift> type) { type.Base<DataAsset>(); }
    Action complete;
};

TEST_F(WelcomeScreenTest, ATapClosesTheWelcomeScreenAndNotWhatItOpens) {
    auto &event = events->Add<ShownEvent>("event").WithTile("TILE");
    event.Add<OpensGift>();
    Open();
    std::vector<std::string> told;
    Services::Event()->AddEventHandler<StartWelcomeScreenUIFlow>([&] { told.push_back("start"); });
    Services::Event()->AddEventHandler<CompleteWelcomeScreenUIFlow>([&] { told.push_back("complete"); });
    // The fixture's own Open hides the one for popups, hence the qualified name. The Gift popup
    // takes the part of the welcome popup that the tap has to close.
    PopupsTest::Open(ConfigOf(Gift, "welcome"));
    PointerEvent tap;
    screen->GetComponentInChildren<WelcomeEventItem>()->OnPointerClick(tap);
    Step(3);
    EXPECT_THAT(answers, ElementsAre("welcome no"));
    // ASSERT ends the test if no popup is open, since the next line reads from the current one.
    ASSERT_TRUE(popups->CurrentPopup());
    EXPECT_EQ(popups->CurrentPopupConfig()->type, Quiz);
    // Finishes the flow that Begin left open, after which "complete" must have followed "start".
    event.GetComponent<OpensGift>()->complete();
    EXPECT_THAT(told, ElementsAre("start", "complete"));
}

DESCRIBED_TYPE(ShownTimebox, "Tests.ShownTimebox")
DESCRIBED_TYPE(OpensGift, "Tests.OpensGift")

}
}

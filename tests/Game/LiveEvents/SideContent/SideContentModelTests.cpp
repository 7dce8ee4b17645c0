/*
 * Tests a timed event of five extra stages, from its start through wins, losses and claimed
 * rewards to its end. Give writes the event as JSON to the test server, Begin builds the model
 * with its components and starts the events, and Play sends one stage through load, result and
 * unload. What a test changes on the server reaches the model with the next Fetch, and what the
 * model changes is checked on the server after some steps. The last tests look at the debug page,
 * the themed parts and the stage panel.
 */
#include "Game/Debug/DebugPage.h"
#include "Game/EventKit/Gem/GemModelsFixture.h"
#include "Game/KeysAsTexts.h"

#include "Game/EventKit/Coordinators/ProgressCoordinatorSelectorComponent.h"
#include "Game/Events/GemTrackingEvents.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentLevelProgression.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentStagePanel.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentThemeParts.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentTrackingComponent.h"
#include "Game/Player/Worlds/LevelProgressionManager.h"

#include "Foundation/Text.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;

// Begin hands the assets in the members to the model as raw pointers, so the fixture owns them and
// keeps them for the whole test.
struct SideContentTest : GemModelsTest {
    SideContentTest() {
        // The implementation is looked up by name, so its header is not needed here; the tests
        // reach it only through the interface.
        Services::Container().Bind(Type::Of<IFlexibleSideContentTransitionFlowService>(),
                                   *Type::Find("Tarrowby.FlexibleSideContentTransitionFlowService"));
        // Names with a # point to objects in the same file: the selector holds #wins, and that one
        // refers to #worlds. Begin loads the whole as "stages/Wins", so the mount name and that
        // path must agree.
        ContentLoader::Current().Mount("stages", {{"Wins.json", R"({
            "type": "ProgressCoordinatorSelectorComponent",
            "baseProgressCoordinatorComponents": ["#wins"],
            "#wins": { "type": "SimpleLevelWinProgressCoordinator", "_progressEligibilityConfig": "#worlds" },
            "#worlds": { "type": "ProgressEligibilityConfig", "_allowedWorldTypes": [103] } })"}});
    }

    // Adds an event with five stages, and with a reward at each number of wins in `tiers`.
    void Give(std::string_view state, std::string_view rest, const std::vector<std::string> &tiers,
              std::string_view settings = "") {
        std::vector<std::string> defined, earned;
        for (const std::string &tier : tiers) {
            // A tier whose name is no number still needs a score and an amount, and gets 1 for
            // both. So "word" is reached at one win and pays one coin, while "6" is reached at six
            // wins and pays six.
            const std::string score = TryParse<int32_t>(tier) ? tier : "1";
            defined.push_back("\"" + tier + R"(": {type: "Progress", atScores: {levelWin: )" + score +
                              R"(}, items: {Coins: )" + score + "}}");
            // The player's part of the event lists the same tiers as empty objects, so none of
            // them is marked as claimed.
            earned.push_back("\"" + tier + "\": {}");
        }
        // `rest` and `settings` are pasted between other fields, so each must be empty or end with
        // a comma. `settings` stands behind the default duration, which lets a test give the
        // duration a second time. Each stage has a single level, so it is known beforehand which
        // level belongs to which stage.
        servers->Add(R"({eventId: "moon", eventUUID: "u", state: ")" + std::string(state) + "\", rewards: {" +
                     Join(", ", earned) + "}, " + std::string(rest) +
                     R"( event: {eventId: "moon", eventCategory: "Offline", rewards: {)" + Join(", ", defined) +
                     R"(}, data: {className: "FlexibleSideContentGemModel", duration: 3600000, )" +
                     std::string(settings) +
                     R"( levelPool: [{stageKey: "1", levels: ["a"]}, {stageKey: "2", levels: ["b"]},
                         {stageKey: "3", levels: ["c"]}, {stageKey: "4", levels: ["d"]}, {stageKey: "5", levels: ["e"]}]}}})");
    }
    // Needs an event "u" from Give on the server, because it ends by looking up the model of that
    // id. The fixture's four components are added behind those of the caller. The returned
    // reference must not be used once the model instances have been removed.
    FlexibleSideContentGemModel &Begin(std::vector<DataAsset *> more = {}) {
        const std::vector<DataAsset *> own{pool.get(), trigger.get(), tracking.get(),
                                           ContentLoader::Current().Load<DataAsset>("stages/Wins").Get()};
        more.insert(more.end(), own.begin(), own.end());
        Add<FlexibleSideContentGemModel>(false, more).ManualRewarded = true;
        StartEvents();
        return Model<FlexibleSideContentGemModel>("u");
    }
    // Plays a stage of the event.
    template <typename Event>
    void Play(FlexibleSideContentGemModel &model) {
        // The event's own progression is made current before the level is chosen, and the result
        // is sent between load and unload. CurrentLevel has to be read before the result, since a
        // win moves it on. The steps at the end give the model time to deal with the result.
        Get<ILevelProgressionManager>().SwitchToFlexibleSideContent(model.Uuid(), true, false);
        ServiceRef<ILevelDataPayload>()->SetCurrentLevel(model.CurrentLevel());
        Services::Event()->Dispatch<MatchGame::LevelLoadComplete>();
        Services::Event()->Dispatch<Event>();
        Services::Event()->Dispatch<MatchGame::LevelUnloadComplete>();
        Step(2);
    }
    // Turns the two out parameters into a pair of progress and target, so that one comparison
    // checks both.
    static std::pair<int32_t, int32_t> NextReward(const FlexibleSideContentGemModel &model) {
        std::pair<int32_t, int32_t> next;
        model.GetCurrentProgressToNextReward(next.first, next.second);
        return next;
    }

    const Owned<DataAsset> pool = CreateAsset<RandomLevelPoolComponent>();
    const Owned<DataAsset> trigger = CreateAsset<EventTriggerComponent>();
    const Owned<DataAsset> tracking = CreateAsset<FlexibleSideContentTrackingComponent>();
};

// An event that has been activated, with no stage won yet. The comma at the end is needed because
// Give puts the event's definition right behind it.
constexpr std::string_view begun = R"(data: {startTime: 1}, scores: {levelWin: 0},)";

// With tiers at 3 and 6, 4 wins are 4 - 3 = 1 step on a way of 6 - 3 = 3; with the tier at 6 alone
// they are 4 of 6. Where no reward lies ahead, as at 6 wins, the answer is 0 of 1, so the target
// is not zero even then.
TEST_F(SideContentTest, TheWayToTheNextRewardLeavesOutWhatWasClaimed) {
    struct Case {
        int32_t wins;
        std::vector<std::string> tiers;
        std::pair<int32_t, int32_t> expected;
    };
    const Case cases[] = {{0, {"3", "6"}, {0, 3}},
                          {4, {"3", "6"}, {1, 3}},
                          {6, {"3", "6"}, {0, 1}},
                          {4, {"6"}, {4, 6}},
                          {2, {"word"}, {0, 1}}};
    Add<FlexibleSideContentGemModel>(false, {pool.get()});
    for (const auto &[wins, tiers, expected] : cases) {
        servers->events.clear();
        Give("InProgress", "data: {startTime: 1}, scores: {levelWin: " + ToText(wins) + "},", tiers);
        // Only the first round has no manager yet and must start the events; the later rounds
        // fetch into the one that is running.
        manager ? Fetch() : StartEvents();
        EXPECT_EQ(NextReward(Model<FlexibleSideContentGemModel>("u")), expected) << wins;
        // All cases share one event id. Fetching an empty list in between takes the old event
        // away, so the next case begins with a new event instead of an update of this one.
        servers->events.clear();
        clock.Advance(TimeSpan::FromSeconds(10));
        Fetch();
        clock.Advance(TimeSpan::FromSeconds(10));
    }
}

// The win is written straight into the server's scores, so the model can learn of it only through
// the fetch. One win puts the player on stage 1 + 1 = 2.
TEST_F(SideContentTest, StagesThatWereWonOnAnotherDeviceAreBehindThePlayer) {
    Give("InProgress", begun, {"2"});
    const auto &model = Begin();
    (*servers->Event("u").Scores)["levelWin"] = 1;
    clock.Advance(TimeSpan::FromSeconds(10));
    Fetch();
    EXPECT_EQ(model.CurrentLevel(), 2);
}

// This client sees the event as Ready and does not start it; state and start time come together
// from the server. The flow service must know the model after such a fetch too, not only after an
// activation on this device.
TEST_F(SideContentTest, ItsStagesAreOpenWhereItWasBegunOnAnotherDevice) {
    Give("Ready", "", {"2"});
    const auto &model = Begin();
    auto &event = servers->Event("u");
    event.State = GemUserEventState::InProgress;
    event.Data = {{"startTime", 1}};
    clock.Advance(TimeSpan::FromSeconds(10));
    Fetch();
    EXPECT_TRUE(ServiceRef<IFlexibleSideContentTransitionFlowService>()->GetModel(model.Uuid()));
}

// The null stands behind the default duration in the JSON text and takes its place. Begin is not
// used, because it looks up a model that must not exist here. What is expected instead is a single
// error that names the field.
TEST_F(SideContentTest, ItIsNoEventWithoutADuration) {
    Give("InProgress", begun, {}, "duration: null,");
    Add<FlexibleSideContentGemModel>(false, {pool.get()});
    StartEvents();
    EXPECT_EQ(Models().GetById("u"), nullptr);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("duration")));
}

// Goes through the states Upcoming, Ready and InProgress. The trigger asks for a row of two wins,
// and these are won on levels 5 and 6, not on the event's own stages.
TEST_F(SideContentTest, ARowOfWinsStartsItAndOnlyThenItIsActive) {
    Give("Upcoming", "data: {},", {"2"}, R"(eventTriggers: [{type: "winStreak", point: 2}],)");
    const Owned<DataAsset> start(static_cast<DataAsset *>(
        Type::Find("Tarrowby.ScriptableStartFlexibleSideContentGemModelValidator")->New<DataAsset>()));
    auto &model = Begin({start.get()});
    EXPECT_FALSE(model.UsesTriggerActivation());
    servers->Event("u").State = GemUserEventState::Ready;
    clock.Advance(TimeSpan::FromSeconds(10));
    Fetch();
    EXPECT_TRUE(model.UsesTriggerActivation());
    EXPECT_FALSE(model.IsActive());
    // The check of the state stands at the head of the loop, so in the second round it shows that
    // one win alone has not started the event.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(servers->Event("u").State, GemUserEventState::Ready);
        Get<ILevelProgressionManager>().SetUnlockedLevel(5 + i);
        ServiceRef<ILevelDataPayload>()->SetCurrentLevel(5 + i);
        Win(5 + i, 1, 100);
        clock.Advance(TimeSpan::FromSeconds(10));
        // Only the fetch after the second win is held back. Its answer comes with the call of
        // Answer below, when the row is already complete, and must not undo the start.
        servers->isSlow = i == 1;
        Fetch();
    }
    servers->Answer();
    Step(3);
    EXPECT_TRUE(model.PrerequisiteComplete());
    EXPECT_EQ(model.GemUserEvent()->State, GemUserEventState::InProgress);
    EXPECT_TRUE(model.IsActive());
    EXPECT_EQ(model.CurrentRound(), 1);
    // Of the 3'600'000 ms at most 100 seconds may be gone, which shows that the start time was set
    // during this test.
    EXPECT_GT(model.TimeLeft(), 3'500'000);
    EXPECT_TRUE(ServiceRef<IFlexibleSideContentTransitionFlowService>()->GetModel("u"));

    // The state was found to be InProgress just above, so here the missing start time alone makes
    // the event inactive.
    model.SetStartTime(0);
    EXPECT_FALSE(model.IsActive()) << "as between its start and its activation";
}

// InProgress with empty data is what remains if the state was stored but the start time was not.
// The model must then fill in the start itself, and the time left shows that an almost full hour
// begins now.
TEST_F(SideContentTest, AnActivationThatTheEndOfTheGameCutOffIsMadeGood) {
    Give("InProgress", "data: {},", {"2"});
    const auto &model = Begin();
    EXPECT_TRUE(model.IsActive());
    EXPECT_EQ(model.CurrentRound(), 1);
    EXPECT_GT(model.TimeLeft(), 3'500'000);
}

TEST_F(SideContentTest, StagesCountAndPayWhatWasWon) {
    std::vector<std::string> told;
    // Notes the state and the completion rate of each update. One win in five stages is 20 percent
    // and two wins are 40. The loss and the reset add no entry to the list that is compared at the
    // end.
    Services::Event()->AddEventHandler<GemUpdateEvent>(
        [&](GemUpdateEvent &event) { told.push_back(event.Data->at("state") + ToText(event.CompletionRate)); });
    Give("InProgress", begun, {"2", "5"});
    auto &model = Begin();
    // Made once, before the first win, and asked again later: it has to follow the model and must
    // not keep the level of the moment it was made.
    const FlexibleSideContentLevelProgression track(model);
    EXPECT_EQ(track.MaxLevel(), 5);
    EXPECT_EQ(track.GetLevelBundleMapping(2), "b");
    // The tests that play stages register the coordinator first, since the results of Play are
    // counted through it.
    model.RegisterLevelWinProgressCoordinator();

    Play<MatchGame::LevelPreWinEvent>(model);
    EXPECT_TRUE(model.HasMadeProgress());
    // With one win the player stands on stage 2, and a second win would earn the tier at 2. The
    // reward is in sight but not yet earned, so there is no unclaimed tier.
    EXPECT_TRUE(model.DoesCurrentLevelHasReward());
    EXPECT_EQ(model.GetUnclaimedTier(), "");
    model.ProgressAnimationDone();
    Play<MatchGame::LevelLoseEvent>(model);
    EXPECT_TRUE(model.HasLostProgress());
    EXPECT_EQ(model.CurrentWinCount(), 1);
    Play<MatchGame::LevelPreWinEvent>(model);
    // The loss in between has not moved the starting point: the progress to be shown runs from 1
    // to 2 of 2.
    EXPECT_EQ(model.PreviousProgress(), 1);
    EXPECT_EQ(model.PreviousTarget(), 2);
    EXPECT_EQ(model.GetProgressTarget(), 2);
    EXPECT_EQ(track.CurrentLevel(), 3);

    ASSERT_EQ(model.GetUnclaimedTier(), "2");
    int claimed = 0;
    model.ClaimTierReward("2", [&] { ++claimed; }, {});
    Step(2);
    EXPECT_EQ(claimed, 1);
    EXPECT_EQ(model.GetUnclaimedTier(), "");

    // A reset takes back the wins but not the claims. Tier 2 stays claimed although the count is
    // at 0 again, so the way to the next reward leads from 0 straight to 5.
    model.ResetProgression();
    Step(2);
    EXPECT_EQ(model.CurrentLevel(), 1);
    EXPECT_EQ(NextReward(model), std::pair(0, 5)) << "the first one is claimed";
    // The -1 stands for an absent score, so that a missing entry does not pass for a zero.
    EXPECT_EQ(servers->Event("u").Scores->Find("levelWin") ? *servers->Event("u").Scores->Find("levelWin") : -1, 0);
    EXPECT_THAT(told, ElementsAre("PROGRESS20", "PROGRESS40", "CLAIM40"));
}

// The mark of a lost stage must outlive the model object, so it has to be stored with the event
// and not just held in memory.
TEST_F(SideContentTest, ALostStageIsStillLostAfterARestart) {
    Give("InProgress", begun, {"2"});
    auto &model = Begin();
    model.RegisterLevelWinProgressCoordinator();
    Play<MatchGame::LevelLoseEvent>(model);
    // Stands for a restart: the model objects are dropped and built again from what the server
    // holds. References from before are of no use afterwards, which is why the new model is
    // returned.
    const auto fetchAnew = [&]() -> FlexibleSideContentGemModel & {
        Models().RemoveModelInstances();
        clock.Advance(TimeSpan::FromSeconds(10));
        Fetch();
        return Model<FlexibleSideContentGemModel>("u");
    };
    auto &later = fetchAnew();
    EXPECT_TRUE(later.HasLostProgress());
    later.ProgressAnimationDone();
    // Gives the cleared mark time to be stored before the next restart reads it back.
    Step();
    EXPECT_FALSE(fetchAnew().HasLostProgress());
}

// All five stages are won but neither reward is claimed. The unlocked level stays at 5 instead of
// going to 5 + 1, as there is no sixth stage, and of the two open tiers the lower one is named
// first.
TEST_F(SideContentTest, ItsEndPaysWhatWasNotClaimed) {
    Give("InProgress", R"(data: {startTime: 1}, scores: {levelWin: 5},)", {"2", "5"});
    auto &model = Begin();
    EXPECT_TRUE(model.HasReachedLastTier());
    EXPECT_EQ(FlexibleSideContentLevelProgression(model).UnlockedLevel(), 5);
    EXPECT_EQ(model.GetUnclaimedTier(), "2") << "the game was closed before";
    model.UpdateScore("levelWin", 5);
    Step(2);
    // Ending the event twice must come to the same as ending it once.
    model.TerminateEvent();
    model.TerminateEvent();
    Step(3);
    for (const auto &[id, reward] : *servers->Event("u").Rewards)
        EXPECT_TRUE(reward.Claimed) << id;
    EXPECT_EQ(servers->Event("u").State, GemUserEventState::Rewarded);
}

// The data are empty, so the event's hour begins with this test and can run out within it.
TEST_F(SideContentTest, WithoutABadgeItEndsOnceThePlayerHasLeftItsStages) {
    Give("InProgress", "data: {}, scores: {levelWin: 0},", {"1"});
    auto &model = Begin();
    model.RegisterLevelWinProgressCoordinator();
    Play<MatchGame::LevelPreWinEvent>(model);
    // 4000 seconds are more than the duration of 3'600'000 ms, which is 3600 seconds. The event
    // must stay active all the same while the player is in its stages; only the switch to the
    // default world below lets it end and pay.
    StepSeconds(4000);
    StepSeconds(2);
    EXPECT_TRUE(model.IsActive());

    Get<ILevelProgressionManager>().SwitchModel(WorldType::DEFAULT, true, false);
    StepSeconds(2);
    Step(3);
    EXPECT_EQ(servers->Event("u").State, GemUserEventState::Rewarded);
    EXPECT_TRUE(servers->Event("u").Rewards->Find("1")->Claimed);
}

TEST_F(SideContentTest, ItStaysOpenUntilItsLastRewardsCouldBePaid) {
    bool isDiskFull = true;
    int paid = 0;
    Give("InProgress", "data: {startTime: 1}, scores: {levelWin: 2},", {"2"});
    auto &model = Begin();
    Kelvane::GemSdk::HostsideGemService::Service()->AddRewardApplier([&](const auto &...) {
        // Throws before counting, so `paid` holds only the payments that went through.
        if (isDiskFull)
            throw Error("The disk is full");
        ++paid;
    });
    model.UpdateScore("levelWin", 2);
    StepSeconds(5);
    EXPECT_TRUE(model.IsActive());
    EXPECT_EQ(TakeErrors().size(), 2U) << "not at every second";

    isDiskFull = false;
    // Nothing asks for the payment again, so the event has to make the new attempt by itself
    // within these 15 seconds. A count of exactly one shows that the failed attempts do not lead
    // to extra payments.
    StepSeconds(15);
    EXPECT_EQ(paid, 1);
    EXPECT_EQ(servers->Event("u").State, GemUserEventState::Rewarded);
}

TEST_F(SideContentTest, DevelopersDrawItsLevelsAndEndIt) {
    Give("InProgress", begun, {});
    Begin();
    const DebugPage page("FlexibleSideContentDebugWidget");
    EXPECT_TRUE(page.Has("Instance 1: moon (InProgress)"));
    EXPECT_TRUE(page.Has("Total Levels: 5 | Unplayed: 5"));
    // Stage 1 has "a" as its only level, so even a random draw has a known result. The drawn level
    // counts as played, which takes the unplayed ones from 5 to 4 until the history is reset.
    page.Click("Random");
    EXPECT_TRUE(page.Has("Selected: a"));
    EXPECT_TRUE(page.Has("[Tier 1] a"));
    EXPECT_TRUE(page.Has("Total Levels: 5 | Unplayed: 4"));
    page.Click("Reset Level Pool History");
    EXPECT_TRUE(page.Has("No levels played yet"));
    page.Click("Terminate Event");
    Step(3);
    EXPECT_EQ(servers->Event("u").State, GemUserEventState::Rewarded);
    page.Click("Refresh");
    Step(2);
    EXPECT_TRUE(page.Has("No FlexibleSideContentGemModel instances found"));
}

// A theme's title is only shown if the theme also has a mainTextMaterial.
TEST_F(SideContentTest, PartsTakeFromTheThemeWhatItHas) {
    Services::Container().BindInstance(std::make_shared<AssetService>());
    ContentLoader &content = ContentLoader::Current();
    // Both pictures have the same content, so the checks below can tell them apart only as sprite
    // objects, not by their look.
    const std::string picture = R"(<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4"/>)";
    // The image in the parts starts out with the sun while the theme offers the moon, so the
    // sprite shows at each moment whether the theme is applied.
    content.Mount("night", {{"Theme.json", R"({"type": "FlexibleSideContentThemeData", "mainIcon": "night/moon",
                                "infoScreenTitleKey": "moon"})"},
                            {"moon.svg", picture},
                            {"sun.svg", picture},
                            {"Parts.json", R"({"type": "Template", "object": {"components": {
                                "Image": {"sprite": "night/sun"}, "FlexibleSideContentMainIcon": {"mainIconImage": "."},
                                "FlexibleSideContentTitle": {"titleText": "Words"}},
                                "children": [{"name": "Words", "components": {"Label": {}}}]}})"}});
    Give("InProgress", begun, {},
         R"(theme_bundle: "night", theme_asset_guid: "night/Theme", dynamicAssetBundles: ["night"],)");
    const Owned<DataAsset> bundles = CreateAsset<DynamicAssetBundleComponent>();
    auto &model = Begin({bundles.get()});
    const SceneObject *parts = Instantiate(content.Load<SceneObject>("night/Parts").Get());
    const auto *image = parts->GetComponent<Image>();
    auto *icon = parts->GetComponent<FlexibleSideContentMainIcon>();
    // Noted before a model is bound, since unbinding must bring back this very sprite and not
    // leave the moon in place.
    const Sprite *sun = image->Sprite();

    parts->GetComponent<FlexibleSideContentTitle>()->BindModel(&model);
    icon->BindModel(&model);
    Step(5);
    EXPECT_EQ(image->Sprite(), content.Load<Sprite>("night/moon").Get());
    EXPECT_EQ(parts->GetComponentInChildren<Label>()->Text(), "Bake Off");
    icon->BindModel(nullptr);
    EXPECT_EQ(image->Sprite(), sun);
}

TEST_F(SideContentTest, WithoutAThemeOnlyTheLanternsOfWonStagesBurn) {
    Services::Container().BindInstance<ITranslationService>(std::make_shared<KeysAsTexts>());
    Give("InProgress", begun, {});
    auto &model = Begin();
    ContentLoader &content = ContentLoader::Current();
    auto &panel = *Instantiate(content.Load<SceneObject>("events/side-content/Panel").Get())
                       ->GetComponent<FlexibleSideContentStagePanelScrollObject>();
    // Both states are set up on the same panel, one after the other, so the picture of the first
    // must not remain when the panel is used again for a won stage.
    for (const auto &[status, picture] :
         {std::pair(StagePanelStatus::Locked, "lantern-off"), std::pair(StagePanelStatus::Completed, "lantern")}) {
        const auto stage = std::make_shared<FlexibleSideContentStagePanelScrollObjectData>("1", status, RewardModels());
        stage->gemModel = &model;
        panel.SetupWithData(stage, 0, false);
        const std::vector<Image *> images = panel.GetComponentsInChildren<Image>(true);
        // The search includes inactive children. It takes for granted that the panel has an image
        // named "Lantern"; without one the iterator would be the end and must not be read.
        EXPECT_EQ((*std::ranges::find(images, "Lantern", &Image::Name))->Sprite(),
                  content.Load<Sprite>("events/side-content/pictures/" + std::string(picture)).Get());
    }
}

}
}

/*
 * Tests the worlds a player can progress in: the main map, the rainbow run behind it, side worlds
 * fed by quests, events with screens of their own, and the records of races, medals and streaks.
 * The quests, models and screens defined first answer with fixed or settable values and are bound
 * in place of the game's services. Many tests go through ILevelProgressionManager: they switch or
 * reset it, play rounds with Win and compare the chosen world with the others. Side worlds take up
 * their quest at a transition event, so that is dispatched before a quest's numbers are expected.
 */
#include "Game/Configuration/GameConfig.h"
#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/EventKit/Pvp/IBasicPVPModel.h"
#include "Game/Events/LoadingEvents.h"
#include "Game/Events/PlayerEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/LiveEvents/GoldMedals/IGoldMedalQuestModel.h"
#include "Game/LiveEvents/IslandStroll/FakeWalk.h"
#include "Game/LiveEvents/SideContent/IFlexibleSideContentWorld.h"
#include "Game/LiveEvents/SuperRainbow/ISuperRainbowCakeQuestModel.h"
#include "Game/LiveEvents/TallCake/FakeInvitation.h"
#include "Game/Player/PlayerFixture.h"
#include "Game/Player/RainbowRun.h"
#include "Game/Player/Records/PVPData.h"
#include "Game/Player/Stats.h"
#include "Game/Player/Worlds/EventStateCleanUpUtil.h"
#include "Game/Player/Worlds/SuperRainbowCake.h"
#include "Game/Player/Worlds/WorldProgressions.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/UIService.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"
#include "StandIns/Backend/TestBackend.h"

#include "Engine/LiveEvents/Quests/AbstractQuestModel.h"
#include "Engine/LiveEvents/Quests/QuestEvents.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Json.h"

namespace Tarrowby {
namespace {

using Norvex::Services;
using testing::ElementsAre;

struct WorldsTest : PlayerTest {
    ILevelProgressionManager &Progression() { return Get<ILevelProgressionManager>(); }
    // Makes a quest the one that the quest manager serves. The reference outlives the local
    // pointer, so it relies on ProvideModel holding the quest.
    template <typename Quest>
    Quest &Running() {
        const auto quest = std::make_shared<Quest>();
        ProvideModel<Norvex::IQuestModelManager>(quest);
        return *quest;
    }
};

// Keeps its unlocked level in a field, so a test can set it or see what a win has written.
struct WalkOfThreeLevels : FakeWalk {
    int32_t LevelCount() const override { return 3; }
    int32_t UnlockedLevel() const override { return unlocked; }
    void SetUnlockedLevel(int32_t value) override { unlocked = value; }
    int32_t unlocked = 1;
};

struct ChallengeOfThreeLevels : WalkOfThreeLevels, ITierChallengeQuestModel {
    int32_t CompletedTier() const override { return 0; }
};

// Answers with constants and ignores what it is told. Its unlocked level of 1 differs from the 2
// of the challenge it is used against, which shows whose number a world gives.
struct ChallengeThatBegins final : Norvex::AbstractQuestModel, ITierChallengeQuestModel {
    bool PreviouslyCompleted() const override { return false; }
    bool PreviouslyExpired() const override { return false; }
    Dictionary ConfigTree() const override { return nullptr; }
    int32_t WorldId() const override { return 1; }
    int32_t LevelCount() const override { return 3; }
    std::string GetLevelMapping(int32_t) const override { return {}; }
    int32_t CurrentLevel() const override { return 1; }
    void SetCurrentLevel(int32_t) override {}
    int32_t UnlockedLevel() const override { return 1; }
    void SetUnlockedLevel(int32_t) override {}
    int32_t CompletedTier() const override { return 0; }
};

struct MedalEvent : FakeEventModel, IGoldMedalQuestModel {};

struct WorldOfAnEvent : IFlexibleSideContentWorld {
    struct Stages : QuestLevelProgression {
        int32_t Type() const override { return WorldType::FLEXIBLE_SIDE_CONTENT; }
        void ChooseQuest() override {}
    };
    std::string Uuid() const override { return "fair"; }
    std::shared_ptr<ILevelProgression> CreateProgression() override { return std::make_shared<Stages>(); }
};

// Views finish loading when the test says so.
struct ScreensOfAnEvent : Norvex::UIManager, IUIService {
    // Stores the callback without calling it, which holds the transition until a test calls
    // finishLoading.
    void LoadRootCanvasViewIfNeeded(int32_t, ViewAction onComplete) override { finishLoading = onComplete; }
    void SwapRootCanvasView(int32_t type, SceneObject *) override { shown.push_back(type); }
    void RefreshRootCanvasView(int32_t) override {}
    ViewAction finishLoading;
    std::vector<int32_t> shown;
};

struct CakeEvent : FakeEventModel, ISuperRainbowCakeQuestModel {
    bool IsPortalActive() const override { return isOpen; }
    bool IsPortalActiveWorldAgnostic() const override { return isOpen; }
    bool WillLoseProgressOnLoss() const override { return isOpen; }
    bool CanShowFtueOnPreLevelPopup() override { return false; }
    bool CanShowPortalCloseOnMapEntry() override { return false; }
    bool CanShowUnlockOnMapEntry() override { return false; }
    void TryTrackExpiration() override {}
    bool isOpen = false;
};

TEST_F(WorldsTest, WhoHasWonTheLastLevelGoesOnWhenMoreEpisodesOpen) {
    const auto openEpisodes = [](int count) {
        Services::Config()->Get<GameConfig>()->FromObject(Dictionary{{"maxEpisodes", count}});
    };
    openEpisodes(1);
    const int32_t last = Player().MaxLevel();
    Player().SetUnlockedLevel(last);
    Win(last, 3, 9000);
    openEpisodes(2);
    // The second win opens the next level, now that there is one. It is the weaker win, so the
    // score stays 9000, and the level counts as beaten once.
    Win(last, 1, 2000);
    EXPECT_THAT((std::vector{Player().UnlockedLevel(), Get<Levels>()[last].Score(), Get<Stats>().BeatenLevels()}),
                ElementsAre(last + 1, 9000, 1));
}

TEST_F(WorldsTest, BehindTheLastLevelTheRainbowRunKeepsBooksOfItsOwn) {
    Services::Config()->Get<LevelMappingConfig>()->RainbowRunProgression = {{"1", "first"}, {"2", "second"}};
    Player().SetUnlockedLevel(Player().MaxLevel());
    // Reset picks the world anew. Having the last level unlocked isn't enough for the rainbow run;
    // it has to be won.
    Progression().Reset();
    EXPECT_EQ(Progression().Type(), WorldType::DEFAULT);
    Win(Player().MaxLevel(), 1, 100);
    Progression().Reset();
    ASSERT_EQ(Progression().Type(), WorldType::RAINBOW_RUN);

    for (int level = 1; level <= 22; level++)
        Win(level, 2, 500);
    // The two mapped levels repeat, odd numbers giving first and even ones second, so 23 is first.
    EXPECT_EQ(Progression().GetLevelBundleMapping(23), "first");
    EXPECT_EQ(Get<Levels>()[22].Score(), 0);
    Restart();
    RainbowRun &run = Get<RainbowRun>();
    // Level 2 has lost its score over the restart and level 3 still has it. The cut lies between
    // them, which leaves twenty of the 22 levels won, 3 to 22.
    EXPECT_THAT((std::vector{run.UnlockedLevel(), run.Levels()[2].Score(), run.Levels()[3].Score()}),
                ElementsAre(23, 0, 500));
}

TEST_F(WorldsTest, OnlyProgressFromElsewhereMovesTheMap) {
    int jumps = 0;
    Services::Event()->AddEventHandler<RequestJumpToEpisode>([&] { ++jumps; });
    // Reports a replaced state, lets a frame pass and returns the jumps asked for since the last
    // call, setting the count back to 0.
    const auto jumpsOfAChangedState = [&] {
        UserStateRecovered changed;
        changed.StateReplaced = true;
        Services::Event()->Dispatch(changed);
        Step();
        return std::exchange(jumps, 0);
    };
    for (const int32_t world : {WorldType::DEFAULT, WorldType::RAINBOW_RUN}) {
        SCOPED_TRACE(world);
        Progression().SwitchModel(world, true, false);
        // This progress was made by playing here, so the map must stay where it is.
        Win(Progression().UnlockedLevel(), 1, 100);
        EXPECT_EQ(jumpsOfAChangedState(), 0);
    }
    // Set in the tree itself, past the player's methods, which makes it look like progress from
    // elsewhere.
    State().Set("unlockedLevel", 9);
    EXPECT_EQ(jumpsOfAChangedState(), 1);
}

TEST_F(WorldsTest, ASideWorldsProgressIsItsQuestsAndEarnsNoStars) {
    Facts::Are("");
    const WalkOfThreeLevels &walk = Running<WalkOfThreeLevels>();
    Progression().SwitchModel(WorldType::BISCANE_WALK, false, false);
    EXPECT_EQ(Progression().MaxLevel(), 1) << "the quest is chosen when the player sets out";
    IslandTransitionStartEvent setOut;
    setOut.NewWorldType = WorldType::BISCANE_WALK;
    Services::Event()->Dispatch(setOut);

    // Level 4 lies beyond the three of the quest: the third win leaves 4 unlocked and the fourth
    // adds nothing. The player's own level, stars and attempts stay as they were.
    for (int level = 1; level <= 4; level++)
        Win(level, 3, 500);
    EXPECT_THAT(
        (std::vector{walk.unlocked, Player().UnlockedLevel(), Get<Stats>().Stars(), Get<Levels>()[1].Attempts()}),
        ElementsAre(4, 1, 0, 0));
}

TEST_F(WorldsTest, TheChallengeIsTheSubQuestOfItsInvitationUntilThePlayerLeaves) {
    Facts::Are("");
    const auto invitation = std::make_shared<FakeInvitation>();
    const auto challenge = std::make_shared<ChallengeOfThreeLevels>();
    challenge->theId = "challenge";
    challenge->unlocked = 2;
    invitation->subQuests = {challenge.get()};
    const auto quests = std::make_shared<FakeModels<Norvex::IQuestModelManager>>();
    quests->models = {{"invitation", invitation}, {"challenge", challenge}};
    Services::Container().BindInstance<Norvex::IQuestModelManager>(quests);

    const ILevelProgression &world = *Progression().GetModel(WorldType::TIER_CHALLENGE);
    // Setting out to the challenge takes up the sub quest with its 2. Leaving for the main map
    // lets go of it, and without a quest the world answers 1.
    for (const auto &[goal, unlocked] : {std::pair(WorldType::TIER_CHALLENGE, 2), {WorldType::DEFAULT, 1}}) {
        IslandTransitionStartEvent setOut;
        setOut.NewWorldType = goal;
        Services::Event()->Dispatch(setOut);
        EXPECT_EQ(world.UnlockedLevel(), unlocked);
    }
    ChallengeThatBegins begun;
    // An activation makes the world look for its quest again. It must find the invitation's sub
    // quest with 2, not adopt the announced one, which would give 1.
    Services::Event()->Dispatch(Norvex::QuestModelActivated(&begun));
    EXPECT_EQ(world.UnlockedLevel(), 2);
}

TEST_F(WorldsTest, EachWorldHasItsOwnMedalsWhileTheEventRuns) {
    const auto medalsOf = [&](int32_t world) -> IGoldMedalData & {
        return dynamic_cast<IGoldMedalProgression &>(*Progression().GetModel(world)).GoldMedalData();
    };
    IGoldMedalData &onMap = medalsOf(WorldType::DEFAULT), &inRun = medalsOf(WorldType::RAINBOW_RUN);
    Progression().SetCurrentLevel(4);
    // The medal is recorded for level 4, the current one, before an event runs. It must not show
    // until there is one, and then it shows without being won again.
    onMap.ChangeState(GoldMedalStateEnum::Success);
    onMap.SetGoldMedalCount(1);
    EXPECT_FALSE(onMap.HasGoldMedal(4));
    Running<MedalEvent>();
    EXPECT_THAT((std::vector{onMap.HasGoldMedal(4), onMap.HasGoldMedal(3), inRun.HasGoldMedal(4)}),
                ElementsAre(true, false, false));
    EXPECT_THAT((std::vector{onMap.GoldMedalCount(), inRun.GoldMedalCount()}), ElementsAre(1, 0));
}

TEST_F(WorldsTest, AnEventsScreenComesWhenItIsLoadedAndNotTooSoon) {
    const auto screens = std::make_shared<ScreensOfAnEvent>();
    Services::Container().BindInstance<IUIService>(screens);
    Services::Container().BindInstance<Norvex::IUserInterfaceService>(screens);
    Services::Container().Bind(Type::Of<IFlexibleSideContentTransitionFlowService>(),
                               *Type::Find("Tarrowby.FlexibleSideContentTransitionFlowService"));
    std::vector<std::string> heard;
    Services::Event()->AddEventHandler<GameEventLoadingStarted>([&] { heard.push_back("covered"); });
    Services::Event()->AddEventHandler<GameEventFinishedLoading>([&] { heard.push_back("loaded"); });
    Services::Event()->AddEventHandler<MapReady>([&] { heard.push_back("back"); });

    // Not registered yet, so the switch fails with an error; the same call works after
    // RegisterModel.
    Progression().SwitchToFlexibleSideContent("fair", false, true);
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("No progression model found for eventId fair")));
    WorldOfAnEvent fair;
    Norvex::ServiceRef<IFlexibleSideContentTransitionFlowService>()->RegisterModel(fair);
    Progression().SwitchToFlexibleSideContent("fair", false, true);
    EXPECT_TRUE(Progression().IsSideContentActive());
    Step(60);
    EXPECT_THAT(heard, ElementsAre("covered"));
    screens->finishLoading(nullptr);
    Step();
    EXPECT_THAT(screens->shown, ElementsAre(CanvasViewType::FLEXIBLE_SIDE_CONTENT_MAIN));

    Progression().ReturnToFlexibleSideContentCanvas();
    Step(3);
    screens->finishLoading(nullptr);
    // The view has loaded after 3 frames, but the cover is kept for a while: after 18 frames it is
    // still there, and after 24 loaded and back have both come.
    Step(15);
    EXPECT_THAT(heard, ElementsAre("covered", "loaded", "covered"));
    Step(6);
    EXPECT_THAT(heard, ElementsAre("covered", "loaded", "covered", "loaded", "back"));

    // With its model gone the event has no canvas to return to, so an error is logged and the main
    // map takes over.
    Norvex::ServiceRef<IFlexibleSideContentTransitionFlowService>()->UnRegisterModel(fair);
    Progression().ReturnToFlexibleSideContentCanvas();
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("No eventId found")));
    EXPECT_EQ(Progression().Type(), WorldType::DEFAULT) << "the event ended during a level";
}

TEST_F(WorldsTest, WhatIsWonInTheFrameOfAReplacedStateGoesIntoTheNewOne) {
    struct Race : FakeEventModel, IBasicPVPModel {
        const std::vector<ItemData> &GetLeaderboardList() override { return rows; }
        std::unique_ptr<BasePVPState> CreatePVPState(const Dictionary &pvp) const override {
            return std::make_unique<CrownRace>(pvp, Id());
        }
        std::vector<ItemData> rows;
    } model;
    model.theId = "race";
    End();
    TestBackend backend;
    Start();
    Step(60);
    // Fetched before the state is replaced and used after it, because such a reference has to
    // follow into the new tree.
    const auto &race = dynamic_cast<CrownRace &>(*Get<PVPData>().GetEventData(&model));
    const Dictionary oldTree = State();
    // Runs in the middle of the change, once the new tree with level 7 is there. Setting 8 first
    // makes the condition false, so changes made here don't set it off again.
    Services::Client()->OnStateChange.Add({&Player(), [&](const gs::state::StateEventArgs &) {
                                               if (State() != oldTree && Get<RainbowRun>().UnlockedLevel() == 7) {
                                                   Get<RainbowRun>().SetUnlockedLevel(8);
                                                   Get<RainbowRun>().Levels()[7].SetScore(500);
                                                   race.SetTrophies(3);
                                               }
                                           }});
    // Has to be stored before SetSocialId, which brings this state in to replace the current one.
    backend.Steer<StandIns::PlayerStates>()->StoreSocial("fb1001", {{"rainbowRun", Dictionary{{"unlockedLevel", 7}}}});
    Services::Client()->SetSocialId("fb1001");
    Step(120);
    EXPECT_THAT((std::vector{Get<RainbowRun>().Levels()[7].Score(), race.Trophies()}), ElementsAre(500, 3));
    // The backend is a local and goes before the fixture is torn down, so the game has to end
    // first.
    End();
}

TEST_F(WorldsTest, WinsAtTheOpenPortalMakeAStreak) {
    CakeEvent &event = Running<CakeEvent>();
    SuperRainbowCake &cake = Get<SuperRainbowCake>();
    // Wins outside the portal aren't counted, and the current streak reads -1 there. An opening
    // without a win is recorded as 0 like the others.
    for (const int wins : {1, 0, 3}) {
        Win(1, 1, 100);
        EXPECT_EQ(cake.CurrentWinStreak(), -1);
        event.isOpen = true;
        Services::Event()->Dispatch<SRCPortalOpenedEvent>();
        for (int win = 0; win < wins; win++)
            Win(1, 1, 100);
        event.isOpen = false;
        Services::Event()->Dispatch<SRCPortalClosedEvent>();
    }
    // Newest first. The average of 3, 0 and 1 is 4 / 3, rounded to two places.
    EXPECT_THAT(cake.PreviousWinStreaks(), ElementsAre(3, 0, 1));
    EXPECT_FLOAT_EQ(cake.AverageWinStreak(), 1.33f);
}

TEST_F(WorldsTest, OnlyEventsThatAreOverLeaveTheState) {
    // Expiry times are in milliseconds, hence the factor of 1000; the 1 used below is long past.
    const int64_t yesterday = (Norvex::DateTimeUtil::GetUnixTime() - 86400) * 1000;
    const auto quest = [](int state, int64_t end) {
        return Dictionary{{"state", state}, {"vars", Dictionary{{"expiresAt", end}}}};
    };
    // known and paid stay because the backend lists them. Of the rest, dropped, rewarded and
    // expired go. begun stays for its state 2, to claim because it ended just yesterday, and
    // endless because it has no end.
    State().Set("quests", Dictionary{{"known", quest(0, 1)},
                                     {"paid", quest(5, 1)},
                                     {"dropped", quest(0, 1)},
                                     {"begun", quest(2, 1)},
                                     {"rewarded", quest(5, 1)},
                                     {"expired", quest(6, 1)},
                                     {"to claim", quest(6, yesterday)},
                                     {"endless", Dictionary{{"state", 5}}}});
    const auto begun = [](int days) {
        return Dictionary{{"activateTime", Norvex::DateTimeUtil::GetUnixTime() - days * 86400}};
    };
    // The limit lies between 27 and 29 days: old goes, recent stays, and running stays in spite of
    // its 29 days because it is among the events.
    State().Set("pvp", Dictionary{{"old", begun(29)}, {"recent", begun(27)}, {"running", begun(29)}});
    const auto kept = [&](const char *key) {
        return StoredKeysOf(Norvex::UntypedDictionaryHelper::GetSubDictionary(State(), key, false));
    };

    EventStateCleanUpUtil::CleanQuests();
    EXPECT_EQ(kept("quests").size(), 8u) << "without the backend's list nothing is known";
    Services::Client()->Config().Set("__gs", Json::Parse(R"({"quests": {"known": {}, "paid": {}}})"));
    EventStateCleanUpUtil::CleanQuests();
    EventStateCleanUpUtil::CleanPVP({{"events", Dictionary{{"running", Dictionary()}}}});
    EXPECT_THAT(kept("quests"), testing::UnorderedElementsAre("known", "paid", "begun", "to claim", "endless"));
    EXPECT_THAT(kept("pvp"), testing::UnorderedElementsAre("recent", "running"));
}

}
}

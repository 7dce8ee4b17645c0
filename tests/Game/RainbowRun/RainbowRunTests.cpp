/*
 * Tests how runs are counted, how records are kept and when the player moves between the normal
 * map and the rainbow run. The fixture binds a manager with one tracker prototype and an island
 * manager whose world has a type that tests can change. Track configures the tracker through the
 * monitor, as game configuration would, and wins reach it as events. Time is expressed through the
 * timestamp of the newest episodes, which marks the start of a run.
 */
#include "Game/Achievements/AchievementConfigMonitor.h"
#include "Game/Achievements/AchievementModelManager.h"
#include "Game/Achievements/AchievementService.h"
#include "Game/Configuration/GameConfig.h"
#include "Game/Events/MapEvents.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Map/Worlds/IWorld.h"
#include "Game/Player/EventRecords/Achievements.h"
#include "Game/Player/Levels.h"
#include "Game/Player/PlayerFixture.h"
#include "Game/Player/RainbowRun.h"
#include "Game/RainbowRun/RainbowRunManager.h"
#include "Game/RainbowRun/RainbowRunTrackerModel.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Json.h"
#include "Foundation/SetField.h"

namespace Tarrowby {

// An island without content. Only its type matters here, and tests change it to place the player
// in another world.
struct PlainWorld : AbstractWorld {
    static void Describe(TypeDescription<PlainWorld> type) { type.Base<AbstractWorld>(); }
    int32_t Id() const override { return 1; }
    void SetId(int32_t) override {}
    int32_t Type() const override { return type; }
    std::string DisplayName() const override { return {}; }
    Routine Load(int32_t) override { return nullptr; }
    Routine EnterFlow() override { return nullptr; }
    int32_t type = WorldType::RAINBOW_RUN;
};
DESCRIBED_TYPE(PlainWorld, "Tests.PlainWorld")

namespace {

using Norvex::Services;
using testing::ElementsAre;

// In seconds, 604800. The saved record below writes its timestamps as multiples of it.
constexpr int32_t week = 7 * 24 * 60 * 60;
constexpr int32_t reset = 100 * week;

struct OneWorld : IIslandManager {
    AbstractWorld *CurrentIsland() const override { return world; }
    PlainWorld *world = SceneObject::New("World")->AddComponent<PlainWorld>();
};

// Tests the rules of the rainbow run, without its map.
struct RainbowRunTest : PlayerTest {
    // The prototype and the world are member initializers, so they exist before this body hands
    // them out. The modelType set here is the name by which the configuration in Track refers to
    // the tracker.
    RainbowRunTest() {
        SetField<AbstractAchievementModel>(prototype.get(), "modelType", "RainbowRunTrackerModel");
        Services::Container().Bind<AchievementService>();
        Services::Container().BindInstance<IIslandManager>(worlds);
        Services::Container().BindInstance<IAchievementModelManager>(std::make_shared<AchievementModelManager>(
            AchievementModelManager::Config{{Ref<AbstractAchievementModel>(prototype.get())}}));
        OpenEpisodes(2, reset);
    }
    static void OpenEpisodes(int32_t count, int32_t when) {
        Services::Config()->Get<GameConfig>()->FromObject(
            Dictionary{{"maxEpisodes", count}, {"maxEpisodesUnlockedTimestamp", when}});
    }
    // The data must be the text of a JSON object, as it is pasted into the configuration
    // unchanged. Calling it again reconfigures the tracker, and settings left out of the new data
    // no longer apply.
    RainbowRunTrackerModel &Track(const std::string &data) {
        AchievementsConfig root;
        root.FromObject(
            Json::Parse(R"({"run": {"name": "RainbowRunTrackerModel", "isActive": true, "data": )" + data + "}}"));
        monitor->UpdateFromConfig(root.modelConfigs, true);
        return *Norvex::ServiceRef<IAchievementModelManager>()->GetFirst<RainbowRunTrackerModel>();
    }
    static void WinRounds(int count) {
        for (; count > 0; --count)
            Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>();
    }
    ILevelProgressionManager &Worlds() { return Get<ILevelProgressionManager>(); }

    const Owned<RainbowRunTrackerModel> prototype = CreateAsset<RainbowRunTrackerModel>();
    const Owned<AchievementConfigMonitor> monitor = CreateAsset<AchievementConfigMonitor>();
    const std::shared_ptr<OneWorld> worlds = std::make_shared<OneWorld>();
};

TEST_F(RainbowRunTest, ARunIsCountedAndItsFeatsAreFlagged) {
    RainbowRunTrackerModel &run = Track(R"({"fanfareLevelThreshold": 5})");
    // Clears both flags before the win, so that the result tells only what this one win has
    // raised.
    const auto featsOfNextWin = [&] {
        run.NewHighScoreJustReached = run.FanfareThresholdReached = false;
        WinRounds(1);
        return std::pair(run.NewHighScoreJustReached, run.FanfareThresholdReached);
    };
    run.TryStart();
    // The next win is the fifth and meets the threshold of 5; the sixth passes it without a second
    // fanfare.
    WinRounds(4);
    EXPECT_EQ(featsOfNextWin(), std::pair(false, true));
    EXPECT_EQ(featsOfNextWin(), std::pair(false, false)) << "The first run sets no record";
    run.OnEnd();
    EXPECT_THAT((std::vector{run.CurrentScore(), run.LastScore(), run.CurrentHighScore(), run.ConsecutiveFailures()}),
                ElementsAre(0, 6, 6, 0));

    // Six wins only equal the record of 6, so the seventh is the one that beats it.
    WinRounds(6);
    EXPECT_EQ(featsOfNextWin(), std::pair(true, false));
    // These are wins eight and nine. The tenth raises no flag either, because the record was
    // already beaten at seven.
    WinRounds(2);
    EXPECT_EQ(featsOfNextWin(), std::pair(false, false)) << "Above the record there are no fanfares";
    EXPECT_TRUE(run.NewHighScore());

    worlds->world->type = WorldType::DEFAULT;
    // A win in another world must not count, so the score is still 10 afterwards.
    WinRounds(1);
    worlds->world->type = WorldType::RAINBOW_RUN;
    EXPECT_EQ(run.CurrentScore(), 10);
    run.OnEnd();
    // The second end closes a run without any win: the last score becomes 0 and one failure is
    // counted, while the all-time record keeps its 10.
    run.OnEnd();
    EXPECT_THAT((std::vector{run.AllTimeHighScore(), run.LastScore(), run.ConsecutiveFailures()}),
                ElementsAre(10, 0, 1));
}

TEST_F(RainbowRunTest, ARecordLastsForSoManyWeeksAndADamagedOneIsDropped) {
    // The current start is week 100 and the scores 9, 7 and 4 are from weeks 97, 98 and 99. With
    // two weeks to look back 9 is too old, so 7 is the record. The "?" is not a score: it costs
    // one error but not its neighbours.
    State().Set("achievements", Json::Parse(R"({"run": {"name": "RainbowRunTrackerModel", "id": "run",
        "currentWeekStartTime": 60480000, "allTimeHighScore": 50, "weeklyHighScores": [
            {"score": 9, "timestamp": 58665600}, "?", {"score": 7, "timestamp": 59270400},
            {"score": 4, "timestamp": 59875200}]}})"));
    Get<Achievements>().UpdateStateDictionary(State());
    RainbowRunTrackerModel &run = Track(R"({"weeksForHighScore": 2})");
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_EQ(run.CurrentHighScore(), 7);
    // Replaces the 4 of week 99 by 3. The 7 of week 98 is still within reach and stays the record.
    run.CSForceWeeklyHighScore(3);
    EXPECT_EQ(run.CurrentHighScore(), 7) << "the newest week is replaced";

    run.SetCurrentScore(12);
    run.OnEnd();
    EXPECT_EQ(run.CurrentHighScore(), 12);
    // Without weeksForHighScore the all-time score counts, and the 12 just reached does not lower
    // its 50.
    EXPECT_EQ(Track("{}").CurrentHighScore(), 50) << "of all time";
}

TEST_F(RainbowRunTest, ARunBeginsOnceForEachNewPartOfTheMapAndOnlyAfterTheLastHasEnded) {
    RainbowRunTrackerModel &run = Track("{}");
    run.TryStart();
    OpenEpisodes(2, reset + week);
    // While an end is still needed TryStart does nothing, even though a newer timestamp is
    // waiting. Once the flag is cleared, the run starts with that timestamp.
    run.SetEndNeeded(true);
    run.TryStart();
    EXPECT_EQ(run.CurrentWeekStartTime(), reset);
    run.SetEndNeeded(false);
    run.TryStart();
    EXPECT_EQ(run.CurrentWeekStartTime(), reset + week);
}

TEST_F(RainbowRunTest, TheLastLevelLeadsToTheRunAndNewLevelsLeadBack) {
    RainbowRunTrackerModel &tracker = Track("{}");
    RainbowRunManager run;
    const int32_t last = Player().MaxLevel();
    Player().SetUnlockedLevel(last);
    // Having the last level unlocked is not enough: the run becomes active only when that level
    // itself is won.
    EXPECT_FALSE(run.IsActive());
    Win(last - 1, 1, 100);
    EXPECT_FALSE(run.TransitionToRainbowRun());
    Win(last, 1, 100);
    EXPECT_TRUE(run.IsActive() && run.TransitionToRainbowRun());
    EXPECT_EQ(Get<RainbowRun>().UnlockedTimestamp(), Norvex::DateTimeUtil::GetUnixTime());
    // The finished island flow uses up the pending transition, so the player is not sent off
    // twice.
    Services::Event()->Dispatch<IslandFlowComplete>();
    EXPECT_FALSE(run.TransitionToRainbowRun());

    Worlds().SwitchModel(WorldType::RAINBOW_RUN, false, false);
    // Each finished round makes the manager look again, even a lost one. The first finds no new
    // episodes; the second finds the third episode, asks for the way back and marks the current
    // run as one to be ended.
    Lose(1);
    EXPECT_FALSE(run.TransitionToDefault()) << "There is nothing new";
    OpenEpisodes(3, reset + week);
    Lose(1);
    EXPECT_TRUE(run.TransitionToDefault() && run.UnlockedNewIsland() && tracker.EndNeeded());
    Win(1, 1, 100);
    // The value of last was read before the third episode opened, so last + 1 is the first of the
    // new levels.
    EXPECT_EQ(Player().UnlockedLevel(), last + 1);
}

TEST_F(RainbowRunTest, DevelopersCanForceIt) {
    RainbowRunManager run;
    for (const bool active : {true, false, true}) {
        run.ForceActive(active);
        EXPECT_EQ(run.IsActive(), active);
    }
    // Forcing the run on must not overwrite a score that the last level already has.
    Get<Levels>()[Player().MaxLevel()].SetScore(700);
    run.ForceActive(true);
    EXPECT_EQ(Get<Levels>()[Player().MaxLevel()].Score(), 700);
}

}

}

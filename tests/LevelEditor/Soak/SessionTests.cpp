/*
 * Runs whole sessions of blind games and checks how many are played, in which order, and when the
 * session ends. The constructor joins a SoakTesterPlayer and a LevelPlayer to one session and one
 * definition, and the runner's callbacks turn what happens into lines in events. Start hands over
 * the levels and begins, while Play also steps until a callback sets isOver. A test that plays
 * again has to reset isOver first, or Play would return without a single step.
 */
#include "LevelEditor/Soak/SoakTesterPlayer.h"

#include "Engine/EngineFixture.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Foundation/Random.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/SceneObject.h"
#include "LevelEditor/FrozenLevels.h"
#include "MatchGame/Levels/BaseBoardServices.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

namespace LevelEditor {
namespace {

using StatType = SoakGameStats::StatType;
using SessionType = SoakTesterDefinition::SessionType;

// Plays a session without the workbench's window, and records its events.
struct SessionTest : FrozenLevels, Norvex::EngineTest {
    SessionTest() {
        // With a fixed start of the shared random numbers a session can be repeated exactly, which
        // the comparison of whole tables relies on. It comes first so that nothing set up below
        // draws from another sequence.
        SharedRandom().Seed(7);
        SceneObject::New("Game")->AddComponent<Norvex::RootProjectContext>();
        definition->playMode = SoakTesterDefinition::PlayMode::Blind;
        definition->stopCondition = SoakTesterDefinition::StopConditions::Cycle;
        // With equal limits, each level gets exactly four games, however they end.
        definition->minAttemptsPerLevel = definition->maxAttemptsPerLevel = 4;
        definition->aiQuality = MoveAISettings::AIQuality::Low;
        levelPlayer = host->AddComponent<LevelPlayer>();
        levelPlayer->moveAISettings = ContentLoader::Current().Load<MoveAISettings>("pexlar/move-ai/Settings");
        levelPlayer->availableBoardMovesHelperDefinition =
            ContentLoader::Current().Load<MatchGame::AvailableBoardMovesHelperDefinition>("help/Moves#Finder");
        runner = host->AddComponent<SoakTesterPlayer>();
        runner->Session = &session;
        runner->SoakSettings = definition.get();
        runner->LevelPlayer = levelPlayer;
        // Only failures are recorded, so a level that loads leaves just its line of results.
        runner->OnLevelLoad = [this](const SoakTesterLevelLoadInfo &level, bool success) {
            if (!success)
                events.push_back("no " + level.BundleName());
        };
        // Writes one line per finished level with the score of each game, followed by + for a win
        // and - for anything else. A game without a score shows -1, so a level that can't be
        // loaded reads "missing: -1-".
        runner->OnScenarioSummarize = [this] {
            std::string line = session.curLevelInfo.BundleName() + ":";
            for (const SoakGameStats &game : session.gameStatsList)
                line += " " + ToText(game.GetStat(StatType::SCORE)) + (game.gameWon() ? "+" : "-");
            events.push_back(line);
        };
        runner->OnScenarioComplete = [this] { events.push_back("all levels"); };
        runner->OnSessionComplete = [this] { isOver = true; };
        // An early stop must set isOver as well, or Play would go on to its last frame. wasStopped
        // tells the two kinds of end apart.
        runner->OnStopSessionEarly = [this] { isOver = wasStopped = true; };
    }

    void Start(const std::vector<std::string> &levels) {
        std::vector<SoakTesterLevelLoadInfo> infos;
        for (const std::string &level : levels)
            infos.push_back({.FullPath = "content/levels/" + level + ".json", .Name = level});
        runner->SetLevelsToPlay(std::move(infos));
        // Puts a runner that has already been through its levels back to the first one, as some
        // tests start it more than once.
        runner->SetCurrentLevelIndex(0);
        runner->StartTests();
    }
    void Play(const std::vector<std::string> &levels) {
        Start(levels);
        // The pause of a millisecond gives the threads that play the games time to get on; without
        // it the frames could run out before the games are done. At 60,000 frames the limit is at
        // least a minute.
        for (int frame = 0; frame < 60'000 && !isOver; ++frame) {
            Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ASSERT_TRUE(isOver);
    }

    const MatchGame::BaseBoardServices services;
    Owned<SoakTesterDefinition> definition = CreateAsset<SoakTesterDefinition>("Rates");
    SoakSession session;
    SceneObject *const host = SceneObject::New("Soak");
    LevelPlayer *levelPlayer;
    SoakTesterPlayer *runner;
    std::vector<std::string> events;
    bool isOver = false;
    bool wasStopped = false;
};

}

TEST_F(SessionTest, PlaysEachLevelAsOftenAsItIsAsked) {
    Play({"001", "missing", "003"});
    // Four games each for 001 and 003, and one for the missing level, which counts as lost. The
    // five events are the line of 001, the failed load, the line of the missing level, the line of
    // 003, and the end.
    EXPECT_EQ(session.totalGamesPlayed, 9);
    EXPECT_EQ(session.totalGamesWon + session.totalGamesLost, 9);
    ASSERT_EQ(events.size(), 5);
    EXPECT_EQ(events[1], "no missing");
    EXPECT_EQ(events[2], "missing: -1-");
    EXPECT_EQ(events[4], "all levels");

    // The results don't depend on how many threads play games in advance. Tries one, then none.
    const std::vector<std::string> table = events;
    for (const bool isAhead : {true, false}) {
        levelPlayer->threadCount = 1;
        // Logging the score of each move rules out playing in advance, which makes this the round
        // with no game ahead.
        if (!isAhead)
            definition->logMovesFlags = {SoakTesterDefinition::LogPerMoveFlags::Score};
        Destroy(levelPlayer);
        auto *const next = host->AddComponent<LevelPlayer>();
        next->moveAISettings = levelPlayer->moveAISettings;
        next->availableBoardMovesHelperDefinition = levelPlayer->availableBoardMovesHelperDefinition;
        next->threadCount = 1;
        // The runner and the fixture must both point to the new player, as the next round and the
        // callbacks go through these two.
        runner->LevelPlayer = levelPlayer = next;
        // Restores the state in which the first run began: the same random numbers, no events and
        // no end. Otherwise the tables would differ for reasons other than the threads.
        SharedRandom().Seed(7);
        events.clear();
        isOver = false;
        Play({"001", "missing", "003"});
        EXPECT_EQ(events, table) << isAhead;
    }
}

TEST_F(SessionTest, GoesOnAfterAGameThatFailedWithItsSeedButNotForEver) {
    definition->minAttemptsPerLevel = definition->maxAttemptsPerLevel = 14;
    // Ten failures in a row end the level. With 9, games 2 to 10 fail, the next ones succeed and
    // all 14 are played. With 12, the tenth failure is game 11, and the level ends there.
    for (const auto &[failures, games] : {std::pair(9, 14), {12, 11}}) {
        // The number is copied into the callback because the runner keeps it beyond this line. The
        // first game stays as it is, so the failures follow a game that worked.
        runner->OnGameComplete = [this, failures = failures](const SoakTesterLevelLoadInfo &) {
            if (session.gamesPlayed() == 1 || session.gamesPlayed() > 1 + failures)
                return;
            session.gameStatsList.back().errorString = "The power Fox does not end";
            session.gameStatsList.back().SetStat(StatType::MOVES_MADE, 0);
        };
        isOver = false;
        Play({"001"});
        EXPECT_EQ(session.totalGamesPlayed, games);
    }
}

TEST_F(SessionTest, PlaysAllLevelsInEachScenario) {
    definition->minAttemptsPerLevel = definition->maxAttemptsPerLevel = 1;
    // The disabled scenario is skipped. The scenarios form the outer loop: both levels are played
    // in "Plain" before "Longer" begins.
    definition->scenarios = {
        {.name = "Plain"}, {.name = "Off", .enabled = false}, {.name = "Longer", .extraMovesDB = 5}};
    std::vector<std::string> scenarios;
    runner->OnStartLevel = [&](bool) { scenarios.push_back(session.currentScenario()->name); };
    Play({"001", "002"});
    EXPECT_THAT(scenarios, ElementsAre("Plain", "Plain", "Longer", "Longer"));

    definition->sessionType = SessionType::BlockUsageHistogram;
    // The callback is no longer wanted, as only the histogram of the next session is checked.
    runner->OnStartLevel = {};
    isOver = false;
    Play({"015"});
    EXPECT_EQ(session.gamesPlayed(), 1) << "Nothing is won, but the level is done";
    EXPECT_EQ(session.gameStatsList[0].blockUsageHistogram.at("JamJar"), 8);
}

// Many games of a level are played at the same time. The first win ends the level, and the others are dropped.
TEST_F(SessionTest, GoesOnWithTheNextLevelAfterAWin) {
    // A level may end after one game but could have up to 500. One win per level is counted, even
    // if games running beside it were won too, and the events are three lines of results and the
    // end.
    definition->minAttemptsPerLevel = 1;
    definition->maxAttemptsPerLevel = 500;
    Play({"001", "002", "003"});
    EXPECT_EQ(session.totalGamesWon, 3);
    EXPECT_EQ(events.size(), 4);
}

TEST_F(SessionTest, StopsAtOnce) {
    // So many games can't be finished in the few steps below, so the session is certainly still
    // running when it is paused and stopped.
    definition->minAttemptsPerLevel = definition->maxAttemptsPerLevel = 100'000;
    Start({"015"});
    Step(20);
    levelPlayer->PauseSession(true);
    const int32_t played = session.gamesPlayed();
    Step(20);
    EXPECT_EQ(session.gamesPlayed(), played);
    bool hasStopped = false;
    // False means that the stop is already done: the callback has been called within StopSession,
    // before any further step.
    EXPECT_FALSE(levelPlayer->StopSession([&](bool stopped) { hasStopped = stopped; })) << "It need not wait";
    EXPECT_TRUE(hasStopped);
    // The runner learns of the stop only while stepping, so wasStopped needs these frames.
    Step(2);
    EXPECT_TRUE(wasStopped);
    EXPECT_EQ(session.gamesPlayed(), played);
}

}

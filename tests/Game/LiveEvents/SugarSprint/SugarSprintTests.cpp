/*
 * Runs a sprint of two races against bots and checks how a win, a loss and the end of the event
 * lead from one race to the next. Levels move the player's score, while the test sets a rival's
 * score directly. CompleteTask then pays the reward for the rank reached and decides whether the
 * same race, the next one or none follows.
 */
#include "Game/EventKit/Quests/QuestFixture.h"

#include "Game/Bots/BotProfileProvider.h"
#include "Game/EventKit/Rivals/LeaderboardBots.h"
#include "Game/LiveEvents/SugarSprint/VazedUreradV2QuestModel.h"

#include "Foundation/Format.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using enum EventTaskState;

// Two races, each over three levels and against two rivals, which the test moves. Each race opens only after a win.
struct SugarSprintTest : QuestsTest {
    SugarSprintTest() {
        Services::Container().Bind<BotProfileProvider>();
        Add<VazedUreradV2QuestModel>();
        rewards.Add("Coins");
    }
    VazedUreradV2QuestModel &Begin() {
        const int64_t now = clock.UnixMilliseconds();
        // Passed to Format as an argument, so its braces stay single, while those of the quest
        // text below are doubled. The rewards are listed by rank: 30 coins for the first, 5 for
        // the second.
        const std::string race = R"({goal: 3, preLevels: 1, botData: [{}, {}],
            rewards: [[{key: "Coins", quantity: 30}], [{key: "Coins", quantity: 5}]]})";
        StartQuests(Format(R"({{sprint: {{className: "VazedUreradV2QuestModel", unlock: {{eval: "1 == 1"}},
                completion: {{a: {{eval: "0", target: 1}}}},
                vars: {{startTime: {{value: {0}}}, expiresAt: {{value: {1}}}}}, data: {{tasks: [{2}, {2}]}}}}}})",
                           now, now + 48 * 3'600'000, race));
        return Quest<VazedUreradV2QuestModel>("sprint");
    }

    TestRewards rewards;
};

TEST_F(SugarSprintTest, AWonRaceLeadsOnAndALostOneIsRunAgain) {
    VazedUreradV2QuestModel &sprint = Begin();
    WinNewLevel();
    EXPECT_EQ(sprint.TaskState(), InProgress) << "the first win opens the race";
    WinNewLevel();
    EXPECT_EQ(sprint.LevelsLeft(), 2);
    // The rival reaches the goal of three while the player has one win, which loses the race at
    // rank 2.
    dynamic_cast<AbstractLeaderboardBot &>(*sprint.GetLeaderboardBots().at(1)).DebugSetScore(3, 3, 100);
    EXPECT_EQ(std::pair(sprint.TaskState(), sprint.GetPlayerLeaderboardRank(0)), std::pair(Lost, 2));
    sprint.CompleteTask();
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 5");
    // The repeated race is in progress at once, without another opening win, so three wins are
    // enough below.
    EXPECT_EQ(std::tuple(sprint.TaskState(), sprint.DisplayTaskNumber(), sprint.Score()), std::tuple(InProgress, 1, 0));

    PlayNewLevels("www");
    EXPECT_TRUE(sprint.ShowFullRaceEndAnimation());
    sprint.CompleteTask();
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 30");
    EXPECT_EQ(std::pair(sprint.TaskState(), sprint.DisplayTaskNumber()), std::pair(NotStarted, 2));
    // One win opens the second race and three run it.
    PlayNewLevels("wwww");
    sprint.CompleteTask();
    EXPECT_TRUE(sprint.IsTaskSequenceCompleted());
    EXPECT_TRUE(sprint.EventComplete());

    rewards.TakeGranted();
    sprint.DebugResetEvent();
    PlayNewLevels("wwww");
    sprint.CompleteTask();
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 30") << "a tester wins it once more";
}

TEST_F(SugarSprintTest, NoRaceBeginsOnceTheSprintIsOver) {
    VazedUreradV2QuestModel &sprint = Begin();
    PlayNewLevels("ww");
    dynamic_cast<AbstractLeaderboardBot &>(*sprint.GetLeaderboardBots().at(1)).DebugSetScore(3, 3, 100);
    // The end is moved into the past while a lost race still waits to be completed. Its reward is
    // paid, but the race isn't run again.
    sprint.SetVarsData("endAt", clock.UnixMilliseconds() - 1000);
    sprint.CompleteTask();
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 5");
    WinNewLevel();
    EXPECT_EQ(std::pair(sprint.TaskState(), sprint.CurrentState()), std::pair(NotStarted, PlayerFacingStates::END));
}

}
}

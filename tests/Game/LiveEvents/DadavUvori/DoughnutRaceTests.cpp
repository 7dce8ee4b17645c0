/*
 * Plays the race through its real quest model, with a leaderboard simulator whose chance is taken
 * out so that the rival's score can be worked out by hand. The fixture binds the services and adds
 * the model, Begin starts the quest from JSON, and the tests then win, lose or let time pass. A
 * task has to be started with StartEvent before wins count, and is left by ClaimRewards or
 * EndTask.
 */
#include "Game/EventKit/Quests/QuestFixture.h"

#include "Game/Bots/LowQualityBotProfileProvider.h"
#include "Game/Levels/Rounds/LevelLifeCycleManager.h"
#include "Game/Levels/Rounds/RoundInProgressComponent.h"
#include "Game/LiveEvents/DadavUvori/DadavUvoriQuestModel.h"

#include "Foundation/Format.h"
#include "Foundation/SetField.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using enum PlayerFacingStates;

// Two tasks, of two wins in a row each, against a rival who wins twice a day, and whenever the player wins.
struct DoughnutRaceTest : QuestsTest {
    DoughnutRaceTest() {
        Services::Container().Bind<LevelLifeCycleManager>();
        Services::Container().Bind<LowQualityBotProfileProvider>();
        using Range = ParameterizedLeaderboardBot::BotProgressMultipliersMinMaxRange;
        // All four bounds are 1, so the rival's progress is not scaled by a random factor. The
        // field belongs to the base simulator, hence the casts.
        FieldOf<Range>(static_cast<ParameterizedLeaderboardSimulator<DadavUvoriLeaderboardBot> *>(
                           &static_cast<DadavUvoriLeaderboardSimulator &>(*simulator)),
                       "defaultBotProgressMultipliersMinMaxRange") = {1, 1, 1, 1};
        Add<DadavUvoriQuestModel>({}, {simulator.get(), round.get()});
        rewards.Add("Coins");
    }
    DadavUvoriQuestModel &Begin() {
        const int64_t now = clock.UnixMilliseconds();
        // Each minimum equals its maximum, which leaves nothing to chance. Times are in
        // milliseconds, and the race lasts 48 hours, longer than any test here lets pass.
        StartQuests(Format(
            R"({{race: {{className: "DadavUvoriQuestModel", unlock: {{eval: "1 == 1"}},
                completion: {{a: {{eval: "0", target: 1}}}},
                vars: {{startTime: {{value: {0}}}, expiresAt: {{value: {1}}}}}, data: {{
                tasks: [{{goal: 2, rewards: [{{key: "Coins", quantity: 10}}]}},
                        {{goal: 2, rewards: [{{key: "Coins", quantity: 20}}]}}],
                botData: [{{minTargetDailyLevelWins: 2, maxTargetDailyLevelWins: 2, minPlayerPointsMultiplier: 100,
                    maxPlayerPointsMultiplier: 100, minPlayerPointAccumulationChance: 100,
                    maxPlayerPointAccumulationChance: 100, minStreakLossChance: 0, maxStreakLossChance: 0}}]}}}}}})",
            now, now + 48 * 3'600'000));
        return Race();
    }
    DadavUvoriQuestModel &Race() { return Quest<DadavUvoriQuestModel>("race"); }

    TestRewards rewards;
    const Owned<DataAsset> simulator = CreateAsset<DadavUvoriLeaderboardSimulator>();
    const Owned<DataAsset> round = CreateAsset<RoundInProgressComponent>();
};

TEST_F(DoughnutRaceTest, WhoIsFirstToWinInARowIsPaidAndGoesOn) {
    DadavUvoriQuestModel &race = Begin();
    EXPECT_EQ(race.CurrentState(), START);
    WinNewLevel();
    EXPECT_EQ(race.Streak(), 0) << "he has not joined yet";
    race.StartEvent();
    WinNewLevel();
    // The loss takes the streak from 1 back to 0, while the rival keeps the point he got with the
    // player's win and so leads.
    PlayNewLevels("l");
    EXPECT_EQ(std::pair(race.Streak(), race.GetPlayerLeaderboardRank()), std::pair(0, 2));
    WinNewLevel();
    EXPECT_EQ(race.CurrentState(), END) << "the rival was there first";
    // Leaving a lost task does not move on to the next: the following claim still pays the 10
    // coins of the first.
    race.EndTask(false);
    EXPECT_EQ(race.CurrentState(), START);

    race.StartEvent();
    PlayNewLevels("ww");
    EXPECT_EQ(race.CurrentState(), CLAIM);
    ASSERT_TRUE(race.ClaimRewards());
    EXPECT_FALSE(race.ClaimRewards()) << "a second tap";
    EXPECT_EQ(std::pair(race.DisplayTaskNumber(), race.CurrentState()), std::pair(2, START));
    race.StartEvent();
    PlayNewLevels("ww");
    race.ClaimRewards();
    EXPECT_EQ(race.CurrentState(), END);
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 10, Coins: 20");

    race.DebugResetEvent();
    race.StartEvent();
    PlayNewLevels("ww");
    race.ClaimRewards();
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 10") << "a tester wins it once more";
}

TEST_F(DoughnutRaceTest, RivalsRunOnWhileTheGameIsClosed) {
    Begin().StartEvent();
    WinNewLevel();
    StepSeconds(6 * 3600);
    Race().UpdateLeaderboard();
    // One point for the player's win, and 6 of 24 hours at two wins a day for 0.5 more. After 12
    // further hours he has 2.5, past the goal of 2.
    EXPECT_FLOAT_EQ(Race().LeaderboardBots().at(0).CurrentScore(), 1.5f);
    EXPECT_TRUE(Race().IsTaskInProgress());
    StepSeconds(12 * 3600);
    Race().UpdateLeaderboard();
    EXPECT_TRUE(Race().TaskLost());
}

TEST_F(DoughnutRaceTest, ALevelThatOutlastsTheRaceCountsOnlyAsTheLastWin) {
    Begin();
    for (const bool isLastWin : {false, true}) {
        Race().StartEvent();
        if (isLastWin)
            WinNewLevel();
        Load(Get<ILevelProgressionManager>().UnlockedLevel());
        EXPECT_TRUE(Race().WillLoseProgressOnLoss());
        // Without a win the rival needs over 24 hours for two points, so 25 are enough. With one
        // win he starts from 1, and 18 hours add 1.5.
        StepSeconds((isLastWin ? 18 : 25) * 3600);
        Race().UpdateLeaderboard();
        EXPECT_TRUE(Race().TaskLost());
        EXPECT_EQ(Race().WillLoseProgressOnLoss(), isLastWin);
        Race().EndTask(false);
    }
}

}
}

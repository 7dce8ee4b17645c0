/*
 * Tests the bots that race against the player on leaderboards, in two kinds of simulator. For
 * LeaderboardSimulator, Race supplies the configuration and keeps the state, so a second simulator
 * can take up the same race from what the first one stored. RivalsTest moves the clock, updates
 * the race and reads the stored scores, which are in hundredths of a point. The last test drives
 * the parameterized bots directly with times and points and needs no player.
 */
#include "Game/Player/PlayerFixture.h"

#include "Game/Configuration/SessionsConfig.h"
#include "Game/EventKit/Rivals/LeaderboardConfigHelper.h"
#include "Game/EventKit/Rivals/LeaderboardSimulator.h"
#include "Game/EventKit/Rivals/ParameterizedLeaderboard.h"
#include "Game/Player/Sessions/SessionData.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/Random.h"

namespace Tarrowby {
namespace {

using testing::ElementsAre;
using enum ILeaderboardSimulator::LeaderboardTieBreakRule;

// An event with a race. It keeps the state of the bots and of the leaderboard in one tree.
struct Race : IBotConfig, IBotState, ILeaderboardConfig, ILeaderboardState {
    // The bots are described by a list, and a bot's number is its place in it.
    Value BotConfigData(int32_t bot, std::string_view key, const Value &otherwise) const override {
        return LeaderboardConfigHelper::BotConfigData<Value>(bots, bot, key, otherwise);
    }
    Value GetBotStateData(int32_t bot, std::string_view key, const Value &otherwise) const override {
        // A bot's values lie under its number as text, such as "0", beside the leaderboard's own
        // keys at the top of the tree.
        return Norvex::UntypedDictionaryHelper::GetAtPath<Value>(state, ToText(bot), key, otherwise);
    }
    void SetBotStateData(int32_t bot, std::string_view key, const Value &value) override {
        Norvex::UntypedDictionaryHelper::SetAtPath(state, ToText(bot), key, value);
    }
    // Gives back the fallback for any key, so the simulator runs with its own defaults.
    Value LeaderboardConfigData(std::string_view, const Value &otherwise) const override { return otherwise; }
    int32_t NumBotsConfig() const override { return LeaderboardConfigHelper::NumBots(bots); }
    Value GetLeaderboardStateData(std::string_view key, const Value &otherwise) const override {
        return Norvex::UntypedDictionaryHelper::Get<Value>(state, key, otherwise);
    }
    void SetLeaderboardStateData(std::string_view key, const Value &value) override { state.Set(key, value); }

    List bots;
    Dictionary state;
};

struct RivalsTest : PlayerTest {
    // The servers' time is set before the race starts, since the simulator is initialized here as
    // a new race. Passing false instead takes up the stored one.
    void Begin(std::string_view bots) {
        ServersTime::Hear(clock.UtcNow());
        race.bots = Json::Parse(bots).AsList();
        simulator.Initialize(race, true);
    }
    void Update(int32_t playerScore, int seconds = 0) {
        // The clock moves first, so the update sees the whole time that has passed.
        clock.Advance(TimeSpan::FromSeconds(seconds));
        Step();
        simulator.UpdateLeaderboard({{"goal", 20}, {"playerScore", playerScore}});
    }
    Value Stored(int32_t bot, std::string_view key) { return race.GetBotStateData(bot, key, Value()); }

    Race race;
    LeaderboardSimulator simulator;
};

TEST_F(RivalsTest, AShadowRunsAtTheBestPaceThenWaitsForThePlayer) {
    Norvex::Services::Config()->Get<SessionDataTrackerConfig>()->numberOfSessionsToTrack = 3;
    Get<SessionData>().StartNewSession();
    Get<SessionData>().AddNewSession({6, 900});
    Begin(R"([{"botType": "playerShadowBot", "floorLevels": 5, "floorSeconds": 1800}])");
    Update(0, 400);
    // The earlier session had 6 levels in 900 seconds, or 150 seconds a level, which beats the
    // floor of 360. After 400 seconds that makes 2.67 levels.
    EXPECT_EQ(Stored(0, "score"), Value(267));
    Update(0, 600);
    EXPECT_EQ(Stored(0, "score"), Value(600));
    Update(0, 600);
    EXPECT_EQ(Stored(0, "score"), Value(600)) << "the session that it copies is over";

    simulator.OnNewSessionDataEvent();
    // The bot stands still until the player reaches 2, and the time spent waiting is not made up.
    // Its pace counts from that update, so 150 seconds later it has one level more, 700.
    for (const int32_t score : {0, 0, 1, 2}) {
        Update(score, 60);
        EXPECT_EQ(Stored(0, "score"), Value(600)) << score;
    }
    LeaderboardSimulator reloaded;
    reloaded.Initialize(race, false);
    Update(2, 150);
    EXPECT_EQ(Stored(0, "score"), Value(700));
    // It took over 600 when it was initialized and has not been updated since, so the later 700
    // does not show.
    EXPECT_EQ(reloaded.GetBots()[0]->Score(), 6);
}

TEST_F(RivalsTest, UnknownBotsStandAndARaceEndsWithItsBots) {
    // Before Initialize there are no bots, so the player is first.
    EXPECT_EQ(simulator.GetPlayerRank(0, 5, None, 0), 1);
    Begin(R"([{}, {"botType": "robot"}, {"botType": "playerShadowBot", "floorLevels": 0}])");
    Update(3, 5000);
    for (const auto &bot : simulator.GetBots())
        EXPECT_EQ(bot->Score(), 0);
    EXPECT_EQ(simulator.NumBots(), 3);
    simulator.Clear();
    EXPECT_EQ(simulator.NumBots(), 0);
    simulator.Initialize(race, false);
    // Clearing ends the race for good: race.bots still lists three, but taking it up again brings
    // none back.
    EXPECT_THAT(simulator.GetBots(), ElementsAre());
}

TEST_F(RivalsTest, RanksGoByFinishThenByWholePoints) {
    Begin("[{}, {}, {}, {}]");
    // The bots' scores in hundredths, and the times when they reached the goal.
    const std::pair<int32_t, int64_t> bots[] = {{1299, 0}, {1200, 0}, {2000, 50}, {2000, 40}};
    for (int32_t i = 0; i < 4; ++i) {
        race.SetBotStateData(i, "score", bots[i].first);
        race.SetBotStateData(i, "completionTime", bots[i].second);
    }
    // The scores were written straight into the state, so the simulator has to read them again.
    simulator.Initialize(race, false);
    EXPECT_EQ(simulator.GetPlayerRank(12, 20, LeaderboardOrder, 0), 3);
    // Those at the goal come first, the earlier time ahead: 40, then 50. The score 1299 counts as
    // 12 whole points, so bots 0 and 1 tie with the player, who goes ahead of them; the tie
    // between the two is settled by their order. Without a rule they share rank 3.
    EXPECT_THAT(simulator.GetBotRanks(12, 20, LeaderboardOrder, 0), ElementsAre(4, 5, 2, 1));
    EXPECT_THAT(simulator.GetBotRanks(12, 20, None, 0), ElementsAre(3, 3, 2, 1));
    EXPECT_EQ(simulator.GetPlayerRank(20, 20, None, 45), 2);
    EXPECT_EQ(simulator.GetPlayerRank(20, 20, LeaderboardOrder, 0), 1);
}

struct PacedBots final : ParameterizedLeaderboardSimulator<ParameterizedLeaderboardBot> {
    static void Describe(TypeDescription<PacedBots> type) { type.Base<ParameterizedLeaderboardSimulator>(); }
};
DESCRIBED_TYPE(PacedBots, "Tests.PacedBots")

TEST(ParameterizedLeaderboard, BotsGoByTimeAndByThePlayersPoints) {
    const auto paced = CreateAsset<PacedBots>();
    paced->SetupLeaderboard({{{0.01f, 0.5f, 100, 0}, 1}, {{0, 1, 1, 0}, 3}});
    // Factors of 1 take the chance out of the pace, so the scores below are exact.
    for (ParameterizedLeaderboardBot &bot : paced->GetLeaderboard())
        bot.SetBotProgressRandomizer({1, 1, 1, 1});
    const auto step = [&](int64_t time, int32_t points) {
        std::vector<float> scores;
        for (ParameterizedLeaderboardBot &bot : paced->GetLeaderboard())
            scores.push_back(bot.MakeProgress(time, points, 5));
        return scores;
    };
    // The first bot starts at 1 and gains 0.01 * 100 for the time and 0.5 * 2 for the player's
    // points, which makes 3. The second stays at its start of 3.
    EXPECT_THAT(step(100, 2), ElementsAre(3, 3)) << "a chance of 1 counts no point";
    // The time alone would carry the first bot past 10, but the goal of 5 caps it.
    EXPECT_THAT(step(1000, 0), ElementsAre(5, 3));
    SharedRandom().Seed(7);
    paced->GetLeaderboard()[0].SetPlayerMultipliers({0, 1, 50, 0});
    paced->ResetLeaderboard(false);
    // With a chance of 50, about half of the 100 points count. The wide bounds leave room for
    // luck, and the seed makes the run repeatable.
    EXPECT_THAT(paced->GetLeaderboard()[0].MakeProgress(0, 100, 1000),
                testing::AllOf(testing::Gt(30), testing::Lt(70)));
    EXPECT_EQ(paced->GetLeaderboard()[0].GetPlayerMultipliers().ToString(), "{LPD: 0, PPM: 1, PAC: 50}");
}

}
}

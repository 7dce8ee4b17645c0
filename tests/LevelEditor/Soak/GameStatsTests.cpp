/*
 * Checks the numbers gathered from automatic games: how values are added up and combined over
 * moves and games, and how a game records what is left of its goals after a move. GameOf builds
 * games with just the values that a test needs, so the expected results can be worked out by hand.
 * The last two tests cover the texts that describe a scenario and a level.
 */
#include "LevelEditor/Soak/SoakGameStats.h"
#include "LevelEditor/Soak/SoakTesterDefinition.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

namespace LevelEditor {
namespace {

using StatType = SoakGameStats::StatType;
using MoveStat = SoakMoveStats::StatType;

// The keys of goalsLeft are move indexes from 0 and must be below moves, as there are exactly that
// many entries. The goals, 25 and 15, add up to 40.
SoakGameStats GameOf(int32_t moves, const std::map<int32_t, float> &goalsLeft) {
    SoakGameStats game;
    game.SetStat(StatType::MOVES_MADE, static_cast<float>(moves));
    game.levelGoalCountMultiple = {{25}, {15}};
    game.perMoveStats.resize(size_t(moves));
    for (const auto &[move, left] : goalsLeft)
        game.perMoveStats[size_t(move)].SetStat(MoveStat::GOALS_LEFT, left);
    return game;
}

}

// Only the first and the third move get a value. The standard deviation is therefore that of 5, -1
// and 7: the squared distances from the mean 11/3 add up to 34.67, and the root of half of that is
// 4.1633.
TEST(AggregatableStatsTest, PassesOverWhatIsNotSet) {
    std::vector<SoakMoveStats> moves(3);
    const std::span<const SoakMoveStats> all(moves);
    constexpr auto stat = MoveStat::PIECES_BROKEN;
    EXPECT_EQ(SoakMoveStats::MedianStat(all, stat), 0);
    // Adding to a value that isn't set starts from 0 and not from -1, or this would give 4.
    EXPECT_EQ(moves[0].AddStat(stat, 5), 5);
    EXPECT_EQ(moves[2].AddStat(stat, 7), 7);
    int32_t count = 0;
    EXPECT_EQ(SoakMoveStats::TotalStat(all, stat, count), 12);
    EXPECT_EQ(count, 2);
    EXPECT_EQ(SoakMoveStats::AverageStat(all, stat), 6);
    // With an even number of values, the upper one of the middle two is taken.
    EXPECT_EQ(SoakMoveStats::MedianStat(all, stat), 7);
    EXPECT_EQ(SoakMoveStats::MaxStat(all, stat), 7);
    // Unlike the functions above, the standard deviation includes the move without a value, as -1.
    EXPECT_NEAR(SoakMoveStats::StdDevStat(all, stat), 4.1633, 1e-4);
    EXPECT_EQ(SoakMoveStats::AggregateStat(all, stat, AggregatableStats::AggregateType::NumCount), 0);
    // Counts the 5 and also the move without a value, as -1 is below 6.
    EXPECT_EQ(SoakMoveStats::TotalCountStat(all, stat, [](float value) { return value < 6; }), 2);
}

TEST(SoakGameStatsTest, TellsWhatWasLeftFromTheEndOn) {
    const std::vector games{GameOf(11, {{1, 36}, {6, 12}}), GameOf(6, {{1, 30}}), GameOf(11, {{1, 33}, {6, 9}})};
    const auto texts = SoakGameStats::GetGoalsLeftEach5Str(games);
    // Goes back in steps of five from the 11 moves of the longest game, to the indexes 6 and 1.
    // The second game is over before index 6 and counts as 0 there: (12 + 0 + 9) / 3 = 7, then (36
    // + 30 + 33) / 3 = 33.
    EXPECT_EQ(texts.absolute, "7.0, 33.0");
    // Shares of the 40 goals: 7 / 40 and 33 / 40.
    EXPECT_EQ(texts.percent, "17.5, 82.5");
    EXPECT_EQ(SoakGameStats::GetGoalsLeftEach5Str(games, 12).absolute, "");
    EXPECT_EQ(SoakGameStats::GetAggregatePerMoveStat({}, MoveStat::GOALS_LEFT, {}), "");
    // Each game is totalled first, to 48, 30 and 42, and the result is the mean of these.
    EXPECT_EQ(
        SoakGameStats::GetAggregatePerMoveStat(games, MoveStat::GOALS_LEFT, AggregatableStats::AggregateType::Total),
        "40.00");
}

TEST(SoakGameStatsTest, KeepsWhatIsLeftAfterAMove) {
    SoakGameStats game;
    game.AddMoveEndStats({{3, 4}}, {{6, 8}}, 5, 1, true);
    EXPECT_TRUE(game.perMoveStats.empty()) << "There is none to write anew";
    game.InitGoalsPerBoardLeft(2);
    game.AddMoveEndStats({{3, 4}, {0, 0}}, {{6, 8}, {0, 0}}, 5, 1, false);
    game.AddMoveEndStats({{3, 4}, {0, 0}}, {{6, 8}, {0, 0}}, 5, 2, false);
    ASSERT_EQ(game.perMoveStats.size(), 1) << "There is no third board";
    // Has to be set before the next call, which copies it into the move.
    game.SetStat(StatType::GAME_WON, 1);
    // With true as its last argument, the call replaces the last move. Pieces broken are then 9,
    // not 5 + 9, and there is still one move.
    game.AddMoveEndStats({{3, 2}, {0, 0}}, {{6, 8}, {0, 0}}, 9, 1, true);
    const SoakMoveStats &move = *game.GetMoveStats(0);
    EXPECT_EQ(move.GetStat(MoveStat::GOALS_LEFT), 5);
    // On the board with index 1, the first goal has 2 left of 8.
    EXPECT_EQ(move.GetStat(MoveStat::GOALS_COMPLETE_RATIO_1), 0.25F);
    // The second goal has a total of 0, which gives 0 and not a division by zero.
    EXPECT_EQ(move.GetStat(MoveStat::GOALS_COMPLETE_RATIO_2), 0);
    EXPECT_EQ(move.GetStat(MoveStat::PIECES_BROKEN), 9);
    EXPECT_EQ(move.GetStat(MoveStat::GAME_WON), 1);
    EXPECT_EQ(game.GetMoveStats(1), nullptr);
    EXPECT_THAT(SoakGameStats::GetAggregatePerBoardStat(std::vector{game}, SoakBoardStats::StatType::GOALS_1_LOSS, {}),
                ElementsAre(0, 2));
}

TEST(SessionScenarioTest, SaysWhatIsOn) {
    SessionScenario scenario;
    EXPECT_EQ(scenario.ToString(), "");
    using Marking = PexlarDeviceGroupMarking;
    Marking::ABTestInfo test("t1");
    test.variantName = "B";
    scenario.deviceGroupMarking.activateMods = {Marking::TavroItemInfo("m1")};
    scenario.deviceGroupMarking.activateAbTests = {test};
    scenario.pregameBoosters = {PreGameBoosterInfo("b1"), PreGameBoosterInfo("b2"), PreGameBoosterInfo("b3", false)};
    // The modification and the test are left out while the marking isn't enabled, and so is b3,
    // which is switched off.
    EXPECT_EQ(scenario.ToString(), "\nPGB: [b1, b2]");
    scenario.deviceGroupMarking.enabled = true;
    // Only m1 is on the list, so t1 is still named but marked as invalid.
    const SessionScenario::AllowedItems allowed{.modsAllowed = {"m1"}};
    EXPECT_EQ(scenario.ToString(&allowed),
              "\nActivated Mods: [m1(Valid)]\nActivated AB Tests: [t1:B(Invalid)]\nPGB: [b1, b2]");
}

TEST(SoakTesterDefinitionTest, KnowsWhichLevelIsLoaded) {
    SoakTesterLevelLoadInfo info{.FullPath = "content/levels/012.json"};
    EXPECT_EQ(info.ToString(), "content/levels/012.json");
    // The mapping changes which file is named as loaded, while the hash stays with the original
    // path.
    info.MappedFullPath = "content/levels/012-new.json";
    EXPECT_EQ(info.BundleName(), "012-new");
    EXPECT_EQ(info.HashValue(), "content/levels/012.json");
    EXPECT_EQ(info.ToString(), "content/levels/012-new.json (Mapped from content/levels/012.json)");
}

}

/*
 * Drives the mechanics that start, feed and end a turn, from input-bound lists and taps to cascade
 * limits, tuned levels and random boosters. Tests define mechanics and bind their inputs, call
 * Start, inject a value and resolve, then read the rows, the goals or the input itself. What
 * becomes of an input differs: lists leave the value in place, whereas taps and random boosters
 * use it up even when the board stays as it was. The booster tests share a fixture whose
 * definitions they may still change before Start.
 */
#include "MatchGame/TestBoard.h"

#include "MatchGame/Effects/MorphEffectDefinition.h"
#include "MatchGame/Mechanics/Breaking/EffectRandom.h"
#include "MatchGame/Mechanics/Difficulty/AntiCascades.h"
#include "MatchGame/Mechanics/Difficulty/MBMAnalytics.h"
#include "MatchGame/Mechanics/Matching/Match.h"
#include "MatchGame/Mechanics/Refill/Populate.h"
#include "MatchGame/Mechanics/Turn/InputLogic.h"
#include "MatchGame/Mechanics/Turn/LevelDeltaApplier.h"
#include "MatchGame/Mechanics/Turn/TurnMechanics.h"
#include "MatchGame/Simulator/MechanicTuningData.h"

#include "Foundation/Json.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <numeric>

using namespace MatchGame;
using Key = Properties::Key;

namespace {

// Each list that is let through runs the counting rule once, since the rule reports no change, so
// the number of runs is the number of open lists.
TEST(TurnMechanicsTest, ListsWaitForTheirInput) {
    TestBoard test;
    int runs = 0;
    MechanicDefinition &count = test.DefineRule("Count", [&](Simulator &, Queue &) { return runs++, false; });
    auto &any = test.AddList<InputBoolLogic>("Any", {&count});
    auto &mustBeTrue = test.AddList<InputBoolLogic>("MustBeTrue", {&count});
    mustBeTrue.prototype.mustBeTrue = true;
    auto &tap = test.AddList<InputVector2IntLogic>("Tap", {&count});
    // No input is bound to this list, so it adds nothing to the counts below.
    test.AddList<InputIntLogic>("Unbound", {&count});
    test.AddInput<ShuffleInput>({&any, &mustBeTrue});
    test.AddInput<SingleTapInput>({&tap});
    test.Start({"R"});
    auto runsOf = [&] {
        runs = 0;
        test.simulator->Resolve("Test");
        return runs;
    };
    EXPECT_EQ(runsOf(), 0);
    // False is a value too: it opens Any, while MustBeTrue goes on waiting.
    test.simulator->InjectInput<ShuffleInput>("Test", false);
    EXPECT_EQ(runsOf(), 1);
    test.simulator->InjectInput<ShuffleInput>("Test", true);
    EXPECT_EQ(runsOf(), 2);
    test.simulator->InjectInput<SingleTapInput>("Test", Vector2Int(0, 0));
    EXPECT_EQ(runsOf(), 3);
    // This closes both shuffle lists. The tap from before is still held, so its list is the one
    // run that remains.
    test.simulator->GetInput<ShuffleInput>()->Clear();
    EXPECT_EQ(runsOf(), 1) << "The lists leave the values where they are";
}

TEST(TurnMechanicsTest, TheLevelEndsOnce) {
    TestBoard test;
    int runs = 0;
    auto &end = test.AddList<LevelEndLogic>(
        "End", {&test.DefineRule("Count", [&](Simulator &, Queue &) { return runs++, false; })});
    end.prototype.disableColorWeights = true;
    // Uneven weights and a colour that is off make sure that the equal shares at the end come from
    // the level end and not from the setup.
    test.colors.prototype.blocks[1].weight = 100;
    test.colors.prototype.blocks[2].block.enabled = false;
    test.AddInput<LevelEndInput>({&end});
    test.Start({"R"});
    // The input has a value here, but false doesn't end the level.
    test.simulator->InjectInput<LevelEndInput>("Test", false);
    test.simulator->Resolve("Not yet");
    EXPECT_EQ(runs, 0);
    test.simulator->InjectInput<LevelEndInput>("Test", true);
    test.simulator->Resolve("End");
    // Nothing is injected in between; a second run of the list would raise the count to 2.
    test.simulator->Resolve("Again");
    EXPECT_EQ(runs, 1);
    EXPECT_TRUE(test.simulator->GetBoolData(Simulator::DataKey::GameOver));
    // A cast to a reference throws if the factory is of another kind, so the test can't go on with
    // a wrong object.
    const auto &colors = dynamic_cast<RandomBlockModelFactory &>(*test.Board().ColorFactory());
    // The colour that is off gets no range, and the other four share 10000 evenly: 10000 / 4 =
    // 2500.
    ASSERT_EQ(colors.Ranges().size(), 4u) << "What is switched off stays so";
    for (const RandomBlockModelFactory::Range &range : colors.Ranges())
        EXPECT_EQ(range.normalizedWeight, 2500);
}

// The wall has no property that lets it break, so the first tap changes nothing, and the second
// empties the cell of G. The input must be empty after both, or the first tap would be played
// again.
TEST(TurnMechanicsTest, ATapBreaksABlock) {
    TestBoard test;
    auto &tap = test.DefineMechanic<Mechanics::BreakBlock>("Tap");
    tap.prototype.damage = 1;
    test.rules.mechanics = {&tap};
    test.AddInput<SingleTapInput>({&tap});
    test.DefineBlock('W', "Wall");
    test.Start({"RWG"});
    for (const auto &[cell, after] : {std::pair(Vector2Int(1, 0), "RWG"), std::pair(Vector2Int(2, 0), "RW.")}) {
        test.simulator->InjectInput<SingleTapInput>("Test", cell);
        test.simulator->Resolve("Tap");
        EXPECT_EQ(test.Rows(), after);
        EXPECT_FALSE(test.simulator->GetInput<SingleTapInput>()->HasValue());
    }
}

// The goals ask for 6 + 3 = 9. With 4 of the six R left, 2 / 9 gives 0.2222; with none left, 6 / 9
// gives 0.6667. eProg is the gain since the entry before, 7 - 0 and then 8 - 7; the 5 in force at
// Start doesn't show.
TEST(TurnMechanicsTest, AnalyticsTakeDownEveryMove) {
    // Declared ahead of the board, so that it is destroyed after the board that points to it.
    struct Services : BoardServices {
        int32_t Explosiveness() const override { return explosiveness; }
        int32_t explosiveness = 5;
    } services;
    TestBoard test;
    test.init.services = &services;
    auto &definition = test.DefineMechanic<MBMAnalytics>("Analytics");
    test.rules.mechanics = {&definition};
    test.AddGoal('R', 6);
    test.AddGoal('G', 3);
    test.Start({"R"});
    auto move = [&](int32_t left, int32_t explosiveness) {
        // The first goal is that for R; the one for G keeps its 3 throughout. Both values are set
        // before the move is counted, so that the entry for this move can contain them.
        test.simulator->GetBlockGoalSet()->Goals()[0].count = left;
        services.explosiveness = explosiveness;
        test.simulator->IncrementMove(test.simulator->CountingQueue());
        test.simulator->Resolve("Move");
    };
    move(4, 7);
    move(0, 8);
    const auto &analytics = static_cast<const MBMAnalytics &>(test.simulator->GetMechanic(definition));
    EXPECT_EQ(analytics.BaseMovesGiven(), 20);
    EXPECT_EQ(Json::Stringify(analytics.MoveByMoveAnalyticsObj()),
              R"({"0":{"tProg":"0","eProg":0},"1":{"tProg":"0.2222","eProg":7},"2":{"tProg":"0.6667","eProg":1}})");
}

// The row refills with R alone and matches again on each pass, so the looping list would not come
// to rest by itself. AntiCascades stands after Populate and sees the new row before the next pass
// matches it. At the limit of 3 it recolours one piece, which leaves two R and no match.
TEST(TurnMechanicsTest, LongChainsOfMatchesEnd) {
    TestBoard test;
    auto &match = test.DefineMechanic<Match>("Match");
    auto &antiCascades = test.DefineMechanic<AntiCascades>("AntiCascades");
    match.prototype.matchShapes = antiCascades.prototype.matchShapes = &test.DefineShapes();
    antiCascades.prototype.maxCascades = 3;
    test.AddList("Turn", {&match, &test.DefineMechanic<IncrementCascades>("Cascades"),
                          &test.DefineMechanic<Populate>("Populate"), &antiCascades})
        .prototype.looping = true;
    test.SpawnFrom("R", true);
    test.Start({"RRR"});
    test.simulator->Resolve("Cascades");
    EXPECT_EQ(test.simulator->CascadesCount(), 3);
    const std::string rows = test.Rows();
    EXPECT_EQ(std::count(rows.begin(), rows.end(), 'R'), 2) << "One piece was recoloured, the others are fine then";
}

// Each case gives goal names, counts, the goals expected and the error. Without names the counts
// go to the goals in order: -1 leaves R at 4, -7 brings G to 7, and 8 finds no third goal. With
// names the list replaces the goals, so {"GoalG"} with {9} leaves one goal of 9. Names without
// counts change nothing, and one unknown name keeps the whole list from being applied.
TEST(TurnMechanicsTest, AServerChangesTheLevel) {
    struct Log : BoardServices {
        void LogError(std::string_view, std::string_view, const std::string &message) const override { last = message; }
        // Mutable because LogError is const in the interface.
        mutable std::string last;
    } log;
    struct Case {
        std::optional<std::vector<std::string>> types;
        std::optional<std::vector<int32_t>> counts;
        std::vector<int32_t> after;
        std::string error;
    };
    for (const Case &level :
         {Case{{}, {{-1, -7, 8}}, {4, 7}, ""}, Case{{{"GoalG"}}, {{9}}, {9}, ""}, Case{{{"GoalG"}}, {}, {4, 5}, ""},
          Case{{{"GoalG", "Nothing"}}, {{1, 2}}, {4, 5}, "Can't apply delta block type: Nothing"}}) {
        TestBoard test;
        test.init.services = &log;
        // One log serves all cases, so a message from the case before must not be left in it.
        log.last.clear();
        test.AddGoal('R', 4);
        test.rules.blockDetectors = {test.AddGoal('G', 5).blockDetector};
        test.rules.finalizeMechanicDefinition = &test.DefineMechanic<LevelDeltaApplier>("Delta");
        auto tuning = std::make_shared<Tuning::LevelDelta>();
        // Gives the optional list one entry, for the only board.
        tuning->board.emplace(1);
        // 0 takes the first colour out, -1 keeps the weight of the second, and the third gets
        // 30000. The ranges therefore begin with 10000 and 30000.
        tuning->board->front().colorFactory = {0, -1, 30000};
        tuning->board->front().objectiveTypes = level.types;
        tuning->board->front().objectiveCounts = level.counts;
        test.init.tuningData = {tuning};
        test.Start({"R"});
        // The applier is the finalizing mechanic, so goals and colours are read only after this
        // call.
        test.simulator->Finalize();
        std::vector<int32_t> counts;
        for (const BlockGoal &goal : test.simulator->GetBlockGoalSet()->Goals())
            counts.push_back(goal.count);
        EXPECT_EQ(counts, level.after);
        // The initial count has to follow the delta, for example 4 + 7 = 11 in the first case, or
        // progress would be measured against the old goals.
        EXPECT_EQ(test.simulator->InitialGoalCount(), std::accumulate(counts.begin(), counts.end(), 0));
        EXPECT_EQ(log.last, level.error);
        const auto &colors = dynamic_cast<RandomBlockModelFactory &>(*test.Board().ColorFactory());
        EXPECT_EQ(colors.Ranges()[0].weight, 10000) << "Red is gone";
        EXPECT_EQ(colors.Ranges()[1].weight, 30000);
    }
}

// A board with a booster that turns pieces into special blocks.
struct EffectRandomTest : testing::Test {
    EffectRandomTest() {
        morph.blockDefinitions = {&test.DefineSpecial('S', "Special")};
        booster.prototype.effectDefinition = &morph;
        booster.prototype.blocksToAffect = {&test.piece};
        test.rules.mechanics = {&booster};
        test.AddInput<ConsumeMovesInput>({&booster});
    }
    // Plays the booster for count pieces and returns the rows; whether the board changed stays in
    // the field for the test to check. The input must be used up for every count, 0 and counts
    // beyond the pieces included.
    std::string After(int32_t count) {
        test.simulator->InjectInput<ConsumeMovesInput>("Booster", count);
        changed = test.simulator->Resolve("Booster");
        EXPECT_FALSE(test.simulator->GetInput<ConsumeMovesInput>()->HasValue());
        return test.Rows();
    }

    // Must be declared before the two references, which are initialised from it.
    TestBoard test;
    MorphEffectDefinition &morph = test.Make<MorphEffectDefinition>("Morph");
    MechanicDefinitionOf<EffectRandom> &booster = test.DefineMechanic<EffectRandom>("Booster");
    bool changed = false;
};

// Several seeds are tried, so that a lucky draw doesn't hide a wrong choice.
TEST_F(EffectRandomTest, SparesWhatThePlayerWasMeantToSee) {
    for (int seed = 1; seed <= 10; seed++) {
        test.Start({"RRRRRR"}, seed);
        // Cells 0 to 3 are marked, so a count of 2 has only cells 4 and 5 to take and gives the
        // same row for each seed. The next piece must come from the marked ones; which one is left
        // to chance, so only the number of S is compared.
        for (int x = 0; x < 4; x++)
            test.At(x, 0)->wasPainted = true;
        EXPECT_EQ(After(0), "RRRRRR");
        EXPECT_FALSE(changed);
        EXPECT_EQ(After(2), "RRRRSS");
        EXPECT_TRUE(changed);
        const std::string more = After(1);
        EXPECT_EQ(std::count(more.begin(), more.end(), 'S'), 3);
        EXPECT_EQ(After(9), "SSSSSS") << "All there are";
    }
}

TEST_F(EffectRandomTest, TuningNamesTheCells) {
    auto tuning = std::make_shared<EffectRandomTuningData>();
    tuning->AddSetPosition("Special", {4, 0});
    // The booster makes no block named Other, so cell 1 must stay R.
    tuning->AddSetPosition("Other", {1, 0});
    for (int seed = 1; seed <= 10; seed++) {
        // Each run gets its own copy, so nothing that a run does to the tuning reaches the next
        // one.
        test.init.tuningData = {std::make_shared<EffectRandomTuningData>(*tuning)};
        test.Start({"RRRRRR"}, seed);
        EXPECT_EQ(After(1), "RRRRSR");
        EXPECT_EQ(test.LetterOf(test.At(1, 0)), 'R');
    }
}

TEST_F(EffectRandomTest, ARankChoosesTheEffect) {
    auto &ranked = test.DefineMechanic<RankedEffectRandom>("Ranked");
    auto &stronger = test.Make<MorphEffectDefinition>("Stronger");
    stronger.blockDefinitions = {&test.DefineSpecial('T', "Other")};
    ranked.prototype.blocksToAffect = {&test.piece};
    ranked.prototype.effectDefinitions = {&morph, &stronger};
    test.rules.mechanics = {&ranked};
    test.AddInput<SingleTapInput>({&ranked});
    // The x of the input is the count and y the rank, starting at 1: {2, 2} makes two T with the
    // second effect, and {5, 1} turns all three pieces into S. Ranks 0 and 3 have no effect here,
    // and a count of 0 asks for none.
    const std::pair<Vector2Int, std::string> cases[] = {{{1, 1}, "RRS"}, {{2, 2}, "RTT"}, {{5, 1}, "SSS"},
                                                        {{3, 3}, "RRR"}, {{0, 1}, "RRR"}, {{2, 0}, "RRR"}};
    for (const auto &[input, sorted] : cases) {
        test.Start({"RRR"});
        // Resolving a clone shows that the copy has its own input, mechanics and board to work
        // with; the rows are read from its board.
        const std::unique_ptr<Simulator> clone = test.simulator->Clone();
        clone->InjectInput<SingleTapInput>("Power", input);
        EXPECT_EQ(clone->Resolve("Power"), sorted != "RRR");
        EXPECT_FALSE(clone->GetInput<SingleTapInput>()->HasValue());
        std::string row = test.RowsOf(clone->Board());
        // Which pieces are hit is random, so the letters are sorted before they are compared.
        std::ranges::sort(row);
        EXPECT_EQ(row, sorted);
    }
}

// Inputs are looked up by their type, so this context needs a class of its own.
class BoosterInput : public InputOf<ReplaceContext> {};

TEST_F(EffectRandomTest, BoostersBringTheirOwnCount) {
    auto &replace = test.DefineMechanic<ReplaceRandomWithBlock>("Replace");
    // Copies just the shared base part of the settings, the morph and the blocks to affect; what
    // the derived settings add keeps its defaults.
    static_cast<EffectRandomSettings &>(replace.prototype) = booster.prototype;
    morph.altBlockDefinitions = {&test.DefineSpecial('T', "Other")};
    test.rules.mechanics = {&replace};
    test.AddInput<BoosterInput>({&replace});
    test.Start({"RRR"});
    test.simulator->InjectInput<BoosterInput>("Booster", ReplaceContext{.count = 2});
    EXPECT_TRUE(test.simulator->Resolve("Booster"));
    EXPECT_EQ(std::ranges::count(test.Rows(), 'S'), 2);
    // The first run has used up its input, so a resolve without a new one finds nothing to do.
    EXPECT_FALSE(test.simulator->Resolve("Nothing asked"));
    // Two pieces are S by now and not among the blocks to affect. One R is left for the count of
    // 5, and the flag turns it into the alternative T.
    test.simulator->InjectInput<BoosterInput>("Booster", ReplaceContext{.count = 5, .altMorphBehavior = true});
    EXPECT_TRUE(test.simulator->Resolve("Booster"));
    EXPECT_EQ(std::ranges::count(test.Rows(), 'T'), 1);
}

}

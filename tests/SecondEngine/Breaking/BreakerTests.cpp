/*
 * Checks the specials, that is, blocks whose break or combination breaks others: lines, rainbows,
 * seekers, boosters and taps. The fixture closes a loop between two rules: BreakMechanic reports a
 * break, BreakerMechanic looks up the pattern of that block, and the pattern goes back to
 * BreakMechanic, where it may reach further specials. Combos are passed to the rules directly,
 * without a swap on the board. Tests compare Rows partway through and after Settle, so they check
 * the order of the breaks as well as the result.
 */
#include "SecondEngine/TestBoard.h"

#include "SecondEngine/Breaking/BreakMechanic.h"
#include "SecondEngine/Breaking/BreakerMechanic.h"
#include "SecondEngine/Breaking/CollapseMechanic.h"
#include "SecondEngine/Breaking/ColorBreaker.h"
#include "SecondEngine/Breaking/ColorReplaceMechanic.h"
#include "SecondEngine/Breaking/ConsumeRemainingMovesMechanic.h"
#include "SecondEngine/Breaking/MorphMechanic.h"
#include "SecondEngine/Breaking/MoveSeekerControllerMechanic.h"
#include "SecondEngine/Breaking/PatternBoosterMechanic.h"
#include "SecondEngine/Breaking/SeekerBreakers.h"
#include "SecondEngine/Breaking/TargetRules.h"
#include "SecondEngine/Breaking/TargetSelectMechanic.h"
#include "SecondEngine/Core/SimulatorExtensions.h"
#include "SecondEngine/Matching/FinalizeMechanic.h"
#include "SecondEngine/Matching/MatchMechanic.h"

namespace PuzzleGame {

namespace {

// Rows of pieces with specials: | breaks its row, * a colour, and > flies to a green piece.
struct BreakerTest : BoardTest {
    BreakerTest() {
        auto &shape = Make<ShapeDefinition>("Row");
        // The second ray starts one cell to the left, so that the two rays cover the hit cell only
        // once.
        shape.shape.rays = {{{0, 0, 0}, {1, 0, 0}}, {{-1, 0, 0}, {-1, 0, 0}}};
        row.stages = {&shape};
        Trait("layer");
        // Wire looks rules up by name and throws if one is missing. It works here because the
        // members below, which add both rules, are initialised before this body runs.
        Wire("BreakMechanic.onBlockBreak", {"BreakerMechanic.OnBreak"});
        Wire("BreakerMechanic.breakPattern", {"BreakMechanic.OnBreakPattern"});
        // Only the line has a pattern. The rainbow and the seeker are breakers too, but have no
        // entry here, so their effects come from the rules that a test adds.
        Set(breakers, "breakerPatterns", AssetMap<BlockDefinition, Ref<BreakerPattern>>{{&line, &row}});
    }

    MatchCombo &Combine(BlockDefinition &first, BlockDefinition &second) {
        auto &combo = Make<MatchCombo>("Combo");
        combo.block0 = &first;
        combo.block1 = &second;
        return combo;
    }
    // A combo of the first two blocks in the lowest row.
    Block::Combo Combo(MatchCombo &combo) const { return {At(0, 0), At(1, 0), &combo}; }
    // Adds seekers, which fly to green pieces, or to any others if there are no green ones.
    void AddSeekers() {
        auto &select = Add<TargetSelectMechanic>();
        Add<CloneBlockMechanic>();
        auto &seekers = Add<MoveSeekerControllerMechanic>();
        Set(seekers, "duration", 200);
        Wire("BreakMechanic.onBlockBreak", {"MoveSeekerControllerMechanic.OnBreak"});
        Wire("MoveSeekerControllerMechanic.breakAction", {"BreakMechanic.TryBreakAt"});
        Set(select, "cellExclusionRules", std::vector<Ref<TargetRule>>{&RuleFor("movable", 1)});
        Set(select, "targetRules", std::vector<Ref<TargetRule>>{&RuleFor("color", 1)});
    }
    TargetRule &RuleFor(const char *trait, int32_t value) {
        auto &rule = *SceneObject::New("Rule")->AddComponent<TraitRule>();
        Set(rule, "traitFilter", TraitFilter{{{&Trait(trait), value}}});
        return rule;
    }
    // Lets the rule replace blocks of the board.
    void WireReplacements(const std::string &rule) {
        // The named rule and the SpawnMechanic must have been added before, or Wire throws.
        Wire(rule + ".forceBreak", {"BreakMechanic.ForceBreak"});
        Wire(rule + ".spawn", {"SpawnMechanic.Spawn"});
        Wire(rule + ".tryBreakAt", {"BreakMechanic.TryBreakAt"});
    }

    BreakMechanic &breaks = Add<BreakMechanic>();
    BreakerMechanic &breakers = Add<BreakerMechanic>();
    BlockDefinition &line = Define('|', "Line", {{"breaker", 1}});
    BlockDefinition &rainbow = Define('*', "Rainbow", {{"breaker", 1}});
    BlockDefinition &seeker = Define('>', "Seeker", {{"breaker", 1}, {"seeker", 1}});
    BreakerPattern &row = Make<BreakerPattern>("Row");
};

}

TEST_F(BreakerTest, ASpecialTakesItsPatternAlong) {
    Load({"RG|BY"});
    // The special still breaks, but its row stays.
    At(2, 0).SetTrait(&Trait("suppressBreaker"), 1);
    breaks.TryBreakAt({2, 0});
    EXPECT_EQ(Rows(), "RG.BY");
    Load({"RG|B|"});
    // The pattern from column 2 reaches the second special in column 4. Without delays per cell,
    // all is over before the first tick.
    breaks.TryBreakAt({2, 0});
    EXPECT_EQ(Rows(), ".....");
}

TEST_F(BreakerTest, CombosBreakAPatternOrAllInAWave) {
    auto &shapes = Add<ComboShapeBreaker>();
    auto &wave = Add<EverythingBreaker>();
    MatchCombo &lines = Combine(line, line), &rainbows = Combine(rainbow, rainbow);
    Set(shapes, "comboToPattern", AssetMap<MatchCombo, Ref<BreakerPattern>>{{&lines, &row}});
    Set(wave, "combo", Ref<MatchCombo>(&rainbows));
    Set(wave, "center", true);
    Wire("ComboShapeBreaker.breakPattern", {"BreakMechanic.OnBreakPattern"});
    Wire("EverythingBreaker.tryBreakAt", {"BreakMechanic.TryBreakAt"});
    // Both rules hear of each combo, and each must answer only to its own.
    const auto combine = [&](MatchCombo &combo) {
        shapes.OnCombo(Combo(combo));
        wave.OnCombo(Combo(combo));
    };
    Load({"RGB", "||R"});
    combine(lines);
    EXPECT_EQ(Rows(), "RGB\n...");
    Load({"**RGBYR"});
    // The wave starts in the middle of the seven columns, at column 3. It has reached columns 2 to
    // 4 after 15 ticks and takes the two rainbows at the end.
    combine(rainbows);
    Tick(5);
    EXPECT_EQ(Rows(), "**R.BYR");
    Tick(10);
    EXPECT_EQ(Rows(), "**...YR");
    Settle();
    EXPECT_EQ(Rows(), ".......");
}

TEST_F(BreakerTest, AColourIsClearedAndCounted) {
    auto &spawn = Add<SpawnMechanic>();
    Add<FinalizeMechanic>().SetEnabled(false);
    auto &colors = Add<ColorBreaker>();
    MatchCombo &combo = Combine(rainbow, pastry);
    Set(colors, "combo", Ref<MatchCombo>(&combo));
    Set(colors, "chargeDuration", 100);
    Set(colors, "cellTraitsCheck", TraitFilter{{{&Trait("spawnerCell"), 1}}});
    // This is a red piece like R, but its cell has the trait that the check above looks for, so it
    // must survive. Rows prints it as R, because the legend is sorted, R comes before r, and both
    // fit the block.
    Define('r', pastry, {{"color", 0}});
    legend["r"].cellTraits.SetValue(&Trait("spawnerCell"), 1);
    int32_t counted = 0;
    colors.onBlockBreak.Action.Add([&](const Block &) { ++counted; });

    Load({"*RGRB#r"});
    colors.OnCombo(Combo(combo));
    // Half of the charge time of 100 ms has passed, so nothing is broken yet.
    Tick(5);
    EXPECT_EQ(Rows(), "*RGRB#R");
    Settle();
    // Two of the three red pieces are gone: the one in the combo and the one in column 3.
    EXPECT_EQ(Rows(), "*.G.B#R");
    EXPECT_EQ(counted, 2);

    // A special that breaks without a combo chooses a random colour of the level, if there is one.
    colors.OnBreakBlock(At(0, 0));
    Settle();
    EXPECT_EQ(counted, 2);
    // With blue as the only colour of the level, the random choice has a single outcome.
    BlockFactory blue;
    blue.weightedList.members.push_back({.definition = &pastry, .traitValues = {{&Trait("color"), 2}}});
    spawn.AddFactoryColors(blue);
    colors.OnBreakBlock(At(0, 0));
    Settle();
    EXPECT_EQ(Rows(), "*.G..#R");
}

TEST_F(BreakerTest, AColourBecomesSpecialsThatGoOffOneAfterTheOther) {
    Add<SpawnMechanic>();
    Add<LiveStats>();
    auto &replace = Add<ColorReplaceMechanic>();
    WireReplacements("ColorReplaceMechanic");
    MatchCombo &combo = Combine(rainbow, line);
    Set(replace, "rainbowBlockDefinition", Ref<BlockDefinition>(&rainbow));
    Set(replace, "comboToReplacementBlockDefs",
        AssetMap<MatchCombo, std::vector<Ref<BlockDefinition>>>{{&combo, {&line}}});
    Set(replace, "msDelayPerBlock", 100);
    Set(replace, "msBreakDelay", 300);
    Load({"|*#", "RGR", "RRB"});
    // The combo replaces the blocks that have the colour of the line special. If that has none, a colour on the board
    // is chosen.
    At(0, 2).SetTrait(&Trait("color"), 1);
    // Combo takes its blocks from the lowest row, so this one is put together by hand from the top
    // row. The line is now green, so the only G becomes a line and clears the middle row.
    replace.OnCombo({At(0, 2), At(1, 2), &combo});
    Settle();
    EXPECT_EQ(Rows(), "|*#\n...\nRRB");

    Load({"|*#", "BBB", "RRR"});
    // The gap makes the first blue piece stand in column 1, which tells the two possible results
    // below apart.
    simulator.RemoveBlock(At(0, 1));
    replace.OnCombo({At(0, 2), At(1, 2), &combo});
    // At 100 ms per block, only the first replacement has been made after 50 ms. The colour is
    // random, so either the first R or the first B has become a line.
    Tick(5);
    const std::string first = Rows();
    EXPECT_TRUE(first == "|*#\n.BB\n|RR" || first == "|*#\n.|B\nRRR") << first;
}

TEST_F(BreakerTest, ASeekerFliesToATarget) {
    AddSeekers();
    std::vector<SeekerMoveData> flights;
    Get<MoveSeekerControllerMechanic>().apply.Action.Add(
        [&](const SeekerMoveData &flight) { flights.push_back(flight); });
    Load({">RGB"});
    breaks.TryBreakAt({0, 0});
    // The seeker has left its cell but not arrived. The target is already marked with seekerBreak
    // while it still stands on the board.
    Tick(10);
    EXPECT_EQ(Rows(), ".RGB");
    ASSERT_EQ(flights.size(), 1);
    EXPECT_EQ(flights[0].destination, Vector3Int(2, 0));
    EXPECT_EQ(flights[0].seekerBlock.Definition(), &seeker);
    EXPECT_TRUE(At(2, 0).GetTraitBool(&Trait("seekerBreak")));
    Settle();
    EXPECT_EQ(Rows(), ".R.B");
}

TEST_F(BreakerTest, SeekersFlyInSwarmsOrCarryAnotherSpecial) {
    AddSeekers();
    auto &swarm = Add<ComboCreateSeekerBreaker>();
    auto &carrier = Add<ComboTargetShapeBreaker>();
    MatchCombo &seekers = Combine(seeker, seeker), &carried = Combine(seeker, line);
    Set(swarm, "comboToNumber", AssetMap<MatchCombo, int32_t>{{&seekers, 3}});
    Set(carrier, "comboToPattern", AssetMap<MatchCombo, Ref<BreakerPattern>>{{&carried, &row}});
    Wire("ComboCreateSeekerBreaker.breakAction", {"BreakMechanic.TryBreakAt"});
    Wire("ComboTargetShapeBreaker.breakPatternAction", {"BreakMechanic.OnBreakPattern"});

    Load({">>RGBY"});
    swarm.OnCombo(Combo(seekers));
    // The second combo comes before any tick, while the first is still under way, and is refused.
    EXPECT_THROW(swarm.OnCombo(Combo(seekers)), InvalidOperationError);
    Settle();
    // Six blocks less three targets leave three. The only green piece, in column 3, must be among
    // those that are gone.
    EXPECT_EQ(simulator.Blocks().Count(), 3);
    EXPECT_EQ(At(3, 0), Block());

    Load({"RRG", "BBB", "|>."});
    // The board has the line first and the seeker second, the reverse of the combo asset, and the
    // rule must still know it. The seeker goes for the G in the top row, so the row pattern clears
    // that row and not the one of the combo.
    carrier.OnCombo(Combo(carried));
    Tick(10);
    EXPECT_EQ(Rows(), "RRG\nBBB\n|>.");
    Settle();
    EXPECT_EQ(Rows(), "...\nBBB\n|>.");
    // Both arguments are the line in column 0, so there is no seeker in the pair.
    EXPECT_THROW(carrier.GrabTrait(At(0, 0), At(0, 0)), InvalidOperationError);
}

TEST_F(BreakerTest, MovesThatAreLeftBecomeSpecialsAndGoOff) {
    Add<SpawnMechanic>();
    auto &rest = Add<ConsumeRemainingMovesMechanic>();
    WireReplacements("ConsumeRemainingMovesMechanic");
    Set(rest, "moveMorphBlockDefinitions", std::vector<Ref<BlockDefinition>>{&pastry});
    Set(rest, "replacementBlockDefinitions", std::vector<Ref<BlockDefinition>>{&rainbow});
    Set(rest, "msDelayBetweenBreaks", 100);
    std::vector<Action> arrivals;
    int32_t ends = 0;
    const auto consume = [&](int32_t moves) {
        // The second callback gets onArrived and keeps it instead of calling it. The test thus
        // decides when each move reaches its block.
        rest.ConsumeRemainingMoves(
            moves, [this](const Block &) { return simulator.GetTransform(); },
            [&](int32_t change, Transform *, const Action &onArrived) {
                EXPECT_EQ(change, -1);
                arrivals.push_back(onArrived);
            },
            [&] { ++ends; });
    };
    Load({"RGB#"});
    // Without any moves, the end is reported at once.
    consume(0);
    EXPECT_EQ(ends, 1);

    consume(5);
    // Five moves meet three pastries, and the wall doesn't qualify, so only three moves set off.
    ASSERT_EQ(arrivals.size(), 3);
    // The block vanishes before its move arrives. That arrival must neither fail nor put a special
    // into the empty cell.
    simulator.RemoveBlock(At(1, 0));
    for (const Action &arrive : arrivals)
        arrive();
    EXPECT_EQ(Rows(), "*.*#");
    const Block locked = At(2, 0);
    // The lock holds back the last special, and the end must wait for it: ends stays at 1 for 50
    // ticks and becomes 2 only after the unlock.
    EXPECT_TRUE(simulator.TryLock(locked, this));
    Tick(50);
    EXPECT_EQ(Rows(), "..*#");
    EXPECT_EQ(ends, 1);
    simulator.Unlock(locked, this);
    Settle();
    EXPECT_EQ(Rows(), "...#");
    EXPECT_EQ(ends, 2);

    // The player leaves while the seekers fly.
    Load({"RGB#"});
    arrivals.clear();
    consume(2);
    // The new board makes the two kept arrivals stale. They must change nothing on it, and the end
    // of the old run is never reported.
    Load({"RGB#"});
    for (const Action &arrive : arrivals)
        arrive();
    Settle();
    EXPECT_EQ(Rows(), "RGB#");
    EXPECT_EQ(ends, 2);
}

TEST_F(BreakerTest, TapsBreakGroupsAndTheFloorBelowThem) {
    Add<MatchMechanic>();
    auto &collapse = Add<CollapseMechanic>();
    Add<DestroyCellMechanic>();
    Wire("BreakMechanic.onBlockBroken", {"DestroyCellMechanic.OnBlockBroken"});
    Load({"RRGB", "BRGB"});
    // This G outlives its first hit, so its cell remains, while the G above it breaks and loses
    // its cell.
    At(2, 0).SetTrait(&Trait("hitPoints"), 2);
    // The taps meet a group of three reds, a single B that has no equal neighbour and stays, the
    // two greens, and a place off the board.
    for (const Vector3Int cell : {Vector3Int(1, 0), Vector3Int(0, 0), Vector3Int(2, 0), Vector3Int(7, 0)})
        collapse.CollapseAt(cell);
    Settle();
    // A blank means that the cell itself is gone, where a dot would be an empty cell.
    EXPECT_EQ(Rows(), "   B\nB GB");
}

TEST_F(BreakerTest, NothingFallsIntoAHoleInTheFloor) {
    // Without SpawnFrom there is no row of spawners, so no new blocks hide the holes.
    AddFalling();
    Add<DestroyCellMechanic>();
    Wire("BreakMechanic.onBlockBroken", {"DestroyCellMechanic.OnBlockBroken"});
    Wire("BoardSimulator.onCellRemove", {"SettleMechanic.ClearAllLinks"});
    for (const int32_t duration : {100, 0}) {
        Load({"R", "G", "B"});
        At(0, 1).SetTrait(&Trait("breakDuration"), duration);
        breaks.TryBreakAt({0, 1});
        Settle();
        // If the break takes no time, the block above falls into the cell before the cell can be removed.
        EXPECT_EQ(Rows(), duration > 0 ? "R\n \nB" : ".\nR\nB");
    }
}

TEST_F(BreakerTest, ABoosterBeginsAtTheEdge) {
    auto &booster = Add<PatternBoosterMechanic>();
    // From column 3, the way to the left leads over the gap in column 2 to the edge at column 0,
    // which is where the pattern starts.
    Set(booster, "directionToOrigin", Vector3Int(-1, 0));
    std::vector<Vector3Int> cells;
    booster.onApply.Action.Add(
        [&](const std::vector<Vector3Int> &applied, const Ref<BreakerPattern> &) { cells = applied; });
    Wire("PatternBoosterMechanic.tryBreakAt", {"BreakMechanic.OnBreakPattern"});
    // Pastries have the trait movable and walls don't, so walls can't be hit here.
    Set(breaks, "defaultBreakRequirements", TraitFilter{{{&Trait("movable"), 1}}});
    row.perCellDelays = {100};
    Load({"RG BY"});
    booster.Apply({3, 0}, &row);
    EXPECT_THAT(cells, testing::ElementsAre(Vector3Int(0, 0)));
    // With 100 ms per cell, only the first piece has gone after 150 ms. The pattern later crosses
    // the gap and clears the rest.
    Tick(15);
    EXPECT_EQ(Rows(), ".G BY");
    Settle();
    EXPECT_EQ(Rows(), ".. ..");

    // One board has no blocks and the other has only walls, which fail the requirement set above.
    // In both cases onApply must not be raised, so cells stays empty after the clear.
    for (const char *stays : {".. ..", "## #."}) {
        Load({stays});
        cells.clear();
        booster.Apply({3, 0}, &row);
        EXPECT_TRUE(cells.empty()) << "there is nothing to use it on";
    }
}

}

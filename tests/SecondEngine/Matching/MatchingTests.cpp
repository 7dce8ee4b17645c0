/*
 * Tests matching together with swapping, shuffling, the choice of colours and the swap booster. In
 * the main fixture the match mechanic judges a swap first, the swap mechanic then moves the blocks
 * and reports back, and blocks that match are removed on the spot. The shuffle and finalize
 * fixtures build on it and use the same shapes. Falling is off unless a fixture or test adds it,
 * so gaps otherwise stay where they are.
 */
#include "SecondEngine/TestBoard.h"

#include "SecondEngine/Core/SimulatorExtensions.h"
#include "SecondEngine/Matching/FinalizeMechanic.h"
#include "SecondEngine/Matching/MatchMechanic.h"
#include "SecondEngine/Matching/Shuffle.h"
#include "SecondEngine/Matching/SwapBoosterMechanic.h"
#include "SecondEngine/Matching/SwapMechanic.h"

namespace PuzzleGame {

namespace {

// A board on which blocks that match disappear at once.
struct MatchingTest : BoardTest {
    MatchingTest() {
        // The shapes go from the weakest to the best: three in a row, three in a column, four in a
        // row. A match's quality is compared with the place in this list, so the order matters.
        for (const auto &cells : std::vector<std::vector<Vector3Int>>{{{0, 0, 0}, {1, 0, 0}, {2, 0, 0}},
                                                                      {{0, 0, 0}, {0, 1, 0}, {0, 2, 0}},
                                                                      {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}}}) {
            auto &shape = Make<ShapeDefinition>("Shape");
            for (const Vector3Int &cell : cells)
                shape.shape.rays.push_back({cell, {}});
            shapes.matchShapes.push_back({&shape, nullptr});
        }
        Set(match, "matchShapes", Ref<MatchShapesDefinition>(&shapes));
        // The mechanics meet only through these events. Without the way back through swapped and
        // moved, the match mechanic wouldn't hear that the blocks have changed places.
        Wire("MatchMechanic.onSwapMatched", {"SwapMechanic.Swap"});
        Wire("MatchMechanic.onSwapFailed", {"SwapMechanic.FailSwap"});
        Wire("SwapMechanic.swapped", {"MatchMechanic.OnSwapped"});
        Wire("MatchMechanic.onMoveToEmptyMatched", {"MoveToEmptyMechanic.MoveToEmpty"});
        Wire("MoveToEmptyMechanic.moved", {"MatchMechanic.OnMovedToEmpty"});
        match.onBreakAt.Action.Add([this](const Vector3Int &cell) { simulator.RemoveBlock(simulator.GetBlock(cell)); });
        match.onMatched.Action.Add([this](const Match &made) { matches.push_back(made); });
    }

    // Gives the number of blocks that a drawing holds: obstacles count, gaps and holes don't.
    static int32_t Counted(const std::vector<std::string> &rows) {
        int32_t count = 0;
        for (const std::string &row : rows)
            count += int32_t(std::ranges::count_if(row, [](char letter) { return letter != '.' && letter != ' '; }));
        return count;
    }
    void Swap(Vector3Int from, Vector3Int to) {
        match.TrySwap({from, to});
        Settle();
    }

    MatchShapesDefinition &shapes = Make<MatchShapesDefinition>("Shapes");
    MatchMechanic &match = Add<MatchMechanic>();
    SwapMechanic &swap = Add<SwapMechanic>();
    MoveToEmptyMechanic &toEmpty = Add<MoveToEmptyMechanic>();
    std::vector<Match> matches;
};

}

TEST_F(MatchingTest, TheBestShapeTakesTheCellsOfAll) {
    Load({"BRBY", "YRGB", "RGRR", "YRYB"});
    // R moves up to (1, 1) and completes both the row of four there and the column of three above
    // it. They share that cell, so one match of 4 + 3 - 1 = 6 cells is made, with the quality of
    // the row of four, 2.
    Swap({1, 0, 0}, {1, 1, 0});
    ASSERT_EQ(matches.size(), 1u);
    EXPECT_EQ(matches[0].cells.size(), 6u);
    EXPECT_EQ(matches[0].matchQuality, 2);
    EXPECT_EQ(Rows(), "B.BY\nY.GB\n....\nYGYB");
}

TEST_F(MatchingTest, ASwapIsJudgedBeforeAnythingMoves) {
    auto &rocket = Define('^', "Rocket", {{"movable", 1}, {"comboable", 1}});
    auto &bomb = Define('o', "Bomb", {{"movable", 1}, {"comboable", 1}});
    Define('*', "Cracker", {{"movable", 1}, {"breakableSwap", 1}});
    auto &combo = Make<MatchCombo>("Combo");
    combo.block0 = &rocket;
    combo.block1 = &bomb;
    // The two fields are reached by name and through a raw address. The cast checks nothing, so
    // the types written here must be exactly those of the fields.
    ComboSet combos;
    *static_cast<std::vector<Ref<MatchCombo>> *>(Instance::Of(combos).Find("combos").address) = {&combo};
    *static_cast<Ref<PuzzleGame::Trait> *>(Instance::Of(combos).Find("comboableTrait").address) = &Trait("comboable");
    Set(match, "comboSet", combos);

    const struct {
        const char *what;
        std::vector<std::string> before;
        std::string after;
    } cases[]{
        {"one matches", {"RRGR", "BBRY"}, "....\nBBGY"},
        {"both match", {"RRGR", "GGRG"}, "....\n...."},
        {"neither does", {"RBGR", "BBRY"}, "RBGR\nBBRY"},
        {"one can't move", {"RR#R", "BBRY"}, "RR#R\nBBRY"},
        {"a combo", {"RB^R", "BBoY"}, "RB.R\nBB.Y"},
        {"one that breaks when it is swapped", {"RB*R", "BBRY"}, "RBRR\nBB.Y"},
    };
    for (const auto &[what, before, after] : cases) {
        Load(before);
        // The forecast is taken before the swap, and must be true exactly when the swap changes
        // the board. In the last case it is true without a match: R goes up, and the cracker
        // breaks in the lower cell.
        const bool isExpected = match.CellsHasFutureMatches({2, 0, 0}, {2, 1, 0});
        Swap({2, 0, 0}, {2, 1, 0});
        EXPECT_EQ(Rows(), after) << what;
        EXPECT_EQ(isExpected, Rows() != before[0] + "\n" + before[1]) << what;
    }
}

TEST_F(MatchingTest, APromiseThatComesToNothingIsForgotten) {
    // The swap must take some time, so that a block can be repainted between the judgement and the
    // end of the move.
    Set(swap, "viewDuration", 100);
    Load({"RRGR", "BBRY", "YYBG"});
    match.TrySwap({{2, 1, 0}, {2, 2, 0}});
    Tick(2);
    // Somebody paints one of the blocks meanwhile.
    At(1, 2).SetTrait(&Trait("color"), 2);
    Settle();
    // The swap was accepted for a row of four R, but one of them is now blue. That gives one
    // error, and the blocks stay swapped instead of going back.
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_EQ(Rows(), "RBRR\nBBGY\nYYBG");
    // The same cells match again.
    At(1, 2).SetTrait(&Trait("color"), 0);
    match.Inspect(At(1, 2));
    Settle();
    EXPECT_EQ(Rows(), "....\nBBGY\nYYBG");
}

TEST_F(MatchingTest, BlocksMoveIntoGaps) {
    Load({"R..B", "GRRY"});
    EXPECT_FALSE(match.CellsHasFutureMatches({3, 1, 0}, {2, 1, 0}));
    // At (1, 1) the R would have only one other R below it, so it isn't moved at all.
    match.TryMoveToEmpty({{0, 1, 0}, {1, 1, 0}});
    Settle();
    EXPECT_EQ(Rows(), "R..B\nGRRY");
    // Moved to the left, the upper R completes the column of three, which then disappears.
    Load({".R", "R.", "R."});
    match.TryMoveToEmpty({{1, 2, 0}, {0, 2, 0}});
    Settle();
    EXPECT_EQ(Rows(), "..\n..\n..");
}

struct ShuffleTest : MatchingTest {
    ShuffleTest() {
        Set(shuffle, "checkMatchShapes", Ref<MatchShapesDefinition>(&shapes));
        // The trait is set on the common piece definition before any board is loaded, as shuffling
        // is meant for pieces and not for obstacles.
        pastry.traits.SetValue(&Trait("shuffleable"), 1);
        shuffle.shuffle.AddListener([this](int32_t) { ++shuffles; });
    }

    // Makes the board busy for a moment, and lets it come to rest.
    void Rest() {
        // The counter starts anew, so tests read the shuffles of one rest only.
        shuffles = 0;
        simulator.Scheduler().WaitAndInvoke(MsToSec(20), [] {});
        Tick(8);
    }

    Shuffle &shuffle = Add<Shuffle>();
    int32_t shuffles = 0;
};

TEST_F(ShuffleTest, ABoardIsShuffledOnceNothingCanBeDone) {
    const struct {
        const char *what;
        std::vector<std::string> rows;
        bool canMove;
    } cases[]{
        {"a swap", {"RRGR", "BBRY"}, true},
        {"a gap on the right", {"R.", "#R", "#R"}, true},
        {"a gap on the left", {".R", "R#", "R#"}, true},
        {"a gap below", {"#R#", "R.R"}, true},
        {"nothing", {"RGBR", "BYRG", "GRGB"}, false},
    };
    // The three gap cases have no swap that matches, only a move into the empty cell. A shuffle
    // may move pieces but neither add nor remove them, so the count must equal that of the
    // drawing.
    for (const auto &[what, rows, canMove] : cases) {
        Load(rows);
        Rest();
        EXPECT_EQ(shuffles == 0, canMove) << what;
        EXPECT_EQ(simulator.Blocks().Count(), Counted(rows)) << what;
    }
    // Now there is a move, and no match.
    Rest();
    // This relies on the case without a move being the last one, as its shuffled board is still
    // loaded here.
    EXPECT_EQ(shuffles, 0) << Rows();
    for (const Block &block : simulator.Blocks())
        EXPECT_FALSE(match.CheckMatch(block)) << ToText(block);
}

TEST_F(ShuffleTest, WhatCannotBeShuffledKeepsItsPieces) {
    // The first board has six colours with one piece each, so no shape can be filled. The second
    // has three R, but obstacles keep them apart. Both are tried once, report an error and lose
    // nothing.
    for (const std::vector<std::string> &rows : std::vector<std::vector<std::string>>{{"RGB", "YPO"}, {"R#R#R"}}) {
        Load(rows);
        Rest();
        EXPECT_EQ(shuffles, 1);
        EXPECT_EQ(simulator.Blocks().Count(), Counted(rows));
        EXPECT_FALSE(TakeErrors().empty());
    }
}

// Shapes of four and of three pieces are equally likely for the new move, but no colour has four pieces here.
TEST_F(ShuffleTest, TheMoveIsMadeOfAShapeThatHasEnoughPieces) {
    // R is here three times, each other colour at most twice, so only three R in a row can make
    // the move. Several seeds are tried, as the choice of shape is random.
    Load({"RGRBYRPOGBYP"});
    for (int32_t seed = 0; seed < 12; ++seed) {
        Load(*state, seed);
        Rest();
        EXPECT_EQ(shuffles, 1);
        // A second rest without a shuffle shows that the first one did leave a possible move.
        Rest();
        EXPECT_EQ(shuffles, 0) << Rows();
    }
}

struct FinalizeTest : MatchingTest {
    // Placeholders for a colour still to be chosen. They lie outside the colours 0 to 3 that the
    // spawner uses, so one left over is easy to tell.
    static constexpr int32_t any = 10, random = 11;

    FinalizeTest() {
        AddFalling();
        SpawnFrom("RGBY");
        Set(finalize, "checkMatchShapes", Ref<MatchShapesDefinition>(&shapes));
        Set(finalize, "anyColor", TraitValue{&Trait("color"), any});
        Set(finalize, "randomColor", TraitValue{&Trait("color"), random});
        Set(finalize, "ensureMatchPossible", true);
        pastry.traits.SetValue(&Trait("matchable"), 1);
        Define('?', pastry, {{"color", any}});
        // Pieces with the same id get the same colour, and the two ids get different ones.
        Define('1', pastry, {{"color", random}, {"randomColorId", 0}});
        Define('2', pastry, {{"color", random}, {"randomColorId", 1}});
    }

    FinalizeMechanic &finalize = Add<FinalizeMechanic>();
};

TEST_F(FinalizeTest, AnyColoursBecomeABoardWithoutMatchesAndWithAMove) {
    for (const std::vector<std::string> &rows : std::vector<std::vector<std::string>>{
             std::vector<std::string>(7, "???????"), {"???"}, {"1?2", "???", "2?1"}}) {
        Load(rows);
        Settle();
        bool canMove = false;
        for (const Vector3Int &cell : simulator.Cells()) {
            const Block block = simulator.GetBlock(cell);
            if (!block)
                continue;
            EXPECT_LT(block.GetTraitValue(&Trait("color")), 4);
            EXPECT_FALSE(match.CheckMatch(block)) << Rows();
            // Looking right and up from each cell covers each pair of neighbours once.
            canMove |= match.CellsHasFutureMatches(cell, cell + Vector3Int(1, 0, 0)) ||
                       match.CellsHasFutureMatches(cell, cell + Vector3Int(0, 1, 0));
        }
        // A single row of three can't have a move: swapping inside it leaves the same three
        // colours, which would have matched before. The other two boards must have one.
        EXPECT_EQ(canMove, rows.size() > 1) << Rows();
    }
    // The last drawing is still on the board. Its pieces marked 1 are at (0, 2) and (2, 0), those
    // marked 2 at (0, 0) and (2, 2).
    EXPECT_EQ(LetterOf(At(0, 2)), LetterOf(At(2, 0)));
    EXPECT_EQ(LetterOf(At(0, 0)), LetterOf(At(2, 2)));
    EXPECT_NE(LetterOf(At(0, 0)), LetterOf(At(0, 2)));
}

TEST_F(MatchingTest, TheMittSwapsAnyTwoPieces) {
    auto &mitt = Add<SwapBoosterMechanic>();
    auto &pattern = Make<BreakerPattern>("Mitt");
    std::vector<Vector3Int> let;
    mitt.onUntap.Action.Add([&](const Vector3Int &cell) { let.push_back(cell); });
    Load({"RGB#"});
    const auto tap = [&](int32_t x) { mitt.Apply({x, 0, 0}, &pattern); };
    // The obstacle can't be chosen, so the next tap is the first of a pair. A second tap on the
    // same piece lets it go, which is the one untap counted. After that, 0 and 2 change places
    // although nothing matches.
    tap(3);
    tap(0);
    tap(0);
    EXPECT_EQ(let.size(), 1u);
    tap(0);
    tap(2);
    Settle();
    EXPECT_EQ(Rows(), "BGR#");
    // The chosen piece is gone by the second tap, so that tap chooses the first piece of a new pair.
    tap(0);
    simulator.RemoveBlock(At(0, 0));
    tap(1);
    // Giving up the vanished piece counts as an untap too.
    EXPECT_EQ(let.size(), 2u);
    tap(2);
    Settle();
    EXPECT_EQ(Rows(), ".RG#");
}

TEST_F(MatchingTest, TheMittTakesNoFallingPiece) {
    AddFalling();
    auto &mitt = Add<SwapBoosterMechanic>();
    auto &pattern = Make<BreakerPattern>("Mitt");
    // The long delay leaves time between the choice of pieces and the swap.
    pattern.preStageDelays = {3000};
    Load({"R#", ".#", ".B"});
    Tick(10);
    // In the first round R is still on its way down and must be refused. By the second it lies at
    // (0, 0), which the default vector names. One swap gives BR; none, or two, would leave RB.
    for (int32_t round = 0; round < 2; ++round) {
        mitt.Apply(At(0, 2) ? Vector3Int(0, 2, 0) : Vector3Int(), &pattern);
        mitt.Apply({1, 0, 0}, &pattern);
        Settle();
    }
    EXPECT_EQ(Rows(), ".#\n.#\nBR");
}

TEST_F(BoardTest, RulesShareWhatTheyDoWithBoards) {
    using Extensions = BoardSimulatorExtensions;
    auto &stats = Add<LiveStats>();
    Load({"RG BR.", "R....."});
    // The search goes on across the hole at x = 2 and the empty last cell, and returns the last
    // cell of the board in that direction. From an edge it returns the start itself.
    EXPECT_EQ(Extensions::FindBoundEdge(simulator, {0, 1, 0}, {1, 0, 0}), Vector3Int(5, 1, 0));
    EXPECT_EQ(Extensions::FindBoundEdge(simulator, {5, 1, 0}, {1, 0, 0}), Vector3Int(5, 1, 0));
    EXPECT_EQ(Extensions::FindBoundEdge(simulator, {4, 1, 0}, {-1, -1, 0}), Vector3Int(3, 0, 0));
    EXPECT_THAT(stats.ColorCounts(), testing::ElementsAre(3, 1, 1, 0, 0, 0));

    // The first list ends in a cell without a block, the second names one cell twice. One gives
    // false and the other throws, and in both cases the lock already taken on the first block must
    // be given back.
    const std::vector<Vector3Int> withGap{{0, 1, 0}, {5, 1, 0}}, twice{{0, 1, 0}, {0, 1, 0}};
    EXPECT_FALSE(Extensions::TryLockCellsAndBlocks(simulator, withGap, this));
    EXPECT_THROW(Extensions::TryLockCellsAndBlocks(simulator, twice, this), InvalidOperationError);
    EXPECT_FALSE(simulator.IsLocked(At(0, 1)));
}

}

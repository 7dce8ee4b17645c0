/*
 * Checks four mechanics that carry or turn things between turns: belts, spinners, swappers and
 * rotating breakers. Each test sets up a small board, with the carriers written as letters in a
 * layer of their own at depth 1 where they lie under blocks. It then calls Step, whose result says
 * whether anything happened, and compares the letters and the commands written. Options, links and
 * legend entries are set before Start.
 */
#include "MatchGame/Mechanics/Movers/BlockSpinner.h"
#include "MatchGame/Mechanics/Movers/BlockSwapper.h"
#include "MatchGame/Mechanics/Movers/ConveyorBelt.h"
#include "MatchGame/Mechanics/Movers/RotateBreaker.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Mechanics/Movers/MoverBoard.h"

using namespace MatchGame;

namespace {

// In the tests' boards, a belt is written as its variant's index: 9 moves blocks east, 6 west.
struct BeltBoard : MoverBoard<ConveyorBelt> {
    BeltBoard() {
        settings.conveyorBelts = {&DefineVariants("Belt", "0123456789ab")};
        settings.moveDepthIds = {nullptr, &pieces};
    }
    // Refers to the config's own list, so what a test assigns here is what the belts read.
    std::vector<ConveyorBeltData> &links = Configure<ConveyorBeltConfigDefinition>().data;
};

// The four belts lead clockwise round the square, and the gaps travel with the blocks, so the
// fourth step restores the first board.
TEST(ConveyorBeltTest, ACircuitCarriesBlocksAndGapsRound) {
    BeltBoard test;
    test.Start({"B.", "R."}, 1, {{"2b", "74"}});
    for (const char *rows : {"RB\n..", ".R\n.B", "..\nBR", "B.\nR."}) {
        EXPECT_TRUE(test.Step());
        EXPECT_EQ(test.Rows(), rows);
    }
    // Four is the number of belts in the circuit, not of the two blocks on it.
    EXPECT_EQ(test.Written<AnimateBlock>().size(), 4u);
    EXPECT_EQ(test.Mover().GetConveyorTarget(test.Board().GetTileModel({0, 1}))->gridKey, Vector2Int(1, 1));
    test.simulator->SetBoolData(Simulator::DataKey::GameOver, true);
    EXPECT_FALSE(test.Step());
}

TEST(ConveyorBeltTest, AnOpenBeltStandsStillUntilItIsClosed) {
    BeltBoard test;
    // The lower right belt is "a" where the closed circuit has "4", so the way round is broken and
    // nothing moves, not even along the belts that still connect.
    test.Start({"B.", "R."}, 1, {{"2b", "7a"}});
    EXPECT_FALSE(test.Step());
    EXPECT_EQ(test.Rows(), "B.\nR.");
    // The belt lies at depth 1, below no change to the blocks. It is placed directly, so the board
    // has to be marked dirty before the next step.
    test.Board().SetBlockModel({1, 0, 1}, &test.settings.conveyorBelts[0]->CreateModel(4, test.Board()));
    test.Board().OnDirtyBoard();
    EXPECT_TRUE(test.Step());
    EXPECT_EQ(test.Rows(), "RB\n..");
}

// The wall stops the right circuit and with it the G, while the left one carries its B on. The
// four animations match the belts of the left circuit alone.
TEST(ConveyorBeltTest, WhatCannotRideHoldsOnlyItsOwnCircuit) {
    BeltBoard test;
    test.Start({"B.W.", "..G."}, 1, {{"2b2b", "7474"}});
    test.Step();
    EXPECT_EQ(test.Rows(), ".BW.\n..G.");
    EXPECT_EQ(test.Written<AnimateBlock>().size(), 4u);
}

// The belts run east, and the link decides what becomes of the block leaving at x 2. It can arrive
// at x 0, be discarded, or be replaced by a new Y. Taking a block needs despawnsAll together with
// isEmpty or a spawner, and blocks that never despawn are passed on regardless.
TEST(ConveyorBeltTest, LinksPassTakeAndBringBlocks) {
    const struct {
        const char *before, *after;
        bool despawnsAll, isEmpty, spawns, neverDespawns;
        size_t discarded;
    } cases[] = {{"RGB", "BRG", false, true, false, false, 0}, {"RGB", ".RG", true, true, false, false, 1},
                 {"RGB", "BRG", true, false, false, false, 0}, {"RGB", "YRG", true, false, true, false, 1},
                 {"RG.", "YRG", false, false, true, false, 0}, {"RGB", "BRG", true, true, true, true, 0}};
    for (const auto &[before, after, despawnsAll, isEmpty, spawns, neverDespawns, discarded] : cases) {
        BeltBoard test;
        test.colors.prototype.blocks = {{.block = TestBoard::DataOf(test.piece, 3)}};
        // Both links leave the same cell. The expected rows show that the later one counts, as B
        // arrives at x 0 and not at x 1.
        test.links = {{{2, 0}, {1, 0}}, {{2, 0}, {0, 0}, despawnsAll, isEmpty, spawns ? &test.colors : nullptr}};
        if (neverDespawns)
            test.settings.neverDespawnable = {&test.piece};
        test.Start({before}, 1, {{"999"}});
        test.Step();
        EXPECT_EQ(test.Rows(), after);
        EXPECT_EQ(test.Written<DiscardBlockView>().size(), discarded) << after;
        if (test.At(0, 0)) {
            // The arriving block slides in from one cell west of the board, in line with the
            // belt's direction, instead of crossing the whole row.
            EXPECT_EQ(test.Written<MoveBlock>().back()->options.origin, Vector3(-1, 0, 0));
        }
    }
}

// G and B are both linked to x 0. The one that comes later along the belt, B, keeps the cell.
TEST(ConveyorBeltTest, OfTwoBlocksOnOneCellTheEarlierIsDiscarded) {
    BeltBoard test;
    test.links = {{{1, 0}, {0, 0}}, {{2, 0}, {0, 0}}};
    test.Start({"RGB"}, 1, {{"999"}});
    // The key is noted before the step, because G is gone from the board afterwards.
    const int32_t green = test.At(1, 0)->key;
    test.Step();
    EXPECT_EQ(test.Rows(), "BR.");
    ASSERT_EQ(test.Written<DiscardBlockView>().size(), 1u);
    EXPECT_EQ(test.Written<DiscardBlockView>()[0]->key, green);
}

// The spinner turns a square of 2 by 2 that reaches one column to its right. Clockwise, "RG" over
// "YB" becomes "YR" over "BG". A wall holds the square, a gap does so only with spinOnlyWhenFull,
// and in the right column the square would leave the board.
TEST(BlockSpinnerTest, TurnsItsSquareUnlessItIsHeld) {
    const struct {
        std::vector<std::string> rows, spinners;
        bool onlyWhenFull;
        std::string after;
    } cases[] = {{{"RG", "YB"}, {"c."}, false, "YR\nBG"}, {{"RG", "YB"}, {"a."}, false, "GB\nRY"},
                 {{"R.", "YB"}, {"c."}, false, "YR\nB."}, {{"R.", "YB"}, {"c."}, true, "R.\nYB"},
                 {{"RG", "YW"}, {"c."}, false, "RG\nYW"}, {{"RG", "YB"}, {".c"}, false, "RG\nYB"}};
    for (const auto &[rows, spinners, onlyWhenFull, after] : cases) {
        MoverBoard<BlockSpinner> test;
        test.settings.blockSpinners = {
            &test.DefineBlock('c', "Clockwise"),
            &test.DefineBlock('a', "Against", {{Properties::Key::Direction, int32_t(Directions::Key::CCW)}})};
        test.settings.moveDepthIds = {&test.pieces};
        test.settings.spinOnlyWhenFull = onlyWhenFull;
        test.Start(rows, 1, {spinners});
        EXPECT_EQ(test.Step(), after != Join("\n", rows));
        EXPECT_EQ(test.Rows(), after);
    }
}

// In rows such as "132x", the swappers 1, 2 and 3 form one set, and pass blocks on in this order. x is a swapper of
// another set.
struct SwapperBoard : MoverBoard<BlockSwapper> {
    SwapperBoard() {
        BlockDefinition &kind = DefineBlock('x', "Swapper");
        settings.blockSwapper = &kind;
        // The set id keeps x apart from the numbered swappers, which carry only an order id.
        Legend('x').dataFields = {{BlockDataField::Key::SetId, 1},
                                  {BlockDataField::Key::SubType, int32_t(BlockSwapper::SwapperSubType::CB_Swapper)}};
        for (const char order : {'1', '2', '3'})
            AddToLegend(order, kind, 0).dataFields = {{BlockDataField::Key::OrderId, order - '0'}};
    }
};

// With "132x", x 0 passes to x 2, x 2 to x 1, and x 1 back to x 0, so "RGBY" becomes "GBRY". A
// wall or gap drops out and the other two swap. A mandatory wall takes part itself, and without
// one on the board the set stands still.
TEST(BlockSwapperTest, PassesBlocksOnInOrder) {
    const struct {
        std::string before, after;
        // Cases that name no change get this empty function, so the loop can call it without a
        // check.
        void (*change)(SwapperBoard &) = [](SwapperBoard &) {};
    } cases[] = {
        {"RGBY", "GBRY"},
        {"RWBY", "BWRY"},
        {"R.BY", "B.RY"},
        {"R.BY", ".BRY", [](SwapperBoard &test) { test.settings.allowEmptySwap = true; }},
        {"RWBY", "RWBY", [](SwapperBoard &test) { test.settings.minBlockCount = 3; }},
        {"RGBY", "RGBY", [](SwapperBoard &test) { test.settings.mandatoryBlocksToSwap = {&test.wall}; }},
        {"RWBY", "WBRY", [](SwapperBoard &test) { test.settings.mandatoryBlocksToSwap = {&test.wall}; }},
        {"RGBY", "GBRY", [](SwapperBoard &test) { test.settings.randomOnSameOrderId = true; }},
    };
    for (const auto &[before, after, change] : cases) {
        SwapperBoard test;
        change(test);
        test.Start({before}, 1, {{"132x"}});
        EXPECT_EQ(test.Step(), before != after);
        EXPECT_EQ(test.Rows(), after) << before;
    }
}

// After its one swap the set stays still until the board is marked dirty. The x swapper is open
// but belongs to no list, and for the numbered ones it is the other way round.
TEST(BlockSwapperTest, ASetThatSwapsOnceIsReadyAgainOnANewBoard) {
    SwapperBoard test;
    test.settings.disableAfterSwap = true;
    test.Start({"RGB"}, 1, {{"12x"}});
    EXPECT_TRUE(test.Step());
    EXPECT_EQ(test.Written<TeleportBlock>().size(), 4u);
    EXPECT_FALSE(test.Step());
    test.Board().OnDirtyBoard();
    EXPECT_TRUE(test.Step());

    EXPECT_EQ(test.Mover().GetSwapperList(*test.At(1, 0, 1)).size(), 2u);
    EXPECT_TRUE(test.Mover().GetSwapperList(*test.At(2, 0, 1)).empty());
    EXPECT_TRUE(test.Mover().CBSwapperOpen({2, 0}, *test.shown));
    EXPECT_FALSE(test.Mover().CBSwapperOpen({1, 0}, *test.shown));
}

// Finalize leaves only the block on the first swapper, and each step hands it on to the next. From
// x 2 it would return to x 0, but the wall there drops out, so it goes to x 1.
TEST(BlockSwapperTest, TheMarkGoesRoundAlsoWhenSwappersDropOut) {
    SwapperBoard test;
    test.settings.showOnlyOneActive = test.settings.allowEmptySwap = true;
    test.Start({"RGB"}, 1, {{"123"}});
    const auto isActive = [&](int x) { return test.At(x, 0, 1)->GetDataField(BlockDataField::Key::Active, false); };
    test.Mover().Finalize(test.simulator->CountingQueue());
    EXPECT_EQ(test.Rows(), "R..");
    test.Step();
    test.Step();
    EXPECT_EQ(test.Rows(), "..R");
    EXPECT_TRUE(!isActive(0) && !isActive(1) && isActive(2));
    test.Board().SetBlockModel({0, 0, 0}, &test.wall.CreateModel(0, test.Board()));
    test.Step();
    EXPECT_EQ(test.Rows(), "WR.");
}

// The nozzle starts facing E and goes on from there in its sequence, so N, E, S, W continues with
// S. If E is not in the sequence, it begins with the first entry. Without a sequence of its own it
// uses the default one, and with neither it stays put. CW is not a facing, so that step turns
// nothing.
TEST(RotateBreakerTest, FollowsItsSequence) {
    using enum Directions::Key;
    const struct {
        std::vector<Directions::Key> own, usual, faced;
    } cases[] = {{{N, E, S, W}, {}, {S, W, N}},
                 {{SW, N}, {}, {SW, N, SW}},
                 {{}, {E, W}, {W, E}},
                 {{}, {}, {E}},
                 {{E, CW, N}, {}, {E, N, E}}};
    for (const auto &[own, usual, faced] : cases) {
        MoverBoard<RotateBreaker> test;
        BlockDefinition &nozzle = test.DefineBlock('n', "Nozzle", {}, 8);
        nozzle.variants[0]->displayType = DisplayType::Switch;
        test.Legend('n').variants[0] = {.displayFlag = 0b100};
        // The id is an index into the list below, where 1 picks "Own". Reading the wrong entry
        // would show as a turn to NE.
        test.Legend('n').dataFields = {{BlockDataField::Key::SequenceId, 1}};
        test.Configure<RotateBreakerConfigDefinition>().sequenceList = {{"Other", {NE}}, {"Own", own}};
        test.settings.rotateBreakers = {&nozzle};
        test.settings.defaultSequence = usual;
        test.Start({"n"});
        for (const Directions::Key direction : faced) {
            // Worked out before the step, since the step changes the direction it is compared
            // with.
            const bool turns = direction != RotateBreaker::GetDirection(test.At(0, 0));
            EXPECT_EQ(test.Step(), turns);
            EXPECT_EQ(RotateBreaker::GetDirection(test.At(0, 0)), direction);
        }
    }
}

}

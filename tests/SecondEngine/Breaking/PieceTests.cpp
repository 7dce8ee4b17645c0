/*
 * Runs the morph, drag and helper mechanics, one to a test, on small boards given as text. A test
 * adds its mechanic, sets fields by name, loads a board and compares rows, traits or locks
 * afterwards. The drag test wires the mechanic's events to BoardSimulator, and those calls take
 * the block off and put it back.
 */
#include "SecondEngine/TestBoard.h"

#include "SecondEngine/Breaking/DragDropMechanic.h"
#include "SecondEngine/Breaking/HelperMechanic.h"
#include "SecondEngine/Breaking/MorphMechanic.h"

namespace PuzzleGame {

namespace {

// What happens to single pieces.
struct PieceTest : BoardTest {
    BlockDefinition &cake = Define('C', "Cake");
};

}

TEST_F(PieceTest, APieceMorphsAtOnceOrWhileItIsShown) {
    Add<CloneBlockMechanic>();
    auto &morph = Add<MorphMechanic>();
    Set(morph, "viewDuration", 100);
    Load({"RGB"});
    morph.Morph(Vector3Int(0, 0), cake.CreateBlock({0, 0}), true);
    EXPECT_EQ(Rows(), "CGB");

    // The G stays on the board for the first five ticks; the cake takes its place later and ends
    // with color 1, the trait handed over here.
    morph.Morph(Vector3Int(1, 0), Ref<BlockDefinition>(&cake), Ref<PuzzleGame::Trait>(&Trait("color")));
    // No other change can begin until the first one is over.
    morph.Morph(Vector3Int(1, 0), cake.CreateBlock({1, 0}), true);
    Tick(5);
    EXPECT_EQ(Rows(), "CGB");
    Settle();
    EXPECT_EQ(Rows(), "CCB");
    EXPECT_TRUE(At(1, 0).TraitEquals(&Trait("color"), 1));

    const Block taken = cake.CreateBlock({2, 0});
    EXPECT_TRUE(simulator.TryLock(taken, this));
    // A block that another owner has locked can't be morphed to, and the throw must leave neither
    // the old block nor its cell locked.
    EXPECT_THROW(morph.Morph(Vector3Int(2, 0), taken, true), InvalidOperationError);
    EXPECT_FALSE(simulator.IsLocked(At(2, 0)) || simulator.IsLocked(Vector3Int(2, 0)));
}

TEST_F(PieceTest, APieceIsDroppedOnFreeCellsOnly) {
    auto &drag = Add<DragDropMechanic>();
    Set(drag, "traits", std::vector<Ref<PuzzleGame::Trait>>{&Trait("movable")});
    Wire("DragDropMechanic.onBeforeValidDrop", {"BoardSimulator.RemoveBlock"});
    Wire("DragDropMechanic.onValidDrop", {"BoardSimulator.AddBlock"});
    Load({"RGC ."});
    EXPECT_TRUE(drag.IsValidDrag({0, 0}));
    EXPECT_FALSE(drag.IsValidDrag({2, 0}));
    EXPECT_FALSE(drag.IsValidDrag({4, 0}));
    // Target 0 is the block's own cell, 1 is filled, 3 is a gap without a cell and 4 is free, so
    // only the last drop moves the block.
    for (const int32_t target : {0, 1, 3, 4}) {
        drag.OnDrag({0, 0});
        drag.OnValidDrop({target, 0});
    }
    EXPECT_EQ(Rows(), ".GC R");
    EXPECT_EQ(simulator.Blocks().Count(), 3);
    // No drag has begun since the last drop, so nothing moves although cell 0 is free by now.
    drag.OnValidDrop({0, 0});
    EXPECT_EQ(Rows(), ".GC R");
}

TEST_F(PieceTest, AHelperShowsItsTimeAndGoes) {
    auto &helpers = Add<HelperMechanic>();
    Set(helpers, "minLife", 100);
    Set(helpers, "maxLife", 101);
    Define('H', "Helper", {{"helper", 1}});
    helpers.tryBreakHelper.Action.Add([this](const Vector3Int &cell) { simulator.GetBlock(cell).Break({}); });
    Load({"HR"});
    const Block helper = At(0, 0);
    std::vector<Fix64> times;
    helper.OnParameter().Add([&](const Ref<PuzzleGame::Trait> &, const BlockParameter &time) {
        times.push_back(time.As<Fix64>() ? *time.As<Fix64>() : Fix64(-1));
    });
    helpers.Inspect(helper);
    helpers.Inspect(At(1, 0));
    EXPECT_THROW(helpers.Inspect(helper), DuplicateKeyError);
    // The lock holds the helper's end back for 20 ticks; it comes within ten ticks of the unlock.
    EXPECT_TRUE(simulator.TryLock(helper, this));
    Tick(20);
    EXPECT_FALSE(helper.GetTraitBool(&Trait("suppressBreaker")));
    simulator.Unlock(helper, this);
    Tick(10);
    EXPECT_TRUE(helper.GetTraitBool(&Trait("suppressBreaker")));
    ASSERT_EQ(times.size(), 21);
    EXPECT_EQ(times[0], MsToSec(100) - MsToSec(10));
}

}

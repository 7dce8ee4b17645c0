/*
 * Checks how hits take hit points, break blocks and spread by patterns, neighbours, chains and
 * sets. The fixture adds the BreakMechanic and writes its two events into one log, as "hit" or
 * "over" with the block's column, so that a single string shows both what happened and in which
 * order. The other rules are added test by test and wired back into BreakMechanic.TryBreakAt. A
 * tick lasts 10 ms, which turns the delays into numbers of ticks.
 */
#include "SecondEngine/TestBoard.h"

#include "SecondEngine/Breaking/BreakMechanic.h"
#include "SecondEngine/Breaking/BreakNeighbors.h"
#include "SecondEngine/Breaking/BreakSet.h"
#include "SecondEngine/Falling/ChainedBlocks.h"

// There is one count per thread, so a test sees only the allocations of its own thread.
extern thread_local int64_t allocations;

namespace PuzzleGame {

namespace {

struct BreakTest : BoardTest {
    BreakTest() {
        Define('C', "Crate", {{"hitPoints", 2}, {"breakableByNeighbor", 1}});
        breaks.onBlockBreak.Action.Add([this](const Block &block) { Log("hit", block); });
        breaks.onBlockBroken.Action.Add([this](const Block &block) { Log("over", block); });
    }

    void Log(const char *what, const Block &block) { log += Format("{0}{1} ", what, block.Cell().x); }
    // Each list of rays becomes one stage. A ray is a first cell, relative to the cell that is
    // hit, and a step to the next one. With a step of zero it covers a single cell.
    BreakerPattern &Pattern(const std::vector<std::vector<Shape::IntRay>> &stages) {
        auto &pattern = Make<BreakerPattern>("Pattern");
        for (const std::vector<Shape::IntRay> &rays : stages) {
            auto &shape = Make<ShapeDefinition>("Shape");
            shape.shape.rays = rays;
            pattern.stages.push_back(&shape);
        }
        return pattern;
    }

    BreakMechanic &breaks = Add<BreakMechanic>();
    std::string log;
};

}

TEST_F(BreakTest, EachHitTakesOneHitPoint) {
    Load({"RCG#"});
    const Block crate = At(1, 0);
    crate.OnParameter().Add([&](const Ref<PuzzleGame::Trait> &trait, const BlockParameter &) {
        log += trait == &Trait("damage") ? "damage " : trait == &Trait("break") ? "break " : "? ";
    });
    breaks.TryBreakAt({1, 0});
    breaks.TryBreakAt({1, 0});
    // The event comes before the trait changes. With two hit points, the first hit leaves damage
    // and the second one breaks the crate. No "over" appears yet, because that needs further
    // ticks.
    EXPECT_EQ(log, "hit1 damage hit1 break ");
    EXPECT_EQ(Rows(), "R.G#");
    // There is nothing left to hit.
    breaks.TryBreakAt({1, 0});
    breaks.TryBreakAt({7, 0});
    Settle();
    // Each of the two hits ends with its own "over". The empty cell and the one off the board add
    // nothing.
    EXPECT_EQ(log, "hit1 damage hit1 break over1 over1 ");
}

TEST_F(BreakTest, ACellStaysClosedWhileItsBlockBreaks) {
    Load({"RG"});
    At(0, 0).SetTrait(&Trait("breakDuration"), 500);
    // The delay ends after 10 ticks and the break 50 ticks later. The checks fall after 9, 14, 54
    // and 69 ticks, on either side of both moments.
    breaks.TryBreakAt({0, 0}, MsToSec(100));
    Tick(9);
    EXPECT_EQ(Rows(), "RG");
    Tick(5);
    EXPECT_EQ(Rows(), ".G");
    Tick(40);
    EXPECT_TRUE(simulator.IsLocked(Vector3Int(0, 0)));
    EXPECT_EQ(log, "hit0 ");
    Tick(15);
    EXPECT_FALSE(simulator.IsLocked(Vector3Int(0, 0)));
    EXPECT_EQ(log, "hit0 over0 ");
}

TEST_F(BreakTest, HitsPassLockedAndFilteredBlocksBy) {
    TraitFilter filter;
    filter.pairs = {{&Trait("breakable"), 0}};
    Set(breaks, "defaultBreakRequirements", filter);
    Load({"RGB"});
    // Each block is passed by for another reason: the first fails the filter, the second is locked
    // itself, and the cell of the third is locked.
    At(0, 0).SetTrait(&Trait("breakable"), 1);
    EXPECT_TRUE(simulator.TryLock(At(1, 0), this));
    EXPECT_TRUE(simulator.TryLock(Vector3Int(2, 0), this));
    for (int32_t x = 0; x < 3; ++x)
        breaks.TryBreakAt({x, 0});
    EXPECT_EQ(log, "");

    Block removed;
    breaks.blockForceBroken.Action.Add([&](const Block &block) { removed = block; });
    const Block locked = At(1, 0);
    // Force overrides the lock but leaves one error, which TakeErrors must collect. The block is
    // reported by blockForceBroken and not by the events in the log.
    breaks.ForceBreak(locked);
    EXPECT_EQ(TakeErrors().size(), 1);
    EXPECT_EQ(removed, locked);
    EXPECT_EQ(Rows(), "R.B");
}

TEST_F(BreakTest, PatternsBreakStageByStageAndCellByCell) {
    // The first stage runs right from the hit cell with 100 ms per cell, the second runs left from
    // its neighbour with 50 ms. That neighbour is the gap in column 3, and the stage goes on
    // beyond it.
    BreakerPattern &pattern = Pattern({{{{0, 0, 0}, {1, 0, 0}}}, {{{-1, 0, 0}, {-1, 0, 0}}}});
    pattern.perCellDelays = {100, 50};
    Load({"RGB RGB"});
    At(4, 0).SetTrait(&Trait("tap"), 1);
    // Kept from before the break, since At no longer finds the block once it has left the board.
    const Block hit = At(5, 0);
    breaks.OnBreakPattern({4, 0}, &pattern);
    const auto after = [this](int32_t ticks) {
        Tick(ticks);
        return Rows();
    };
    EXPECT_EQ(after(4), "RGB RGB");
    // On the left, a block breaks every 5 ticks. On the right, one breaks every 10.
    EXPECT_EQ(after(5), "RG. RGB");
    EXPECT_EQ(after(5), "R.. .GB");
    EXPECT_EQ(after(10), "... ..B");
    EXPECT_TRUE(hit.GetTraitBool(&Trait("shatterBreak")));
}

TEST_F(BreakTest, ALineAcrossLiquoriceTakesOneLink) {
    Add<ChainedBlocks>();
    Wire("BreakMechanic.onBlockBreak", {"ChainedBlocks.OnBlockBreak"});
    Wire("BreakMechanic.onBlockBroken", {"ChainedBlocks.OnBlockBroken"});
    Wire("ChainedBlocks.tryBreak", {"BreakMechanic.TryBreakAt"});
    const int32_t east = int32_t(Directions::Key::E);
    Define('h', "Liquorice", {{"chainKey", 1}, {"origin", 1}, {"nextCellDir", east}});
    // Both letters share the definition of h, including its chainKey, and differ only in the
    // values given here. The first two links point east to the next one.
    Define('l', *legend.at("h").block, {{"origin", 0}});
    Define('t', *legend.at("h").block, {{"origin", 0}, {"nextCellDir", 0}});
    Load({"hlt"});
    // One pattern hits two links at once, yet the chain only shrinks from three blocks to two.
    breaks.OnBreakPattern({0, 0}, &Pattern({{{{0, 0, 0}, {}}, {{1, 0, 0}, {}}}}));
    Settle();
    EXPECT_EQ(simulator.Blocks().Count(), 2);
    for (int32_t x = 0; x < 2; ++x)
        EXPECT_EQ(At(x, 0).GetTraitValue(&Trait("hitPoints")), 2);
}

TEST_F(BreakTest, ABreakingBlockHitsItsNeighbours) {
    auto &neighbors = Add<BreakNeighbors>();
    Add<PassThroughMechanic>();
    Wire("BreakMechanic.onBlockBreak", {"BreakNeighbors.TryBreakNeighbors"});
    Wire("BreakNeighbors.onBreak", {"BreakMechanic.TryBreakAt"});
    Set(neighbors, "neighbors", Pattern({{{{-1, 0, 0}, {}}, {{1, 0, 0}, {}}}}).stages[0]);
    Trait("passThroughDepth").SetDefaultValue(1);
    Define('~', "Cream", {{"passThrough", 1}, {"breakableByNeighbor", 1}});
    // The cream lies at depth 1, in front of or behind the crate in column 2 but in the same
    // column and row, so a hit from column 1 meets both.
    Load({"CRCR"}, {{"  ~ "}});
    At(1, 0).SetTrait(&Trait("breaksNeighbors"), 1);
    breaks.TryBreakAt({1, 0});
    Settle();
    // The cream takes the hit for the crate below.
    EXPECT_EQ(At(0, 0).GetTraitValue(&Trait("hitPoints")), 1);
    EXPECT_EQ(At(2, 0).GetTraitValue(&Trait("hitPoints")), 2);
    EXPECT_EQ(At(2, 0, 1), Block());
    EXPECT_EQ(Rows(), "C.CR");
}

TEST_F(BreakTest, EnoughBlocksOfAKindBreakTogetherOnceNoneIsLocked) {
    auto &sets = Add<BreakSet>();
    Set(sets, "keyedTrait", Ref<PuzzleGame::Trait>(&Trait("color")));
    Wire("BreakSet.tryBreak", {"BreakMechanic.TryBreakAt"});
    Load({"RGRRG"});
    for (const Block &block : simulator.Blocks())
        sets.Ingest(block);
    // This G is now given twice. With the other G that makes three entries but only two blocks,
    // and the greens must stay while the three reds break.
    sets.Ingest(At(1, 0));
    const Block locked = At(3, 0);
    EXPECT_TRUE(simulator.TryLock(locked, this));
    Tick(5);
    EXPECT_EQ(Rows(), "RGRRG");
    simulator.Unlock(locked, this);
    Tick();
    EXPECT_EQ(Rows(), ".G..G");
}

TEST_F(BreakTest, WarmHitsAllocateNothing) {
    BreakerPattern &pattern = Pattern({{{{0, 0, 0}, {1, 0, 0}}}});
    pattern.perCellDelays = {10};
    Load({"CCCCCCCC"});
    const auto hit = [&] {
        // Restores the hit points before each round, so no crate runs out and every round does the
        // same work.
        for (const Block &block : simulator.Blocks())
            block.SetTrait(&Trait("hitPoints"), 5);
        log.clear();
        breaks.OnBreakPattern({0, 0}, &pattern);
        Settle();
    };
    // The first rounds let buffers grow to the size they need. Only the third one is counted.
    hit();
    hit();
    const int64_t before = allocations;
    hit();
    EXPECT_EQ(allocations - before, 0);
    // Without this, the test would also pass if the pattern hit nothing.
    EXPECT_FALSE(log.empty());
}

}

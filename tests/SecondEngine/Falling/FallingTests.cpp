/*
 * Runs falling and spawning, and the pieces that hook into them, on small drawn boards. Load fills
 * the simulator from rows of letters, highest row first, Tick or Settle lets time pass, and Rows
 * gives the result back in the same letters. Where a test spawns, SpawnFrom comes before Load.
 * Some tests call a mechanic's methods directly and listen to its events, and two alter the state
 * that Load left behind and load it again to try other links between cells.
 */
#include "CountAllocations.h"
#include "SecondEngine/TestBoard.h"

#include "SecondEngine/Falling/ChainedBlocks.h"
#include "SecondEngine/Falling/OcclusionFilter.h"

namespace PuzzleGame {

namespace {

struct FallingTest : BoardTest {
    FallingTest() { AddFalling(); }

    // Replaces the whole tween, so what isn't set here has its default value. A start velocity of
    // 1000 means one cell per second, as the heights in the first test show.
    void SetSpeed(int32_t startVelocity, int32_t acceleration) {
        BlockMover::Tween falling;
        falling.startVelocity = startVelocity;
        falling.acceleration = acceleration;
        Set(Get<SettleMechanic>(), "falling", falling);
    }
};

}

TEST_F(FallingTest, ABlockCarriesItsSpeedAndItsOvershootFromCellToCell) {
    // The speed grows before each move: 1.5, 2 and 2.5 cells per second for 0.25 seconds give
    // steps of 0.375, 0.5 and 0.625, from 2.5 down to 1.0. The third step passes the centre of
    // cell 1 at 1.5 without a stop. The fourth, of 0.75, would end at 0.25 but is cut off at the
    // centre of the last cell, 0.5.
    SetSpeed(1000, 2000);
    tick.duration = MsToSec(250);
    Load({"R", ".", "."});
    const Block block = At(0, 2);
    std::vector<float> heights;
    // Counts changes of the landed trait, which may come only at the end of the fall and not in
    // the cell on the way.
    int landings = 0;
    block.OnParameter().Add(
        [&](const Ref<PuzzleGame::Trait> &trait, const BlockParameter &) { landings += trait == &Trait("landed"); });
    Tick();
    while (simulator.IsMoving(block)) {
        heights.push_back(block.Position().y.ToFloat());
        EXPECT_EQ(landings, 0);
        Tick();
    }
    // The tick that ends the fall also ends the loop, so its height is added here.
    heights.push_back(block.Position().y.ToFloat());
    EXPECT_THAT(heights, testing::ElementsAre(2.125f, 1.625f, 1.0f, 0.5f));
    EXPECT_EQ(landings, 1);
    EXPECT_EQ(Rows(), ".\n.\nR");
}

TEST_F(FallingTest, BoardsSettle) {
    const struct {
        const char *what;
        std::vector<std::string> before;
        std::string after;
    } cases[]{
        {"columns fall together", {"R..", "G.B", "...", "Y.."}, "...\n...\nG..\nYRB"},
        {"what can't move stays, and holds others up", {"R", "#", "."}, "R\n#\n."},
        {"it slides aside where nothing comes from above", {"R#.", "#..", ".B."}, ".#.\n#..\nRB."},
        {"it slides around a hole", {"RG", " .", ".."}, "..\n .\nRG"},
    };
    // In the first case R ends in the middle column, which nothing fills from above. In the third
    // it goes from (0, 2) over (1, 1) to (0, 0), between two blocks that can't move, and in the
    // fourth it passes the hole by way of the right column.
    for (const auto &[what, before, after] : cases) {
        Load(before);
        Settle();
        EXPECT_EQ(Rows(), after) << what;
    }
}

TEST_F(FallingTest, SpawnersFillColumnsToTheTop) {
    SpawnFrom("RGB");
    Load({"...#", ".#..", "...."});
    // The 12 blocks expected are ten spawned ones and the two obstacles, which count as well.
    Settle();
    // The cells below an obstacle are filled from their left or right.
    EXPECT_EQ(simulator.Blocks().Count(), 12);
    EXPECT_EQ(Rows().find('.'), std::string::npos) << Rows();
}

TEST_F(FallingTest, ASpawnerWaitsForABlockThatLeavesItsPlaceSideways) {
    SpawnFrom("R");
    Load({"GB"});
    const Vector3Int place{0, 1};
    // Occupies the cell above column 0, through which new blocks come, without being added to the
    // simulator's blocks. The gap at (0, 0) must stay open until this occupant is gone.
    const Block leaving = pastry.CreateBlock(place);
    simulator.BoardSpace().AddOccupant(place, leaving);
    simulator.RemoveBlock(At(0, 0));
    Tick(5);
    EXPECT_EQ(Rows(), ".B");
    simulator.BoardSpace().RemoveOccupant(place, leaving);
    Tick(2);
    Settle();
    EXPECT_EQ(Rows(), "RB");
}

TEST_F(FallingTest, TheSameTicksGiveTheSameBoard) {
    SpawnFrom("RGBYPO");
    std::string first;
    for (int game = 0; game < 2; ++game) {
        Load({"........", "........", "...##...", "........", "........"});
        for (int i = 0; i < 200; ++i) {
            Tick(3);
            // Blocks outside the board mustn't change the result, so the second game creates some.
            if (game == 1)
                pastry.CreateBlock({}).SetTrait(&Trait("other"), i);
            if (const Block block = At(i * 7 % 8, i * 3 % 5); block && !simulator.IsLocked(block))
                simulator.RemoveBlock(block);
        }
        Settle();
        // The next random number is part of the result, so games that drew a different count of
        // numbers differ even if their boards look alike.
        const std::string result = Rows() + ToText(simulator.Randomizer().CreateInt(0, 1'000'000));
        EXPECT_TRUE(first.empty() || first == result) << first << "\n\n" << result;
        first = result;
    }
}

TEST_F(FallingTest, ALockedBlockHoldsUpOthersUntilItIsFree) {
    // An empty type is enough, as only the owner's address is passed: Unlock gets the same one as
    // TryLock.
    const struct Owner {
    } owner;
    Load({"R", "#", "."});
    EXPECT_TRUE(simulator.TryLock(At(0, 2), &owner));
    simulator.RemoveBlock(At(0, 1));
    Settle();
    EXPECT_EQ(Rows(), "R\n.\n.");
    simulator.Unlock(At(0, 2), &owner);
    Settle();
    EXPECT_EQ(Rows(), ".\n.\nR");
}

TEST_F(FallingTest, ABlockMayBePutElsewhereAsItArrives) {
    Load({".R..", "G...", ". .."});
    // G lands at (0, 0) and is sent to (3, 0) by its own arrival. That frees the corner for R,
    // which comes around the hole and must be left alone here.
    simulator.onBlockArrived.Action.Add([&](const Block &block) {
        if (block.Cell() != Vector3Int() || LetterOf(block) != 'G')
            return;
        // The block leaves the board while its position still names the cell it occupies. AddBlock
        // is given no cell, so the new position must be set before it.
        simulator.RemoveBlock(block);
        block.SetPosition(BoardSimulator::GetCellCenter({3, 0, 0}));
        simulator.AddBlock(block);
    });
    Settle();
    EXPECT_EQ(Rows(), "....\n....\nR .G");
}

TEST_F(FallingTest, BlocksFallThroughPiecesThatDontFillTheirCells) {
    Define('~', "Cream", {{"passThrough", 1}, {"hitPoints", 1}});
    Trait("passThroughDepth").SetDefaultValue(1);
    // The second argument draws the layer at z = 1, so the cream lies in the path of R without
    // taking its cell.
    Load({"R", ".", "."}, {{".", "~", "."}});
    Settle();
    EXPECT_EQ(Rows(), ".\n.\nR");
    Vector3Int met;
    const auto &layer = Get<PassThroughMechanic>();
    EXPECT_TRUE(layer.InterceptDefault({0, 1}, met));
    EXPECT_EQ(met, Vector3Int(0, 1, 1));
    EXPECT_FALSE(layer.InterceptDefault({0, 0}, met));

    Load({"R", "."}, {{".", "~"}});
    Settle();
    EXPECT_EQ(Rows(), "R\n.") << "there is no cell to stop in";
}

TEST_F(FallingTest, WhatWaitsForItsCellComesBeforeAnythingElse) {
    SpawnFrom("R");
    Load({"RG"});
    auto &spawn = Get<SpawnMechanic>();
    BlockDefinition &special = Define('S', "Special", {{"movable", 1}, {"inheritsColor", 1}});
    Set(spawn, "createBreakers", true);
    const Block instigator = At(1, 0);
    // G's cell is set aside for the special, and a B waits for the next free cell. Removing G must
    // bring the special at once, before any tick, with color 1 taken from G. B then fills (0, 0),
    // though the spawner itself makes only R.
    spawn.OnBlocksMatched({.instigator = instigator, .spawnBlockDefinition = &special});
    spawn.QueueHelpBlock(&pastry, legend.at("B").traits);
    EXPECT_TRUE(spawn.IsDeferred({1, 0}));
    simulator.RemoveBlock(instigator);
    EXPECT_EQ(At(1, 0).Definition(), &special);
    EXPECT_TRUE(At(1, 0).TraitEquals(&Trait("color"), 1));
    simulator.RemoveBlock(At(0, 0));
    Settle();
    EXPECT_EQ(Rows(), "BS");
}

TEST_F(FallingTest, AChainGivesUpItsTail) {
    auto &chains = Add<ChainedBlocks>();
    const int32_t east = int32_t(Directions::Key::E);
    // The head has origin 1, and direction 0 marks the end. The other two start from the head's
    // definition and change only what differs.
    Define('h', "Liquorice", {{"chainKey", 1}, {"origin", 1}, {"nextCellDir", east}});
    Define('l', *legend.at("h").block, {{"origin", 0}});
    Define('t', *legend.at("h").block, {{"origin", 0}, {"nextCellDir", 0}});
    Load({"hlt"});
    std::vector<Vector3Int> asked;
    Block last;
    chains.tryBreak.Action.Add([&](const Vector3Int &cell) { asked.push_back(cell); });
    chains.onCompleteBreak.Action.Add([&](const Block &block) { last = block; });
    const auto hitPoints = [&](int32_t x) { return At(x, 0).GetTraitValue(&Trait("hitPoints")); };
    EXPECT_EQ(hitPoints(1), 3);

    // A hit on one block locks the cells of the whole chain until the hit is over.
    chains.OnBlockBreak(At(0, 0));
    EXPECT_TRUE(simulator.IsLocked(Vector3Int(1, 0)));
    chains.OnBlockBroken(At(0, 0));
    EXPECT_FALSE(simulator.IsLocked(Vector3Int(1, 0)));
    // The hit was on the head, but the tail is what gets broken. The head now has 2 hit points for
    // the two blocks that will remain.
    EXPECT_THAT(asked, testing::ElementsAre(Vector3Int(2, 0)));
    EXPECT_EQ(hitPoints(0), 2);
    EXPECT_EQ(hitPoints(2), 1);
    // The tail's own break asks for no further one, or a single hit would eat up the whole chain.
    chains.OnBlockBroken(At(2, 0));
    EXPECT_EQ(asked.size(), 1);
    chains.OnBlockBroken(At(1, 0));
    chains.OnBlockBroken(At(0, 0));
    EXPECT_EQ(last, At(0, 0));

    // Here the second block points to an empty cell. Loading reports it, and the chain still
    // works: a hit asks for one more break, the second in the list.
    Load({"hl."});
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("Missing block in chain at (2, 0, 0)"));
    chains.OnBlockBroken(At(0, 0));
    EXPECT_EQ(asked.size(), 2);
}

TEST_F(FallingTest, WhatLiesInFrontTakesTheHitOnAnyCellOfABigBlock) {
    auto &filter = Add<OcclusionFilter>();
    Define('B', "Box", {{"width", 2}, {"height", 1}, {"depth", 1}});
    int hits = 0;
    filter.tryBreakAt.Action.Add([&](const Vector3Int &) { ++hits; });
    // The boxes cover cells 0 to 1 and 2 to 3 of the layer behind. The obstacle stands in front of
    // cell 0 only, but shields the first box on both cells; nothing is in front of the second.
    Load({"#..."}, {{"B.B."}});
    filter.OnTryBreakAt({1, 0, 1});
    filter.OnTryBreakAt({0, 0, 1});
    EXPECT_EQ(hits, 0);
    filter.OnTryBreakAt({3, 0, 1});
    EXPECT_EQ(hits, 1);
}

TEST_F(FallingTest, LinksThatDifferFromTheDefaultOnesLeadElsewhere) {
    Load({"R.", ".."});
    // Links lead a block from the upper row to the right instead of down. Those of the lower row form a circle.
    state->cellDestinations = {{{0, 1}, {{1, 1}, {}}}, {{0, 0}, {{1, 0}, {}}}, {{1, 0}, {{0, 0}, {}}}};
    state->cellOrigins = {{{1, 1}, {{0, 1}, {}}}, {{0, 1}, {}}};
    Load(*state);
    Settle();
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("lead in a circle")));
    // Settle has to end in spite of the circle, and the piece must be neither lost nor doubled.
    // Where it stops isn't checked, only that it left its first cell.
    EXPECT_EQ(At(0, 1), Block());
    EXPECT_EQ(simulator.Blocks().Count(), 1);
}

TEST_F(FallingTest, NothingFallsWithoutLinks) {
    Load({"R", "."});
    // A board without default links is valid: nothing moves, and no error is reported.
    state->defaultDestinations = nullptr;
    Load(*state);
    Settle();
    EXPECT_EQ(Rows(), "R\n.");
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(FallingTest, AWarmBoardAllocatesNothing) {
    SpawnFrom("RGBYPO");
    Load(std::vector<std::string>(9, "........."));
    Settle();
    const auto refill = [this] {
        for (int32_t x = 0; x < 9; ++x)
            simulator.RemoveBlock(At(x, x));
        Settle();
    };
    // Ten rounds let buffers grow to the size they need. The counter is then read right before and
    // after one more round, so that only the refill is measured.
    for (int i = 0; i < 10; ++i)
        refill();
    const int64_t before = allocations;
    refill();
    EXPECT_EQ(allocations - before, 0);
}

}

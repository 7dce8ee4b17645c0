/*
 * Tests the board as a whole and the factory that makes its blocks. The first tests load a text
 * board, change blocks through BoardSimulator and check traits, events, reserved cells, rest and
 * saving. The later ones draw many blocks or entries to check limits, weights and the use of
 * random numbers. Rows are written from top to bottom, so the last string of a board is y = 0.
 */
#include "SecondEngine/TestBoard.h"

#include "SecondEngine/Core/BlockFactory.h"

namespace PuzzleGame {

TEST_F(BoardTest, TraitsOfBlocksAndCellsAnswerDifferently) {
    PuzzleGame::Trait &armour = Trait("armour");
    armour.SetDefaultValue(3);
    legend["x"].cellTraits.SetValue(&Trait("marked"), 2);
    Define('x', pastry, {{"marked", 2}});
    Load({"xR"});
    // The value 2 counts as true for a block but not for a cell. A default such as the 3 of armour
    // doesn't make a cell true either.
    EXPECT_FALSE(simulator.IsCellTraitBool({0, 0}, &Trait("marked")));
    EXPECT_TRUE(At(0, 0).GetTraitBool(&Trait("marked")));
    EXPECT_FALSE(simulator.IsCellTraitBool({1, 0}, &armour));

    const TraitFilter filter{{{&armour, 4}}};
    // The block answers with the default 3, which isn't 4. Its own trait set holds no armour value
    // yet, and a trait that is absent from a set doesn't fail the filter. The increment starts
    // from the default, so 3 + 1 gives 4 and the block passes.
    EXPECT_FALSE(filter.DidPass(At(0, 0)));
    EXPECT_TRUE(filter.DidPass(At(0, 0).TraitSet()));
    EXPECT_EQ(At(0, 0).IncrementTrait(&armour, 1), 4);
    EXPECT_TRUE(filter.DidPass(At(0, 0)));
    const Block clone = At(0, 0).Clone();
    EXPECT_TRUE(clone.TraitEquals(At(0, 0), &armour));
    // Equals compares what the blocks hold, while == asks whether both are the same block.
    EXPECT_TRUE(clone.Equals(At(0, 0)));
    EXPECT_FALSE(clone == At(0, 0));
}

TEST_F(BoardTest, ABlockThatIsLiftedAndPutBackTellsOfEachMoveOnce) {
    Load({"R.", "G."});
    const Block block = At(0, 0);
    int32_t added = 0, moved = 0;
    simulator.onBlockAdded.Action.Add([&](const Block &) { ++added; });
    simulator.onBlockChangedCells.Action.Add([&](const Block &) { ++moved; });
    // The G starts in column 0, so each of the three steps lands in the other column and counts as
    // one add and one move. The position is set while the block is off the board, because AddBlock
    // is given no cell and goes by the block.
    for (int32_t x : {1, 0, 1}) {
        simulator.RemoveBlock(block);
        block.SetPosition(BoardSimulator::GetCellCenter({x, 0}));
        simulator.AddBlock(block);
    }
    EXPECT_EQ(added, 3);
    EXPECT_EQ(moved, 3);
    EXPECT_EQ(Rows(), "R.\n.G");
    EXPECT_EQ(simulator.Blocks().Count(), 2);
}

TEST_F(BoardTest, ABigBlockHoldsAllItsCells) {
    Define('B', "Box", {{"width", 2}, {"height", 2}});
    Load({"...", "...", "B.."});
    const Block box = At(1, 1);
    EXPECT_EQ(box, At(0, 0));
    // The B in the text is the lower left corner of the 2 by 2 box, which fills x and y from 0 to
    // 1. Removing the box frees its cells at once, and adding it again takes them back.
    for (const Vector3Int cell : {Vector3Int(0, 0), Vector3Int(1, 0), Vector3Int(0, 1), Vector3Int(1, 1)})
        EXPECT_FALSE(simulator.CanReserve(cell)) << ToText(cell);
    EXPECT_TRUE(simulator.CanReserve({2, 0}));
    simulator.RemoveBlock(box);
    EXPECT_TRUE(simulator.CanReserve({1, 1}));
    EXPECT_FALSE(At(1, 1));
    simulator.AddBlock(box);
    EXPECT_TRUE(At(1, 1));
}

TEST_F(BoardTest, OnlyTwoQuietTicksAreRest) {
    Load({"R"});
    EXPECT_FALSE(simulator.IsBusy());
    simulator.Scheduler().WaitAndInvoke({}, [] {});
    EXPECT_TRUE(simulator.IsBusy());
    // This tick runs the empty action, after which the scheduler is idle. The simulator stays busy
    // through the next tick and is at rest only after the one that follows.
    Tick();
    EXPECT_FALSE(simulator.Scheduler().IsBusy());
    EXPECT_TRUE(simulator.IsBusy());
    Tick();
    EXPECT_TRUE(simulator.IsBusy());
    Tick();
    EXPECT_FALSE(simulator.IsBusy());
}

TEST_F(BoardTest, ASavedBoardLoadsAgainAsItWas) {
    AddFalling();
    SpawnFrom("RG");
    // An explicit 0 is set against a board default of 5 further down, so a save that dropped the 0
    // would show up as a different value.
    Define('2', pastry, {{"color", 1}, {"hitPoints", 0}});
    Load({"RGB", "2 #", "..."});
    state->defaultBoardTraits.SetValue(&Trait("hitPoints"), 5);
    Load(*state);
    Settle();

    const Owned<BoardState> saved = CopyOf(*state);
    saved->SerializeFrom(simulator);
    EXPECT_TRUE(saved->cellDestinations.empty());
    EXPECT_EQ(saved->spawners.size(), 1);
    EXPECT_EQ(saved->spawners[0].positions.size(), 3);
    const std::string before = Rows();

    TestBoard other;
    // The comma makes sure that Initialize has run before the simulator is filled from the saved
    // state.
    saved->DeserializeTo((other.simulator.Initialize(0), other.simulator));
    EXPECT_TRUE(simulator.Equals(other.simulator));
    for (const Block &block : simulator.Blocks()) {
        for (const auto &[trait, value] : block.TraitSet())
            EXPECT_EQ(other.simulator.GetBlock(block.Cell()).GetTraitValue(trait), value) << trait->Name();
    }
}

// --- How blocks are made ---

TEST_F(BoardTest, AKindWithALimitComesBackWhenOneBreaks) {
    BlockFactory &factory = SpawnFrom("RG");
    factory.weightedList.members[0].maxInstances = 2;
    for (int load = 0; load < 2; ++load) {
        factory.Initialize(simulator.Randomizer(), {});
        std::vector<Block> red;
        const auto make = [&](int count) {
            for (; count > 0; --count) {
                if (const Block block = factory.TryCreateBlock({}); block.TraitEquals(&Trait("color"), 0))
                    red.push_back(block);
            }
        };
        make(50);
        EXPECT_EQ(red.size(), 2);
        // The second break of the same block must not free another place: the number of red blocks
        // made grows from 2 to 3, not to 4.
        red[0].Break({});
        red[0].Break({});
        make(50);
        EXPECT_EQ(red.size(), 3);
        // The second round checks that Initialize makes the factory count from zero, although red blocks are left from
        // the first.
    }
}

TEST_F(BoardTest, KindsComeAsOftenAsTheirWeightsSay) {
    Norvex::Randomizer randomizer(5);
    WeightListDeterministic<char> list(randomizer);
    EXPECT_FALSE(list.Next());
    list.Add('a', 1);
    list.Add('b', 6);
    list.Add('c', 0);
    list.Add('d', 2);
    std::map<char, int> counts;
    for (int i = 0; i < 10'000; ++i)
        ++counts[*list.Next()];
    // A weight of 0 counts as 1, so the weights add up to 10 and 10,000 draws give about 1000,
    // 6000, 1000 and 2000. The fixed seed makes the counts the same in each run.
    EXPECT_NEAR(counts['a'], 1000, 100);
    EXPECT_NEAR(counts['b'], 6000, 200);
    EXPECT_NEAR(counts['c'], 1000, 100);
    EXPECT_NEAR(counts['d'], 2000, 150);
}

TEST_F(BoardTest, AHelperComesNowAndThenAndAlwaysCostsOneDraw) {
    BlockFactory &factory = SpawnFrom("R");
    auto &creator = Make<HelperCreator>("Helpers");
    factory.blockCreator = &creator;
    *static_cast<int32_t *>(Instance::Of(creator).Find("maxHelpers").address) = 100;
    factory.Initialize(simulator.Randomizer(), {});
    int helpers = 0;
    for (int i = 0; i < 1000 && helpers < 100; ++i)
        helpers += bool(factory.TryCreateBlock({}));
    EXPECT_EQ(helpers, 100);
    const RandomState before = simulator.Randomizer().State();
    EXPECT_FALSE(factory.TryCreateBlock({}));
    // A second randomizer starts from the saved state and makes one draw. Equal states afterwards
    // show that a call refused at the limit still costs that draw, so reaching the limit doesn't
    // shift the random sequence.
    Norvex::Randomizer expected;
    expected.SetState(before);
    expected.CreateInt(0, 100);
    EXPECT_EQ(simulator.Randomizer().State(), expected.State());
}

}

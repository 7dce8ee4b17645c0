/*
 * Checks how blocks lose and regain hit points, how open looks and colours are settled, and how
 * factories choose what to spawn. The tests change definitions and legends first and then call
 * Start, which builds the board from them; blocks and factories are afterwards reached through
 * that board. Two fixtures do the repeated work: one drives a single variant, the other a whole
 * block that may have a modifier over it. The context passed to Break gathers goals and score, so
 * results are read from the context as well as from the block.
 */
#include "MatchGame/TestBoard.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace MatchGame;
using testing::ElementsAre;
using Key = Properties::Key;

namespace {

// A block with several looks, such as layers. `hitPoints` lists the hit points of each look, and `hp` is how many the
// block starts with.
struct Layer {
    Layer(DisplayType type, std::initializer_list<int32_t> hitPoints, int32_t hp, uint64_t displayFlag = 0) {
        // The kind gets one data entry per look in the given order, and bit n of a display flag
        // stands for entry n: a flag of 2 means the second look.
        VariantDefinition &kind = test.Make<VariantDefinition>("Kind");
        kind.displayType = type;
        for (int32_t points : hitPoints)
            kind.data.push_back({.hp = points});
        test.Start({"."});
        variant = &test.Board().CreateBlock().AddVariant(kind, {.displayFlag = displayFlag, .hp = hp});
    }
    // Returns how many layers were lost, the damage left over, and the hit points left.
    std::vector<int> Hit(int damage) {
        // DecrementHp lowers `damage` by what it used up, so the value returned beside the layers
        // is the rest: 5 damage on 2 hit points leaves 3.
        const int layers = variant->DecrementHp(damage, false);
        return {layers, damage, variant->hp};
    }

    TestBoard test;
    Variant *variant;
};

// Serial looks are lost one after another, and damage that finds no hit points is handed back.
// From 3 hit points, a hit of 1 costs one layer and leaves 2; the hit of 5 then costs the last two
// and returns 3.
TEST(BlocksTests, DamageTakesWholeLayers) {
    Layer serial(DisplayType::Serial, {1, 1, 1}, 3);
    int damage = 2;
    EXPECT_EQ(serial.variant->DecrementHp(damage, true), 2);
    EXPECT_EQ(serial.variant->hp, 3) << "Only tried";
    EXPECT_THAT(serial.Hit(1), ElementsAre(1, 0, 2));
    EXPECT_THAT(serial.Hit(5), ElementsAre(2, 3, 0));

    // A look with several hit points is counted as lost on the first hit, not when its points run
    // out, so the second hit takes the last point but reports no layer.
    Layer thick(DisplayType::Serial, {2}, 2);
    EXPECT_THAT(thick.Hit(1), ElementsAre(1, 0, 1));
    EXPECT_THAT(thick.Hit(1), ElementsAre(0, 0, 0)) << "Its one layer had gone before";

    // A switch shows one chosen look, here the second through flag 2, so its 2 hit points are the
    // total and the other looks add nothing. Unlike the serial look above, it is reported as lost
    // when its last point goes.
    Layer chosen(DisplayType::Switch, {1, 2, 1}, 2, 2);
    EXPECT_EQ(chosen.variant->totalHp, 2);
    EXPECT_THAT(chosen.Hit(1), ElementsAre(0, 0, 1));
    EXPECT_THAT(chosen.Hit(1), ElementsAre(1, 0, 0));
}

TEST(BlocksTests, LooksAreSettledOnce) {
    RandomGenerator random(3);
    // Flag 2 is the second look, and its 4 hit points become the total, whatever `hp` the variant
    // was made with.
    Layer parallel(DisplayType::Parallel, {1, 4, 1}, 1);
    parallel.variant->Finalize(random);
    EXPECT_EQ(parallel.variant->displayFlag, 2u);
    EXPECT_EQ(parallel.variant->totalHp, 4);

    // Flag 8 is bit 3, beyond the three looks. That makes it easy to see whether Finalize leaves a
    // flag alone or picks one of the bits 0 to 2.
    Layer random3(DisplayType::Switch, {1, 1, 1}, 1, 8);
    random3.variant->Finalize(random);
    EXPECT_EQ(random3.variant->displayFlag, 8u) << "It was chosen already";
    // The data field asks for a new pick even though a flag is set. Finalize sets the field back
    // to 0 once it has picked, so a further call does not see the request again.
    AddDataField(random3.variant->dataFields, BlockDataField::Key::RandomSubvariant, 1);
    random3.variant->Finalize(random);
    EXPECT_EQ(std::popcount(random3.variant->displayFlag & 7), 1);
    EXPECT_EQ(GetDataField(random3.variant->dataFields, BlockDataField::Key::RandomSubvariant), 0);
}

// Sets up a box with 2 hit points and a score of 30, and a lock with 1 hit point and a score of 5
// that can lie over it. Locked, the box therefore takes 3 damage to break completely.
struct BreakTest : testing::Test {
    BreakTest() {
        lock = &test.DefineModifier("Lock");
        box = &test.DefineBlock('X', "Box", {{Key::BreakScore, 30}}, 2);
        test.SetProperty(*lock, Key::BreakScore, 5);
    }
    // Puts the box at (0, 0) and a red piece at (1, 0). The legend has to get its lock before
    // Start, because Start builds the blocks from it.
    BlockModel &Place(bool locked) {
        if (locked)
            test.Legend('X').modifiers.push_back({.modifierDefinition = lock});
        test.Start({"XR"});
        return *test.At(0, 0);
    }
    // Sets the target on each call, so that one context can be used for several hits. Whatever
    // else the context holds, such as damage, stays as the test or an earlier hit left it.
    bool Hit(BlockModel &block, BreakContext &context, bool dryRun = false) {
        context.target = &block;
        return block.Break(context, test.Board().GetProperties(), dryRun);
    }

    TestBoard test;
    ModifierDefinition *lock;
    BlockDefinition *box;
};

TEST_F(BreakTest, ModifiersGoFirstAndGoalsCountTheEnd) {
    BlockModel &block = Place(true);
    BreakContext hit;
    // Exactly enough for the 1 point of the lock and the 2 of the box.
    hit.damage = 3;
    // The dry run reports what would happen and leaves the block whole. The same context then
    // serves for the real hit, and the goal and score below show that nothing was counted twice.
    EXPECT_TRUE(hit.target == nullptr && Hit(block, hit, true));
    EXPECT_EQ(block.GetHp(true), 3) << "Only tried";
    EXPECT_TRUE(hit.TargetIsCompletelyBroken());
    EXPECT_TRUE(Hit(block, hit));
    EXPECT_TRUE(block.IsBroken());
    EXPECT_EQ(hit.numGoalsToCollect, 1);
    ASSERT_EQ(hit.modifierGoalsToCollect.size(), 1u);
    EXPECT_EQ(hit.modifierGoalsToCollect[0].name, lock->Id());
    EXPECT_EQ(hit.score, 5) << "Where modifiers count, the block itself does not";
}

// The box has 2 hit points, so the first hit does not finish it, yet it counts a goal because the
// property asks for one per layer. The second hit breaks what is left. The secondary goals come
// from the block's own GoalCount field, here 4.
TEST_F(BreakTest, GoalsCountEachLayerWhereToldSo) {
    test.SetProperty(*box, Key::CollectGoalEachStack, 1);
    test.SetProperty(*box, Key::SetSecondaryGoals, 1);
    test.Legend('X').dataFields = {{BlockDataField::Key::GoalCount, 4}};
    BlockModel &block = Place(false);
    BreakContext hit;
    EXPECT_TRUE(Hit(block, hit));
    EXPECT_EQ(hit.numGoalsToCollect, 1);
    EXPECT_EQ(hit.numSecondaryGoalsToCollect, 4);
    EXPECT_EQ(hit.score, 30);

    BreakContext match;
    match.type = BreakContext::Type::Match;
    EXPECT_TRUE(Hit(block, match));
    EXPECT_EQ(match.score, 0) << "Matches score elsewhere";
}

TEST_F(BreakTest, ColoursProtectFromOtherColours) {
    // The lock is put on red pieces here, not on the box, which is why Place gets false.
    test.Legend('R').modifiers.push_back({.modifierDefinition = lock});
    Place(false);
    BlockModel &red = *test.At(1, 0);
    BreakContext blue;
    // Of the 2 damage, 1 breaks the lock. The other would be enough for the red piece, but it
    // comes from colour 2 and red is colour 0, so the piece keeps its 1 hit point.
    blue.damage = 2;
    blue.instigator.ForceVariant(2);
    EXPECT_TRUE(Hit(red, blue)) << "The lock has no colour";
    EXPECT_EQ(red.GetHp(true), 1);
    // Sets the damage anew, so that the refusal is due to the colour and not to damage used up by
    // the hit before. The flag set afterwards lets the same colour through.
    blue.damage = 1;
    EXPECT_FALSE(Hit(red, blue));
    blue.skipInstigatorVariantCheck = true;
    EXPECT_TRUE(Hit(red, blue));
}

TEST_F(BreakTest, HitPointsComeBack) {
    BlockModel &block = Place(true);
    EXPECT_FALSE(block.AddHp(1, true)) << "It is whole";
    BreakContext hit;
    hit.damage = 3;
    Hit(block, hit);
    // Two of the three lost points come back, one to the lock and one to the box. The lock is then
    // full, while the box has 1 of its 2.
    EXPECT_TRUE(block.AddHp(2, true));
    EXPECT_EQ(block.GetModifierHP(), 1);
    EXPECT_EQ(block.GetHp(false), 1);
    // The box alone still lacks a point, so the first call restores it and returns true. The
    // second includes the modifiers, finds nothing to restore and returns false.
    EXPECT_TRUE(block.ResetHp(false));
    EXPECT_FALSE(block.ResetHp(true));
}

TEST(BlocksTests, DefinitionsMakeBlocks) {
    TestBoard test;
    test.piece.dataFields = {{BlockDataField::Key::Delay, 7}, {BlockDataField::Key::Interval, 2}};
    test.Start({"."});
    BoardModel &board = test.Board();
    // An index past the last variant falls back to variant 0, and so does data that names no
    // variant. Creating from the board alone adds no variant at all, which reads as -1.
    EXPECT_EQ(test.piece.CreateModel(99, board).VariantIndex(), 0);
    EXPECT_EQ(test.piece.CreateModel(BlockData(), board).VariantIndex(), 0);
    EXPECT_EQ(test.piece.CreateModel(board).VariantIndex(), -1);

    BlockData data = TestBoard::DataOf(test.piece, 3);
    // Delay is given twice and the last value, 5, wins, also over the 7 of the definition.
    // Interval is not given, so the 2 of the definition still answers.
    data.dataFields = {{BlockDataField::Key::Delay, 1}, {BlockDataField::Key::Delay, 5}};
    const BlockModel &block = test.piece.CreateModel(data, board);
    EXPECT_EQ(block.VariantIndex(), 3);
    EXPECT_EQ(block.dataFields.size(), 2u);
    EXPECT_EQ(block.GetDataField(BlockDataField::Key::Delay, false), 5);
    EXPECT_EQ(block.GetDataField(BlockDataField::Key::Interval, true), 2);
    EXPECT_TRUE(data.Matches(board, block));
    // One differing variant index is enough to end the match, although the kind and the data
    // fields are still the same.
    data.variants[0].variantIndex = 2;
    EXPECT_FALSE(data.Matches(board, block));
}

// --- Factories ---

std::vector<int32_t> SharesOf(std::initializer_list<int32_t> weights,
                              std::initializer_list<int32_t> dynamicWeights = {}, int32_t ratio = 0) {
    // Builds a board whose colour factory has the given weights and returns each range's share of
    // 10000. Block n is piece variant n, since the list's size before each insertion serves as the
    // index.
    TestBoard test;
    auto &blocks = test.colors.prototype.blocks;
    blocks.clear();
    for (int32_t weight : weights)
        blocks.push_back(
            {.block = TestBoard::DataOf(test.piece, static_cast<int32_t>(blocks.size())), .weight = weight});
    // Pairs dynamic weights with the blocks by position and writes each result back in place.
    // There must not be more dynamic weights than weights, or this would run past the end of
    // `blocks`; an empty list leaves the entries as they are.
    std::transform(dynamicWeights.begin(), dynamicWeights.end(), blocks.begin(), blocks.begin(),
                   [](int32_t dynamic, auto entry) {
                       entry.dynamicWeight = dynamic;
                       return entry;
                   });
    test.Start({"."});
    // The cast throws if the colour factory is of another kind, so a changed test board fails here
    // at once.
    auto &factory = dynamic_cast<RandomBlockModelFactory &>(*test.Board().ColorFactory());
    factory.Reinitialize(ratio);
    std::vector<int32_t> shares;
    for (const RandomBlockModelFactory::Range &range : factory.Ranges())
        shares.push_back(range.normalizedWeight);
    return shares;
}

TEST(BlocksTests, WeightsBecomeShares) {
    // Shares are rounded down and the first range gets what is missing from 10000: 3333 three
    // times makes 9999, so the first becomes 3334.
    EXPECT_THAT(SharesOf({1, 1, 1}), ElementsAre(3334, 3333, 3333));
    // The sum of 4000000001 does not fit into 32 bits. The shares round down to 4999, 4999 and 0,
    // and the first gets the missing 2.
    EXPECT_THAT(SharesOf({2000000000, 2000000000, 1}), ElementsAre(5001, 4999, 0));
    // A ratio of 50 goes halfway from weight to dynamic weight: 10000 and 2000 give 6000. Of 26000
    // in all that is 2307, plus the 1 lost in rounding.
    EXPECT_THAT(SharesOf({10000, 10000, 10000}, {2000, 10000, 10000}, 50), ElementsAre(2308, 3846, 3846));
    EXPECT_THAT(SharesOf({10000, 10000}, {2000, 10000}, 50), ElementsAre(5000, 5000)) << "Too few for dynamic weights";
    // A weight of 0 gets no range at all, whereas the tiny weight above kept its range with a
    // share of 0.
    EXPECT_THAT(SharesOf({0, 5}), ElementsAre(10000));
}

TEST(BlocksTests, ColourListsHoldEachColourOnce) {
    TestBoard test;
    test.Start({"."});
    BoardModel &board = test.Board();
    for (bool weighted : {false, true}) {
        // The 99 must be gone afterwards: the list is replaced, not added to.
        std::vector<int32_t> colors = {99};
        board.GetRandomColorIndexList(colors, false, weighted);
        EXPECT_THAT(colors, testing::UnorderedElementsAre(0, 1, 2, 3, 4));
    }
    // All five colours are variants of one piece, so disabling that piece leaves nothing to choose
    // from, and the result is an empty list.
    board.spawningState.AddDisabledBlock(test.piece.Id());
    std::vector<int32_t> none;
    board.GetRandomColorIndexList(none, false, true);
    EXPECT_TRUE(none.empty());
}

TEST(BlocksTests, SequencesSpawnersAndLists) {
    TestBoard test;
    // These are definitions with prototypes. The factories that spawn are fetched from the board
    // and keep their place in a sequence there.
    auto &once = test.Make<BlockModelFactoryDefinitionOf<SequenceBlockModelFactory>>("Once");
    once.prototype.blocks = {TestBoard::DataOf(test.piece, 4), TestBoard::DataOf(test.piece, 3),
                             TestBoard::DataOf(test.piece, 2)};
    // The disabled yellow block is skipped, so the sequence gives purple and blue and is then used
    // up. The list goes on to its next factory, which gives green each time.
    once.prototype.blocks[1].enabled = false;
    auto &then = test.Make<BlockModelFactoryDefinitionOf<SimpleBlockModelFactory>>("Then");
    then.prototype.block = TestBoard::DataOf(test.piece, 1);
    auto &list = test.Make<BlockModelFactoryDefinitionOf<BlockModelFactoryList>>("List");
    list.prototype.factories = {&once, &then};
    auto &rare = test.Make<BlockModelFactoryDefinitionOf<SpawnerBlockModelFactory>>("Rare");
    // The weight counts out of 10000, so about a quarter of the spawns are red and the others come
    // from the fallback, which gives green.
    rare.prototype.blocks.push_back({.block = TestBoard::DataOf(test.piece, 0), .weight = 2500});
    rare.prototype.fallbackFactoryDefinition = &then;
    test.Start({"."});
    BoardModel &board = test.Board();

    BlockModelFactory &factory = *board.GetBlockModelFactory(&list);
    std::string spawned;
    for (int i = 0; i < 4; i++) {
        // Injection is refused while the sequence still has blocks to give, so that no other block
        // can break into it. This is asked before each spawn: false twice, then true.
        EXPECT_EQ(factory.AllowBlockInjection(), i >= 2);
        spawned += test.LetterOf(factory.Create());
    }
    EXPECT_EQ(spawned, "PBGG");

    int rareOnes = 0;
    for (int i = 0; i < 1000; i++)
        rareOnes += test.LetterOf(board.GetBlockModelFactory(&rare)->Create()) == 'R';
    EXPECT_NEAR(rareOnes, 250, 50);
}

TEST(BlocksTests, WhatTheGoalsNeedComesUnlessTheBoardHasSwitchedItOff) {
    TestBoard test;
    auto &wanted = test.Make<BlockModelFactoryDefinitionOf<ObjectiveBlockModelFactory>>("Wanted");
    wanted.prototype.objectiveBlock = TestBoard::DataOf(test.piece, 0);
    test.AddGoal('R', 2);
    test.Start({"R"});
    BlockModelFactory &factory = *test.Board().GetBlockModelFactory(&wanted);
    EXPECT_TRUE(factory.CanSpawn());
    // The goal still needs red pieces, so it is the disabled piece alone that stops the factory.
    test.Board().spawningState.AddDisabledBlock(test.piece.Id());
    EXPECT_FALSE(factory.CanSpawn());
}

TEST(BlocksTests, IntervalsCountFromTheLastSpawn) {
    TestBoard test;
    auto &interval = test.Make<BlockModelFactoryDefinitionOf<IntervalBlockModelFactory>>("Interval");
    interval.prototype.blocks = {{TestBoard::DataOf(test.piece, 0), 3, 3}};
    test.Start({"."});
    std::string spawned;
    for (int i = 0; i < 9; i++) {
        spawned += test.LetterOf(test.Board().GetBlockModelFactory(&interval)->Create());
        // The test moves the counter on by itself, once per spawn. Red comes at counter 2, 5 and
        // 8, which is every third call; the other calls give no block and read as a point.
        test.Board().spawningState.intervalCounter++;
    }
    EXPECT_EQ(spawned, "..R..R..R");
}

TEST(BlocksTests, AFactoryThatOnlyACloneHadMadeStartsOverWithEachCopy) {
    TestBoard test;
    auto &interval = test.Make<BlockModelFactoryDefinitionOf<IntervalBlockModelFactory>>("Interval");
    interval.prototype.blocks = {{TestBoard::DataOf(test.piece, 0), 3, 3}};
    test.Start({"."});
    BoardModel clone;
    for (int copy = 0; copy < 3; copy++) {
        // The original board never asks for this factory, so it has none to copy. Its counter is
        // still 0, and the clone's factory must not carry its last spawn over from the pass
        // before.
        clone.CopyFrom(test.Board());
        std::string spawned;
        for (; spawned.size() < 4; clone.spawningState.intervalCounter++)
            spawned += test.LetterOf(clone.GetBlockModelFactory(&interval)->Create());
        EXPECT_EQ(spawned, "..R.") << copy;
    }
}

TEST(BlocksTests, OpenColoursAreSettledOnCreation) {
    TestBoard test;
    VariantDefinition &any = test.Make<VariantDefinition>("AnyVariant");
    VariantDefinition &shared = test.Make<VariantDefinition>("RandomVariant");
    for (VariantDefinition *open : {&any, &shared})
        open->data.push_back({.hp = 1});
    test.SetProperty(any, Key::VariantAny, 1);
    test.SetProperty(shared, Key::VariantRandom, 1);
    test.SetProperty(test.piece, Key::UniqueVariants, 1);
    test.Start({"."});
    BoardModel &board = test.Board();
    // Makes a block with three open variants that share one RandomId and returns the colours they
    // were given.
    auto create = [&](VariantDefinition &variant, int32_t randomId) {
        BlockData data;
        data.blockDefinition = &test.piece;
        data.variants.assign(
            3, {.variantDefinition = &variant, .dataFields = {{BlockDataField::Key::RandomId, randomId}}});
        std::vector<int32_t> colors;
        for (const Variant &created : BlockModelFactory::CreateBlock(data, board, board.random).variants)
            colors.push_back(created.index);
        return colors;
    };
    // Three independent picks from five colours differ in 60 of 125 cases, so a single round could
    // pass by luck.
    for (int i = 0; i < 20; i++) {
        const std::vector<int32_t> colors = create(any, 0);
        EXPECT_EQ(std::set(colors.begin(), colors.end()).size(), 3u);
    }
    // Variants marked as random look their colour up by RandomId, so equal ids give equal colours
    // on the same board. Id 99 is out of range and counts as 0.
    EXPECT_EQ(create(shared, 1), create(shared, 1));
    EXPECT_EQ(create(shared, 99), create(shared, 0));
}

}

/*
 * Checks which cells an effect goes for, and in what order, on small boards drawn as letters. A
 * test sets up blocks, goals and rules, then calls Start, which builds the simulator and binds the
 * selector to it. From there one path drains the selector and spells out its whole order, while
 * the other bypasses it and asks a single rule for the numbers it gives to the bottom row. Rows
 * are written from the top down, so the last string is y = 0. Tests change settings or rule
 * definitions between calls, and the next call acts on them as they then stand.
 */
#include "MatchGame/TestBoard.h"

#include "MatchGame/Effects/BlockTargetRules.h"
#include "MatchGame/Effects/GoalTargetRules.h"
#include "MatchGame/Effects/SpawnBlockEffectDefinition.h"
#include "MatchGame/Effects/TargetSelector.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace MatchGame;
using testing::ElementsAre;
using testing::StartsWith;
using Key = Properties::Key;

namespace {

struct TargetingTest : testing::Test {
    TargetingTest() { test.PropertyOf(Key::InterceptDepth).defaultValue = -1; }

    // A scene points into one simulator and its board, so it has to be taken again after each
    // Start and is of no use once that simulator is gone.
    static TargetScene SceneOf(Simulator &simulator) {
        return {&simulator.Board(), &simulator, simulator.GetBlockGoalSet()};
    }
    // Blocks and goals that the board is to know have to be defined before this. The selector
    // comes last because its scene needs the simulator that test.Start makes.
    void Start(std::vector<std::string> rows, std::vector<std::vector<std::string>> furtherDepths = {}) {
        test.Start(std::move(rows), 1, std::move(furtherDepths));
        selector.Initialize(SceneOf(*test.simulator));
    }
    // The letters of the cells in the order in which the selector returns them; in brackets if they aren't primary
    // targets.
    std::string Letters(int32_t total = 1) {
        // Reset lets each call hand out the targets from the beginning. Without it a second call
        // would go on where the last one stopped, with nothing left to return.
        selector.Reset();
        std::string letters;
        while (selector.HasMoreTargets()) {
            // An invalid location ends the loop as well, since HasMoreTargets doesn't promise that
            // one of the remaining cells passes the checks.
            const TargetLocation location = selector.GetValidTarget(total);
            if (!location.IsValid())
                break;
            // A location names its targets by key, so the block is looked up on the board before
            // its letter can be told.
            const char letter = test.LetterOf(test.Board().Find(location.targets[0]));
            letters += location.isPrimaryTarget ? std::string(1, letter) : std::string("(") + letter + ")";
        }
        return letters;
    }
    // Gives earlier letters higher values: for "RG" the list is empty when R is added, so R gets 2
    // - 0 = 2, and G gets 2 - 1 = 1. The last letter gets 1, which keeps it above the 0 of a block
    // that the rule doesn't want.
    BlockTargetRuleDefinition &TargetRuleFor(std::string_view letters) {
        auto &rule = test.Make<BlockTargetRuleDefinition>("For" + std::string(letters));
        for (const char letter : letters) {
            const StoredBlock &block = test.Legend(letter);
            rule.targets.push_back({.block = block.blockDefinition,
                                    .variantIndex = block.variants[0].variantIndex,
                                    .comparisonValue = static_cast<int32_t>(letters.size() - rule.targets.size())});
        }
        return rule;
    }
    // The values that a rule gives to the blocks of the bottom row.
    std::vector<int32_t> Values(const TargetRuleDefinition &definition) {
        // The rule is made anew on each call, so it takes in whatever changed on the board or in
        // its definition. The bottom row must have no gaps, because the block of each cell is
        // dereferenced.
        const TargetScene scene = SceneOf(*test.simulator);
        const std::unique_ptr<TargetRule> rule = definition.Create(scene);
        std::vector<int32_t> values;
        for (int x = 0; x < test.Board().Size().x; x++)
            values.push_back(rule->GetComparisonValue(*test.At(x, 0), {x, 0, 0}));
        return values;
    }

    TestBoard test;
    // Must stay above the selector: members are initialised in this order, and the selector goes
    // on reading these settings, which tests fill in after it is made.
    TargetSelector::Settings settings;
    TargetSelector selector{settings};
};

TEST_F(TargetingTest, HandsOutWhatIsWantedFirst) {
    settings.targetRules = {&TargetRuleFor("RG")};
    // The same rule decides the order and who is primary. Y comes from the fallback rule alone, so
    // it is handed out but stays in brackets.
    settings.primaryRules = {settings.targetRules[0]};
    settings.fallbackRules = {&TargetRuleFor("Y")};
    // The wall W fails this check, and X is kept out by its own property. Neither may show up, not
    // even behind the blocks that no rule wants.
    settings.propertyChecks = {{Key::Matchable, 1}};
    test.DefineBlock('W', "Wall");
    BlockDefinition &spared = test.DefineBlock('X', "Spared");
    test.SetProperty(spared, Key::DisableTargeting, 1);
    Start({"BGWXY.R"});
    // The target rule wants R and G. Brackets mark the rest: Y, which the fallback rule wants, before B, which no rule
    // wants.
    EXPECT_EQ(Letters(), "RG(Y)(B)");
    // R, the best target, lies at x = 6. Once it is protected it drops out and the others keep
    // their order.
    test.simulator->AddProtectedBlockKey(*test.At(6, 0), false, false);
    EXPECT_EQ(Letters(), "G(Y)(B)");
}

TEST_F(TargetingTest, ChanceSettlesTiesAndRejects) {
    // Without rules all 18 pieces tie and none is primary, so each adds three characters, such as
    // "(R)", and the string has 54.
    Start({"RGBYPO", "RGBYPO", "RGBYPO"});
    const std::string first = Letters();
    EXPECT_EQ(first.size(), 3 * 18u);
    // The second pass goes on drawing random numbers and so gives another order. Starting the same
    // board again repeats the first order, which shows that the draws depend on the start and not
    // on earlier passes.
    EXPECT_NE(Letters(), first);
    Start({"RGBYPO", "RGBYPO", "RGBYPO"});
    EXPECT_EQ(Letters(), first);

    // The entry names the piece without a variant and applies to all six colours. A chance of 0
    // rejects each of them and 1 lets each through.
    settings.targetChances = {{.block = &test.piece, .chance = 0}};
    EXPECT_EQ(Letters(), "");
    settings.targetChances[0].chance = 1;
    EXPECT_EQ(Letters().size(), 3 * 18u);
}

TEST_F(TargetingTest, ACloneGoesOnWithItsOwnBoard) {
    settings.targetRules = {&TargetRuleFor("R")};
    Start({"RRR"});
    // Takes one of the three targets before the copy, so that a copy which started afresh would be
    // noticed: it would have three left instead of two.
    EXPECT_TRUE(selector.GetValidTarget(1).IsValid());
    auto clone = test.simulator->Clone();
    TargetSelector copy(settings);
    // The second round copies into a selector that is already used up, so CopyFrom has to replace
    // all of its old state.
    for (int i = 0; i < 2; i++) {
        copy.CopyFrom(selector, SceneOf(*clone));
        // The copied selector comes from the other board. The visit with both boards has to follow
        // CopyFrom and precede the first target, which must then lie on the clone's board.
        KeptBlocks kept(clone->Board(), test.Board());
        copy.Visit(kept);
        const TargetLocation next = copy.GetValidTarget(1);
        ASSERT_TRUE(next.IsValid());
        EXPECT_EQ(next.boardModel, &clone->Board());
        EXPECT_TRUE(copy.GetValidTarget(1).IsValid());
        EXPECT_FALSE(copy.GetValidTarget(1).IsValid());
    }
    // The original still has targets of its own, as what the copy hands out isn't taken from it.
    EXPECT_TRUE(selector.GetValidTarget(1).IsValid());
}

TEST_F(TargetingTest, BlocksCountByKindPairAndContent) {
    // The first target takes a piece of any colour for 2, the second a G under a cover for 1, and
    // values of matching targets add up. So R and the bare G get 2, the covered G gets 2 + 1 = 3,
    // B gets 0 because its goal is complete, and the egg gets 2 for the R inside it.
    BlockDefinition &cover = test.DefineBlock('c', "Cover");
    cover.defaultDepthId = &test.DefineDepth(1);
    BlockDefinition &egg = test.DefineBlock('E', "Egg");
    test.Legend('E').containedBlocks = {test.Legend('R')};
    auto &rule = TargetRuleFor("RG");
    rule.targets[0].anyVariant = true;
    rule.targets[1].requiredPair = {&cover};
    rule.containedBlockChecks = {&egg};
    test.AddGoal('B', 0);
    rule.targets[0].excludeIfCompletedGoal = true;
    Start({"RGGBE"}, {{"..c.."}});
    EXPECT_THAT(Values(rule), ElementsAre(2, 2, 3, 0, 2));

    rule.rankingWeight = 10;
    rule.boardCountRankingWeight = 0.5f;
    settings.targetRules = {&rule};
    test.AddGoal('G', 3);
    // The ranking looks at no single cell. It works from the block counts and the goal set passed
    // in, here four pieces and the level's own goals: 30 + 4 = 34.
    EXPECT_FLOAT_EQ(selector.GetBoardRanking({{test.piece.Id(), 4}}, test.level.blockGoalSet), 10 * 3 + 2 * 0.5f * 4);
}

TEST_F(TargetingTest, LayersCountInThreeWays) {
    // Honey counts its 3 layers, and ice, counted inversely with 2 of 3 layers, gives 2. The box
    // gives the 3 of the honey inside it. R and G are pieces, which don't count, but the lock on R
    // still adds its 2.
    test.DefineBlock('H', "Honey", {}, 3);
    BlockDefinition &ice = test.DefineBlock('I', "Ice", {}, 3);
    test.Legend('I').variants[0].hp = 2;
    BlockDefinition &box = test.DefineBlock('X', "Box");
    test.Legend('X').containedBlocks = {test.Legend('H')};
    ModifierDefinition &lock = test.DefineModifier("Lock", 2);
    test.Legend('R').modifiers.push_back({.modifierDefinition = &lock, .hp = 2});
    auto &layers = test.Make<LayerCountRuleDefinition>("Layers");
    layers.useInverse = {&ice};
    layers.useContainedBlock = {&box};
    layers.dontCount = {&test.piece};
    Start({"HIXRG"});
    EXPECT_THAT(Values(layers), ElementsAre(3, 2, 3, 2, 0));

    auto &list = test.Make<TargetRuleListDefinition>("List");
    list.ruleDefinitions = {&layers, &TargetRuleFor("G"), &TargetRuleFor("HI")};
    EXPECT_THAT(Values(list), ElementsAre(3, 2, 3, 2, 1));
    list.takeLowestValue = true;
    EXPECT_THAT(Values(list), ElementsAre(2, 1, 3, 2, 1));
}

TEST_F(TargetingTest, GoalsDecide) {
    BlockDefinition &grass = test.DefineBlock('g', "Grass");
    grass.defaultDepthId = &test.DefineDepth(1);
    test.AddGoal('R', 2);
    test.AddGoal('G', 0);
    // The goal hands out its detector as const. The cast lets the test widen it to any variant
    // further down, after the board has started.
    BlockDetector &grassGoal = const_cast<BlockDetector &>(*test.AddGoal('g', 1).blockDetector);
    auto &objectives = test.Make<ObjectivesRuleDefinition>("Objectives");
    objectives.breakOtherDepthGoals = {&grassGoal};
    objectives.requiredPairs = {{.targetBlock = &grass, .requiredPair = &test.piece}};
    Start({"RGBY"}, {{"..g."}});
    // R has an open goal and G a completed one. B has no goal but lies with the grass, whose goal
    // is open, and it is a piece as the pair requires. Y has neither.
    EXPECT_THAT(Values(objectives), ElementsAre(1, 0, 1, 0));

    // The level needs more grass, so cells without it are the targets.
    auto &spread = test.Make<SpreadObjectiveRuleDefinition>("Spread");
    spread.invertedGoal.targetBlock = &grass;
    grassGoal.blocks[0].anyVariant = true;
    auto &spawn = test.Make<SpawnBlockEffectDefinition>("Spawn");
    spread.invertedGoal.relatedEffect = &spawn;
    EXPECT_THAT(Values(spread), ElementsAre(1, 1, 0, 1)) << "There is some already";
    auto &avoid = test.Make<AvoidBlocksRuleDefinition>("Avoid");
    avoid.targets = {{.block = &grass, .anyVariant = true}};
    EXPECT_THAT(Values(avoid), ElementsAre(0, 0, 1, 0));
}

TEST_F(TargetingTest, WhatBlocksTheWayOfWantedCollectiblesIsATarget) {
    BlockDefinition &egg = test.DefineBlock('E', "Egg");
    BlockDefinition &basket = test.DefineBlock('b', "Basket");
    basket.defaultDepthId = &test.DefineDepth(1);
    test.AddToLegend('e', egg, 1);
    test.AddGoal('E', 2);
    test.AddGoal('e', 0);
    auto &way = test.Make<WayToCollectorRuleDefinition>("Way");
    way.collectibleBlockDefinition = &egg;
    way.collectorBlockDefinition = &basket;
    settings.targetRules = {&way};
    settings.primaryRules = {&way};
    settings.propertyChecks = {{Key::Matchable, 1}};
    // The R at the bottom right is under one egg and so follows G. The two R above that egg block
    // nothing and come later in brackets.
    Start({"EeR", "EBR", "GBE", "YBR"}, {{"...", "...", "b..", "..."}});
    // G is in the way of two eggs. Y is below the basket, and no goal wants the egg above B.
    EXPECT_THAT(Letters(), StartsWith("GR("));
}

TEST_F(TargetingTest, ContainersWantThingsInOrder) {
    BlockDefinition &jar = test.DefineBlock('J', "Jar");
    test.AddToLegend('j', jar, 0);
    test.Legend('J').dataFields = {{BlockDataField::Key::GoalContainerId, 0}, {BlockDataField::Key::OrderId, 4}};
    test.Legend('j').dataFields = {{BlockDataField::Key::GoalContainerId, 1}, {BlockDataField::Key::OrderId, 2}};
    auto &rule = test.Make<GoalContainerRuleDefinition>("Jars");
    rule.goalContainers = {&jar};
    rule.goalTargets = {&test.piece};
    Start({"RGJj"});
    // Without a config no container is tied to a goal yet. The config and its goals are added to
    // the level below, and the board is started again before they are read.
    EXPECT_THAT(Values(rule), ElementsAre(1, 0, 0, 0));
    auto &config = test.Make<GoalContainerConfigDefinition>("Config");
    config.goalDetectors = {test.AddGoal('R', 1).blockDetector, test.AddGoal('G', 1).blockDetector};
    test.level.definitions.push_back(&config);
    Start({"RGJj"});
    // R belongs to container 0 with order 4, G to container 1 with order 2. The lower order is
    // wanted first, so G gets the higher value, 3 against 1.
    EXPECT_THAT(Values(rule), ElementsAre(1, 3, 0, 0));
}

TEST_F(TargetingTest, LevelsSetPriorities) {
    auto &config = test.Make<SeekerConfigDefinition>("Seekers");
    // The first entry that applies wins. At the start the one with turnStart 3 isn't due, the next
    // serves R and G until its cap of 2 is used up, and B falls to the third with 7. Three turns
    // later the first entry serves all of them.
    config.priorityData = {{.block = &test.piece, .priority = 5, .turnStart = 3},
                           {.block = &test.piece, .priority = 2, .cap = 2},
                           {.block = &test.piece, .priority = 7, .turnEnd = 10}};
    test.level.definitions.push_back(&config);
    auto &priorities = test.Make<SeekerPriorityBlocksRuleDefinition>("Priorities");
    Start({"RGB"});
    EXPECT_THAT(Values(priorities), ElementsAre(2, 2, 7));
    test.simulator->SetCurrentMoveCount(17);
    EXPECT_THAT(Values(priorities), ElementsAre(5, 5, 5));
    const TargetScene scene = SceneOf(*test.simulator);
    const std::unique_ptr<TargetRule> rule = priorities.Create(scene);
    // A lower priority number sorts first, so 1 comes before 2. A 0 means no priority and sorts
    // behind 1 in spite of being lower.
    EXPECT_LT(rule->CompareScore(1, 2), 0);
    EXPECT_LT(rule->CompareScore(1, 0), 0);
}

TEST_F(TargetingTest, TilesCarryValuesThatMayFollowTheirBlock) {
    auto &id = test.Make<TileMetaDataId>("Marks");
    id.keys = {"priority", "follows"};
    auto &marks = test.Make<TileMetaDataRuleDefinition>("ByMark");
    marks.tileMetaDataId = &id;
    marks.key = "priority";
    marks.followBlockKey = "follows";
    test.TileLegend('a').metaData = {{&id, {5, 0}}};
    test.TileLegend('b').metaData = {{&id, {8, 1}}};
    test.SetTiles({"ab."});
    Start({"RGB"});
    const TargetScene scene = SceneOf(*test.simulator);
    // The rule has to exist before the swap, as it must see which block lies on tile b. Values
    // can't be used here because it would make its rule afterwards.
    const std::unique_ptr<TargetRule> rule = marks.Create(scene);
    test.Board().SwapBlocks(*test.At(1, 0), *test.At(2, 0), true);
    std::vector<int32_t> values;
    for (int x = 0; x < 3; x++)
        values.push_back(rule->GetComparisonValue(*test.At(x, 0), {x, 0, 0}));
    // Tile a keeps its 5 whatever lies on it. Tile b follows its block, so its 8 moves with G to x
    // = 2 and the cell at x = 1 is left with 0.
    EXPECT_THAT(values, ElementsAre(5, 0, 8));
}

}

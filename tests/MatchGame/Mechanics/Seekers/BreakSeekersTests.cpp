/*
 * Sends off bees that have been hit, and checks which cells they hit. A hit takes a bee off the
 * board at once, but it only flies to its target in the next Step, where the mechanic chooses one
 * by its rules and applies the bee's effector there. Tests change the target rules, the tuning or
 * the tiles before Start, and read the outcome from the rows, the hit points and the written
 * moves.
 */
#include "MatchGame/Mechanics/Seekers/BreakSeekers.h"

#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Effects/BlockTargetRules.h"
#include "MatchGame/Effects/BreakEffectDefinition.h"
#include "MatchGame/Effects/GoalTargetRules.h"
#include "MatchGame/Effects/ShapeEffectorDefinition.h"
#include "MatchGame/Mechanics/Breaking/BreakTrigger.h"
#include "MatchGame/Mechanics/Movers/MoverBoard.h"
#include "MatchGame/Simulator/MechanicTuningData.h"

namespace MatchGame {

namespace {

// A board with bees, b, that fly to a cell and hit it. They prefer crates, C, and never choose a stone, #.
struct SeekerBoard : MoverBoard<BreakSeekers> {
    SeekerBoard() {
        auto &hit = Make<BreakEffectDefinition>("Hit");
        hit.propertyCheck = Key::Breakable;
        sting.effectDefinition = &hit;
        // A single root without an offset, so a bee hits just the cell that it lands on.
        sting.shape.roots.push_back({});
        bee.breakEffector = &sting;
        bee.breakAction = &Make<SeekerBreakActionDefinition>("TakeOff");
        AddMechanic<BreakTrigger>("Specials").immediatelyProcessBlockBreakEffector = {&bee};

        auto &crates = Make<BlockTargetRuleDefinition>("Crates");
        crates.targets.push_back({.block = &DefineBlock('C', "Crate", {{Key::Breakable, 1}})});
        DefineBlock('#', "Stone");
        settings.targetSelector.targetRules = {&crates};
        settings.targetSelector.propertyChecks = {{Key::Breakable, 1}};
        settings.seekers = {&bee};
        settings.overrideBreakAction = &breakAction;
    }

    // All columns are hit within the same cascade, and only then is the protection lifted, so that
    // a later call counts as new hits.
    void Hit(std::initializer_list<int> columns) {
        Queue &queue = simulator->CountingQueue();
        for (const int x : columns) {
            BreakContext context;
            context.target = At(x, 0);
            simulator->TryBreakBlock(context, 0, queue);
        }
        simulator->ClearProtectedBlockKeys(BreakCadence::OncePerCascade);
    }

    // Makes bees prefer tiles marked with '!', no longer crates. The mark has a priority of 5 and 2 hit points.
    const TileMetaDataId &DefineMark() {
        auto &id = Make<TileMetaDataId>("Priority");
        // The values below belong to these keys by position.
        id.keys = {"priority", "depth", "hp"};
        TileLegend('!').metaData.push_back({.id = &id, .values = {5, 0, 2}});
        auto &marked = Make<TileMetaDataRuleDefinition>("Marked");
        marked.tileMetaDataId = &id;
        marked.key = "priority";
        // Replaces the list, so the crates are no longer preferred. The check for breakable blocks
        // stays.
        settings.targetSelector.targetRules = {&marked};
        settings.priorityTileId = &id;
        return id;
    }

    BlockDefinition &bee = DefineSpecial('b', "Bee");
    ShapeEffectorDefinition &sting = Make<ShapeEffectorDefinition>("Sting");
};

TEST(BreakSeekersTest, EachFliesToATargetOfItsOwnAndTheLastOneFirst) {
    SeekerBoard test;
    test.settings.breakInterval = 70;
    test.Start({"bbRCRCR"});
    EXPECT_FALSE(test.Step());
    // The key has to be read now, since the bee leaves its cell as soon as it is hit.
    const int32_t last = test.At(1, 0)->key;
    test.Hit({0, 1});
    EXPECT_EQ(test.Rows(), "..RCRCR");
    EXPECT_TRUE(test.Step());
    // Two bees and two crates: had both chosen the same one, a crate would be left.
    EXPECT_EQ(test.Rows(), "..R.R.R");
    const auto flights = test.Written<MoveBlock>();
    ASSERT_EQ(flights.size(), 2u);
    EXPECT_EQ(flights[0]->key, last);
    // The second flight starts one breakInterval after the first.
    EXPECT_EQ(std::pair(flights[0]->delay, flights[1]->delay), std::pair(0u, 70u));
    EXPECT_FALSE(test.Step());
}

TEST(BreakSeekersTest, WithoutATargetItWaitsInTheAir) {
    SeekerBoard test;
    test.Start({"b#."});
    test.Hit({0});
    // The stone isn't breakable, and the third cell is empty. The bee is kept from step to step
    // until there is something to hit.
    EXPECT_FALSE(test.Step());
    EXPECT_FALSE(test.Step());
    test.Board().SetBlockModel(Vector3Int(2, 0, 0), &test.piece.CreateModel(0, test.Board()));
    EXPECT_TRUE(test.Step());
    EXPECT_EQ(test.Rows(), ".#.");
}

TEST(BreakSeekersTest, TuningSendsMoreAlongAndAnEffectorGoesOffAtTheStart) {
    SeekerBoard test;
    auto tuning = std::make_shared<BonusSeekerTuningData>();
    tuning->amount = 2;
    // The tuning is part of what the simulator starts with, so it is set before Start.
    test.init.tuningData = {tuning};
    test.settings.bonusSeekerDefinition = &test.bee;
    test.settings.bonusSeekerVariant = 1;
    auto &gust = test.Make<ShapeEffectorDefinition>("Gust");
    gust.effectDefinition = test.sting.effectDefinition;
    gust.shape.roots.push_back({.position = {1, 0}});
    test.settings.effectsData.push_back({.seekers = {&test.bee}, .originEffector = &gust});
    test.Start({"bRCCCCC"});
    test.Hit({0});
    // Gust reaches one cell to the right of the bee and has broken R at take-off, before any Step.
    EXPECT_EQ(test.Rows(), "..CCCCC");
    test.Step();
    // The bee and its two companions each break a crate, 5 - 3 = 2.
    EXPECT_EQ(std::ranges::count(test.Rows(), 'C'), 2);
    EXPECT_FALSE(test.Step());
}

TEST(BreakSeekersTest, AMarkDrawsSeekersUntilItIsWornOut) {
    SeekerBoard test;
    const TileMetaDataId &id = test.DefineMark();
    test.SetTiles({"....!..."});
    test.Start({"bbRRRRRR"});
    // Looked up anew each time, since the mark disappears once its hit points are used up.
    const auto mark = [&] { return test.Board().GetTileModel({4, 0}).GetMetaData(id); };

    test.Hit({0});
    test.Step();
    EXPECT_EQ(test.Rows(), ".bRR.RRR");
    ASSERT_TRUE(mark());
    EXPECT_EQ(mark()->GetValue("hp"), 1);
    EXPECT_EQ(mark()->GetValue("priority"), 5) << "It is only set aside for the turn";

    // The first bee has emptied the marked cell, so it needs a new piece as a target for the
    // second.
    test.Board().SetBlockModel(Vector3Int(4, 0, 0), &test.piece.CreateModel(0, test.Board()));
    test.Hit({1});
    test.Step();
    EXPECT_EQ(test.Rows(), "..RR.RRR");
    EXPECT_FALSE(mark());
}

TEST(BreakSeekersTest, AMarkThatIsPickedTwiceInATurnGetsItsPriorityBack) {
    SeekerBoard test;
    const TileMetaDataId &id = test.DefineMark();
    test.SetTiles({"..!"});
    test.Start({"bbW"});
    const auto priority = [&] { return test.Board().GetTileModel({2, 0}).GetMetaData(id)->GetValue("priority"); };
    // Step would end the turn after each use of the mechanic. Here both bees have to fly within
    // one turn, so the test starts and ends it by itself.
    Queue &queue = test.simulator->CountingQueue();
    test.simulator->StartResolve("Twice", queue);
    test.Hit({0});
    EXPECT_TRUE(test.Mover().Apply(queue));
    // While the turn lasts, a chosen mark has no priority, so that other targets come before it.
    EXPECT_EQ(priority(), 0);
    test.Hit({1});
    EXPECT_TRUE(test.Mover().Apply(queue));
    // The wall is the only target left, so the second bee picks it as well, and 3 - 2 = 1.
    EXPECT_EQ(test.At(2, 0)->GetHp(true), 1);
    test.simulator->EndResolve(queue);
    // The second pick found a priority of 0. If it were remembered as the one to restore, the mark
    // would end the turn with 0.
    EXPECT_EQ(priority(), 5);
}

TEST(BreakSeekersTest, OnlyOneThatStartsOnWhatSpreadsLooksForAPlaceForIt) {
    // The glaze lies under one bee and then under the other, so the result can't depend on which
    // of them flies first.
    for (const char *glazed : {"g.....", ".g...."}) {
        SeekerBoard test;
        BlockDefinition &glaze = test.DefineBlock('g', "Glaze");
        glaze.defaultDepthId = &test.DefineDepth(1);
        test.AddGoal('g', 5);
        auto &pieces = test.Make<BlockDefinitionList>("Pieces");
        pieces.blockDefinitions = {&test.piece};
        auto &spread = test.Make<SpreadObjectiveRuleDefinition>("Spread");
        spread.invertedGoal = {.targetBlock = &glaze, .allowedBlockList = &pieces};
        spread.checkGoalProperties = true;
        test.settings.targetSelector.targetRules.push_back(&spread);
        test.settings.targetSelector.primaryRules = {&spread};
        test.settings.spreadBlock = &glaze;
        test.Start({"bbRRCC"}, 1, {{glazed}});
        test.Hit({0, 1});
        test.Step();
        // The bee from the glaze goes to a piece where glaze may spread, and the other to a crate.
        // If both followed the spread rule, no R would be left, and if neither did, no C.
        EXPECT_EQ(std::ranges::count(test.Rows(), 'R'), 1) << glazed;
        EXPECT_EQ(std::ranges::count(test.Rows(), 'C'), 1) << glazed;
    }
}

}

}

/*
 * Tests two mechanics that gather or release goal blocks and must keep their counts in step with
 * the level's goal. ContainerBoard feeds containers through Yield and reads them back with Fills:
 * a container takes what it has room for and disappears when full, and the rest goes to the goal.
 * TinBoard works the other way round, with tins that release goal items when hit until the goal is
 * met. Both boards hand the goal's own block detector to the configuration, so that goal and
 * mechanic agree on what counts.
 */
#include "MatchGame/Mechanics/Spawners/GoalContainer.h"

#include "MatchGame/Commands/CharacterCommands.h"
#include "MatchGame/Commands/GoalCommands.h"
#include "MatchGame/Effects/GoalTargetRules.h"
#include "MatchGame/Mechanics/Spawners/DestructibleGoalSpawner.h"
#include "MatchGame/Mechanics/Spawners/SpawnerBoard.h"

#include <gmock/gmock.h>

using namespace MatchGame;
using testing::ElementsAre;

namespace {

// Containers for red pieces, which are also the level's goal.
struct ContainerBoard : SpawnerBoard<GoalContainer> {
    ContainerBoard() {
        // Hits reach the mechanic as events and do not break the box, so a container goes when the
        // mechanic says so.
        LeaveStanding(box);
        settings.goalContainers = {&box};
        settings.useConfig = true;
        settings.breakAction = &breakAction;
        Configure<GoalContainerConfigDefinition>().goalDetectors = {AddGoal('R', 10).blockDetector};
    }
    // Within a set, a lower OrderId takes its turn first, and a higher SetId waits until the set
    // before it is gone. Call this before Start, which builds the board from the legend.
    void Container(char letter, int32_t capacity, int32_t setId, int32_t orderId) {
        AddToLegend(letter, box, 0).dataFields = {
            {Field::GoalCount, capacity}, {Field::SetId, setId}, {Field::OrderId, orderId}};
    }
    // Breaks a red piece that counts as several.
    void Yield(int32_t worth) {
        shown = &simulator->RecordingQueue();
        simulator->StartResolve("Yield", *shown);
        BreakContext context;
        // The event is raised directly for a red block that is not on the board, so the rows need
        // no red pieces and the amount can be chosen freely.
        context.target = &piece.CreateModel(0, Board());
        context.numGoalsToCollect = worth;
        simulator->InvokeOnPostBreakBlockEvent(context, 0, *shown);
    }
    // The fill counts of the bottom row; -1 for a container that has gone.
    std::vector<int32_t> Fills() const {
        std::vector<int32_t> fills;
        for (int x = 0; x < Board().Size().x; x++)
            fills.push_back(At(x, 0) ? At(x, 0)->GetDataField(Field::CurrentGoalCount, false) : -1);
        return fills;
    }

    BlockDefinition &box = DefineBlock('a', "Box", {{Key::Breakable, 1}});
};

TEST(GoalContainer, PassesOnWhatItHasNoRoomFor) {
    ContainerBoard test;
    test.Container('a', 3, 0, 0);
    test.Start({"aa"});
    test.Yield(5);
    std::vector<float> ratios;
    for (const ConsumeBlockGoal *flight : test.Written<ConsumeBlockGoal>())
        ratios.push_back(flight->options.ratio);
    // The first container takes 3 of the 5 and is full; the second gets 2 of 3, which is 66
    // percent, rounded down. Each flight carries the share that its container reaches after the
    // whole break, not after that one piece.
    EXPECT_THAT(ratios, ElementsAre(100, 100, 100, 66, 66));
    // What the containers take in is not counted towards the goal.
    EXPECT_EQ(test.GoalLeft(), 10);
    EXPECT_EQ(test.Mover().CurrentGoalCount(), 5);
    test.Yield(4);
    // Of these 4, one fills the last of the 6 places and three go to the goal: 10 - 3 = 7.
    EXPECT_EQ(test.GoalLeft(), 7);
    EXPECT_EQ(test.Rows(), "..");
    EXPECT_EQ(test.Mover().TotalGoalCount(), 6);
}

TEST(GoalContainer, ContainersTakeTurnsAndSetsFollowEachOther) {
    ContainerBoard test;
    test.Container('a', 9, 0, 2);
    test.Container('b', 2, 0, 1);
    test.Container('c', 9, 0, 3);
    test.Container('d', 9, 1, 0);
    test.Start({"dabc"});
    // How full d, a, b and c are; -1 for one that has gone. Pieces go to b, a and c in turn, and to d once these are
    // gone.
    const std::vector<int32_t> afterEachMove[] = {{0, 0, 1, 0},  {0, 1, 1, 0},  {0, 1, 1, 1},
                                                  {0, 1, -1, 1}, {0, 2, -1, 1}, {0, 2, -1, 2}};
    // The container b holds 2, so the fourth piece completes it and it is gone at once. From then
    // on a and c alternate.
    for (const std::vector<int32_t> &fills : afterEachMove) {
        test.Yield(1);
        EXPECT_EQ(test.Fills(), fills);
        EXPECT_TRUE(test.Step());
    }
    test.Yield(1);
    EXPECT_THAT(test.Fills(), ElementsAre(0, 3, -1, 2));
    // There is room for 6 in a and for 7 in c, so 13 of the 14 fit. The last one goes to the goal
    // and not to d, since the next set opens only for a later break. The two pieces after that go
    // to d.
    test.Yield(14);
    test.Yield(2);
    EXPECT_THAT(test.Fills(), ElementsAre(2, -1, -1, -1));
    EXPECT_EQ(test.GoalLeft(), 9);
}

TEST(GoalContainer, DirectHitsFillOnlyBreakInTheCurrentSet) {
    ContainerBoard test;
    test.settings.allowDirectBreaks = true;
    test.settings.boosterDamage = 2;
    test.Container('a', 3, 0, 0);
    test.Container('b', 1, 1, 0);
    test.Start({"ab"});
    // The container b is in set 1, which has to wait, so this hit has no effect. The hit on a adds
    // the booster damage of 2.
    test.Hit(1, 0);
    test.Hit(0, 0);
    EXPECT_THAT(test.Fills(), ElementsAre(2, 0));
    // Another 2 would exceed the capacity of 3, so a is full and goes, and the first set with it.
    // That makes b current, and the next hit fills it.
    test.Hit(0, 0);
    test.Hit(1, 0);
    EXPECT_EQ(test.Rows(), "..");
}

TEST(GoalContainer, ABoosterLosesTheContainersThatItHitsFromItsTargets) {
    ContainerBoard test;
    test.settings.allowDirectBreaks = true;
    test.settings.boosterDamage = 2;
    test.Container('a', 3, 0, 0);
    test.Container('b', 2, 0, 1);
    test.Start({"abW"});
    // Targets and BreakBlocks run in parallel, with one flag for each target. The mechanic
    // shortens the caller's own list, so the test looks at this context again after the hits.
    Mechanic::BoosterContext booster;
    booster.Targets = {test.At(0, 0), test.At(1, 0), test.At(2, 0)};
    booster.BreakBlocks.assign(3, true);
    test.simulator->InvokeOnBoosterEvent(booster, test.simulator->CountingQueue());
    for (int x : {0, 1, 2})
        test.Hit(x, 0);
    // The hits fill b, while a still stands with 2 of 3. Both are dropped from the list all the
    // same, and the wall stays on it.
    EXPECT_THAT(booster.Targets, ElementsAre(test.At(2, 0)));
}

TEST(GoalContainer, GoesByColourWithoutAConfigurationAndCopesWithNoCapacity) {
    ContainerBoard test;
    test.settings.useConfig = false;
    test.settings.useCharacter = true;
    test.settings.goalTargets = {&test.piece};
    test.box.breakAction = &test.breakAction;
    // A capacity of 0 leaves no room, yet the container stands through Finalize and the hit on G.
    // The first red piece removes it and counts for the goal itself: 10 - 1 = 9.
    test.Container('a', 0, 0, 0);
    test.Start({"aGR"});
    test.Finalize();
    test.Hit(1, 0);
    EXPECT_EQ(test.Rows(), "a.R");
    test.Hit(2, 0);
    EXPECT_EQ(test.Rows(), "...");
    EXPECT_EQ(test.GoalLeft(), 9);
}

// A board with tins, T, that hold cookies, c.
struct TinBoard : SpawnerBoard<DestructibleGoalSpawner> {
    explicit TinBoard(int32_t goal) {
        settings.blocksSpawned = {&DefineBlock('c', "Cookie", {{Key::Breakable, 1}})};
        settings.destructibleBlockSpawners = {&DefineBlock('T', "Tin", {{Key::Immortal, 1}, {Key::ProtectOnBreak, 1}})};
        // Tins outlast their hits, so they need an action of their own that removes them once the
        // goal is met.
        settings.breakImmortalAction = &Make<BreakImmortalActionDefinition>("End");
        settings.factoryDefinition = &Make<BlockModelFactoryDefinitionOf<SimpleBlockModelFactory>>("Item");
        Configure<GoalContainerConfigDefinition>().goalDetectors = {AddGoal('c', goal).blockDetector};
    }
};

TEST(DestructibleGoalSpawner, ReleasesItemsUntilTheGoalHasEnough) {
    TinBoard test(1);
    test.Start({"TcT"});
    // Changes the goal before the first turn, as a server can.
    test.simulator->GetBlockGoalSet()->Goals().front().count = 4;
    // Each hit is worth one, whether it releases a cookie or breaks the loose one in cell 1: 4 - 4
    // = 0. The Step before it ends the turn, so the first tin can be hit twice. Had the mechanic
    // kept the count of 1 from the start, the tins would have gone too early.
    for (int x : {0, 1, 2, 0}) {
        EXPECT_FALSE(test.Step());
        test.Hit(x, 0);
    }
    EXPECT_EQ(test.GoalLeft(), 0);
    EXPECT_TRUE(test.Step());
    EXPECT_EQ(test.Rows(), "...");
    EXPECT_FALSE(test.Step());
}

TEST(DestructibleGoalSpawner, ShowsItsCountWhenThatChangesAlsoWithAnUnknownDetector) {
    TinBoard test(4);
    test.settings.useCharacter = true;
    // The configuration has a single detector, so the id 7 finds none. The tin still counts down
    // from its own 6.
    test.Legend('T').dataFields = {{BlockDataField::Key::GoalContainerId, 7}, {BlockDataField::Key::GoalCount, 6}};
    test.Start({"T"});
    // The command names a block and a field instead of a number, so the value is read from the
    // block after the Step.
    const auto shownCounts = [&] {
        test.Step();
        std::vector<int32_t> counts;
        for (const SetBlockText *text : test.Written<SetBlockText>())
            counts.push_back(text->blockModel->GetDataField(text->intField, false));
        return counts;
    };
    EXPECT_THAT(shownCounts(), ElementsAre(6));
    EXPECT_THAT(shownCounts(), ElementsAre());
    test.Hit(0, 0);
    EXPECT_THAT(shownCounts(), ElementsAre(5));
}

}

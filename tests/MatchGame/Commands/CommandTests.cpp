/*
 * Checks the commands that a turn writes, the goals they count towards, and levels made of several
 * boards. Commands go into a queue, which groups parallel ones and may record them, count them or
 * drop them. Breaks reach the goal set as a context, which lowers the counts and writes the pieces
 * that fly to the goals. The last tests build running boards from prototypes and let one board
 * take its blocks from another.
 */
#include "MatchGame/TestBoard.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/GoalCommands.h"
#include "MatchGame/Levels/LevelDefinition.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace MatchGame;
using testing::ElementsAre;

namespace {

// The indices of the queue's commands. Nested queues are in brackets: round ones for parallel queues, square ones for
// others.
std::string TextOf(const Queue &queue) {
    std::string text;
    for (const Command *command : queue.Commands()) {
        // Queues can themselves be commands, so this has to be asked first. Whatever is neither a
        // queue nor a command with an index makes the cast below throw.
        if (const auto *nested = dynamic_cast<const Queue *>(command))
            text += nested->order == Queue::Order::Parallel ? "(" + TextOf(*nested) + ")" : "[" + TextOf(*nested) + "]";
        else
            text += std::to_string(dynamic_cast<const IndexCommand &>(*command).index);
    }
    return text;
}

TEST(CommandTests, ParallelCommandsGatherUntilASerialOne) {
    TestBoard test;
    test.Start({"R"});
    Simulator &simulator = *test.simulator;
    Queue &queue = simulator.RecordingQueue();
    // The index serves as the command's name in the text, so the order of the commands can be read
    // from it.
    auto add = [&](bool parallel, int index) { queue.Enqueue<PlayAudio>(parallel, index, 0u); };
    add(InParallel, 1);
    add(InParallel, 2);
    add(InSeries, 3);
    add(InParallel, 4);
    // 1 and 2 share a group, the serial 3 closes it, and 4 has to open a new one.
    EXPECT_EQ(TextOf(queue), "(12)3(4)");

    // Setting the order also empties the queue.
    queue.Set(Queue::Order::Series, 0);
    EXPECT_TRUE(queue.IsEmpty());
    simulator.Resolve("Makes new queues", &queue);
    queue.Set(Queue::Order::Series, 0);
    Queue &group = simulator.NewQueue(Queue::Order::Parallel);
    // The group is the first parallel entry, so it is taken over as it is instead of being wrapped
    // in another. The command and the serial queue added next land inside it, which is why Dequeue
    // gives just this one entry.
    queue.Enqueue(group, InParallel);
    add(InParallel, 5);
    queue.Enqueue(simulator.NewQueue(Queue::Order::Series), InParallel);
    EXPECT_EQ(TextOf(queue), "(5[])") << "A parallel queue becomes the group itself";
    EXPECT_EQ(queue.Dequeue(), &group);
    EXPECT_EQ(queue.Dequeue(), nullptr);
}

TEST(CommandTests, CommandsAreUsedAgainInOrder) {
    TestBoard test;
    test.Start({"R"});
    CommandStore &store = test.simulator->Commands();
    const PlayAudio *first = &store.Get<PlayAudio>();
    // Two requests without a release between them must give different objects, or one command
    // would overwrite the other.
    EXPECT_NE(&store.Get<PlayAudio>(), first);
    // After this the objects are handed out again from the first, so a pointer to a command must
    // not be kept across it.
    test.simulator->ReleaseCommands();
    EXPECT_EQ(&store.Get<PlayAudio>(), first);
}

TEST(CommandTests, CountingKnowsWhetherSomethingWasWritten) {
    TestBoard test;
    test.Start({"R"});
    Queue &counting = test.simulator->CountingQueue();
    EXPECT_TRUE(counting.IsEmpty());
    // A counting queue stores no command and returns null, so callers must check the result before
    // they fill in more. It does remember that something came, and so is no longer empty.
    EXPECT_EQ(counting.Enqueue<PlayAudio>(InParallel, 1, 0u), nullptr);
    EXPECT_FALSE(counting.IsEmpty());
    // This sink forgets even that: the queue stays empty whatever is added.
    Queue none(Queue::Sink::None);
    none.Enqueue<PlayAudio>(InParallel, 1, 0u);
    EXPECT_TRUE(none.IsEmpty());
}

TEST(CommandTests, ABreakOutlastsItsTurn) {
    TestBoard test;
    test.Start({"RG"});
    BoardModel &board = test.Board();
    BlockModel &block = *test.At(0, 0);
    // Kept apart, because the block itself is freed before the comparison.
    const int32_t key = block.key;
    BreakContext context;
    context.target = &block;
    // The list lives in the board's memory for the turn, so a command that merely copied the
    // list's pointer would later read something else.
    context.matchPositions.Add(board.Memory(), {1, 2, 3});
    Queue &queue = test.simulator->RecordingQueue();
    const BreakContext *const kept[] = {
        &queue.Enqueue<BreakBlock>(InSeries, block, context, 0u, true)->breakContext,
        &queue.Enqueue<BreakBlockEffect>(InSeries, block, context, 0u)->breakContext,
        &queue.Enqueue<ShowBreakBlockView>(InSeries, block, context, 0u)->breakContext,
        &*queue.Enqueue<MorphBlock>(InSeries, *test.At(1, 0), block, MorphBlock::Options{}, 0u, &context)
              ->breakContext};

    // The next turn frees the block and the context's matchPositions, and reuses their memory.
    board.SetBlockModel(block.cubeKey, nullptr);
    test.simulator->Resolve("Next");
    // A new block and a new list take up the memory that was freed. A context that still pointed
    // there would now show another key, or 9 in place of 1, 2 and 3.
    board.SetBlockModel({0, 0, 0}, &board.CreateBlock(*test.At(1, 0)));
    TurnList<Vector3Int>().Add(board.Memory(), {9, 9, 9});
    for (const BreakContext *copy : kept) {
        EXPECT_EQ(copy->target->key, key);
        EXPECT_EQ(copy->matchPositions[0], Vector3Int(1, 2, 3));
    }
}

// --- Goals ---

struct GoalTest : testing::Test {
    // Reports a break of the block at (0, 0) to the goals without breaking it. The block stays, so
    // a test can call this several times.
    void Collect(int32_t count, int32_t clones = 0) {
        BreakContext context;
        context.target = test.At(0, 0);
        context.numGoalsToCollect = count;
        context.numCloneCollect = clones;
        context.cloneCollectDelay = 100;
        test.simulator->GetBlockGoalSet()->CollectBreak(context, 50, test.simulator->RecordingQueue());
    }
    TestBoard test;
};

// The list records the goal's index times 100 plus the amount. The first 2 pieces give 2 to goal 0
// and, as goal 1 needs just one, 101. The next 5 find 1 left in goal 0, and the last 5 find
// nothing.
TEST_F(GoalTest, CountDownAndCompleteOnce) {
    test.AddGoal('R', 3);
    test.AddGoal('R', 1).lockComplete = true;
    test.Start({"R"});
    BlockGoalSet &goals = *test.simulator->GetBlockGoalSet();
    int completed = 0;
    goals.Goals()[0].onComplete.Set([&](bool) { completed++; });
    // Adds 10 where the single goal adds 1, so 11 means that each was heard exactly once.
    goals.onComplete.Set([&](bool) { completed += 10; });
    std::vector<int32_t> collected;
    goals.onCollect.Add([&](int32_t index, int32_t amount) { collected.push_back(index * 100 + amount); });
    Collect(2);
    Collect(5);
    Collect(5);
    EXPECT_THAT(collected, ElementsAre(2, 101, 1));
    EXPECT_EQ(completed, 11);
    EXPECT_TRUE(goals.IsComplete());
}

TEST_F(GoalTest, PiecesFlyBeforeTheOneThatCounts) {
    test.AddGoal('R', 3);
    test.Start({"R"});
    Queue &queue = test.simulator->RecordingQueue();
    BreakContext context;
    context.target = test.At(0, 0);
    context.numGoalsToCollect = 1;
    // Two extra pieces fly for show and 100 apart, starting at 50. The third, at 250, is the one
    // that counts, so the count does not drop before the last piece is on its way.
    context.numCloneCollect = 2;
    context.cloneCollectDelay = 100;
    test.simulator->GetBlockGoalSet()->CollectBreak(context, 50, queue);
    std::vector<std::pair<uint32_t, bool>> flights;
    for (const Command *command : queue.Commands())
        flights.emplace_back(command->delay, dynamic_cast<const CollectDoober &>(*command).effectOnly);
    EXPECT_THAT(flights, ElementsAre(std::pair(50u, true), std::pair(150u, true), std::pair(250u, false)));
}

TEST_F(GoalTest, NothingCountsWithoutAPieceToFly) {
    // Without a prototype for the flying piece there is no command to carry the amount, and the
    // goal stays at 3.
    test.AddGoal('R', 3).blockDetector->dooberPrototype = nullptr;
    test.Start({"R"});
    Collect(1);
    EXPECT_EQ(test.simulator->GetBlockGoalSet()->TotalGoalCount(), 3);
}

TEST_F(GoalTest, SetsAreMergedByDetector) {
    // A copy, so that its count can be changed below without touching the level. It still names
    // the same detector, and that is what the merge goes by.
    BlockGoal red = test.AddGoal('R', 3);
    BlockGoalSet other;
    red.count = 4;
    other.Goals().push_back(red);
    test.AddGoal('G', 1);
    BlockGoalSet goals = test.level.blockGoalSet;
    // The two goals for red are added up, 4 and 3 to 7. Green is new and is appended with its 1.
    other.UnionWith(goals);
    ASSERT_EQ(other.Goals().size(), 2u);
    EXPECT_EQ(other.Goals()[0].count, 7);
    EXPECT_EQ(other.TotalGoalCount(), 8);
}

TEST(CommandTests, ASetOfAnyGoalsHearsItsOwnMembers) {
    GoalSet<IntGoal> source;
    source.Insert(IntGoal(1, 0));
    // Inserted at the front, so the order is now 2, 1.
    source.Insert(IntGoal(2, 0), 0);
    // The copied goals have to report to the copy. If they still reported to the source, finishing
    // them would be heard there or not at all.
    GoalSet<IntGoal> copy = source;
    std::string trace;
    source.onComplete.Set([&](bool) { trace += "source"; });
    copy.onComplete.Set([&](bool) { trace += "copy"; });
    EXPECT_EQ(copy.Goals()[0].Count(), 2);
    // One goal at 0 is not enough; the set is complete when the second gets there too.
    copy.Goals()[0].SetCount(0);
    EXPECT_EQ(trace, "");
    copy.Goals()[1].SetCount(0);
    EXPECT_EQ(trace, "copy");
}

TEST(CommandTests, IntegerGoalsTellTheirViews) {
    IntGoal moves(3, 0);
    int completed = 0;
    int32_t heard = -1;
    moves.onComplete.Set([&](bool) { completed++; });
    // Joins the new and the old count in one number: 2 times 10 plus the 3 that Count still
    // returns gives 23. A listener has to take the new value from its argument.
    moves.onCountChanged.Add([&](int32_t value) { heard = value * 10 + moves.Count(); });
    moves.SetCount(2);
    EXPECT_EQ(heard, 23) << "The old count still stands";
    TestBoard test;
    test.Start({"R"});
    Queue &queue = test.simulator->RecordingQueue();
    moves.SetCount(0, queue);
    // The count is already 0, so this must not complete the goal a second time.
    moves.SetCount(0, queue);
    EXPECT_EQ(completed, 1);
    // Both commands are in one nested queue, so they belong to the same group.
    EXPECT_EQ(dynamic_cast<const Queue &>(*queue.Commands()[0]).Commands().size(), 2u);
}

// --- Levels ---

TEST(CommandTests, LevelsOfSeveralBoards) {
    TestBoard test;
    LevelDefinition &level = test.Make<LevelDefinition>("Level");
    EXPECT_EQ(level.GenerateHash(), 36469);
    // With no modes to ask for, "any" is false and "all" is true, as usual for an empty list.
    EXPECT_FALSE(level.IsAnyGameMode({}));
    EXPECT_TRUE(level.IsAllGameModes({}));
    EXPECT_TRUE(level.IsAnyGameMode(std::vector<std::string>{"nope", "fault"}));

    test.AddGoal('R', 3);
    test.SpawnColors();
    test.Start({"RG"});
    // Makes room for four boards, but just the first is given a state below. That one is the
    // active one.
    level.boardSimulatorPrototypes.resize(4);
    EXPECT_LT(level.GenerateHash(), 0);
    BoardSimulatorComponent &prototype = level.boardSimulatorPrototypes[0];
    prototype.boardStateDefinition = &test.level;
    EXPECT_EQ(level.ActiveBoardState(), &test.level);
    // Create leaves the prototype as it is and returns a board with its own simulator. The goal
    // total is taken at the start, here the 3 red pieces.
    BoardSimulatorComponent board = prototype.Create({});
    EXPECT_EQ(board.initialBlockGoalTotal, 3);
    EXPECT_EQ(board.simulator->InitialMoveCount(), 20);
}

TEST(CommandTests, EdgeTilesHarvestTheBoardBefore) {
    TestBoard test;
    // Makes the coloured pieces harvestable. The wall does not get the property and must stay
    // where it is.
    test.SetProperty(test.piece, Properties::Key::Harvestable, 1);
    test.DefineBlock('W', "Wall");
    test.AddGoal('P', 1);
    test.SpawnColors();
    test.TileLegend('v').canHarvest = true;
    test.Start({"RG", "WB"});
    BoardSimulatorComponent prior;
    prior.boardStateDefinition = &test.level;
    // Copied before Create, so both boards start from the same state, each with its own simulator.
    // The offset puts the second one two rows higher, which is the height of the first.
    BoardSimulatorComponent next = prior;
    next.offset = {0, 2};
    prior = prior.Create({});
    next = next.Create({});
    next.BuildHarvestFactories(true, prior);
    Simulator &simulator = *next.simulator;
    // Cloned before the harvest, so it can show that the board below is copied too and not shared.
    const std::unique_ptr<Simulator> clone = simulator.Clone();
    std::string harvested;
    for (int i = 0; i < 3; i++)
        harvested += test.LetterOf(simulator.TrySpawnBlock(simulator.Board().GetTileModel({0, 1}), 1, 0, 1, nullptr,
                                                           simulator.CountingQueue()));
    EXPECT_EQ(harvested, "RGB") << "Its own column, then those beside it";
    EXPECT_EQ(test.RowsOf(prior.simulator->Board()), "..\nW.");
    EXPECT_EQ(test.RowsOf(*clone->Board().PriorBoard()), "RG\nWB");
}

}

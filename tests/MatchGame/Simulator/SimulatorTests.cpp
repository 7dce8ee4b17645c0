/*
 * Runs the simulator without views: turns made of mechanics, counting of moves, scores and goals,
 * breaking, spawning, cloning and inputs. A test adds rules, blocks and goals to a TestBoard,
 * calls Start, which creates the simulator from them, and then resolves turns or calls the
 * simulator directly. What happened is read from `trace`, where rules leave letters in the order
 * they run, from the errors in Log, from observers and from the commands in a queue. Settings,
 * tuning and rules have to be in place before Start, and simulator and blocks are fetched again
 * after another Start.
 */
#include "MatchGame/TestBoard.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Simulator/MatchGameConfig.h"
#include "MatchGame/Simulator/PathHitCounter.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace MatchGame;
using testing::ElementsAre;
using testing::HasSubstr;
using Key = Properties::Key;

namespace {

// Stores the errors that are logged.
class Log : public BoardServices {
public:
    void LogError(std::string_view, std::string_view, const std::string &message) const override {
        errors.push_back(message);
    }
    const std::shared_ptr<const BoardConfiguration> &Configuration() const override { return configuration; }

    mutable std::vector<std::string> errors;
    // Handed out by reference, so it has to be a field. A test that needs other settings replaces
    // the pointer before Start.
    std::shared_ptr<const BoardConfiguration> configuration = std::make_shared<BoardConfiguration>();
};

struct SimulatorTest : testing::Test {
    // The simulator reports its errors through this pointer. `log` is declared before `test`, so
    // it is destroyed after it.
    SimulatorTest() { test.init.services = &log; }

    // Returns a rule that reports a change as often as `times` says, and logs its letter whenever it is applied.
    TestBoard::Rule Changes(char letter, int times) {
        // The countdown is a copy owned by the rule and goes on across turns. With 2 the rule
        // returns true, true, false and leaves three letters; with 0 it leaves one.
        return [this, letter, times](Simulator &, Queue &) mutable {
            trace += letter;
            return times-- > 0;
        };
    }
    // Adds a mechanic that hits this cell in every turn.
    void HitEveryTurn(const Vector2Int &cell, int damage = 1) {
        test.AddRule("Hit", [=](Simulator &simulator, Queue &queue) {
            BreakContext context;
            context.targetCubeKey = cell;
            context.propertyCheck = Key::Breakable;
            context.damage = damage;
            simulator.TryBreakBlock(context, 0, queue);
            // No change is reported, so the rule is applied once per turn even if the block
            // breaks.
            return false;
        });
    }

    Log log;
    TestBoard test;
    std::string trace;
};

std::vector<std::string> CommandNames(const Queue &queue) {
    std::vector<std::string> names;
    for (const Command *command : queue.Commands())
        names.push_back(std::string(Type::OfObject(*command).Name()));
    return names;
}

// --- Turns ---

TEST_F(SimulatorTest, AMechanicCanBeTheLastOfItsTurn) {
    // The first application asks to end the turn and reports a change. Normally that change would
    // bring A back, but here neither A nor B follows. In the second turn the trace is already
    // longer, so A reports nothing and B gets its turn: "a" and then "ab".
    test.AddRule("A", [this](Simulator &simulator, Queue &) {
        trace += 'a';
        simulator.SetBreakResolveProcessing(trace.size() == 1);
        return trace.size() == 1;
    });
    test.AddRule("B", Changes('b', 0));
    test.Start({"R"});
    EXPECT_TRUE(test.simulator->Resolve("Cut short"));
    EXPECT_FALSE(test.simulator->IsResolving());
    test.simulator->Resolve("Whole");
    EXPECT_EQ(trace, "aab");
}

TEST_F(SimulatorTest, AppliesEachMechanicUntilItIsDone) {
    test.AddRule("A", Changes('a', 2));
    test.AddRule("B", Changes('b', 0));
    test.AddMechanic<MechanicList>("Off").isEnabled = false;
    test.AddRule("C", Changes('c', 1));
    test.Start({"R"});
    Simulator &simulator = *test.simulator;
    std::vector<std::string> events;
    simulator.onResolveStart.Add([&] { events.push_back("start"); });
    simulator.onResolveEnd.Add([&](Queue &, bool changed) { events.push_back(changed ? "changed" : "same"); });

    Queue &queue = simulator.RecordingQueue();
    EXPECT_TRUE(simulator.Resolve("First", &queue));
    // A is applied until its third call reports no change, B once and C twice. The list that is
    // switched off doesn't get in the way.
    EXPECT_EQ(trace, "aaabcc");
    EXPECT_THAT(CommandNames(queue), ElementsAre("ResolveStart", "ResolveEnd"));
    EXPECT_FALSE(simulator.Resolve("Second"));
    EXPECT_THAT(events, ElementsAre("start", "changed", "start", "same"));
}

TEST_F(SimulatorTest, PausesGoOnWithTheSameMechanic) {
    int applied = 0;
    test.AddRule("Pause", [&](Simulator &simulator, Queue &) {
        applied++;
        simulator.TryBreakMechanicProcessing(false);
        return applied == 1;
    });
    test.AddRule("B", Changes('b', 0));
    test.Start({"R"});
    Simulator &simulator = *test.simulator;
    int started = 0;
    simulator.onResolveStart.Add([&] { started++; });

    // The third argument decides whether a pause is allowed. This call stops after the first
    // application, before B. The next one takes up the same mechanic again, which now reports no
    // change, and B follows without another start event.
    EXPECT_TRUE(simulator.Resolve("Turn", nullptr, true));
    EXPECT_TRUE(simulator.IsPaused());
    EXPECT_EQ(trace, "");
    EXPECT_TRUE(simulator.Resolve("Turn", nullptr, false)) << "What changed before the pause counts for the turn";
    EXPECT_FALSE(simulator.IsPaused());
    EXPECT_EQ(trace, "b");
    EXPECT_EQ(applied, 2);
    EXPECT_EQ(started, 1);
}

TEST_F(SimulatorTest, RunawaysEndTheTurn) {
    // 2 to the power of 30 changes can't be used up here, so only the simulator's own limit stops
    // the rule.
    MechanicDefinition &always = test.DefineRule("Always", Changes('a', 1 << 30));
    test.AddList("List", {&always}).prototype.looping = true;
    test.AddRule("After", Changes('z', 0));
    test.Start({"R"});
    EXPECT_TRUE(test.simulator->Resolve("Turn", nullptr, true));
    EXPECT_FALSE(test.simulator->IsPaused()) << "A driver would go on for ever";
    // The 101st application is the last one. There is no z, since the turn ends with the list.
    EXPECT_EQ(trace, std::string(101, 'a'));
    ASSERT_EQ(log.errors.size(), 1u);
    EXPECT_THAT(log.errors[0],
                HasSubstr("CRITICAL ERROR: MechanicList List encounter what is likely an infinite loop."));
    EXPECT_THAT(log.errors[0], HasSubstr("Mechanics in this list are: Always"));

    // The same rule without a list: the limit also holds for a mechanic's own repetitions, and
    // adds a second error.
    test.rules.mechanics = {&always};
    test.Start({"R"});
    trace.clear();
    test.simulator->Resolve("Turn");
    EXPECT_EQ(trace, std::string(101, 'a'));
    EXPECT_EQ(log.errors.size(), 2u);
}

TEST_F(SimulatorTest, AnErrorClosesTheTurn) {
    bool fails = true;
    MechanicDefinition &first = test.DefineRule("First", Changes('a', 0));
    MechanicDefinition &faulty = test.DefineRule("Faulty", [&](Simulator &simulator, Queue &) {
        // A turn can't be started within another: the call returns false and logs an error, and
        // the outer turn goes on.
        EXPECT_FALSE(simulator.Resolve("Inner"));
        if (fails)
            throw InvalidOperationError("Out of honey");
        return false;
    });
    test.AddList("List", {&first, &faulty});
    test.Start({"R"});
    EXPECT_THROW(test.simulator->Resolve("Outer"), InvalidOperationError);
    EXPECT_THAT(log.errors,
                ElementsAre("Error trying to resolve simulator Inner while resolve is currently running Outer."));
    // If the exception had left the turn open, the next Resolve would be refused as the inner one
    // was. The list also begins with its first member again, which adds the second a.
    fails = false;
    EXPECT_FALSE(test.simulator->Resolve("Outer"));
    EXPECT_EQ(trace, "aa") << "The list starts again";
}

TEST_F(SimulatorTest, ListsRepeatWhileSomethingChanges) {
    MechanicDefinition &a = test.DefineRule("A", Changes('a', 1));
    MechanicDefinition &b = test.DefineRule("B", Changes('b', 0));
    MechanicDefinition &c = test.DefineRule("C", Changes('c', 0));
    test.AddList("Looping", {&a, &b}).prototype.looping = true;
    test.AddList("Once", {&c, &a});
    test.Start({"R"});
    EXPECT_TRUE(test.simulator->Resolve("Turn"));
    // The looping list runs ab with a change, ab without one, and then ab again because it
    // reported a change itself. By then A's countdown is used up, so the second list leaves ca
    // once.
    EXPECT_EQ(trace, "ababab"
                     "ca")
        << "The list itself is applied again after a change, and shares a member with the other";
    // Two lists and A, B and C: A is created once although both lists hold it.
    EXPECT_EQ(test.simulator->Mechanics().Mechanics().size(), 5u);
}

TEST_F(SimulatorTest, ListsHandOnWhatTheirMembersWrite) {
    for (bool separate : {false, true}) {
        TestBoard board;
        int changes = 1;
        MechanicDefinition &changing = board.DefineRule("Changing", [&](Simulator &, Queue &queue) {
            queue.Enqueue<PlayAudio>(InParallel, 1, 0u);
            return changes-- > 0;
        });
        MechanicDefinition &idle = board.DefineRule("Idle", [](Simulator &, Queue &queue) {
            queue.Enqueue<PlayAudio>(InParallel, 2, 0u);
            return false;
        });
        board.AddList("List", {&changing, &idle, &idle}).prototype.useSeparateCommandQueues = separate;
        board.Start({"R"});
        Queue &queue = board.simulator->RecordingQueue();
        board.simulator->Resolve("Turn", &queue);
        // Four commands: the turn's start and end, and a queue for each of the list's two runs. With separate queues
        // there is a fifth, since `changing` gets its own when it changes something.
        EXPECT_EQ(queue.Commands().size(), separate ? 5u : 4u);
    }
}

TEST_F(SimulatorTest, SwitchedListsGroupTheirBatches) {
    auto configuration = std::make_shared<BoardConfiguration>();
    configuration->gameplay.enableInnerMatchListCommandBatch = true;
    log.configuration = configuration;
    auto &list = test.Make<MechanicSwitchListDefinition>("Switch");
    list.definitions = {&test.DefineRule("A", Changes('a', 0))};
    list.switchedDefinitions = {&test.DefineRule("B", [](Simulator &simulator, Queue &queue) {
        Queue &batch = simulator.NewQueue(Queue::Order::Parallel);
        batch.MarkAsBatch(CommandBatchManager::BatchType::SPAWN, {5});
        queue.Enqueue(batch, InSeries);
        return false;
    })};
    test.rules.mechanics = {&list};
    test.Start({"R"});
    Queue &queue = test.simulator->RecordingQueue();
    test.simulator->Resolve("Turn", &queue);
    // Resolved without a queue. The batches of the first turn have to outlast it, since their
    // queue may still be playing.
    test.simulator->Resolve("Another, while that one is played");
    const auto &group = dynamic_cast<const Queue &>(*queue.Commands()[1]);
    ASSERT_EQ(test.simulator->BatchManager().GetOrderedCommandBatches(group.commandBatchGroup).size(), 1u);
    // A would have left its letter: with this setup the switched definitions run in its place.
    EXPECT_EQ(trace, "");
}

// --- Counting ---

TEST_F(SimulatorTest, CountsMovesAndCascades) {
    test.AddRule("Move", [](Simulator &simulator, Queue &queue) {
        simulator.IncrementMove(queue);
        simulator.ShouldIncrementCascades();
        EXPECT_TRUE(simulator.TryIncrementCascades(queue));
        EXPECT_FALSE(simulator.TryIncrementCascades(queue));
        simulator.IncrementScore(0, queue);
        simulator.IncrementScore(30, queue);
        return false;
    });
    test.Start({"R"});
    Simulator &simulator = *test.simulator;
    std::vector<int32_t> scores;
    simulator.onScoreDelta.Add([&](int32_t score, Queue &) { scores.push_back(score); });
    simulator.onMoveIncrement.Add([](Queue &queue) { queue.Enqueue<Empty>(InParallel, 0u); });

    simulator.Resolve("Without a queue");
    Queue &queue = simulator.RecordingQueue();
    simulator.Resolve("With one", &queue);
    // Both turns count a move, 20 - 2 = 18, while the cascades begin at zero in each turn. The
    // score of 0 isn't announced.
    EXPECT_EQ(simulator.CurrentMoveCount(), 18);
    EXPECT_EQ(simulator.IncrementMoveCount(), 2);
    EXPECT_EQ(simulator.CascadesCount(), 1);
    EXPECT_THAT(scores, ElementsAre(30, 30));
    const auto &move = dynamic_cast<const Queue &>(*queue.Commands()[1]);
    EXPECT_EQ(CommandNames(move).back(), "IncrementMove") << "Behind all that observers added";
}

TEST_F(SimulatorTest, MoveBudgets) {
    struct Case {
        int32_t designed, expected;
        std::vector<std::shared_ptr<TuningData>> tuning;
        bool hasRange = false;
    };
    // A count of 0 stands for no count of its own, as the cases below show.
    auto delta = [](int32_t count, int32_t adjustment) {
        auto data = std::make_shared<Tuning::LevelDelta>();
        data->moveCount = count;
        data->moveAdjustment = adjustment;
        return data;
    };
    auto hard = [](float modifier) {
        auto data = std::make_shared<EveryoneHardDeltaTuningData>();
        data->moveModifier = modifier;
        return data;
    };
    auto start = std::make_shared<LevelStartDTSTuningData>();
    start->moveCount = 18;
    // An adjustment that would leave no moves is ignored: 20 - 25. A count of its own beats the
    // adjustment, 12 and not 7. The count of the level start beats the hard modifier. Halves are
    // rounded to the even number: 25 * 1.1 = 27.5 gives 28, 15 * 1.1 = 16.5 gives 16. With a
    // range, 3 is raised to 5 and 55 lowered to 40. The last case shows the order: 18 - 3 = 15,
    // times 1.1 is 16.5, rounded 16, plus 4 is 20.
    const Case cases[] = {
        {20, 20, {}},
        {20, 20, {delta(0, -25)}},
        {20, 15, {delta(0, -5)}},
        {20, 12, {delta(12, -5)}},
        {25, 18, {hard(1.1f), start}},
        {25, 28, {hard(1.1f)}},
        {15, 16, {hard(1.1f)}},
        {3, 5, {}, true},
        {55, 40, {}, true},
        {18, 20, {delta(0, -3), hard(1.1f), std::make_shared<MovesModifierTuningData>(4)}, true},
    };
    for (const Case &budget : cases) {
        SCOPED_TRACE(std::to_string(budget.designed) + " to " + std::to_string(budget.expected));
        auto configuration = std::make_shared<BoardConfiguration>();
        if (budget.hasRange)
            MatchGameConfig().ApplyTo(*configuration);
        log.configuration = configuration;
        test.init.moveCount = budget.designed;
        test.init.tuningData = budget.tuning;
        test.Start({"R"});
        EXPECT_EQ(test.simulator->InitialMoveCount(), budget.expected);
    }
    EXPECT_THAT(test.simulator->GetTuningDetails(),
                HasSubstr("Design Moves: 18 Delta: Move Adjustment: -3 Final Moves: 20\n"));
}

// --- Breaking ---

TEST_F(SimulatorTest, ProtectionLastsAsLongAsTheCadence) {
    BlockDefinition &crate = test.DefineBlock('C', "Crate", {{Key::Breakable, 1}}, 9);
    // Two by two cells: placed at (0, 1), the crate also covers (1, 0), which is why a hit there
    // meets the same protection.
    crate.variants[0]->gridSize = {2, 2};
    test.Start({"C.", ".."});
    Simulator &simulator = *test.simulator;
    BlockModel &block = *test.At(0, 1);
    auto canHit = [&](const Vector2Int &cell) {
        BreakContext context;
        context.targetCubeKey = cell;
        simulator.FillBreakContextTargetData(context);
        return simulator.CanBreakBlock(context);
    };
    simulator.AddProtectedBlockKey(block, false, true);
    EXPECT_FALSE(canHit({0, 1}));
    EXPECT_FALSE(canHit({1, 0}));
    EXPECT_TRUE(simulator.HasProtectedBreakTag(block));
    // This protection belongs to the cascade, so clearing that of the turn leaves it in place.
    simulator.ClearProtectedBlockKeys(BreakCadence::OncePerTurn);
    EXPECT_FALSE(canHit({1, 0}));
    simulator.ClearProtectedBlockKeys(BreakCadence::OncePerCascade);
    EXPECT_TRUE(canHit({1, 0}));
    EXPECT_FALSE(simulator.HasProtectedBreakTag(block));

    test.SetProperty(crate, Key::BreakAtEveryGridPos, 1);
    test.Start({"C.", ".."});
    // With this property protection goes by cell: (1, 1) is protected, and a hit at (0, 0) on the
    // same crate gets through.
    test.simulator->AddProtectedBlockKey(*test.At(0, 1), false, false, {1, 1});
    BreakContext elsewhere;
    elsewhere.targetCubeKey = {0, 0, 0};
    EXPECT_TRUE(test.simulator->TryBreakBlock(elsewhere, 0, test.simulator->CountingQueue()));
}

TEST_F(SimulatorTest, BreaksScoreAndCountForGoals) {
    test.AddGoal('R', 2);
    HitEveryTurn({0, 0});
    test.Start({"GG", "RG"});
    Simulator &simulator = *test.simulator;
    int32_t score = 0;
    simulator.onScoreDelta.Add([&](int32_t points, Queue &) { score += points; });
    std::vector<std::string> seen;
    simulator.onBreakBlock.Add([&](BreakContext &context, uint32_t, Queue &) {
        seen.push_back(context.target->IsBroken() ? "broken" : "whole");
    });
    simulator.onPostBreakBlock.Add([&](BreakContext &context, uint32_t, Queue &) {
        seen.push_back(context.target->IsBroken() ? "broken" : "whole");
    });
    simulator.Resolve("Turn");
    EXPECT_EQ(test.Rows(), "GG\n.G");
    EXPECT_EQ(score, 10);
    EXPECT_EQ(simulator.GetBlockGoalSet()->TotalGoalCount(), 1);
    EXPECT_THAT(seen, ElementsAre("whole", "broken"));
    // The cell is empty now, so the same rule finds nothing to break and adds no points.
    simulator.Resolve("Nothing there");
    EXPECT_EQ(score, 10);
}

TEST_F(SimulatorTest, CollectiblesCountTheirWayOut) {
    BlockDefinition &key = test.DefineBlock('K', "Key");
    auto &steps = test.Make<CollectiblePathHitCounter>("Steps");
    steps.targetBlockDefinition = &test.DefineBlock('E', "Exit");
    steps.collectibleBlockDefinition = &key;
    auto &counters = test.Make<BlockGoalHitCounter>("Counters");
    counters.blockHitCounterList = {{&key, &steps}, {&test.piece, &test.Make<BoardHitCounter>("Blocks")}};
    test.rules.blockGoalHitCounter = &counters;
    test.AddGoal('K', 3);
    test.AddGoal('R', 4);
    test.AddGoal('G', 0);
    test.Start({"KR", ".R", "ER"});
    test.simulator->Finalize(nullptr);
    // The key at (0, 2) is two steps from the exit at (0, 0), and three keys are wanted: 3 * 2.
    // The pieces add 4, and the goal of 0 adds nothing.
    EXPECT_EQ(test.simulator->GoalCountWithBlockerHits(), 3 * 2 + 4);

    // One step down leaves 1 for this key. The clone has to measure the moved key on its own
    // board.
    test.Board().MoveBlock(*test.At(0, 2), {0, 1, 0}, true);
    const std::unique_ptr<Simulator> clone = test.simulator->Clone();
    clone->Finalize(nullptr);
    EXPECT_EQ(clone->GoalCountWithBlockerHits(), 1 + 2 * 2 + 4) << "Two are still to come from the top";

    counters.blockHitCounterList.push_back({&key, &steps});
    EXPECT_THROW(test.Start({"K"}), DuplicateKeyError);
}

TEST_F(SimulatorTest, AHitThatTakesNoLayerIsSpentAllTheSame) {
    BlockDefinition &box = test.DefineBlock('X', "Box", {{Key::Breakable, 1}});
    box.variants[0]->data[0].hp = 2;
    test.Legend('X').variants[0].hp = 2;
    HitEveryTurn({0, 0});
    test.Start({"X"});
    test.simulator->Resolve("First");
    // The two hits take the hp from 2 to 1 and then to 0. The box is still on the board
    // afterwards, or there would be no block to ask.
    EXPECT_EQ(test.At(0, 0)->GetHp(true), 1);
    test.simulator->Resolve("Second");
    EXPECT_EQ(test.At(0, 0)->GetHp(true), 0) << "Its one layer had gone before, so nothing breaks it now";
}

// --- Spawning ---

TEST_F(SimulatorTest, SpawnsFromTilesAndShowsWhereFrom) {
    test.SpawnFrom("GY");
    test.AddGoal('G', 5).blockDetector->detectBlockCreate = true;
    test.Start({"..", ".."});
    Simulator &simulator = *test.simulator;
    Queue &queue = simulator.RecordingQueue();
    simulator.StartResolve("Turn", queue);
    TileModel &tile = simulator.Board().GetTileModel({1, 1});
    BlockModel *spawned = simulator.TrySpawnBlock(tile, 1, 0, 3, nullptr, queue);
    EXPECT_EQ(test.Rows(), ".G\n..");
    ASSERT_EQ(simulator.GetSpawnedBlocks().size(), 1u);
    const CreateBlock *command = simulator.GetSpawnedBlocks()[0].command;
    EXPECT_EQ(command->offset, Vector2Int(0, 3));
    EXPECT_EQ(test.LetterOf(command->block), 'G');
    EXPECT_NE(command->block, spawned) << "Commands own copies";
    // Creating a block counts here because of detectBlockCreate: 5 - 1 = 4.
    EXPECT_EQ(simulator.GetBlockGoalSet()->TotalGoalCount(), 4);

    // A block that has left the board is no longer listed as spawned.
    simulator.Board().SetBlockModel(spawned->cubeKey, nullptr);
    EXPECT_TRUE(simulator.GetSpawnedBlocks().empty());
    EXPECT_TRUE(simulator.TrySpawnBlock(tile, 1, 0, 1, nullptr, simulator.CountingQueue()));
    EXPECT_FALSE(simulator.TrySpawnBlock(tile, 1, 0, 1, nullptr, queue)) << "The sequence has run dry";
}

TEST_F(SimulatorTest, AfterTheGameAllColoursAreEquallyLikely) {
    test.SpawnFrom("P", true);
    test.colors.prototype.blocks[0].weight = 1;
    test.colors.prototype.blocks[1].block.enabled = false;
    test.Start({"."});
    Simulator &simulator = *test.simulator;
    // With this flag the spawn sequence of P no longer decides: the four enabled colours turn up.
    // The chance that 100 equal draws miss a given one is 0.75 to the power of 100, practically
    // nil.
    simulator.SetBoolData(Simulator::DataKey::GameOver, true);
    std::set<char> letters;
    for (int i = 0; i < 100; i++)
        letters.insert(test.LetterOf(simulator.TrySpawnBlock(simulator.Board().GetTileModel({0, 0}), 1, 0, 1, nullptr,
                                                             simulator.CountingQueue())));
    EXPECT_THAT(letters, ElementsAre('B', 'P', 'R', 'Y')) << "Also the rare one, but none that is switched off";
}

// --- Cloning ---

// Remembers blocks and a number, and gives the blocks random colours.
struct PainterSettings : MechanicSettings {};
// Blocks are kept as ids, because a clone has its own block objects and a pointer would lead back
// to the first board. Visit hands the list over as blocks to keep.
struct PainterState {
    BlockList listed;
    int turns = 0;
    void Visit(KeptBlocks &kept) { kept(listed); }
};
// Changes colours, draws random numbers and aims a break in each turn, so that a difference
// between a clone and the live simulator shows soon. The list is filled once in Initialize;
// OnResolveEnd moves the target on.
class Painter : public MechanicOf<PainterSettings, PainterState>, public Mechanic::IResolveEndObserver {
public:
    using MechanicOf::MechanicOf;
    void Initialize() override {
        for (const BlockModel *block : Board().GetBlocksWithName(NameId("Piece")))
            state.listed.push_back(block->Id());
    }
    bool Apply(Queue &queue) override {
        for (BlockId id : state.listed) {
            BlockModel *block = Board().Find(id);
            // Drawn before the block is checked, so the number of draws per turn stays the same
            // when blocks are gone.
            const int32_t color = Board().GetRandomColorIndex(false);
            if (block && Board().IsOnBoard(*block))
                block->variants[0].SyncDefinition(*Board().GetBlockDefinition(block->name)->TryGetVariant(color));
        }
        BreakContext context;
        // The target moves one cell along the row with each turn. On five columns it is off the
        // board from the sixth turn on.
        context.targetCubeKey = {state.turns, 0, 0};
        simulator->TryBreakBlock(context, 0, queue);
        return false;
    }
    void OnResolveEnd(Queue &, bool) override { state.turns++; }
};

TEST_F(SimulatorTest, ClonesPlayTheSameAndReachNothingElse) {
    test.AddMechanic<Painter>("Painter");
    test.AddGoal('R', 50);
    test.AddInput<SwapInput>();
    test.Start({"RGBYP", "PYBGR"}, 5);
    Simulator &live = *test.simulator;
    // One turn beforehand, so that the state copied below isn't the initial one.
    live.Resolve("Warm up");
    int heard = 0;
    live.onScoreDelta.Add([&](int32_t, Queue &) { heard++; });
    live.onResolveEnd.Add([&](Queue &, bool) { heard++; });
    const std::string before = test.Rows();
    const RandomState random = live.Board().random.State();

    Simulator clone;
    for (int round = 0; round < 3; round++) {
        // The same clone is filled again after 50 turns of its own, so nothing of them may remain.
        clone.CopyFrom(live);
        EXPECT_TRUE(clone.Board().Equals(live.Board()));
        for (int turn = 0; turn < 50; turn++)
            clone.Resolve("Look ahead", &clone.CountingQueue());
    }
    EXPECT_EQ(heard, 0);
    EXPECT_EQ(test.Rows(), before);
    EXPECT_EQ(live.Board().random.State(), random);
    // Copies go one way: a live simulator refuses to be overwritten.
    EXPECT_THROW(live.CopyFrom(clone), InvalidOperationError);

    clone.CopyFrom(live);
    clone.Resolve("Same", &clone.CountingQueue());
    live.Resolve("Same", &live.RecordingQueue());
    EXPECT_EQ(test.RowsOf(clone.Board()), test.Rows());
    // Makes sure that the turn changed something; equal boards would prove little otherwise.
    EXPECT_NE(test.Rows(), before);
    EXPECT_TRUE(clone.Board().Equals(live.Board()));
    EXPECT_EQ(clone.Board().random.State(), live.Board().random.State());
    EXPECT_EQ(clone.GetBlockGoalSet()->TotalGoalCount(), live.GetBlockGoalSet()->TotalGoalCount());
}

TEST_F(SimulatorTest, DeferredBreaksLiveOnInClones) {
    test.Start({"RGB"});
    Simulator &live = *test.simulator;
    BreakContext context;
    context.target = test.At(1, 0);
    // Stays in the context for the second block, so both breaks carry it.
    context.matchPositions = {live.Board().Memory(), {Vector3Int(4, 5, 6)}};
    live.AddBlockToDeferredBreak(context, false);
    context.target = test.At(0, 0);
    live.AddBlockToDeferredBreak(context, true);
    live.Resolve("A turn in between");

    const std::unique_ptr<Simulator> clone = live.Clone();
    // Done after cloning, so the clone still has this break while the live simulator goes on with
    // (1, 0).
    live.RemoveBlockFromDeferredBreak(*test.At(0, 0));
    const std::optional<BreakContext> next = clone->GetNextBlockToDeferredBreak();
    ASSERT_TRUE(next);
    EXPECT_EQ(next->target, clone->Board().GetBlockModel({0, 0, 0}));
    EXPECT_EQ(next->matchPositions[0], Vector3Int(4, 5, 6));
    // Each call takes the break out, so the next one finds nothing left.
    EXPECT_EQ(live.GetNextBlockToDeferredBreak()->target, test.At(1, 0));
    EXPECT_FALSE(live.GetNextBlockToDeferredBreak());
}

// --- Inputs and reports ---

TEST_F(SimulatorTest, InputsReachTheirMechanics) {
    struct Settings : MechanicSettings {};
    // One handler serves both inputs. It answers with a sound whose index gives away the received
    // value, and clears the input so that the value counts for one turn.
    class Handler : public MechanicOf<Settings>, public IInputHandler<DualVector2> {
    public:
        using MechanicOf::MechanicOf;
        bool Apply(Queue &queue) override {
            if (const DualVector2 *swap = InputValue())
                queue.Enqueue<PlayAudio>(InSeries, swap->vector1.x, 0u);
            if (input)
                input->Clear();
            return false;
        }
    };
    auto &handler = test.DefineMechanic<Handler>("Handler");
    test.rules.mechanics = {&handler};
    test.AddInput<ShuffleInput>({&handler});
    test.AddInput<SwapInput>({&handler});
    test.Start({"R"});
    Simulator &simulator = *test.simulator;
    simulator.InjectInput<ShuffleInput>("Tool", false);
    simulator.InjectInput<SwapInput>("Tool", true);
    EXPECT_FALSE(simulator.GetInput<SwapInput>()->HasValue()) << "It takes no bool";
    EXPECT_THROW(simulator.GetInput<SwapInput>()->Value(), InvalidOperationError);
    simulator.InjectInput<SwapInput>("Player", DualVector2{{1, 2}, {3, 4}});
    // Cloned while the input has its value. Clearing it in the live turn leaves the clone's copy.
    const std::unique_ptr<Simulator> clone = simulator.Clone();

    Queue &queue = simulator.RecordingQueue();
    simulator.Resolve("Swap", &queue);
    const auto &sound = dynamic_cast<const PlayAudio &>(*queue.Commands()[1]);
    // This is vector1.x, which is 3 here: vector1 holds the second pair in the braces.
    EXPECT_EQ(sound.index, 3);
    EXPECT_FALSE(simulator.GetInput<SwapInput>()->HasValue());
    EXPECT_TRUE(clone->GetInput<SwapInput>()->HasValue());
    const auto &start = dynamic_cast<const ResolveStart &>(*queue.Commands()[0]);
    // The turn has cleared the input by now, but the command kept what it was at the start.
    EXPECT_THAT(start.BuildReport(), HasSubstr("SwapInput:True,(1, 2) (3, 4),Player\n"));
    EXPECT_THAT(start.BuildReport(), HasSubstr(",Swap,Mv: 20/20\n"));
}

}

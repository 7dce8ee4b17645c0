/*
 * Plays whole levels without a view and checks what a level adds to its boards: going from one to
 * the next, carrying moves and score along, applying tuning, and reporting events. The tests share
 * one tiny board on which each Resolve breaks a single piece, so the turn in which a goal is met
 * can be counted off by hand. Levels are built from definitions that must be complete before the
 * LevelSimulator is made, and listeners are added after that. The last tests leave this board
 * behind to check components made from definitions, and series of games played on several threads.
 */
#include "MatchGame/TestBoard.h"

#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/LevelGames.h"
#include "MatchGame/Levels/LevelSimulator.h"
#include "MatchGame/Mechanics/Matching/Match.h"
#include "MatchGame/Mechanics/Matching/Shuffle.h"
#include "MatchGame/Mechanics/Refill/Populate.h"
#include "MatchGame/Mechanics/Turn/FinalizeTiles.h"
#include "MatchGame/Mechanics/Turn/LevelDeltaApplier.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace MatchGame;
using testing::ElementsAre;

namespace {

// The smallest level that can be made. Its own move count of 0 isn't what is played: the moves
// come from activeBoardState, which is why a level made from it starts with 20.
struct OneBoardLevel : AbstractLevelDefinition {
    int32_t MoveCount() const override { return 0; }
    void SetMoveCount(int32_t) override {}
    int32_t GenerateHash() const override { return 0; }
};

struct LevelSimulatorTest : testing::Test {
    LevelSimulatorTest() {
        // Each turn breaks one piece of the bottom row.
        test.AddRule("Take", [](Simulator &simulator, Queue &queue) {
            // Walks to the first cell with something to break. Cells emptied in earlier turns fail
            // and are passed over, so "RBR" goes R, B, R and the goal of two R is met in the third
            // turn.
            for (int x = 0; x < simulator.Board().Size().x; x++) {
                BreakContext context;
                context.targetCubeKey = {x, 0, 0};
                context.propertyCheck = Properties::Key::Breakable;
                if (simulator.TryBreakBlock(context, 0, queue))
                    break;
            }
            queue.Enqueue<PlayAudio>(InSeries, 7, 0u);
            return false;
        });
        // The counter lives in the lambda and goes on across turns: odd calls report a change,
        // even calls report none.
        test.AddRule("Change", [turn = 0](Simulator &, Queue &) mutable { return ++turn % 2 != 0; });
        test.AddGoal('R', 2);
        // Filled in directly, because the tests of this fixture let the LevelSimulator build the
        // boards and don't call test.Start.
        test.level.boardModel.layers = {{"RBR"}};
    }

    void Listen(LevelSimulator &level) {
        level.onAdvanceNextBoard.Add([&] { events.push_back("next board"); });
        level.onCompletedAllGoals.Add([&] { events.push_back("all goals"); });
        level.onResolve.Add([&](bool changed) { events.push_back(changed ? "changed" : "same"); });
    }

    TestBoard test;
    std::vector<std::string> events;
};

TEST_F(LevelSimulatorTest, PlaysOneBoard) {
    OneBoardLevel definition;
    definition.activeBoardState = &test.level;
    LevelSimulator level(definition, {});
    Listen(level);
    EXPECT_EQ(level.BoardIndex(), 0);
    EXPECT_EQ(level.GetCurrentMoveCount(), 20);
    int32_t sound = 0;
    const Connection subscription = level.SubscribeToCommand<PlayAudio>([&](PlayAudio &command) {
        sound = command.index;
        events.push_back("sound");
    });
    Simulator &board = *level.CurrentBoard()->simulator;
    level.Resolve("Test", [&](bool) { events.push_back("done"); }, &board.RecordingQueue());
    EXPECT_EQ(sound, 7);
    // The callback of Resolve comes before onResolve, and recorded commands reach their
    // subscribers after both.
    EXPECT_THAT(events, ElementsAre("done", "changed", "sound"));
    // From here on no sound may appear among the events, although the rule still enqueues one in
    // each turn.
    level.UnsubscribeFromCommand<PlayAudio>(subscription);

    events.clear();
    level.Resolve("Test", {}, &board.RecordingQueue());
    // The third turn breaks the second R. It runs without a queue, and the goal event still has to
    // come, after the one for the turn.
    level.Resolve("Test");
    EXPECT_THAT(events, ElementsAre("changed", "changed", "all goals"));
}

TEST_F(LevelSimulatorTest, GoesOnToTheNextBoard) {
    LevelDefinition definition;
    auto &movesKey = test.Make<BoardDepthId>("Moves");
    definition.prototype.movesBindingKey = &movesKey;
    definition.intGoalPrototypes.emplace_back(9, 0, &movesKey);
    // The first board grants 3 moves and the last none. They are granted on leaving the board, so
    // the 5 set below become 5 + 3 = 8.
    for (int32_t extraMoves : {3, 0}) {
        BoardSimulatorComponent &board = definition.boardSimulatorPrototypes.emplace_back();
        board.boardStateDefinition = &test.level;
        board.extraMoves = extraMoves;
    }
    LevelSimulator level(definition, {});
    Listen(level);
    level.SetCurrentMoveCount(5);
    while (level.BoardIndex() == 0)
        level.Resolve("Test");
    EXPECT_EQ(level.GetCurrentMoveCount(), 8);
    // The level and the simulator of its new board must agree on the moves, or play would go on
    // with a stale number.
    EXPECT_EQ(level.CurrentBoard()->simulator->CurrentMoveCount(), 8);
    EXPECT_EQ(events.back(), "next board");
    // Two boards have the indices 0 and 1, so 2 is refused and not clamped.
    EXPECT_FALSE(level.SelectBoard(2));

    LevelDefinition empty;
    EXPECT_THROW(LevelSimulator(empty, {}).Resolve("Test"), InvalidOperationError);
}

TEST_F(LevelSimulatorTest, KeepsTheNumbersOfAllBoards) {
    LevelDefinition definition;
    auto &movesKey = test.Make<BoardDepthId>("Moves");
    auto &scoreKey = test.Make<BoardDepthId>("Score");
    definition.prototype.movesBindingKey = &movesKey;
    definition.prototype.scoreBindingKey = &scoreKey;
    definition.prototype.scoreMultiplier = 1.25f;
    // Entries with the same key are added up: the moves are 9 + 4 = 13. The score starts at 100.
    for (const auto &[count, key] : {std::pair(9, &movesKey), {100, &scoreKey}, {4, &movesKey}})
        definition.intGoalPrototypes.emplace_back(count, 0, key);
    definition.boardSimulatorPrototypes.resize(3);
    for (BoardSimulatorComponent &board : definition.boardSimulatorPrototypes)
        board.boardStateDefinition = &test.level;
    test.rules.finalizeMechanicDefinition = &test.DefineMechanic<LevelDeltaApplier>("Delta");
    auto tuning = std::make_shared<Tuning::LevelDelta>();
    // The tuning names two of the three boards. Its counts replace the designed 2 and lose their
    // sign, which gives 1 and 3, and the third board keeps its 2.
    tuning->board.emplace(2);
    tuning->board->at(0).objectiveCounts = {{1}};
    tuning->board->at(1).objectiveCounts = {{-3}};
    BoardInit init;
    init.tuningData = {tuning};

    LevelSimulator level(definition, init);
    EXPECT_EQ(level.GetCurrentMoveCount(), 13);
    std::vector<int32_t> goals, scores;
    for (const BoardSimulatorComponent &board : level.Boards())
        goals.push_back(board.goals->TotalGoalCount());
    EXPECT_THAT(goals, ElementsAre(1, 3, 2));

    level.SubscribeToCommand<ValueCommand<int32_t>>([&](ValueCommand<int32_t> &command) {
        EXPECT_EQ(command.bindingKey, &scoreKey);
        scores.push_back(command.value);
    });
    // The queue is fetched anew in each round because the level may have moved on to another
    // board, which has its own.
    for (int i = 0; i < 2; i++)
        level.Resolve("Test", {}, &level.CurrentBoard()->simulator->RecordingQueue());
    EXPECT_EQ(level.BoardIndex(), 1);
    // Rounding happens at each gain and not on the sum: 100 + 13 + 13 = 126, where 25 points added
    // at once would give 125.
    EXPECT_THAT(scores, ElementsAre(113, 126)) << "Each 10 points are 12.5, which count as 13";
    EXPECT_EQ(level.GetCurrentScore(), 126);
}

TEST_F(LevelSimulatorTest, ADeltaSetsTheGoalsAndWeightsThatItNames) {
    BoardSimulatorComponent prototype;
    prototype.boardStateDefinition = &test.level;
    BoardSimulatorComponent board = prototype.Create({});
    // Looks up the factory on each call, so no reference is held across ApplyDelta or the reset.
    // The cast throws if the factory is of another kind.
    const auto weightOf = [&](size_t color) {
        return dynamic_cast<RandomBlockModelFactory &>(*board.simulator->Board().ColorFactory())
            .Entries()[color]
            .weight;
    };
    const int32_t designed[] = {weightOf(0), weightOf(1)};
    // A weight of -1 keeps the designed one, and 4 replaces it. For goals the sign is dropped, so
    // -12 sets 12. The 7 has no goal to go to and is ignored.
    board.ApplyDelta({.colorFactory = {{-1, 4}}, .objectiveCounts = {{-12, 7}}});
    EXPECT_EQ(board.goals->TotalGoalCount(), 12);
    EXPECT_EQ(weightOf(0), designed[0]);
    EXPECT_EQ(weightOf(1), 4);
    // The reset brings back the designed weights, so a delta isn't written into the definition.
    board.simulator->Board().ResetBlockModelFactoryMap();
    EXPECT_EQ(weightOf(1), designed[1]);
}

TEST(LevelComponentsTest, AreMadeFromDefinitions) {
    TestBoard test;
    auto &key = test.Make<BoardDepthId>("Goals");
    auto &goals = test.Make<BlockGoalSetComponentDefinition>("Goals");
    goals.prototype.bindingKey = &key;
    goals.prototype.Goals().emplace_back(nullptr, 5);
    auto &board = test.Make<BoardSimulatorComponentDefinition>("Board");
    board.prototype.extraMoves = 2;
    const Norvex::ComponentSet set({goals.CreateComponent(), board.CreateComponent()});
    // The goal set is found by its binding key, the board by type alone. Both hold what the
    // prototype held, and the board also points back to its definition.
    EXPECT_EQ(set.TryGetComponent<BlockGoalSet>(&key)->TotalGoalCount(), 5);
    EXPECT_EQ(set.TryGetComponent<BoardSimulatorComponent>()->extraMoves, 2);
    EXPECT_EQ(set.TryGetComponent<BoardSimulatorComponent>()->definition, &board);
}

TEST(LevelGamesTest, AreTheSameWithAnyNumberOfThreads) {
    TestBoard test;
    auto &match = test.DefineMechanic<Match>("Match");
    match.prototype.matchShapes = &test.DefineShapes();
    test.AddList("Turn", {&match, &test.DefineMechanic<Populate>("Populate")}).prototype.looping = true;
    // Shares the shapes with Match, so that both agree on what counts as a match.
    test.AddMechanic<Shuffle>("Shuffle").matchShapes = match.prototype.matchShapes;
    test.AddInput<SwapInput>({&match});
    test.rules.finalizeMechanicDefinition = &test.DefineMechanic<FinalizeTiles>("Tiles");
    test.SpawnColors();
    test.AddGoal('R', 15);
    test.level.initialMoveCount = 12;
    const std::vector<std::string> rows = {"RGBYPR", "GBYPRG", "BYRRGB", "YPRGBY", "PRGBYP", "RGBYPR"};
    test.Start(rows);
    // The games are played on boards of their own, made from test.level, and not on
    // test.simulator.
    OneBoardLevel level;
    level.activeBoardState = &test.level;

    const LevelGames games = PlayGames(level, SimplePlayer::Random, 40, 7, 1);
    // The arguments after the player are the number of games, the seed and the number of threads.
    // Comparing the whole text catches any result that depends on which thread played a game, and
    // another seed has to change the hash.
    EXPECT_EQ(games.ToString(), PlayGames(level, SimplePlayer::Random, 40, 7, 3).ToString());
    EXPECT_NE(games.hash, PlayGames(level, SimplePlayer::Random, 40, 8, 3).hash);
    EXPECT_GT(PlayGames(level, SimplePlayer::Greedy, 40, 7).wins, games.wins);
    // Random play must win some games and lose some. With 0 or 40 wins the comparisons above would
    // say little.
    EXPECT_GT(games.wins, 0);
    EXPECT_LT(games.wins, 40);
    EXPECT_GT(games.goalsLeft.at("GoalR"), 0);
}

}

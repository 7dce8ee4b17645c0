/*
 * Tests timers, goals, move counting and two ways to match by hand, by calling each component
 * directly and listening to its events. Timers get ticks of one second and report the seconds
 * left. For goals, breaks go to the goal set and moves to the move counter, whose change event is
 * wired to the loss detector. The line and triangle tests only record which cells are to be
 * broken, so the board stays as drawn from one gesture to the next.
 */
#include "SecondEngine/TestBoard.h"

#include "SecondEngine/Games/BlockGoals.h"
#include "SecondEngine/Games/LineMatch.h"
#include "SecondEngine/Games/Timers.h"
#include "SecondEngine/Games/TriangleMatch.h"

namespace PuzzleGame {

// --- Timers ---

TEST_F(BoardTest, ATimerCarriesItsOvershootIntoTheNextRound) {
    TimerFix64 timer;
    timer.autoRestart = true;
    std::vector<int32_t> heard;
    timer.timerUpdate.Action.Add([&](int32_t seconds) { heard.push_back(seconds); });
    // An expiry goes into the same list as -1, so the order of both events is checked too.
    timer.timerExpired.Action.Add([&] { heard.push_back(-1); });
    timer.Start(3500);
    // After three ticks 0.5 of the 3.5 seconds are left, heard as 0. The fourth overshoots by 0.5,
    // so the next round starts at 3.0 and is heard as 2 and 1. The seventh tick lands exactly on
    // zero, which is an expiry and not an update with 0.
    for (int i = 0; i < 7; ++i)
        timer.Tick({i, 1});
    EXPECT_THAT(heard, testing::ElementsAre(2, 1, 0, -1, 2, 1, -1));
}

TEST_F(BoardTest, ADynamicTimerKeepsPaceWithThePlayer) {
    const struct {
        const char *what;
        int32_t goals, goalsLeft;
        int32_t secondsLeft;
    } cases[]{
        {"far ahead", 4, 0, 13}, {"ahead", 4, 2, 14}, {"all goals are left", 4, 4, 15}, {"without goals", 0, 0, 15}};
    for (const auto &[what, goals, goalsLeft, secondsLeft] : cases) {
        auto &timer = Add<DynamicGoalTimer>();
        Set(timer, "targetTimeMs", 16'000);
        Set(timer, "maxTickSwingMs", 2000);
        int32_t heard = 0;
        timer.timerUpdate.Action.Add([&](int32_t seconds) { heard = seconds; });
        timer.Initialize();
        // The first call gives the goals at the start, the second those still left. The tick takes
        // one second of the 16, plus a share of the 2-second swing for the goals already done: all
        // four done leave 16 - 1 - 2 = 13, half of them 14, none 15. Zero goals at the start count
        // as no lead.
        timer.GoalsUpdated(goals);
        timer.GoalsUpdated(goalsLeft);
        timer.Tick({0, 1});
        EXPECT_EQ(heard, secondsLeft) << what;
    }
}

// --- Goals and moves ---

struct GoalsTest : BoardTest {
    GoalsTest() {
        auto &rocks = Define('o', "Rock", {{"hitPoints", 2}});
        std::vector<Ref<BaseBlockGoalController>> controllers;
        // There are three controllers but only two goals below, so an unused controller mustn't
        // keep the set from completing.
        for (const char *name : {"First", "Second", "Third"})
            controllers.push_back(SceneObject::New(name)->AddComponent<BaseBlockGoalController>());
        for (const Ref<BaseBlockGoalController> &controller : controllers)
            controller->onComplete.Action.Add(Delegate(&goals, &Match3::BlockGoalSet::OnGoalComplete));
        Set(goals, "goalControllers", controllers);
        Set(goals, "requireFullyBrokenBlockDefinitions", std::vector<Ref<BlockDefinition>>{&rocks});
        goals.goalsComplete.Action.Add([this] { ++wins; });
        loss.lossDetected.Action.Add([this] { ++losses; });
        Wire("MoveCount.movesChanged", {"LossDetector.OnMoved"});

        TraitFilter red;
        red.pairs.push_back({&Trait("color"), 0});
        Load({"Ro"});
        // Two red pieces and one rock are to be broken, three in all.
        goals.InitialSetup({{&pastry, red, nullptr, 2}, {&rocks, {}, nullptr, 1}});
        moves.SetMovesRemaining(2);
    }

    Match3::BlockGoalSet &goals = Add<Match3::BlockGoalSet>();
    MoveCount &moves = Add<MoveCount>();
    LossDetector &loss = Add<LossDetector>();
    int wins = 0, losses = 0;
};

TEST_F(GoalsTest, TheLastGoalWins) {
    // OnBreak only reports a break and leaves the block on the board, so the same cell can be
    // reported again.
    goals.OnBreak(At(0, 0));
    goals.OnBreak(At(1, 0));
    EXPECT_EQ(goals.GetGoalsCurrentTotalCount(), 2) << "a rock counts once it has no hit points left";
    At(1, 0).SetTrait(&Trait("hitPoints"), 0);
    goals.OnBreak(At(1, 0));
    EXPECT_EQ(wins, 0);
    // The first of these breaks completes the last goal; the two after it must not win again.
    for (int i = 0; i < 3; ++i)
        goals.OnBreak(At(0, 0));
    EXPECT_EQ(wins, 1);
}

TEST_F(GoalsTest, EachLossIsToldOnceTheBoardRests) {
    // The empty action keeps the board busy, and a loss has to wait for that: it isn't told after
    // 50 ticks, but is after 150.
    simulator.Scheduler().WaitAndInvoke(1, [] {});
    moves.OnMove();
    moves.OnMove();
    // The player had only two moves, but a third was already under way. It isn't subtracted from moves that are added
    // later.
    moves.OnMove();
    Tick(50);
    EXPECT_EQ(losses, 0);
    Tick(100);
    // The second and the third move both leave the player with none, yet only one loss is told.
    EXPECT_EQ(losses, 1);
    // One move is enough to go on, and to lose again.
    moves.AddMoves(1);
    EXPECT_EQ(moves.MovesRemaining(), 1);
    Tick(10);
    moves.OnMove();
    Tick(10);
    EXPECT_EQ(losses, 2);
}

// --- Other ways to match ---

TEST_F(BoardTest, ALineIsDrawnThroughOneColour) {
    auto &line = Add<LineMatch>();
    std::vector<Vector3Int> broken;
    line.tryBreakAt.Action.Add([&](const Vector3Int &cell) { broken.push_back(cell); });
    Load({"RRG", "GRR"});
    // The list is emptied first and counted after a tick, so each result belongs to one gesture.
    const auto drag = [&](const std::vector<DualVector3Int> &steps) {
        broken.clear();
        for (const DualVector3Int &step : steps)
            line.OnDrag(step);
        line.OnDragEnded();
        Tick();
        return broken.size();
    };
    const Vector3Int a{0, 1, 0}, b{1, 1, 0}, c{2, 0, 0}, green{2, 1, 0};
    EXPECT_EQ(drag({{a, b}, {b, c}}), 3u);
    EXPECT_EQ(drag({{a, b}, {b, c}, {c, b}}), 2u) << "a step back";
    // The second step starts on a green cell and not at the end of the line, but c touches b and
    // has the right colour, so it still joins.
    EXPECT_EQ(drag({{a, b}, {green, c}}), 3u) << "the finger was quick";
    EXPECT_EQ(drag({{a, b}, {green, a}}), 2u) << "the finger left the line and came back to it";
    // Another colour doesn't join, and one cell alone isn't a line. The gesture after it shows
    // that nothing is left over from this one.
    EXPECT_EQ(drag({{a, green}}), 0u);
    EXPECT_EQ(drag({{a, b}}), 2u);
}

TEST_F(BoardTest, ATriangleTakesWhatLiesBetweenThreeTaps) {
    auto &triangle = Add<TriangleMatch>();
    pastry.traits.SetValue(&Trait("breakable"), 1);
    int32_t dropped = 0;
    std::vector<Vector3Int> broken;
    triangle.tryBreakAt.Action.Add([&](const Vector3Int &cell) { broken.push_back(cell); });
    triangle.deselected.Action.Add([&](const Vector3Int &) { ++dropped; });
    Load({"RGGR", "GRGG", "GGRG", "RGGR"});
    const auto tap = [&](const std::vector<Vector3Int> &cells) {
        broken.clear();
        for (const Vector3Int &cell : cells)
            triangle.OnTap(cell);
        Tick();
        return broken.size();
    };
    // Only the three corners have to share a colour. The triangle between them holds 4 + 3 + 2 + 1
    // = 10 cells, green ones included.
    EXPECT_EQ(tap({{0, 0, 0}, {3, 0, 0}, {0, 3, 0}}), 10u);
    EXPECT_EQ(tap({{0, 3, 0}, {1, 2, 0}, {3, 0, 0}}), 4u) << "all on one line";
    EXPECT_EQ(dropped, 0);
    EXPECT_EQ(tap({{0, 0, 0}, {1, 0, 0}}), 0u);
    EXPECT_EQ(dropped, 1) << "another colour";
    Set(triangle, "anyIntersection", true);
    // The long edge runs through the corners of (1, 3), (2, 2) and (3, 1), which now count as
    // well: 10 + 3.
    EXPECT_EQ(tap({{0, 0, 0}, {3, 0, 0}, {0, 3, 0}}), 13u) << "its long edge touches three more cells";
}

}

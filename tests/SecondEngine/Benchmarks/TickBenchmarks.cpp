/*
 * Measures what a tick costs at rest and while a board falls in, and what it costs to load a
 * board, to raise an event and to search for a move. Each benchmark builds its board in a block of
 * its own, so that the board is destroyed before ResetProcessState runs. Setup stays outside the
 * timed loop, which repeats only the work in question.
 */
#include "SecondEngine/BoardFromText.h"

#include "Foundation/ProcessState.h"
#include "SecondEngine/Matching/MatchMechanic.h"

#include <benchmark/benchmark.h>

namespace PuzzleGame {

namespace {

const std::vector<std::string> rows(9, "RGBYPORGB");

struct FallingBoard : TestBoard {
    FallingBoard() {
        AddFalling();
        // Must come before Load, which adds the row of spawner cells only if a spawner is set.
        SpawnFrom("RGBYP");
        Load(rows);
        TestBoard::Settle();
    }
};

}

static void QuietTick(benchmark::State &state) {
    {
        FallingBoard board;
        for (auto _ : state)
            board.Tick();
    }
    ResetProcessState();
}
BENCHMARK(QuietTick);

// Lets a whole new board fall in, slowly and fast. When fast, each block reaches the next cell in every tick.
static void BusyTick(benchmark::State &state) {
    {
        FallingBoard board;
        BlockMover::Tween falling;
        falling.startVelocity = int32_t(state.range(0));
        falling.maxVelocity = int32_t(state.range(0));
        board.Set(board.Get<SettleMechanic>(), "falling", falling);
        int64_t ticks = 0;
        for (auto _ : state) {
            state.PauseTiming();
            // The board is emptied while the clock stands still, so the time covers only the
            // refill from the spawners.
            for (const Block &block : board.simulator.Blocks())
                board.simulator.RemoveBlock(block);
            state.ResumeTiming();
            do {
                board.Tick();
                ++ticks;
            } while (board.simulator.IsBusy());
        }
        // An inverted rate is the measured time divided by the count: 200 ticks in 1 ms show as 5
        // µs per tick.
        state.counters["tick"] =
            benchmark::Counter(double(ticks), benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
    }
    ResetProcessState();
}
BENCHMARK(BusyTick)->Arg(10'000)->Arg(100'000);

static void LoadBoard(benchmark::State &state) {
    {
        FallingBoard board;
        // Reuses the state that the constructor drew, so no letters are read here. Each load
        // includes the one tick that Load runs at its end.
        for (auto _ : state)
            board.Load(*board.state);
    }
    ResetProcessState();
}
BENCHMARK(LoadBoard);

// Measures how long an event takes for each of its ten listeners.
static void RaisedEvent(benchmark::State &state) {
    {
        TestBoard board;
        board.Add<SettleMechanic>();
        board.Wire("BoardSimulator.onBlockArrived", std::vector<std::string>(10, "SettleMechanic.TrySettle"));
        board.Load({"R"});
        const Block block = board.At(0, 0);
        auto &settle = board.Get<SettleMechanic>();
        settle.TrySettle(block);
        for (auto _ : state)
            board.simulator.onBlockArrived.Invoke(block);
        state.counters["listener"] = benchmark::Counter(double(state.iterations()) * 10,
                                                        benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
    }
    ResetProcessState();
}
BENCHMARK(RaisedEvent);

// The search for a move takes longest when there is none.
static void NoMoveLeft(benchmark::State &state) {
    {
        TestBoard board;
        auto &match = board.Add<MatchMechanic>();
        auto &shapes = board.Make<MatchShapesDefinition>("Shapes");
        for (const Vector3Int step : {Vector3Int(1, 0, 0), Vector3Int(0, 1, 0)}) {
            auto &line = board.Make<ShapeDefinition>("Line");
            line.shape.rays = {{{}, {}}, {step, {}}, {step * 2, {}}};
            shapes.matchShapes.push_back({&line, nullptr});
        }
        match.SwitchMatchShapes(&shapes);
        std::vector<std::string> noMove(9, std::string(9, ' '));
        for (size_t y = 0; y < 9; ++y) {
            // The colour advances by 1 per column and by 2 per row, so no two of three cells in a
            // line are alike: R, G, B side by side, or R, B, P upwards. A swap brings at most one
            // new piece into a line, so it can't make three.
            for (size_t x = 0; x < 9; ++x)
                noMove[y][x] = TestBoard::Colors[(x + 2 * y) % 5];
        }
        board.Load(noMove);
        for (auto _ : state)
            benchmark::DoNotOptimize(match.MatchMaker().HasValidMove());
    }
    ResetProcessState();
}
BENCHMARK(NoMoveLeft);

}

#include "../TestBoard.h"

#include "MatchGame/Mechanics/Matching/Match.h"
#include "MatchGame/Mechanics/Matching/Shuffle.h"
#include "MatchGame/Mechanics/Refill/Populate.h"
#include "MatchGame/Mechanics/Turn/FinalizeBoard.h"
#include "MatchGame/Mechanics/Turn/TurnMechanics.h"

#include <benchmark/benchmark.h>

using namespace MatchGame;

// Counted in BoardBenchmarks.cpp.
extern thread_local int64_t allocations;

namespace {

// An ordinary 9x9 board of five colours with refill, a special and two blockers, on which nothing matches yet.
struct OrdinaryBoard {
    OrdinaryBoard() {
        BlockDefinition &special = test.DefineSpecial('S', "Special", {{Properties::Key::Matchable, 1}});
        test.DefineBlock('W', "Wall");
        test.DefineBlock('I', "Ice", {{Properties::Key::Breakable, 1}}, 2);
        const auto line = [](int length, bool upright) {
            return TestBoard::ShapeOf(upright ? std::vector<std::string>(length, "x")
                                              : std::vector{std::string(length, 'x')});
        };
        shapes = &test.DefineShapes(
            {line(5, false), line(5, true), line(4, false), line(4, true), line(3, false), line(3, true)});
        for (int i = 0; i < 4; i++)
            shapes->shapes[i].spawnBlockDefinition = &special;

        auto &match = test.DefineMechanic<Match>("Match");
        match.prototype.matchShapes = shapes;
        test.AddList("Turn", {&match, &test.DefineMechanic<Populate>("Populate"),
                              &test.DefineMechanic<IncrementCascades>("Cascades")})
            .prototype.looping = true;
        test.AddMechanic<Shuffle>("Shuffle").matchShapes = shapes;
        test.AddInput<SwapInput>({&match});
        test.SpawnColors();
        test.Start({"RRGYBPPGY", "GYPPGYRRB", "PBRGWBYGP", "YRGSIRBPY", "BGYRBGRYG", "GPBYGIPBR", "RYRPYWGRP",
                    "YGPBRYBGB", "PRYGPGYRB"});
        // Fall and match until all is quiet, and make what is made once for each board.
        test.simulator->Resolve("Start");
        test.Board().ColorFactory();
    }

    TestBoard test;
    MatchShapesDefinition *shapes;
    MatchCombos combos{nullptr};
    MatchMaker matchMaker{0};
};

void HasValidMove(benchmark::State &state) {
    OrdinaryBoard board;
    for (auto _ : state)
        benchmark::DoNotOptimize(board.matchMaker.HasValidMove(board.test.Board(), *board.shapes, board.combos, true));
}
BENCHMARK(HasValidMove);

void FindMoves(benchmark::State &state) {
    OrdinaryBoard board;
    std::vector<MatchMaker::Move> moves;
    for (auto _ : state) {
        moves.clear();
        board.matchMaker.FindMoves(board.test.Board(), *board.shapes, board.combos, moves);
        benchmark::ClobberMemory();
    }
    state.counters["moves"] = static_cast<double>(moves.size());
}
BENCHMARK(FindMoves);

// Nothing to do: the passes of match, refill and shuffle that find that out.
void QuietTurn(benchmark::State &state) {
    OrdinaryBoard board;
    for (auto _ : state)
        board.test.simulator->Resolve("Quiet");
}
BENCHMARK(QuietTurn);

// Tries every legal move on a copy, with all that follows from it.
void LookAhead(benchmark::State &state) {
    OrdinaryBoard board;
    std::vector<MatchMaker::Move> moves;
    board.matchMaker.FindMoves(board.test.Board(), *board.shapes, board.combos, moves);
    Simulator clone;
    auto tryMove = [&](const MatchMaker::Move &move) {
        clone.CopyFrom(*board.test.simulator);
        clone.GetInput<SwapInput>()->SetValue({move[0], move[1]});
        clone.Resolve("Look ahead", &clone.CountingQueue());
    };
    for (const MatchMaker::Move &move : moves)
        tryMove(move);
    const int64_t before = allocations;
    size_t next = 0;
    for (auto _ : state)
        tryMove(moves[next++ % moves.size()]);
    state.counters["allocations"] = static_cast<double>(allocations - before);
}
BENCHMARK(LookAhead);

}

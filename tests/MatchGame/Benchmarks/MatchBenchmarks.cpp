/*
 * Measures the search for moves, a turn in which nothing happens, and look-ahead over the legal
 * moves. Each benchmark builds its own OrdinaryBoard, outside the timed loop, with the matches of
 * the start already played. HasValidMove and FindMoves ask the match maker about that board
 * directly, QuietTurn resolves it in place, and LookAhead plays the found moves on a clone.
 */
#include "../TestBoard.h"

#include "MatchGame/Mechanics/Matching/Match.h"
#include "MatchGame/Mechanics/Matching/Shuffle.h"
#include "MatchGame/Mechanics/Refill/Populate.h"
#include "MatchGame/Mechanics/Turn/FinalizeBoard.h"
#include "MatchGame/Mechanics/Turn/TurnMechanics.h"

#include <benchmark/benchmark.h>

using namespace MatchGame;

// From CountAllocations.h, which BoardBenchmarks.cpp includes.
extern thread_local int64_t allocations;

namespace {

// An ordinary 9x9 board of five colours with refill, a special and two blockers, on which nothing matches yet.
struct OrdinaryBoard {
    OrdinaryBoard() {
        BlockDefinition &special = test.DefineSpecial('S', "Special", {{Properties::Key::Matchable, 1}});
        test.DefineBlock('W', "Wall");
        test.DefineBlock('I', "Ice", {{Properties::Key::Breakable, 1}}, 2);
        // Draws a line as text rows: a length of 3 gives "x", "x", "x" when upright, and the
        // single row "xxx" otherwise.
        const auto line = [](int length, bool upright) {
            return TestBoard::ShapeOf(upright ? std::vector<std::string>(length, "x")
                                              : std::vector{std::string(length, 'x')});
        };
        shapes = &test.DefineShapes(
            {line(5, false), line(5, true), line(4, false), line(4, true), line(3, false), line(3, true)});
        // The first four shapes are the lines of five and four, so the order above matters. Lines
        // of three spawn no special.
        for (int i = 0; i < 4; i++)
            shapes->shapes[i].spawnBlockDefinition = &special;

        auto &match = test.DefineMechanic<Match>("Match");
        match.prototype.matchShapes = shapes;
        // Looping lets refilled blocks match again, until the turn comes to rest.
        test.AddList("Turn", {&match, &test.DefineMechanic<Populate>("Populate"),
                              &test.DefineMechanic<IncrementCascades>("Cascades")})
            .prototype.looping = true;
        test.AddMechanic<Shuffle>("Shuffle").matchShapes = shapes;
        test.AddInput<SwapInput>({&match});
        test.SpawnColors();
        test.Start({"RRGYBPPGY", "GYPPGYRRB", "PBRGWBYGP", "YRGSIRBPY", "BGYRBGRYG", "GPBYGIPBR", "RYRPYWGRP",
                    "YGPBRYBGB", "PRYGPGYRB"});
        // Plays all matches of the start, and fills the caches of the board.
        test.simulator->Resolve("Start");
        test.Board().ColorFactory();
    }

    TestBoard test;
    // Set in the constructor, and used both by the mechanics and by the direct calls to the match
    // maker.
    MatchShapesDefinition *shapes;
    MatchCombos combos{nullptr};
    MatchMaker matchMaker{0};
};

void HasValidMove(benchmark::State &state) {
    OrdinaryBoard board;
    // The result is handed to the benchmark library, or the compiler might drop the call.
    for (auto _ : state)
        benchmark::DoNotOptimize(board.matchMaker.HasValidMove(board.test.Board(), *board.shapes, board.combos, true));
}
BENCHMARK(HasValidMove);

void FindMoves(benchmark::State &state) {
    OrdinaryBoard board;
    std::vector<MatchMaker::Move> moves;
    for (auto _ : state) {
        // Clearing keeps the capacity, so later rounds don't pay for growing the list.
        moves.clear();
        board.matchMaker.FindMoves(board.test.Board(), *board.shapes, board.combos, moves);
        // Makes the compiler treat the written moves as used.
        benchmark::ClobberMemory();
    }
    state.counters["moves"] = static_cast<double>(moves.size());
}
BENCHMARK(FindMoves);

// A turn without any change, in which match, refill and shuffle find nothing to do.
void QuietTurn(benchmark::State &state) {
    OrdinaryBoard board;
    for (auto _ : state)
        board.test.simulator->Resolve("Quiet");
}
BENCHMARK(QuietTurn);

// Plays every legal move on a clone, with all its consequences.
void LookAhead(benchmark::State &state) {
    OrdinaryBoard board;
    std::vector<MatchMaker::Move> moves;
    // The moves are found once, on the source board. They stay valid for each clone, since that is
    // copied from the same board.
    board.matchMaker.FindMoves(board.test.Board(), *board.shapes, board.combos, moves);
    Simulator clone;
    auto tryMove = [&](const MatchMaker::Move &move) {
        // Takes back the move played before, so moves don't build on each other.
        clone.CopyFrom(*board.test.simulator);
        clone.GetInput<SwapInput>()->SetValue({move[0], move[1]});
        clone.Resolve("Look ahead", &clone.CountingQueue());
    };
    // Plays each move once beforehand, as different moves may need buffers of different sizes.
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

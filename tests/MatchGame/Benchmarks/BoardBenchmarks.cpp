/*
 * Measures copying a simulator, resolving it and reading block properties on one shared 9 by 9
 * board. Board() builds that board on first use and hands out the same one afterwards. The clone
 * benchmarks copy it into a simulator of their own, warm that up, and then report how many
 * allocations the timed loop still made. BM_ResolveRecorded plays on the shared board itself, so
 * the board changes as it runs.
 */
#include "../TestBoard.h"

#include <benchmark/benchmark.h>

// Counts allocations. Copying a simulator and resolving the copy may only allocate memory the first time.
#include "../../CountAllocations.h"

using namespace MatchGame;
using Key = Properties::Key;

namespace {

struct ListingState {
    BlockList blocks;
    std::vector<int32_t> counters = {1, 2, 3, 4, 5, 6, 7, 8};
    // Hands the list of block ids to the visitor; the counters hold no blocks and are left out.
    void Visit(KeptBlocks &kept) { kept(blocks); }
};
// A mechanic with a typical amount of state.
class Listing : public MechanicOf<MechanicSettings, ListingState>, public Mechanic::IBreakBlockObserver {
public:
    using MechanicOf::MechanicOf;
    void Initialize() override {
        // Stores ids instead of pointers, as the state is copied along with the simulator. The
        // layout below has six Honey blocks.
        for (const BlockModel *block : Board().GetBlocksWithName(NameId("Honey")))
            state.blocks.push_back(block->Id());
    }
    bool Apply(Queue &) override { return false; }
    // Changes the state on each break, so that a resolved clone differs from its source.
    void OnBreakBlock(BreakContext &, uint32_t, Queue &) override { state.counters[0]++; }
};

// A board of 9 by 9 with two kinds of blockers and thirty mechanics, one of which breaks and refills a few cells.
TestBoard &Board() {
    // Allocated and not deleted, so no destructor runs at exit. The simulator pointer tells
    // whether the board has been built.
    static TestBoard &test = *new TestBoard;
    if (test.simulator)
        return test;
    test.DefineBlock('H', "Honey", {{Key::Breakable, 1}}, 3);
    ModifierDefinition &lock = test.DefineModifier("Lock", 2);
    test.SetProperty(lock, Key::Movable, 0);
    test.AddToLegend('L', test.piece, 2).modifiers.push_back({.modifierDefinition = &lock, .hp = 2});
    // A goal this high keeps the level from being won early on.
    test.AddGoal('R', 1000000);
    test.SpawnColors();
    test.AddRule("Refill", [](Simulator &simulator, Queue &queue) {
        // Breaks the cells (0,8), (1,8) and (2,8) and fills each again at once, so the next
        // Resolve finds a full row and similar work.
        for (int x = 0; x < 3; x++) {
            BreakContext context;
            context.targetCubeKey = {x, 8, 0};
            context.propertyCheck = Key::Breakable;
            simulator.TryBreakBlock(context, 0, queue);
            simulator.TrySpawnBlock(simulator.Board().GetTileModel({x, 8}), 1, 0, 1, nullptr, queue);
        }
        return false;
    });
    for (int i = 0; i < 30; i++)
        test.AddMechanic<Listing>("Listing" + std::to_string(i));
    test.Start({"RGBYPRGBY", "GBYPRGBYP", "BYPRGBYPR", "YLLRGBLLG", "PRGHHHPRG", "RGBHHHRGB", "GBYPRGBYP", "BYPRGBYPR",
                "YPRGBYPRG"});
    test.simulator->Resolve("Warm up");
    return test;
}

void CountAllocations(benchmark::State &state, int64_t before) {
    // This is the total of the whole loop, not a figure per iteration.
    state.counters["allocations"] = static_cast<double>(allocations - before);
}

void BM_Clone(benchmark::State &state) {
    const Simulator &source = *Board().simulator;
    Simulator clone;
    // The first copy allocates the clone's buffers, so it happens before the count starts.
    clone.CopyFrom(source);
    const int64_t before = allocations;
    for (auto _ : state)
        clone.CopyFrom(source);
    CountAllocations(state, before);
}
// Runs with 1, 2, 4 and 8 threads, each with its own clone of the common source. Wall time shows
// whether they slow each other down.
BENCHMARK(BM_Clone)->ThreadRange(1, 8)->UseRealTime();

void BM_CloneAndResolve(benchmark::State &state) {
    const Simulator &source = *Board().simulator;
    Simulator clone;
    // Several rounds let the buffers reach their full size, since resolving may need more room
    // than copying.
    for (int i = 0; i < 10; i++) {
        clone.CopyFrom(source);
        clone.Resolve("Warm up", &clone.CountingQueue());
    }
    const int64_t before = allocations;
    for (auto _ : state) {
        clone.CopyFrom(source);
        clone.Resolve("Look ahead", &clone.CountingQueue());
    }
    CountAllocations(state, before);
}
BENCHMARK(BM_CloneAndResolve)->ThreadRange(1, 8)->UseRealTime();

void BM_ResolveRecorded(benchmark::State &state) {
    Simulator &simulator = *Board().simulator;
    for (auto _ : state) {
        simulator.Resolve("Play", &simulator.RecordingQueue());
        // Without this, the recorded commands would pile up from one iteration to the next.
        simulator.ReleaseCommands();
    }
}
BENCHMARK(BM_ResolveRecorded);

void BM_ReadProperties(benchmark::State &state) {
    BoardModel &board = Board().Board();
    for (auto _ : state) {
        int matchable = 0;
        for (const Vector3Int &key : CubeCells(board.Size())) {
            BlockModel *block = board.GetBlockModel(key);
            // Empty cells give null and count as 0. Breakable is read only for blocks that are
            // matchable.
            matchable += block && board.GetBool(*block, Key::Matchable) && board.GetBool(*block, Key::Breakable);
        }
        benchmark::DoNotOptimize(matchable);
    }
}
BENCHMARK(BM_ReadProperties);

}

/*
 * Measures one costly move: swapping a rainbow with a row breaker on a full board, with all
 * breaks, refills and cascades that follow. RainbowBoard() builds and warms up the shared board
 * once. BM_RainbowCombo copies it into a clone for each round, sets the swap as input and resolves
 * it, so that every round starts from the same position. Besides the time, it reports allocations,
 * breaks and cascades.
 */
#include "../TestBoard.h"

#include "MatchGame/Effects/BreakEffectDefinition.h"
#include "MatchGame/Effects/ColorEffectorDefinition.h"
#include "MatchGame/Effects/MorphEffectDefinition.h"
#include "MatchGame/Effects/ShapeEffectorDefinition.h"
#include "MatchGame/Mechanics/Breaking/BreakNeighbor.h"
#include "MatchGame/Mechanics/Breaking/BreakTrigger.h"
#include "MatchGame/Mechanics/Matching/Match.h"
#include "MatchGame/Mechanics/Refill/Populate.h"
#include "MatchGame/Mechanics/Turn/TurnMechanics.h"

#include <benchmark/benchmark.h>

using namespace MatchGame;
using Key = Properties::Key;

extern thread_local int64_t allocations;

namespace {

// A board of 9 by 9 with refill and two kinds of blockers. A rainbow lies beside a breaker that clears its row.
// Swapping them turns all pieces of that breaker's colour into such breakers, and sets these off.
TestBoard &RainbowBoard() {
    static TestBoard &test = *new TestBoard;
    if (test.simulator)
        return test;
    // The effects are linked from the inside out: Hit breaks one cell, LineEffector applies it to
    // the left and right of its root, and the Line block sets that off when it breaks.
    auto &hit = test.Make<BreakEffectDefinition>("Hit");
    hit.propertyCheck = Key::Breakable;
    auto &line = test.Make<ShapeEffectorDefinition>("LineEffector");
    line.effectDefinition = &hit;
    line.shape.roots = {{.directions = {{1, 0}, {-1, 0}}}};
    BlockDefinition &row = test.DefineSpecial('L', "Line", {{Key::Comboable, 1}});
    row.breakEffector = &line;

    // Turns matchable blocks into Line blocks, whose own breaks are deferred and then run in
    // parallel. RainbowEffector chooses the blocks by colour.
    auto &morph = test.Make<MorphEffectDefinition>("Morph");
    morph.blockDefinitions = {&row};
    morph.filterProperties = {Key::Matchable};
    morph.deferredBreak = true;
    morph.breakInParallel = true;
    auto &rainbowEffector = test.Make<ColorEffectorDefinition>("RainbowEffector");
    rainbowEffector.effectDefinition = &morph;
    BlockDefinition &rainbow = test.DefineSpecial('S', "Rainbow", {{Key::Comboable, 1}});
    auto &combos = test.Make<MatchCombosDefinition>("Combos");
    // Ties the rainbow and the row breaker together. The breaker is passed on as the variant,
    // which gives the effector its colour.
    combos.combos.push_back({.block0 = &rainbow,
                             .block1 = &row,
                             .primaryBlock = &rainbow,
                             .passVariant = &row,
                             .breakEffectorOptions = {&rainbowEffector}});

    BlockDefinition &crate = test.DefineBlock('C', "Crate", {{Key::Breakable, 1}}, 3);
    test.DefineBlock('H', "Honey", {{Key::Breakable, 1}}, 2);
    // Pieces that break also hit their neighbours. Only Crate is listed as affected below, so
    // Honey takes no damage this way.
    test.SetProperty(test.piece, Key::BreakNeighbors, 1);
    test.PropertyOf(Key::InterceptDepth).defaultValue = -1;
    test.AddGoal('R', 1000000);
    test.SpawnColors();

    auto &match = test.DefineMechanic<Match>("Match");
    match.prototype.matchShapes = &test.DefineShapes();
    match.prototype.matchCombos = &combos;
    auto &neighbors = test.DefineMechanic<BreakNeighbor>("Neighbors");
    neighbors.prototype.damage = 1;
    neighbors.prototype.affectedNeighbors.push_back({.blockDefinition = &crate});
    test.AddList("Turn",
                 {&match, &neighbors, &test.DefineMechanic<BreakTrigger>("Trigger"),
                  &test.DefineMechanic<IncrementCascades>("Cascades"), &test.DefineMechanic<Populate>("Populate")})
        .prototype.looping = true;
    test.AddInput<SwapInput>({&match});
    // In the fifth row, S stands at (4,4) and L at (5,4), the two cells that the benchmark swaps.
    // Moving them in the layout means changing the swap, too.
    test.Start({"RGBYPRGBY", "GBYPRGBYP", "BYPRGBYPR", "YCCRGBCCG", "PRGHSLPRG", "RGBHBHRGB", "GBYPRGBYP", "BYPRGBYPR",
                "YPRGBYPRG"});
    // Fills the caches, as on a board that is being played.
    test.simulator->Resolve("Warm up");
    test.Board().GetBlockModelFactory(&test.colors);
    return test;
}

void BM_RainbowCombo(benchmark::State &state) {
    TestBoard &test = RainbowBoard();
    Simulator clone;
    int64_t before = 0;
    int32_t breaks = 0;
    auto look = [&] {
        // Copying undoes the previous round. The input is set after it, as it belongs to the
        // clone.
        clone.CopyFrom(*test.simulator);
        clone.GetInput<SwapInput>()->SetValue({{4, 4}, {5, 4}});
        clone.Resolve("Look ahead", &clone.CountingQueue());
    };
    // Lets the clone's buffers grow before allocations are counted.
    for (int i = 0; i < 5; i++)
        look();
    // Breaks are counted in one extra round, and the handler is removed again, so that it costs no
    // time in the measured loop. The figure is therefore for a single move.
    const Connection connection = clone.onPostBreakBlock.Add([&](BreakContext &, uint32_t, Queue &) { breaks++; });
    look();
    clone.onPostBreakBlock.Remove(connection);
    before = allocations;
    for (auto _ : state)
        look();
    state.counters["allocations"] = static_cast<double>(allocations - before);
    state.counters["breaks"] = breaks;
    // Comes from the last round alone, as each copy starts the clone anew.
    state.counters["cascades"] = clone.CascadesCount();
}
BENCHMARK(BM_RainbowCombo);

}

/*
 * Times a clone, the emptying of a chosen number of cells and their refill by Populate.
 */
#include "../TestBoard.h"

#include "MatchGame/Mechanics/Refill/Populate.h"

#include <benchmark/benchmark.h>

using namespace MatchGame;
using Key = Properties::Key;

namespace {

// Measures how long it takes to clone a board of 9 by 9, break some of its cells and refill it.
void BM_Refill(benchmark::State &state) {
    static TestBoard &test = *new TestBoard;
    // The function runs again for each argument, but the board is built just once.
    if (!test.simulator) {
        test.DefineBlock('W', "Wall", {{Key::Breakable, 1}});
        test.SpawnColors();
        test.AddRule("Break", [](Simulator &simulator, Queue &) {
            BoardModel &board = simulator.Board();
            // Fills rows of five from (2,2) on: i = 7 gives (4,3), and 15 cells make a block up to
            // (6,4). Cells are emptied directly, without the cost of breaking.
            for (int32_t i = 0; i < simulator.GetIntData(Simulator::DataKey::FromUserInput); i++)
                board.SetBlockModel({2 + i % 5, 2 + i / 5, 0}, nullptr);
            return false;
        });
        test.AddMechanic<Populate>("Populate");
        test.Start({"RGBYPRGBY", "GBYPRGBYP", "BYPRGBYPR", "YPRWGBWRG", "PRGBYPRGB", "RGBYPRGBY", "GBYPRGBYP",
                    "BYPRGBYPR", "YPRGBYPRG"});
        test.simulator->Resolve("Warm up");
    }
    // Set on the source, from where each copy carries it to the rule in the clone.
    test.simulator->SetIntData(Simulator::DataKey::FromUserInput, static_cast<int32_t>(state.range(0)));
    Simulator clone;
    for (auto _ : state) {
        clone.CopyFrom(*test.simulator);
        clone.Resolve("Look ahead", &clone.CountingQueue());
    }
}
// With 0 broken cells, it shows the cost of copying and an idle turn, to compare the others with.
BENCHMARK(BM_Refill)->ArgName("broken")->Arg(0)->Arg(3)->Arg(15);

}

/*
 * Sends the events of a made-up level to the progress coordinators and times their handling. The
 * counters subscribe once before the loop, and each iteration then plays the same sequence from
 * loading to unloading.
 */
#include "Game/Benchmarks/RunningGame.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorFactoryComponent.h"
#include "Game/Events/ScoreEvents.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Hostside/Scene/ContentLoader.h"

#include <benchmark/benchmark.h>

namespace Tarrowby {

namespace {

using Norvex::Services;

// Measures how long the live events' counters take for the game events of one level. Nothing else listens to the event
// bus.
void ALevelForCoordinators(benchmark::State &state) {
    const RunningGame running;
    // The new bus must be in place before the counters subscribe. What the running game has
    // subscribed to the former bus doesn't hear the events below.
    Services::Container().BindInstance<Norvex::EventService>(std::make_shared<Norvex::EventService>());
    const auto factory =
        CopyOf(*ContentLoader::Current().Load<ProgressCoordinatorFactoryComponent>("events/shared/coordinators/All"));
    int64_t reports = 0;
    // Each live event subscribes to four counters, so 10 make 40 subscriptions. With 0, only the
    // cost of dispatching remains, for comparison.
    for (int64_t event = 0; event < state.range(0); ++event)
        for (const std::string_view id : {"levelWin", "winStreak", "PieceStrawberry", "rainbowCakePower"})
            factory->SubscribeToScoreUpdates(id, ToText(event), 0, [&](int32_t) { ++reports; });

    const auto events = Services::Event();
    for (auto _ : state) {
        events->Dispatch<MatchGame::LevelLoadComplete>();
        // 30 moves with 30 broken pieces each make 900 updates of the statistics in an iteration.
        for (int move = 0; move < 30; ++move) {
            for (int broken = 0; broken < 30; ++broken)
                events->Dispatch<BoardStatsUpdated>();
            events->Dispatch<MatchGame::BoardEffectorComplete>();
        }
        events->Dispatch<MatchGame::LevelPreWinEvent>();
        events->Dispatch<MatchGame::LevelWinEvent>();
        events->Dispatch<MatchGame::LevelUnloadComplete>();
    }
    // This is the sum over all iterations, so it grows with their number.
    state.counters["reports"] = double(reports);
}
BENCHMARK(ALevelForCoordinators)->Arg(0)->Arg(10)->Unit(benchmark::kMicrosecond);

}

}

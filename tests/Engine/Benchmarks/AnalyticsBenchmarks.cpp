/*
 * Measures what tracking a round costs the main thread when earlier requests have piled up. A
 * local backend answers the analytics requests with status 500, and the client keeps its files in
 * a temporary folder. After sixty rounds have been tracked untimed, each iteration times one more
 * round together with the frame that follows it.
 */
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Foundation/ProcessState.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "GameServices/analytics/Analytics.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/FrameLoop.h"
#include "StandIns/Backend/Backend.h"

#include <benchmark/benchmark.h>

#include <thread>

namespace Norvex {

// Sends a batch of 7 KB, like that of a typical round.
static void TrackRound(gs::analytics::Analytics &analytics) {
    // Four events with 45 + 45 + 50 + 150 = 290 fields in all.
    for (const auto &[id, count] : {std::pair("APP_POPUP_CLICKED", 45), std::pair("LEVEL_UP", 45),
                                    std::pair("ROUND_MOVES", 50), std::pair("ROUND_END", 150)}) {
        // A new dictionary for each event, so that no event carries the fields of the one before.
        const Dictionary fields;
        for (int i = 0; i < count; ++i)
            fields.Set("field" + ToText(i), "value " + ToText(i));
        analytics.TrackEvent(id, fields, true);
    }
    analytics.Flush();
}

// Measures the whole frame that sends a round's events, while the collector refuses all requests and sixty are already
// waiting. Should stay under 4 ms.
static void TrackWithSixtyStoredRequests(benchmark::State &state) {
    // The sleep gives the backend and worker threads real time to get on, while the frame loop is
    // told that 16 ms have passed, however long the sleep took.
    const auto step = [](int frames) {
        for (int frame = 0; frame < frames; ++frame) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            FrameLoop::Current().Step(TimeSpan::FromMilliseconds(16));
        }
    };
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "AnalyticsBenchmark";
    Folders::SetRoot(folder);
    StandIns::Backend backend({});
    backend.Start();
    // The fault has to last: if it were used up by a single request, later ones would get through
    // and the waiting requests would drain away.
    backend.AddFault("process_queue", StandIns::Fault::Status(500), StandIns::Backend::Always);
    Services::Container().BindInstance(std::make_shared<AsyncService>());
    gs::GS::Init({{"gameId", "tarrowby"},
                  {"appId", "1"},
                  {"version", 2},
                  {"platform", "android"},
                  {"appVersion", "1.0"},
                  {"locale", "en-US"},
                  {"store", "android"},
                  {"http", Dictionary{{"url", backend.Address() + "/gs/"}}},
                  {"di", Dictionary{{"gs.store.Store", "Norvex.State.FileStoreV3"},
                                    {"gs.persist.Persistence", "Norvex.State.StorePersistenceV3"},
                                    {"gs.currency.Wallet", "gs.currency.StateWallet"},
                                    {"gs.crm.CustomerRelationshipManager", "gs.crm.NullCustomerRelationshipManager"},
                                    {"gs.log.LogManager", "gs.log.NullLogManager"}}}},
                 [] {});
    // At least 250 ms of real time, so that the work of starting up is not mixed with the rounds
    // below.
    step(50);
    gs::analytics::Analytics &analytics = gs::GS::Api().Analytics();
    for (int i = 0; i < 60; ++i)
        TrackRound(analytics);
    for (auto _ : state) {
        state.PauseTiming();
        // Untimed, at least 100 ms: what the previous round left to other threads shouldn't slow
        // down the next measurement.
        step(20);
        state.ResumeTiming();
        TrackRound(analytics);
        FrameLoop::Current().Step(TimeSpan::FromMilliseconds(16));
    }
    // The process-wide state goes before the folder in which the client keeps its files. The
    // backend is a local and outlives both.
    ResetProcessState();
    std::filesystem::remove_all(folder);
}
// Each iteration tracks one more round that is refused, so a fixed count keeps the load equal from
// run to run.
BENCHMARK(TrackWithSixtyStoredRequests)->Unit(benchmark::kMicrosecond)->Iterations(50);

}

/*
 * Measures the game services client with the saved results of a hundred levels: first its start,
 * then the frame in which it is updated. Both benchmarks use the same descriptor and keep the
 * client's files in a temporary folder that is deleted at the end. The client gets on with its
 * work while frames are stepped, so the benchmarks drive the frame loop themselves.
 */
#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Foundation/ProcessState.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Web/ServerRoot.h"

#include <benchmark/benchmark.h>

#include <thread>

namespace Norvex {

// Describes a client whose first state already holds the levels 1 to count. The values differ by
// level: level 3 has a score of 3 * 79 = 237 and 3 stars, level 4 has 316 and, by the remainder, 0
// stars. The "di" entries choose implementations by name: the store and the persistence are the
// game's own, while customer relations and logging get null versions.
static Dictionary DescriptorWithLevels(int count) {
    const Dictionary levels;
    for (int level = 1; level <= count; ++level)
        levels.Set(ToText(level), Dictionary{{"attempts", 2},
                                             {"lastAttemptAt", 1'741'003'200 + level},
                                             {"firstAttemptAt", 1'741'003'100 + level},
                                             {"failedAttemptsToWin", 1},
                                             {"failedAttemptsSinceWin", 0},
                                             {"score", level * 79},
                                             {"stars", level % 4}});
    return {{"gameId", "tarrowby"},
            {"version", 2},
            {"platform", "android"},
            {"appVersion", "1.0"},
            {"locale", "en-US"},
            {"store", "android"},
            {"http", Dictionary{{"url", ServerRoot::Fill("{server}/gs/")}}},
            {"sm", Dictionary{{"commitOnFlush", true}}},
            {"state0", Dictionary{{"levels", levels}}},
            {"di", Dictionary{{"gs.store.Store", "Norvex.State.FileStoreV3"},
                              {"gs.persist.Persistence", "Norvex.State.StorePersistenceV3"},
                              {"gs.currency.Wallet", "gs.currency.StateWallet"},
                              {"gs.crm.CustomerRelationshipManager", "gs.crm.NullCustomerRelationshipManager"},
                              {"gs.log.LogManager", "gs.log.NullLogManager"}}}};
}

// Measures how long the client takes to be ready, which is what going online adds to the launch. No request is waited
// for.
static void StartOfTheClient(benchmark::State &state) {
    namespace Sdk = Kelvane::CommonSdk;
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "StateBenchmark";
    for (auto _ : state) {
        // The folder, the container and the host service are set up in each iteration, because the
        // reset at its end clears the process state. This setup is part of the measured time.
        Folders::SetRoot(folder);
        Services::Container().BindInstance(std::make_shared<AsyncService>());
        Sdk::HostCommonService::Init(Sdk::CommonSettingsBuilder::Create("tarrowby").LogServiceEnable(true).Build());
        bool isReady = false;
        gs::GS::Init(DescriptorWithLevels(100), [&] { isReady = true; });
        // Init returns before the client is ready, and the callback comes during a later frame or
        // Init itself. The frames follow each other without a pause, so the 16 ms are only what
        // the loop is told and add no waiting to the result. If the callback never came, the loop
        // wouldn't end.
        while (!isReady)
            FrameLoop::Current().Step(TimeSpan::FromMilliseconds(16));
        // Taking everything down again is not part of a launch.
        state.PauseTiming();
        ResetProcessState();
        state.ResumeTiming();
    }
    std::filesystem::remove_all(folder);
}
// Only the first start in a process is comparable to the game's.
BENCHMARK(StartOfTheClient)->Unit(benchmark::kMillisecond)->Iterations(1);

// Measures the whole frame in which the game calls the client's Update, including the making of the texts that are
// stored. Writing them isn't measured: between the frames, the worker thread gets time to finish.
static void UpdateOfAHundredLevels(benchmark::State &state) {
    // Unlike the waiting below, this doesn't sleep, so it can be used inside the measured time.
    const auto step = [] { FrameLoop::Current().Step(TimeSpan::FromMilliseconds(16)); };
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "StateBenchmark";
    Folders::SetRoot(folder);
    Services::Container().BindInstance(std::make_shared<AsyncService>());
    // Nothing waits for the callback here; the first Update comes after three untimed frames.
    gs::GS::Init(DescriptorWithLevels(100), [] {});
    for (auto _ : state) {
        state.PauseTiming();
        // Together at least 15 ms of real time, in which the worker thread can finish what the
        // last Update handed over.
        for (int frame = 0; frame < 3; ++frame) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            step();
        }
        state.ResumeTiming();
        // Called outside the frame loop, so the Update and the frame after it are timed together.
        gs::GS::Api().Update();
        step();
    }
    // The state is reset first, so that the client is gone before its files are deleted.
    ResetProcessState();
    std::filesystem::remove_all(folder);
}
BENCHMARK(UpdateOfAHundredLevels)->Unit(benchmark::kMicrosecond)->Iterations(200);

}

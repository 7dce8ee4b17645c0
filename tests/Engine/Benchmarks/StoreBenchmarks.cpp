/*
 * Measures how long the main thread is busy when about 1 MB of state is set and committed to the
 * file store. Device gives the store a temporary folder to write to. In each iteration the set and
 * the commit are timed, and the writing that follows is not. At the end the size of the file is
 * reported and the folder removed.
 */
#include "Engine/State/FileStoreV3.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Foundation/ProcessState.h"
#include "GameServices/environment/DefaultEnvironment.h"
#include "GameServices/file/NullFileSystem.h"
#include "GameServices/system/NullSystemServices.h"

#include <benchmark/benchmark.h>

#include <filesystem>

namespace Norvex {

namespace {

// One object plays three roles, which is why it is passed to the store three times. The null and
// default bases answer whatever isn't overridden; the overrides let the store write real files.
struct Device : gs::system::NullSystemServices, gs::environment::DefaultEnvironment, gs::file::NullFileSystem {
    bool CanStoreFiles() const override { return true; }
    std::filesystem::path PersistentDataPath() const override { return folder; }
    const Dictionary &StartupInfo() const override { return startupInfo; }
    int64_t SpaceAvailable() const override { return 1 << 30; }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "StoreBenchmark";
    const Dictionary startupInfo;
};

// The results of many levels: about 1 MB as text.
Dictionary LargeState() {
    // Mixes small and large integers, fractions and text, so that no single kind of value decides
    // the time. Level 3, for instance, gets 3 stars, a score of 23,757 and a best of 3.5.
    Dictionary levels;
    for (int level = 0; level < 11'000; ++level)
        levels.Set(ToText(level), Dictionary{{"stars", level % 4},
                                             {"score", int64_t(level) * 7919},
                                             {"best", 0.5 + level},
                                             {"lastPlayed", int64_t(1'700'000'000'000) + level},
                                             {"booster", "rocket"}});
    return {{"levels", levels}};
}

}

// Measures the time of a commit on the main thread, without the wait for the worker thread.
static void CommitOneMegabyte(benchmark::State &state) {
    Services::Container().BindInstance(std::make_shared<AsyncService>());
    Device device;
    {
        // The inner block ends the store's life before the file is measured and the folder
        // deleted.
        FileStoreV3 store(device, device, nullptr, device);
        const Dictionary large = LargeState();
        for (auto _ : state) {
            store.SetValue("state", large);
            store.CommitAsync();
            state.PauseTiming();
            // Done with the clock stopped, so that neither the disk's speed nor a write left over
            // from the previous iteration enters the result.
            store.WriteStoreToDocuments();
            state.ResumeTiming();
        }
    }
    // file_size throws if the file doesn't exist, so a commit that never reached the disk can't
    // pass for a fast one.
    state.counters["bytes"] = double(std::filesystem::file_size(device.folder / "store" / "state.json"));
    std::filesystem::remove_all(device.folder);
    ResetProcessState();
}
BENCHMARK(CommitOneMegabyte)->Unit(benchmark::kMillisecond);

}

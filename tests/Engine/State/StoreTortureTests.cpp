/*
 * A parent process forks a child that keeps changing and committing a store, kills it at a random
 * moment, and opens the same folder with a new store to check what survived. The two processes
 * share counters in mapped memory: the child notes a number before it sets the value, and confirms
 * it after a successful write, so the number found on disk must lie between the two. After the
 * check, both counters are set to the number found, and the next child goes on from there.
 */
#include "Engine/State/FileStoreV3.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Engine/TestClient.h"
#include "Foundation/Preferences.h"
#include "Foundation/Random.h"
#include "GameServices/log/LogManager.h"
#include "Hostside/Frames/FrameLoop.h"

#include <array>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <thread>

// The game commits constantly, while at random times its writes fail and it is killed. After each kill, every entry
// must have a committed value, no older than the last confirmed one. To run this for longer:
//
//     STORE_TORTURE_SECONDS=600 ./test StoreTorture

namespace Norvex {

namespace {

constexpr int keyCount = 6;

// Shared memory in which the killed process leaves its results.
struct Testament {
    struct Entry {
        // Zero stands for an entry that was never set, and a missing value is read back as zero
        // too.
        std::atomic<int32_t> lastSet = 0;
        std::atomic<int32_t> lastConfirmed = 0;
    };
    std::array<Entry, keyCount> entries;
    // The child sets it once its store is open, and the parent takes it back, so that the next
    // child must report anew.
    std::atomic<bool> isPlaying = false;
    std::atomic<int32_t> commits = 0;
    std::atomic<int32_t> failures = 0;
};

std::string KeyOf(int index) { return "entry" + ToText(index); }

// Values have very different sizes, and any damage to them can be detected.
Dictionary ValueOf(int32_t number) {
    // The number seeds the generator, so the expected value can be rebuilt from "n" alone. The
    // exponent is drawn first, which makes short texts as likely as long ones: 0 gives an empty
    // text, 14 one of up to 16383 letters.
    RandomGenerator random(number);
    return {{"n", number},
            {"text", std::string(size_t(random.NextInt(0, 1 << random.NextInt(0, 15))), 'a' + number % 26)}};
}

// Makes all writes beyond the first bytes of a file fail, or succeed again.
void LetWritesFail(bool doFail) {
    rlimit limit{};
    getrlimit(RLIMIT_FSIZE, &limit);
    // Lowering just the soft limit lets the process raise it again to the hard limit without
    // special rights.
    limit.rlim_cur = doFail ? 10 : limit.rlim_max;
    setrlimit(RLIMIT_FSIZE, &limit);
}

[[noreturn]] void PlayUntilKilled(const std::filesystem::path &folder, int seed, Testament &testament) {
    // By default this signal ends a process that writes beyond the limit. When ignored, the write
    // fails with an error instead, which is what the store has to cope with.
    std::signal(SIGXFSZ, SIG_IGN);
    gs::log::LogManager::SetCurrent(std::make_shared<gs::log::NullLogManager>());
    Services::Container().BindInstance(std::make_shared<AsyncService>());
    TestDevice device(folder);
    FileStoreV3 store(device, device, nullptr, device);
    store.OnStorageLow.Add([&](gs::store::Store &) { ++testament.failures; });
    RandomGenerator random(seed);
    const auto happens = [&](int percent) { return random.NextInt(0, 100) < percent; };
    for (testament.isPlaying = true;;) {
        // In a tenth of the rounds the limit is drawn anew, and four of five draws let writes
        // succeed. A phase of failing writes thus lasts 12.5 rounds on average.
        if (happens(10))
            LetWritesFail(happens(20));
        for (int changes = random.NextInt(0, 4); changes > 0; --changes) {
            const int index = random.NextInt(0, keyCount);
            // Counted before the value is set. In the other order, a kill in between could leave a
            // number on disk that is higher than `lastSet`.
            const int32_t number = ++testament.entries[size_t(index)].lastSet;
            store.SetValue(KeyOf(index), ValueOf(number));
            if (Json::Stringify(store.GetValue(KeyOf(index))) != Json::Stringify(ValueOf(number)))
                _exit(1);
        }
        store.Commit();
        ++testament.commits;
        FrameLoop::Current().Step(TimeSpan::FromMilliseconds(16));
        // Of 100 draws, 0 goes to the background, 1 to 19 come to the foreground, and 20 to 22
        // write the store and confirm. A commit alone confirms nothing.
        const int event = random.NextInt(0, 100);
        if (event == 0)
            device.GoToBackground();
        else if (event < 20)
            device.ComeToForeground();
        else if (event < 23 && store.WriteStoreToDocuments())
            for (Testament::Entry &entry : testament.entries)
                entry.lastConfirmed = entry.lastSet.load();
    }
}

}

TEST(StoreTorture, NoDeathAndNoFailedWriteLosesWhatWasConfirmed) {
    const char *wanted = std::getenv("STORE_TORTURE_SECONDS");
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(wanted ? std::atoi(wanted) : 3);
    // Uses a folder in memory if possible, for many more commits.
    const std::filesystem::path memory = "/dev/shm";
    // The name contains the process ID, so the path is built before the first fork and handed to
    // the children.
    const std::filesystem::path folder =
        (std::filesystem::exists(memory) ? memory : std::filesystem::path(testing::TempDir())) /
        TestFolder().filename();
    Preferences::SetCurrentFolder(folder / "settings");
    // The mapping must exist before the fork and be shared, or the child would count in its own
    // copy, which dies with it.
    void *shared = mmap(nullptr, sizeof(Testament), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    Testament &testament = *new (shared) Testament;

    int deaths = 0;
    // Goes on beyond the time until a write has failed, since a run without failures would not
    // test them.
    const auto isOver = [&] { return std::chrono::steady_clock::now() > end && testament.failures > 0; };
    for (; !isOver() && !HasFailure(); ++deaths) {
        const int seed = SharedRandom().NextInt(0, 1 << 30);
        const pid_t victim = fork();
        if (victim == 0)
            PlayUntilKilled(folder, seed, testament);
        // Also stops waiting if the child has ended early. It is then already reaped, `status`
        // below stays 0, and the assertion reports it.
        while (!testament.isPlaying.exchange(false) && waitpid(victim, nullptr, WNOHANG) == 0)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        std::this_thread::sleep_for(std::chrono::microseconds(SharedRandom().NextInt(0, 200'000)));
        kill(victim, SIGKILL);
        int status = 0;
        waitpid(victim, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) << "it ended by itself: " << status;

        TestDevice device(folder);
        FileStoreV3 store(device, device, nullptr, device);
        for (int i = 0; i < keyCount; ++i) {
            Testament::Entry &entry = testament.entries[size_t(i)];
            const Value value = store.GetValue(KeyOf(i));
            const int32_t number = value.IsNull() ? 0 : int32_t(value.AsDictionary()["n"].Get<int64_t>());
            EXPECT_GE(number, entry.lastConfirmed);
            EXPECT_LE(number, entry.lastSet);
            EXPECT_TRUE(number == 0 || Json::Stringify(value) == Json::Stringify(ValueOf(number)));
            // The newer values are lost, and must not come back later.
            entry.lastSet = entry.lastConfirmed = number;
        }
    }
    std::printf("%d commits, %d deaths, %d failed writes\n", testament.commits.load(), deaths,
                testament.failures.load());
    munmap(shared, sizeof(Testament));
    RemoveTestFolder(folder);
}

}

#include "Foundation/ProcessState.h"
#include "Foundation/Random.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <memory>

namespace {

// Makes testing::TempDir() a folder of this run alone, so that the same tests may run several times at once. The
// program's caches go there, too.
class OwnTempDir {
public:
    OwnTempDir() {
        if (!mkdtemp(folder.data()))
            return;
        setenv("TEST_TMPDIR", (folder + "/").c_str(), true);
        setenv("XDG_CACHE_HOME", (folder + "/cache").c_str(), true);
    }
    ~OwnTempDir() {
        std::error_code ignored;
        std::filesystem::remove_all(folder, ignored);
    }

private:
    std::string folder = testing::TempDir() + "tarrowby-tests-XXXXXX";
};

// Gives every test fresh process-wide state, and the same random numbers in each run, so that failures can be repeated.
// --gtest_random_seed=N tries other numbers.
class ProcessStateReset : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo &) override { SharedRandom().Seed(GTEST_FLAG_GET(random_seed)); }
    void OnTestEnd(const testing::TestInfo &) override { ResetProcessState(); }
};

}

// The address sanitizer keeps the last 64 MB of freed memory unused, to reveal late accesses. With the usual 256 MB the
// tests take a quarter longer; returning memory to the system would cost another tenth. Stack traces of allocations
// have twelve calls.
extern "C" const char *__asan_default_options() {
    return "quarantine_size_mb=64:allocator_release_to_os_interval_ms=-1:malloc_context_size=12";
}

int main(int count, char **arguments) {
    testing::InitGoogleMock(&count, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(std::make_unique<ProcessStateReset>().release());
    const OwnTempDir ownTempDir;
    return RUN_ALL_TESTS();
}

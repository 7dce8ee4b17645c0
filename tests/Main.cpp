#include "Foundation/ProcessState.h"
#include "Foundation/Random.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <memory>

namespace {

// Makes testing::TempDir() a folder of this run alone, so that the same tests may run several times at once. What the
// program caches goes there too.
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

// Lets every test start with process-wide state of its own, and with the same random numbers in each run, or what fails
// once might not fail again. --gtest_random_seed=N tries others.
class ProcessStateReset : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo &) override { SharedRandom().Seed(GTEST_FLAG_GET(random_seed)); }
    void OnTestEnd(const testing::TestInfo &) override { ResetProcessState(); }
};

}

// What the address sanitizer asks for. To catch late accesses, freed memory stays out of use until that much more has
// been freed; with the usual 256 MB the tests take a fourth longer. Giving memory back to the system takes a tenth.
// Twelve calls tell where memory came from.
extern "C" const char *__asan_default_options() {
    return "quarantine_size_mb=64:allocator_release_to_os_interval_ms=-1:malloc_context_size=12";
}

int main(int count, char **arguments) {
    testing::InitGoogleMock(&count, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(std::make_unique<ProcessStateReset>().release());
    const OwnTempDir ownTempDir;
    return RUN_ALL_TESTS();
}

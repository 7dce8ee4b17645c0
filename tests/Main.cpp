#include "Foundation/ProcessState.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <memory>

namespace {

// Makes testing::TempDir() a folder of this run alone, so that the same tests may run several times at once.
class OwnTempDir {
public:
    OwnTempDir() {
        if (mkdtemp(folder.data()))
            setenv("TEST_TMPDIR", (folder + "/").c_str(), true);
    }
    ~OwnTempDir() {
        std::error_code ignored;
        std::filesystem::remove_all(folder, ignored);
    }

private:
    std::string folder = testing::TempDir() + "tarrowby-tests-XXXXXX";
};

// Lets every test start with process-wide state of its own.
class ProcessStateReset : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo &) override { Foundation::ResetProcessState(); }
};

}

int main(int count, char **arguments) {
    testing::InitGoogleMock(&count, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(std::make_unique<ProcessStateReset>().release());
    const OwnTempDir ownTempDir;
    return RUN_ALL_TESTS();
}

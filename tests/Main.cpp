#include "Foundation/ProcessState.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <memory>

namespace {

// Lets every test start with process-wide state of its own.
class ProcessStateReset : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo &) override { Foundation::ResetProcessState(); }
};

}

int main(int count, char **arguments) {
    testing::InitGoogleMock(&count, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(std::make_unique<ProcessStateReset>().release());
    return RUN_ALL_TESTS();
}

#pragma once

#include "Foundation/ProcessState.h"
#include "Foundation/Time.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/Stage.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

// For tests of anything in scenes: an empty stage, and a frame loop and a clock that Step() advances. Unexpected errors
// on the console fail the test.
class StageTest : public testing::Test {
protected:
    StageTest() { Console::AddHandler(Delegate(&reports, &Reports::Add)); }
    ~StageTest() override {
        ResetProcessState();
        EXPECT_THAT(reports.errors, testing::IsEmpty()) << "Take expected errors with TakeErrors()";
    }

    // Frames take 1/60 second by default.
    void Step(int frames = 1, TimeSpan length = TimeSpan::FromTicks(166'667)) {
        for (int i = 0; i < frames; ++i) {
            clock.Advance(length);
            FrameLoop::Current().Step(length);
        }
    }
    void StepSeconds(double seconds) { Step(1, TimeSpan::FromSeconds(seconds)); }

    std::vector<std::string> TakeErrors() { return std::exchange(reports.errors, {}); }

    ManualClock clock;

private:
    struct Reports : Target {
        void Add(const ConsoleEntry &entry) {
            if (entry.kind != ConsoleKind::Log && entry.kind != ConsoleKind::Warning)
                errors.push_back(entry.text);
        }
        std::vector<std::string> errors;
    };
    Reports reports;
};

/*
 * Drives a profile by hand and then the profiler as a whole, and compares the files they leave
 * behind. File names and durations follow the fixture's clock, which starts at noon on 2024-01-01,
 * so the expected texts can be written out in full.
 */
#include "Engine/Utilities/TimeProfiler.h"

#include "Engine/EngineFixture.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Window/Input.h"

#include <fstream>

using testing::ElementsAre;
using testing::HasSubstr;

namespace Norvex {

TEST_F(EngineTest, AProfileWritesATraceAndAReport) {
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "profile";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    {
        // The report is written as the profile goes out of scope, so the files are read after this
        // block. By then the clock has moved 1.5 s, hence the 01 at the end of the report's name.
        TimeProfile profile(folder);
        profile.EndSample();
        profile.BeginSample("outer");
        profile.BeginSample("inner");
        profile.BeginMultiFrameSample("load");
        clock.Advance(TimeSpan::FromSeconds(1.5));
        profile.EndSample();
        // Ends outer. The inner sample was ended without the flag and is missing from the report.
        profile.EndSample(true);
        profile.EndMultiFrameSample("load");
        profile.EndMultiFrameSample("save");
        profile.WriteSample("a \"name\"", 1.5, 2);
        profile.WriteSample("b", 4, 1);
        // Counted in microseconds, 999 lies just below 1 ms, so the third written sample is
        // dropped and the trace keeps two events.
        profile.ThreshHoldInMs = 1;
        profile.WriteSample("too short", 5, 999);
    }
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("EndSample called without"), HasSubstr("EndMultiFrameSample")));

    const auto read = [&](const char *extension) {
        std::ifstream file(folder / ("TimeProfiler-2024-01-01_12-00-01." + std::string(extension)));
        return std::string(std::istreambuf_iterator(file), {});
    };
    // The trace is named after the start time, the report after the end time.
    std::ifstream trace(folder / "TimeProfiler-2024-01-01_12-00-00.json");
    const Value events = Json::Parse(std::string(std::istreambuf_iterator(trace), {})).AsDictionary()["traceEvents"];
    ASSERT_EQ(events.AsList().Count(), 2);
    EXPECT_EQ(events.AsList()[0].AsDictionary()["name"], Value("a \"name\""));
    EXPECT_EQ(read("txt"), "-------- Single-frame Records --------\n[1,500ms] outer\n\n"
                           "-------- Multi-frame Records --------\n[1500.00ms] load\n");
    std::filesystem::remove_all(folder);
}

TEST_F(EngineTest, ShiftAndLEndTheProfilersRun) {
    ASSERT_TRUE(TimeProfiler::isEnabled) << "The tests are built with the profiler's switch";
    Folders::SetRoot(testing::TempDir() + "Profiler");
    TimeProfiler::Constructor();
    TimeProfiler::OnAppInitialized();
    TimeProfiler::AddTimeSinceStartupSample();
    // Both keys must be down before the step that looks for the combination.
    Input::PostKey(KeyCode::LeftShift, true);
    Input::PostKey(KeyCode('l'), true);
    Step();
    EXPECT_EQ(SceneObject::Find("TimeProfilerComponent"), nullptr);
    // The startup sample bears the name of the function that took it, here the test's own body.
    EXPECT_THAT(ReadFile(Folders::PersistentData() / "TimeProfiler-2024-01-01_12-00-00.txt"),
                testing::ContainsRegex(R"(tex memory\] -+.\[0.00, [0-9.]+, 0\] EngineTest.*_Test.TestBody)"));
}

}

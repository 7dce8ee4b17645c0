/*
 * Moves a clock by hand to check which frames the metrics summary reports, what is attached to
 * them and when collection ends. The substitute system raises the update, background and
 * foreground events, and the substitute companion raises the timeout, so nothing depends on real
 * time. Reading the summary also empties the history, so each expectation covers just the frames
 * since the previous one.
 */
#include "Foundation/Json.h"
#include "GameServices/companion/Companion.h"
#include "GameServices/environment/DefaultEnvironment.h"
#include "GameServices/metrics/DefaultMetricsService.h"
#include "GameServices/metrics/HostsideProfiler.h"
#include "GameServices/system/NullSystemServices.h"
#include "Hostside/Drawing/Texture.h"

namespace gs::metrics {
namespace {

struct SteppedSystem : system::NullSystemServices {
    int64_t EpochMilliseconds() const override { return now; }
    void Frame(int64_t milliseconds) {
        now += milliseconds;
        Raise(OnUpdate);
    }
    void Pause(bool isPaused) { Raise(isPaused ? OnBackground : OnForeground); }
    int64_t now = 0;
};
struct SilentCompanion : companion::CompanionTimeoutService {
    void CancelTimeout() override {}
    void Elapse() { RaiseTimeout(); }
};

TEST(MetricsTest, KeepTheLastFramesWithWhatIsSetOnThem) {
    SteppedSystem sys;
    SilentCompanion companion;
    environment::DefaultEnvironment env;
    env.Init({{"metrics", Dictionary{{"maxHistorySize", 3}}}});
    sys.now = 1000;
    const auto metrics = di::MakeService<DefaultMetricsService>(sys, env, companion);
    const auto frames = [&] {
        std::string text;
        for (const Value &entry : metrics->Summary())
            text += Json::Stringify(entry.AsDictionary()["frame"]);
        return text;
    };
    EXPECT_FALSE(metrics->Running());
    metrics->Start();
    // Set before the first frame, so it belongs to none and is missing from the summary below.
    metrics->Gauge("early", 1);
    // The clock goes from 1000 to 1016, so the frame takes 16 ms, and 1000 / 16 = 62.5 is reported
    // as 62.
    sys.Frame(16);
    metrics->Gauge("level", 7);
    metrics->Counter("taps", 1);
    metrics->Counter("taps", 2);
    EXPECT_EQ(Json::Stringify(metrics->Summary()),
              R"([{"frame":1,"memory":0.0,"frameTime":16.0,"fps":62.0,"level":7,"taps":3.0}])");

    // Frames 2 to 6 arrive, but a history of 3 keeps 4, 5 and 6.
    for (int i = 0; i < 5; ++i)
        sys.Frame(10);
    EXPECT_EQ(frames(), "456");
    EXPECT_EQ(frames(), "");
    sys.Frame(10);
    sys.Pause(true);
    sys.Frame(10);
    EXPECT_EQ(frames(), "7");
    sys.Pause(false);
    sys.Frame(10);
    // The timeout stops the service and leaves no frames, not even the one just run after the
    // pause.
    companion.Elapse();
    EXPECT_EQ(frames(), "");
    EXPECT_FALSE(metrics->Running());

    EXPECT_EQ(metrics->EndBenchmark("load"), -1);
    metrics->StartBenchmark("load");
    sys.now += 50;
    // Starting again replaces the first start, so the result is 20, not 70.
    metrics->StartBenchmark("load");
    sys.now += 20;
    EXPECT_EQ(metrics->EndBenchmark("load"), 20);
    EXPECT_EQ(metrics->EndBenchmark("load"), -1);
}

TEST(MetricsTest, TexturesWeighAsMuchAsTheirPixels) {
    // 10 * 20 pixels at 4 bytes each.
    EXPECT_EQ(HostsideProfiler().GetRuntimeMemorySize(*Texture2D::Create(10, 20)), 800);
}

}
}

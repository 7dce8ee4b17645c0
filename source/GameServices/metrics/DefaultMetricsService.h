#pragma once

#include "GameServices/di/Service.h"
#include "GameServices/log/Logger.h"
#include "GameServices/metrics/MetricsService.h"
#include "GameServices/util/RingBuffer.h"

#include <map>

namespace gs::companion {
class CompanionTimeoutService;
}
namespace gs::environment {
class Environment;
}
namespace gs::system {
class SystemServices;
}

namespace gs::metrics {

// Measures how long named tasks take.
class MetricsUtils {
public:
    explicit MetricsUtils(system::SystemServices &system) : system(system) {}

    // Starting again replaces the earlier start.
    void StartBenchmark(std::string_view name);
    int64_t EndBenchmark(std::string_view name);

private:
    system::SystemServices &system;
    std::map<std::string, int64_t, std::less<>> outstandingBenchmarks;
};

// Keeps records of the latest frames, as many as "metrics.maxHistorySize" of the descriptor says:
//
//     {"frame": 7, "memory": 212, "frameTime": 16, "fps": 63}
//
// It starts when the app returns to the foreground or a companion, a developer's tool, connects. It stops in the
// background, when the companion disconnects, or if none connects in time.
class DefaultMetricsService final : public di::Service, public MetricsService {
public:
    static constexpr int32_t DEFAULT_MAX_HISTORY_SIZE = 1000;

    DefaultMetricsService(system::SystemServices &system, const environment::Environment &env,
                          companion::CompanionTimeoutService &companionTimeout);
    static void Describe(TypeDescription<DefaultMetricsService> type);
    void OnConstructed() override;

    void Gauge(std::string_view name, const Value &value) override;
    void Counter(std::string_view name, float increment) override;
    void Start() override;
    void Stop() override;
    void Clear() override { history.Reset(); }
    List Summary() override;
    void StartBenchmark(std::string_view name) override { metricsUtils.StartBenchmark(name); }
    int64_t EndBenchmark(std::string_view name) override { return metricsUtils.EndBenchmark(name); }

    bool Running() const { return running; }

    // A record with all its keys at 0.
    static Dictionary createHistoryObject();
    // Copies a record without its gauges and counters.
    static Dictionary copyHistoryObject(const Dictionary &entry);

private:
    void OnActivate() { Start(); }
    void OnDeactivate() { Stop(); }
    void OnTimeout();
    void OnEnterFrame();
    double UsedMemory() const;

    const log::DefaultLogger logger = LoggerFactory::GetLogger("gs.metrics.DefaultMetricsService");
    system::SystemServices &system;
    companion::CompanionTimeoutService &companionTimeout;
    const int32_t maxHistorySize;
    util::RingBuffer history;
    int64_t lastTimestamp = 0;
    bool running = false;
    int32_t frameId = 0;
    MetricsUtils metricsUtils;
};

}

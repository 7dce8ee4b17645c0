#pragma once

#include "Foundation/Types.h"

namespace gs::metrics {

// Records how the game runs, frame by frame, for developers.
class MetricsService {
public:
    virtual ~MetricsService() = default;

    // Gauge and Counter write into the record of the current frame.
    virtual void Gauge(std::string_view name, const Value &value) = 0;
    virtual void Counter(std::string_view name, float increment) = 0;

    virtual void Start() = 0;
    virtual void Stop() = 0;
    virtual void Clear() = 0;
    // The records since the last summary, oldest first.
    virtual List Summary() = 0;

    virtual void StartBenchmark(std::string_view name) = 0;
    // Returns the milliseconds since StartBenchmark, or -1 if that was not called.
    virtual int64_t EndBenchmark(std::string_view name) = 0;
};

class NullMetricsService : public MetricsService {
public:
    static void Describe(TypeDescription<NullMetricsService> type);

    void Gauge(std::string_view, const Value &) override {}
    void Counter(std::string_view, float) override {}
    void Start() override {}
    void Stop() override {}
    void Clear() override {}
    List Summary() override { return {}; }
    void StartBenchmark(std::string_view) override {}
    int64_t EndBenchmark(std::string_view) override { return -1; }
};

}

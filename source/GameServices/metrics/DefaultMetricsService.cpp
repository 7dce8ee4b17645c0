/*
 * Records time, memory and frame rate of each frame in a ring buffer while running, and times
 * named tasks independently of that. OnConstructed only subscribes to the timeout, foreground and
 * background events, while Start and Stop add and remove the frame handler. Gauge and Counter
 * write into the latest frame's record, and Summary hands out copies and empties the buffer.
 */
#include "GameServices/metrics/DefaultMetricsService.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/companion/Companion.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/metrics/Profiler.h"
#include "GameServices/system/SystemServices.h"

#include <cmath>

namespace gs::metrics {

void MetricsUtils::StartBenchmark(std::string_view name) {
    outstandingBenchmarks.insert_or_assign(std::string(name), system.EpochMilliseconds());
}

// Gives milliseconds, or -1 if the name was not started. Ending removes the start, so a second end
// without a new start also gives -1.
int64_t MetricsUtils::EndBenchmark(std::string_view name) {
    const auto started = outstandingBenchmarks.find(name);
    if (started == outstandingBenchmarks.end())
        return -1;
    const int64_t duration = system.EpochMilliseconds() - started->second;
    outstandingBenchmarks.erase(started);
    return duration;
}

// The buffer takes its size from maxHistorySize, which must therefore stay declared before history
// in the class.
DefaultMetricsService::DefaultMetricsService(system::SystemServices &system, const environment::Environment &env,
                                             companion::CompanionTimeoutService &companionTimeout)
    : system(system), companionTimeout(companionTimeout),
      maxHistorySize(
          data::Data::Opt<int32_t>(env.StartupInfo(), "metrics.maxHistorySize", int32_t(DEFAULT_MAX_HISTORY_SIZE))),
      history(maxHistorySize), metricsUtils(system) {}

void DefaultMetricsService::OnConstructed() {
    lastTimestamp = system.EpochMilliseconds();
    companionTimeout.OnTimeout.Add(Delegate(this, &DefaultMetricsService::OnTimeout));
    system.OnForeground.Add(Delegate(this, &DefaultMetricsService::OnActivate));
    system.OnBackground.Add(Delegate(this, &DefaultMetricsService::OnDeactivate));
}

void DefaultMetricsService::Start() {
    // The exchange keeps a repeated Start from adding the handler twice, which would record each
    // frame twice.
    if (!std::exchange(running, true))
        system.OnUpdate.Add(Delegate(this, &DefaultMetricsService::OnEnterFrame));
}

void DefaultMetricsService::Stop() {
    system.OnUpdate.Remove(Delegate(this, &DefaultMetricsService::OnEnterFrame));
    running = false;
}

// Stop alone keeps the records for a later Summary. After a timeout they are dropped as well.
void DefaultMetricsService::OnTimeout() {
    Stop();
    Clear();
}

double DefaultMetricsService::UsedMemory() const {
    try {
        return double(system.Profiler().GetManagedUsedSize());
    } catch (...) {
        logger.Warn("Profiler.GetManagedUsedSize failed", std::current_exception());
        // A failed measurement counts as 0, so the frame is still recorded.
        return 0;
    }
}

void DefaultMetricsService::OnEnterFrame() {
    const int64_t now = system.EpochMilliseconds();
    ++frameId;
    if (running) {
        // Reuses the oldest record. It keeps the gauges and counters that were set on it.
        const Dictionary oldest = history.GetCurrentElement();
        const Dictionary entry = oldest ? oldest : createHistoryObject();
        const auto frameTime = double(now - lastTimestamp);
        entry.Set("frame", frameId);
        entry.Set("memory", UsedMemory());
        entry.Set("frameTime", frameTime);
        // 20 ms gives 50 and 17 ms gives 59. Halves go to the even neighbour in the default
        // rounding mode, so 16 ms, or 62.5, gives 62. Two frames within the same millisecond give
        // 0 instead of a division by zero.
        entry.Set("fps", frameTime > 0 ? std::nearbyint(1000 / frameTime) : 0.0);
        // From here until the next frame, Gauge and Counter write to this record.
        history.Push(entry);
    }
    lastTimestamp = now;
}

// Replaces an earlier value of the same name in this frame. Values set while stopped or before the
// first frame are dropped.
void DefaultMetricsService::Gauge(std::string_view name, const Value &value) {
    if (running && history.Count() > 0)
        history.GetLastElement().Set(name, value);
}

void DefaultMetricsService::Counter(std::string_view name, float increment) {
    if (!running || history.Count() == 0)
        return;
    const Dictionary &entry = history.GetLastElement();
    // A missing or unreadable value counts as 0. Increments of 2 and 1.5 on a new record add up to
    // 3.5.
    entry.Set(name, Lenient<float>(entry, name).value_or(0) + increment);
}

List DefaultMetricsService::Summary() {
    const List records;
    // Returns copies, as the records are reused while the caller may still read them.
    for (const Dictionary &entry : history.Elements())
        records.Add(data::Data::Clone(entry));
    // Must come after the copying, as it empties the buffer.
    Clear();
    return records;
}

Dictionary DefaultMetricsService::createHistoryObject() {
    return {{"frame", 0}, {"memory", 0.0}, {"frameTime", 0.0}, {"fps", 0.0}};
}

Dictionary DefaultMetricsService::copyHistoryObject(const Dictionary &entry) {
    const Dictionary copy = createHistoryObject();
    // The keys come from the new record, so gauges and counters are never looked at, and a key
    // added to createHistoryObject is copied too.
    for (const auto &[key, value] : copy)
        value = entry[key];
    return copy;
}

void DefaultMetricsService::Describe(TypeDescription<DefaultMetricsService> type) {
    type.Constructor<system::SystemServices &, const environment::Environment &,
                     companion::CompanionTimeoutService &>();
}
DESCRIBED_TYPE(DefaultMetricsService, "gs.metrics.DefaultMetricsService")

}

#pragma once

#include "Engine/Services/Logging/MethodBaseExt.h"
#include "Foundation/Time.h"
#include "Hostside/Scene/Component.h"

#include <filesystem>
#include <fstream>
#include <map>
#include <source_location>
#include <string>
#include <string_view>
#include <vector>

namespace Norvex {

// Measures the time since its creation.
class Stopwatch {
public:
    TimeSpan Elapsed() const { return Clock::Current().Monotonic() - start; }
    double ElapsedMicroseconds() const { return double(Elapsed().Ticks() / ticksPerMicrosecond); }
    // When the measurement began, by the monotonic clock.
    double StartTimeMicroseconds() const { return double(start.Ticks() / ticksPerMicrosecond); }

private:
    static constexpr int64_t ticksPerMicrosecond = TimeSpan::TicksPerMillisecond / 1000;

    TimeSpan start = Clock::Current().Monotonic();
};

// Measures execution times during one run: nested samples within a frame, samples over several frames, and times since
// the start. Traces are written at once to a JSON file for a trace viewer, everything else to a text report at the end.
class TimeProfile {
public:
    explicit TimeProfile(std::filesystem::path folder);
    // Writes the report.
    ~TimeProfile();

    void BeginSample(std::string_view name);
    void EndSample(bool includeInSingleFrameRecords = false);
    void BeginMultiFrameSample(const std::string &name);
    // May be called again, for the time since the same BeginMultiFrameSample.
    void EndMultiFrameSample(const std::string &name);
    void AddTimeSinceStartupSample(std::string_view name);
    // Start and duration are in microseconds.
    void WriteSample(std::string_view name, double start, double duration);

    // Shorter samples are not written to the trace.
    int64_t ThreshHoldInMs = 0;

private:
    struct Record {
        std::string name;
        Stopwatch stopwatch;
    };
    struct MultiFrameRecord {
        Stopwatch stopwatch;
        double milliseconds = 0;
    };

    std::filesystem::path FileName(std::string_view extension) const;

    const std::filesystem::path folder;
    std::ofstream trace;
    bool hasTraced = false;
    std::vector<Record> profileStack;
    std::vector<std::string> singleFrameRecords;
    std::map<std::string, MultiFrameRecord> multiFrameRecords;
    std::vector<std::string> timeSinceStartupRecords;
};

// The profiler of this process. A developer adds a call of Constructor to begin a run, which ends with Shift+L or with
// the process. Its files are written to the data folder. Outside a run the functions do nothing, and without the switch
// ENABLE_TIME_PROFILER they are compiled away.
class TimeProfiler {
    using Here = std::source_location;

public:
#ifdef ENABLE_TIME_PROFILER
    static constexpr bool isEnabled = true;
#else
    static constexpr bool isEnabled = false;
#endif

    // Begins a run, and ends any previous one.
    static void Constructor() {
        if constexpr (isEnabled)
            Start();
    }
    // From now on, Shift+L ends the profiler's run.
    static void OnAppInitialized() {
        if (Current())
            AddComponent();
    }
    static void FlushToFile() {
        if (Current())
            End();
    }

    static void SetThreshHoldInMs(int64_t milliseconds) {
        if (TimeProfile *profile = Current())
            profile->ThreshHoldInMs = milliseconds;
    }
    // If the name is null, the calling function's name is used. Without an argument, the name is empty.
    static void BeginSample(const char *name = "", Here here = Here::current()) {
        if (TimeProfile *profile = Current())
            profile->BeginSample(name ? name : MethodBaseExt::CleanName(here));
    }
    static void EndSample(bool includeInSingleFrameRecords = false) {
        if (TimeProfile *profile = Current())
            profile->EndSample(includeInSingleFrameRecords);
    }
    static void BeginMultiFrameSample(std::string_view name) {
        if (TimeProfile *profile = Current())
            profile->BeginMultiFrameSample(std::string(name));
    }
    static void EndMultiFrameSample(std::string_view name) {
        if (TimeProfile *profile = Current())
            profile->EndMultiFrameSample(std::string(name));
    }
    // Without a name, the names of the calling class and function are used.
    static void AddTimeSinceStartupSample(std::string_view name = {}, Here here = Here::current()) {
        if (TimeProfile *profile = Current())
            profile->AddTimeSinceStartupSample(name.empty() ? MethodBaseExt::CleanFullName(here) : std::string(name));
    }
    static void WriteSample(std::string_view name, double start, double duration) {
        if (TimeProfile *profile = Current())
            profile->WriteSample(name, start, duration);
    }

private:
    static TimeProfile *Current() { return isEnabled ? Running() : nullptr; }
    static TimeProfile *Running();
    static void Start();
    static void AddComponent();
    static void End();
};

// Ends the profiler's run when Shift+L is pressed.
class TimeProfileComponent final : public Component {
    void OnUpdate() override;
};

// These classes only label blocks of code that may be worth measuring. They measure nothing.
struct TimeProfileBlock {
    explicit TimeProfileBlock(std::string_view name) {}
};
struct BlockTimer {
    explicit BlockTimer(std::string_view name) {}
};
struct HostsideProfileBlock {
    explicit HostsideProfileBlock(std::string_view name) : name(name) {}
    std::string_view name;
};

}

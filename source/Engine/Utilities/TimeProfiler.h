#pragma once

#include "Foundation/Time.h"

#include <filesystem>
#include <fstream>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Norvex {

// One run of measuring where time goes: nested samples within a frame, samples over several frames, and moments since
// the start. Traces go to a JSON file for a trace viewer at once, the rest to a text report at the end.
class TimeProfile {
public:
    explicit TimeProfile(std::filesystem::path folder);
    // Writes the report.
    ~TimeProfile();

    void BeginSample(std::string_view name);
    void EndSample(bool includeInSingleFrameRecords = false);
    void BeginMultiFrameSample(const std::string &name);
    // May be called again for the time since then.
    void EndMultiFrameSample(const std::string &name);
    void AddTimeSinceStartupSample(std::string_view name);
    // Both times in microseconds.
    void WriteSample(std::string_view name, double start, double duration);

private:
    struct Record {
        std::string name;
        TimeSpan start;
    };
    struct MultiFrameRecord {
        TimeSpan start;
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

// The run of this process. Its calls vanish in builds without the switch ENABLE_TIME_PROFILER.
class TimeProfiler {
public:
#ifdef ENABLE_TIME_PROFILER
    static constexpr bool isEnabled = true;
#else
    static constexpr bool isEnabled = false;
#endif

    // What is measured is written into this folder.
    static void Start(const std::filesystem::path &folder) {
        if constexpr (isEnabled)
            current.emplace(folder);
    }
    static void FlushToFile() {
        if constexpr (isEnabled)
            current.reset();
    }
    // Calls one of the operations above: TimeProfiler::Measure(&TimeProfile::BeginSample, "Match").
    template <typename Operation, typename... Arguments>
    static void Measure(Operation operation, const Arguments &...arguments) {
        if constexpr (isEnabled)
            if (current)
                ((*current).*operation)(arguments...);
    }

private:
    static inline std::optional<TimeProfile> current;
};

}

#pragma once

#include "Foundation/Value.h"

#include <vector>

namespace gs::system {
class TimeService;
}

namespace gs::filter {

// One set of limits; times are in milliseconds.
struct DynamicFilterConfig {
    uint32_t maxCountPerPeriod;
    int64_t period;
    int64_t penaltyDuration;
};

// A set of limits from the configuration. Throws an APIError if a value is not above 0.
struct AntiDDoSDynamicFilterConfig : DynamicFilterConfig {
    static constexpr std::string_view REQUIRED_PARAMS[] = {"maxCount", "period", "penalty"};

    explicit AntiDDoSDynamicFilterConfig(const Dictionary &config);
    static void ValidateConfig(const Dictionary &config);
};

// After too many calls in one time window, changes to the next set of limits for good, and refuses all calls during
// that set's penalty.
class DynamicFilter {
public:
    // There must be at least one set of limits.
    DynamicFilter(const system::TimeService &time, std::vector<DynamicFilterConfig> valueSets)
        : time(&time), valueSets(std::move(valueSets)) {}

    // Counts this call, and returns whether it is refused.
    bool ShouldFilter();
    // Milliseconds since the start of the current window or penalty.
    int64_t TimeFromStart() const;

private:
    const system::TimeService *time;
    std::vector<DynamicFilterConfig> valueSets;
    size_t currentValueSetIndex = 0;
    int64_t startTime = -1;
    uint32_t counter = 0;
    bool inPenalty = false;
};

// A filter whose limits on calls come from the configuration.
class AntiDDoSDynamicFilter : public DynamicFilter {
public:
    AntiDDoSDynamicFilter(const system::TimeService &time, const List &configList)
        : DynamicFilter(time, InitializeValueSets(configList)) {}

private:
    static std::vector<DynamicFilterConfig> InitializeValueSets(const List &configList);
};

}

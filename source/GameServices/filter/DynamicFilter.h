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

// A set as the configuration gives it. A value that is not above 0 is an APIError.
struct AntiDDoSDynamicFilterConfig : DynamicFilterConfig {
    static constexpr std::string_view REQUIRED_PARAMS[] = {"maxCount", "period", "penalty"};

    explicit AntiDDoSDynamicFilterConfig(const Dictionary &config);
    static void ValidateConfig(const Dictionary &config);
};

// Counts calls in windows of time. One too many moves on to the next set of limits for good, and starts the penalty of
// that set, during which every call is refused.
class DynamicFilter {
public:
    // At least one set.
    DynamicFilter(const system::TimeService &time, std::vector<DynamicFilterConfig> valueSets)
        : time(&time), valueSets(std::move(valueSets)) {}

    // Counts this call. Whether it is refused.
    bool ShouldFilter();
    // Of the present window or penalty.
    int64_t TimeFromStart() const;

private:
    const system::TimeService *time;
    std::vector<DynamicFilterConfig> valueSets;
    size_t currentValueSetIndex = 0;
    int64_t startTime = -1;
    uint32_t counter = 0;
    bool inPenalty = false;
};

// A filter whose sets come from the configuration.
class AntiDDoSDynamicFilter : public DynamicFilter {
public:
    AntiDDoSDynamicFilter(const system::TimeService &time, const List &configList)
        : DynamicFilter(time, InitializeValueSets(configList)) {}

private:
    static std::vector<DynamicFilterConfig> InitializeValueSets(const List &configList);
};

}

/*
 * Counts calls in time windows, answers an overrun with a penalty under the next set of limits,
 * and checks the sets that come from the configuration.
 */
#include "GameServices/filter/DynamicFilter.h"

#include "Foundation/Lenient.h"
#include "GameServices/APIError.h"
#include "GameServices/system/TimeService.h"

namespace gs::filter {

AntiDDoSDynamicFilterConfig::AntiDDoSDynamicFilterConfig(const Dictionary &config) {
    ValidateConfig(config);
    maxCountPerPeriod = Convert<uint32_t>(config["maxCount"]);
    period = Convert<int64_t>(config["period"]);
    penaltyDuration = Convert<int64_t>(config["penalty"]);
}

void AntiDDoSDynamicFilterConfig::ValidateConfig(const Dictionary &config) {
    for (const std::string_view key : REQUIRED_PARAMS) {
        // A value that can't be read counts as 0, and so is refused like one.
        if (Lenient<int64_t>(config, key).value_or(0) <= 0)
            throw APIError("Wrong or missing config for {0} in AsyncOpDynamicFilter", key);
    }
}

bool DynamicFilter::ShouldFilter() {
    const int64_t now = time->EpochMilliseconds();
    const DynamicFilterConfig &set = valueSets[currentValueSetIndex];
    // The comparison is strict: a call exactly one period after the start still belongs to the
    // window. Refused calls don't prolong a penalty.
    if (counter == 0 || now - startTime > (inPenalty ? set.penaltyDuration : set.period)) {
        inPenalty = false;
        startTime = now;
        counter = 1;
    } else if (!inPenalty && ++counter > set.maxCountPerPeriod) {
        // With {10, 1000, 20000} and then {20, 2000, 40000}, the eleventh call in a window is
        // refused and the penalty lasts 40000 ms. The last set stays in use.
        currentValueSetIndex = std::min(currentValueSetIndex + 1, valueSets.size() - 1);
        inPenalty = true;
        startTime = now;
    }
    return inPenalty;
}

int64_t DynamicFilter::TimeFromStart() const { return time->EpochMilliseconds() - startTime; }

std::vector<DynamicFilterConfig> AntiDDoSDynamicFilter::InitializeValueSets(const List &configList) {
    std::vector<DynamicFilterConfig> sets;
    for (const Value &config : configList)
        sets.push_back(AntiDDoSDynamicFilterConfig(config.IsDictionary() ? config.AsDictionary() : nullptr));
    return sets;
}

}

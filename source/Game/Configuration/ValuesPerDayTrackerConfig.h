#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// Over how many days something is counted, and what is assumed of a day that is not known.
class ValuesPerDayTrackerConfig : public Norvex::AbstractConfigRoot {
public:
    bool enabled = false;
    int32_t trackNumberOfDays = 6;
    int32_t defaultValuesPerDay = 12;

    void FromObject(const Value &value) override;

protected:
    // The key of defaultValuesPerDay in the configuration.
    virtual std::string_view ValuesPerDay() const = 0;
};

class WinsPerDayTrackerConfig final : public ValuesPerDayTrackerConfig {
public:
    static void Describe(TypeDescription<WinsPerDayTrackerConfig> type);

private:
    std::string_view ValuesPerDay() const override { return "defaultWinsPerDay"; }
};

// Not used: no handler reads it from the configuration.
class SessionsPerDayTrackerConfig final : public ValuesPerDayTrackerConfig {
private:
    std::string_view ValuesPerDay() const override { return "defaultSessionsPerDay"; }
};

}

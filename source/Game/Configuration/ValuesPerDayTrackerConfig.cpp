/*
 * Reads the settings for counting something per day. The base class reads the fields, and a
 * subclass only supplies the key of its default value.
 */
#include "Game/Configuration/ValuesPerDayTrackerConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

// For wins, the virtual call yields "defaultWinsPerDay", so that number lands in
// defaultValuesPerDay.
void ValuesPerDayTrackerConfig::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("enabled", enabled)
        .Read("trackNumberOfDays", trackNumberOfDays)
        .Read(ValuesPerDay(), defaultValuesPerDay);
}

void WinsPerDayTrackerConfig::Describe(TypeDescription<WinsPerDayTrackerConfig> type) {
    type.Mark(ConfigRootAttribute{"winsPerDayTracker"});
}
DESCRIBED_TYPE(WinsPerDayTrackerConfig, "Tarrowby.WinsPerDayTrackerConfig")
DESCRIBED_TYPE(ConfigRootHandler<WinsPerDayTrackerConfig>, "Tarrowby.WinsPerDayTrackerConfigHandler")

}

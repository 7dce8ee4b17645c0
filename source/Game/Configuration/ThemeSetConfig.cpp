/*
 * Reads the list of themes from the key "themeSets" of the root "theme"; each entry fills one
 * ThemeConfig.
 */
#include "Game/Configuration/ThemeSetConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

void ThemeConfig::FromObject(const Value &value) {
    // A new ThemeConfig has an EndTime of 0, so a theme without "endTime" stays.
    Norvex::ConfigReader(value)
        .Read("themeName", ThemeName)
        .Read("startTime", StartTime)
        .Read("endTime", EndTime)
        .Read("featureDataMap", FeatureDataMap);
}

void ThemeSetConfig::FromObject(const Value &value) { Norvex::ConfigReader(value).Read("themeSets", Themes); }

void ThemeSetConfig::Describe(TypeDescription<ThemeSetConfig> type) { type.Mark(Norvex::ConfigRootAttribute{"theme"}); }
DESCRIBED_TYPE(ThemeSetConfig, "Tarrowby.ThemeSetConfig")
DESCRIBED_TYPE(Norvex::ConfigRootHandler<ThemeSetConfig>, "Tarrowby.ThemeSetConfigHandler")

}

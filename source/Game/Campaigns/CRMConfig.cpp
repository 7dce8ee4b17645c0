/*
 * Fills the campaign settings and registers them under the configuration root "crm". Values arrive
 * in two ways: FromObject reads the switches, limits and triggers by key, while the badge layouts
 * are exposed as described fields.
 */
#include "Game/Campaigns/CRMConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

// The returned function holds a reference to the set, so it must not outlive it. Names that occur
// twice are kept once.
static auto AddingBoostersTo(std::set<std::string> &boosters) {
    return [&boosters](const Value &names) {
        for (const Value &name : ConfigReader::To<List>(names))
            boosters.insert(ConfigReader::To<std::string>(name));
    };
}

void CRMConfig::LayoutData::FromObject(const Value &value) {
    ConfigReader(value).Read("top", top).Read("bottom", bottom).Read("left", left).Read("right", right);
}

void CRMConfig::CRMBadgeLayout::FromObject(const Value &value) {
    ConfigReader(value).Read("portrait", portrait).Read("landscape", landscape);
}

void CRMConfig::FromObject(const Value &value) {
    // Some keys differ from their fields, such as "winLoseStreakTrigger" for
    // StreakActiveWinLoseTrigger, so renaming a field must leave its key as it is.
    ConfigReader(value)
        .Read("enabled", enabled)
        .Read("outOfCurrencyThreshold", outOfCurrencyThreshold)
        .Read("minLevel", minLevel)
        .Read("scale", scale)
        .ReadWith("outOfBoostersTriggerBoosters", AddingBoostersTo(OutOfBoostersTriggerBoosters))
        .Read("winLoseStreakTrigger", StreakActiveWinLoseTrigger)
        .Read("timedBoostersActiveTimeTrigger", TimedBoosterActiveTimeTrigger)
        .ReadWith("timedBoosterActiveTimeBoosters", AddingBoostersTo(TimedBoosterActiveTimeBoosters));
}

void CRMConfig::LayoutData::Describe(TypeDescription<LayoutData> type) {
    type.Fields<&LayoutData::top, &LayoutData::bottom, &LayoutData::left, &LayoutData::right>();
}
void CRMConfig::CRMBadgeLayout::Describe(TypeDescription<CRMBadgeLayout> type) {
    type.Fields<&CRMBadgeLayout::portrait, &CRMBadgeLayout::landscape>();
}
void CRMConfig::Describe(TypeDescription<CRMConfig> type) {
    // Only the two layouts are listed here. A new value for the live configuration belongs in
    // FromObject instead.
    type.Fields<&CRMConfig::loadingScreen, &CRMConfig::mapScreen>().Mark(ConfigRootAttribute{"crm"});
}
DESCRIBED_TYPE(CRMConfig, "Tarrowby.CRMConfig")
DESCRIBED_TYPE(ConfigRootHandler<CRMConfig>, "Tarrowby.CRMConfigHandler")

}

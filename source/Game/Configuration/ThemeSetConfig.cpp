#include "Game/Configuration/ThemeSetConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

void ThemeConfig::FromObject(const Value &value) {
    const Norvex::ConfigReader reader(value);
    const auto textOf = [](const Value &text) { return text.IsNull() ? std::string() : Convert<std::string>(text); };
    if (const Value *name = reader.Find("themeName"))
        themeName = textOf(*name);
    reader.Read("startTime", startTime).Read("endTime", endTime);
    if (const Value *bundles = reader.Find("featureDataMap"); bundles && bundles->IsDictionary())
        for (const auto &[key, bundle] : bundles->AsDictionary())
            featureDataMap[std::string(key)] = textOf(bundle);
}

void ThemeSetConfig::FromObject(const Value &value) {
    const Norvex::ConfigReader reader(value);
    const Value *entries = reader.Find("themeSets");
    if (!entries || !entries->IsList())
        return;
    std::vector<ThemeConfig> themes;
    for (const Value &entry : entries->AsList())
        themes.emplace_back().FromObject(entry);
    themeSets = std::move(themes);
}

void ThemeSetConfig::Describe(TypeDescription<ThemeSetConfig> type) { type.Mark(Norvex::ConfigRootAttribute{"theme"}); }
DESCRIBED_TYPE(ThemeSetConfig, "Tarrowby.ThemeSetConfig")
DESCRIBED_TYPE(Norvex::ConfigRootHandler<ThemeSetConfig>, "Tarrowby.ThemeSetConfigHandler")

}

#include "LevelEditor/Soak/SessionScenario.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace LevelEditor {

std::string ConfigOverrideInfo::ConfigFileName() const { return std::filesystem::path(ConfigPath()).stem(); }

std::string ConfigOverrideInfo::ConfigPath() const {
    return configOverride && !configOverride->Identifier().empty() ? "content/" + configOverride->Identifier() + ".json"
                                                                   : "";
}

template <typename Item, typename Text>
static std::string DescribeGroup(std::string_view title, const std::vector<Item> &items, Text toText) {
    std::vector<std::string> texts;
    for (const Item &item : items) {
        if (item.Enabled())
            texts.push_back(toText(item));
    }
    return texts.empty() ? "" : "\n" + std::string(title) + ": [" + Join(", ", texts) + "]";
}

std::string SessionScenario::ToString(const AllowedItems *validateTavro) const {
    const auto idOf = [](const IEnablableItem &item) { return item.ItemId(); };
    const auto checked = [&](const std::set<std::string> AllowedItems::*allowed) {
        return [=](const EnablableItemInfo &item) {
            const bool isValid = validateTavro && (validateTavro->*allowed).contains(item.itemId);
            return item.ItemId() + (!validateTavro ? "" : isValid ? "(Valid)" : "(Invalid)");
        };
    };
    std::string text;
    if (deviceGroupMarking.enabled)
        text = DescribeGroup(ACTIVATED_MODS, deviceGroupMarking.activateMods, checked(&AllowedItems::modsAllowed)) +
               DescribeGroup(ACTIVATED_AB_TESTS, deviceGroupMarking.activateAbTests,
                             checked(&AllowedItems::abTestsAllowed));
    return text + DescribeGroup(TUNING, tuningAdaptors, idOf) + DescribeGroup(CONFIG_OVERRIDES, configOverrides, idOf) +
           DescribeGroup(PGB, pregameBoosters, idOf) + DescribeGroup(POWERS, powers, idOf);
}

void PowersInfo::Describe(TypeDescription<PowersInfo> type) {
    type.Base<EnablableItemInfo>().Fields<&PowersInfo::tier>();
}
void PreGameBoosterInfo::Describe(TypeDescription<PreGameBoosterInfo> type) {
    type.Base<EnablableItemInfo>().Fields<&PreGameBoosterInfo::count>();
}
void TuningAdaptorInfo::Describe(TypeDescription<TuningAdaptorInfo> type) {
    type.Base<EnablableItemInfo>().Fields<&TuningAdaptorInfo::strength>();
}
void SearchableFolderInfo::Describe(TypeDescription<SearchableFolderInfo> type) {
    type.Base<EnablableItemInfo>().Fields<&SearchableFolderInfo::searchStr, &SearchableFolderInfo::ignorePattern>();
}
void ConfigOverrideInfo::Describe(TypeDescription<ConfigOverrideInfo> type) {
    using Self = ConfigOverrideInfo;
    type.Fields<&Self::configOverride, &Self::configKey, &Self::fileFormat, &Self::enabled>();
}
void SessionScenario::Describe(TypeDescription<SessionScenario> type) {
    using Self = SessionScenario;
    type.Fields<&Self::name, &Self::enabled, &Self::description, &Self::aiQuality, &Self::extraMovesDB,
                &Self::useRuntimeColorGenerator, &Self::deviceGroupMarking, &Self::pregameBoosters, &Self::powers,
                &Self::tuningAdaptors, &Self::blockRemapping, &Self::configOverrides>();
}

}

#include "Game/Configuration/SmartPlayerReinforcementConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/ConfigTexts.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

static constexpr std::pair<std::string_view, SmartActionType> smartActionNames[] = {
    {"MakeBreaker", SmartActionType::MakeBreaker},
    {"UseBreaker", SmartActionType::UseBreaker},
    {"MakeRainbowCake", SmartActionType::MakeRainbowCake},
    {"ObjectivesCollected", SmartActionType::ObjectivesCollected},
    {"SuperCombo", SmartActionType::SuperCombo},
    {"UseAirship", SmartActionType::UseAirship},
    {"UseIGB", SmartActionType::UseIGB},
    {"MegaCombo", SmartActionType::MegaCombo},
    {"UltraCombo", SmartActionType::UltraCombo}};

static constexpr std::pair<std::string_view, SmartActionMessage> smartMessageNames[] = {
    {"Nice", SmartActionMessage::Nice},
    {"Bravo", SmartActionMessage::Bravo},
    {"Wonderful", SmartActionMessage::Wonderful},
    {"Masterful", SmartActionMessage::Masterful},
    {"Crafty", SmartActionMessage::Crafty},
    {"Blast", SmartActionMessage::Blast},
    {"PieceDeCake", SmartActionMessage::PieceDeCake},
    {"Delicieuse", SmartActionMessage::Delicieuse},
    {"BonCombo", SmartActionMessage::BonCombo},
    {"BonVoyage", SmartActionMessage::BonVoyage},
    {"Clever", SmartActionMessage::Clever},
    {"CremeDeLaCreme", SmartActionMessage::CremeDeLaCreme}};

// In any letter case; 0 for an unknown name.
template <typename Enum, size_t Count>
static Enum SmartValueNamed(std::string_view name, const std::pair<std::string_view, Enum> (&names)[Count]) {
    const auto found =
        std::ranges::find_if(names, [&](const auto &entry) { return EqualsIgnoringCase(entry.first, name); });
    return found == std::end(names) ? Enum() : found->second;
}

// A record for each entry of the dictionary under the key. Anything else there leaves the list as it is.
template <typename Record, typename Read>
static void ReadSmartEntries(const ConfigReader &root, std::string_view key, std::vector<Record> &list, Read read) {
    const Value *entries = root.Find(key);
    if (!entries || !entries->IsDictionary())
        return;
    list.clear();
    for (const auto &[name, value] : entries->AsDictionary())
        read(list.emplace_back(), name, value);
}

void SmartPlayerReinforcementConfig::FromObject(const Value &value) {
    const ConfigReader root(value);
    root.Read("showOnFTUE", showOnFTUE).Read("maxSimultaneous", maxSimultaneous);
    ReadSmartEntries(root, "actions", actions, [](SmartAction &action, std::string_view name, const Value &entry) {
        std::string message;
        const ConfigReader reader(entry);
        reader.Read("enabled", action.enabled).Read("tier", action.tier);
        ReadText(reader, "message", message);
        action.type = SmartValueNamed(name, smartActionNames);
        action.message = SmartValueNamed(message, smartMessageNames);
    });
    ReadSmartEntries(root, "cascades", cascades, [](CascadeConfigData &cascade, std::string_view, const Value &entry) {
        const ConfigReader reader(entry);
        reader.Read("count", cascade.count).Read("enabled", cascade.enabled).Read("effectIndex", cascade.effectIndex);
    });
    ReadSmartEntries(root, "gameModeCollectionTriggers", gameModeCollectionTriggers,
                     [](GameModeCollectionTrigger &trigger, std::string_view mode, const Value &count) {
                         trigger = {std::string(mode), ConfigReader::To<int32_t>(count)};
                     });
    if (const Value *list = root.Find("tiers"); list && list->IsList()) {
        tiers.clear();
        for (const Value &entry : list->AsList()) {
            TierConfigData &tier = tiers.emplace_back();
            ConfigReader(entry)
                .Read("maxPerMove", tier.maxPerMove)
                .Read("center", tier.center)
                .Read("scale", tier.scale);
        }
    }
}

void SmartPlayerReinforcementConfig::Describe(TypeDescription<SmartPlayerReinforcementConfig> type) {
    type.Field<&SmartPlayerReinforcementConfig::breakerDefinitions>("breakerDefinitions")
        .Field<&SmartPlayerReinforcementConfig::rainbowDefinition>("rainbowDefinition")
        .Field<&SmartPlayerReinforcementConfig::hiderDefinition>("hiderDefinition")
        .Mark(ConfigRootAttribute{"smartPlayerReinforcement"});
}
DESCRIBED_TYPE(SmartPlayerReinforcementConfig, "Tarrowby.SmartPlayerReinforcementConfig")
DESCRIBED_TYPE(ConfigRootHandler<SmartPlayerReinforcementConfig>, "Tarrowby.SmartPlayerReinforcementConfigHandler")

}

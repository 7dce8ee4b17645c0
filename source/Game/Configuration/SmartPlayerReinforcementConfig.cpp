/*
 * Reads which moves earn praise from the root "smartPlayerReinforcement". Three of the lists are
 * written as dictionaries: for each, FromObject() supplies a small function that turns a key and
 * its entry into one record, and RecordForEachMember() does the looping. The tables of enum names
 * let the configuration give actions and messages as text.
 */
#include "Game/Configuration/SmartPlayerReinforcementConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

// The text is what the configuration contains, so it has to stay the same if an enumerator is
// renamed. A new enumerator needs its own pair here to be known by name.
DESCRIBED_ENUM(SmartActionType, "Tarrowby.SmartActionType", {"MakeBreaker", SmartActionType::MakeBreaker},
               {"UseBreaker", SmartActionType::UseBreaker}, {"MakeRainbowCake", SmartActionType::MakeRainbowCake},
               {"ObjectivesCollected", SmartActionType::ObjectivesCollected},
               {"SuperCombo", SmartActionType::SuperCombo}, {"UseAirship", SmartActionType::UseAirship},
               {"UseIGB", SmartActionType::UseIGB}, {"MegaCombo", SmartActionType::MegaCombo},
               {"UltraCombo", SmartActionType::UltraCombo})
DESCRIBED_ENUM(SmartActionMessage, "Tarrowby.SmartActionMessage", {"Nice", SmartActionMessage::Nice},
               {"Bravo", SmartActionMessage::Bravo}, {"Wonderful", SmartActionMessage::Wonderful},
               {"Masterful", SmartActionMessage::Masterful}, {"Crafty", SmartActionMessage::Crafty},
               {"Blast", SmartActionMessage::Blast}, {"PieceDeCake", SmartActionMessage::PieceDeCake},
               {"Delicieuse", SmartActionMessage::Delicieuse}, {"BonCombo", SmartActionMessage::BonCombo},
               {"BonVoyage", SmartActionMessage::BonVoyage}, {"Clever", SmartActionMessage::Clever},
               {"CremeDeLaCreme", SmartActionMessage::CremeDeLaCreme})

void SmartPlayerReinforcementConfig::SmartAction::FromObject(const Value &value) {
    // The type isn't read here, since it is the key of the entry and not part of it. The outer
    // FromObject() adds it.
    ConfigReader(value).Read("enabled", enabled).Read("message", message).Read("tier", tier);
}

void SmartPlayerReinforcementConfig::TierConfigData::FromObject(const Value &value) {
    ConfigReader(value).Read("maxPerMove", maxPerMove).Read("center", center).Read("scale", scale);
}

void SmartPlayerReinforcementConfig::CascadeConfigData::FromObject(const Value &value) {
    ConfigReader(value).Read("count", count).Read("enabled", enabled).Read("effectIndex", effectIndex);
}

// Reads a list that is written as a dictionary. Any other value leaves the list as it is.
template <typename Record>
static auto RecordForEachMember(std::vector<Record> &list,
                                std::type_identity_t<Record> (*read)(const Value &name, const Value &entry)) {
    // The list is captured by reference and must outlive the returned function. The parameter read
    // is a plain function pointer, so only lambdas without captures fit. std::type_identity_t
    // keeps it out of the deduction of Record, which would fail for a lambda.
    return [&list, read](const Value &value) {
        if (!value.IsDictionary())
            return;
        // Emptied only now, so a dictionary replaces the old entries, and an empty one leaves an
        // empty list.
        list.clear();
        for (const auto &[name, entry] : value.AsDictionary())
            list.push_back(read(Value(name), entry));
    };
}

void SmartPlayerReinforcementConfig::FromObject(const Value &value) {
    const auto action = [](const Value &name, const Value &entry) {
        auto read = ConfigReader::To<SmartAction>(entry);
        // The key becomes the type: "SuperCombo": {"tier": 2} gives a SuperCombo action that uses
        // the second entry of tiers.
        ConfigReader::Into(name, read.type);
        return read;
    };
    // The key is ignored. The number of the cascade comes from "count" inside the entry, so
    // several entries can share one.
    const auto cascade = [](const Value &, const Value &entry) { return ConfigReader::To<CascadeConfigData>(entry); };
    // Key and value are the whole record: "x": 5 gives the game mode x with a trigger of 5.
    const auto trigger = [](const Value &mode, const Value &count) {
        return GameModeCollectionTrigger{Convert<std::string>(mode), ConfigReader::To<int32_t>(count)};
    };
    // Actions refer to tiers by position, so the order of that list matters.
    ConfigReader(value)
        .Read("showOnFTUE", showOnFTUE)
        .Read("maxSimultaneous", maxSimultaneous)
        .ReadWith("actions", RecordForEachMember(actions, action))
        .ReadWith("cascades", RecordForEachMember(cascades, cascade))
        .Read("tiers", tiers)
        .ReadWith("gameModeCollectionTriggers", RecordForEachMember(gameModeCollectionTriggers, trigger));
}

void SmartPlayerReinforcementConfig::Describe(TypeDescription<SmartPlayerReinforcementConfig> type) {
    using Self = SmartPlayerReinforcementConfig;
    // Described as fields so that they can be set without FromObject(), which leaves them alone
    // when it reads a configuration.
    type.Fields<&Self::breakerDefinitions, &Self::rainbowDefinition, &Self::superRainbowDefinition,
                &Self::hiderDefinition>()
        .Mark(ConfigRootAttribute{"smartPlayerReinforcement"});
}
DESCRIBED_TYPE(SmartPlayerReinforcementConfig, "Tarrowby.SmartPlayerReinforcementConfig")
DESCRIBED_TYPE(ConfigRootHandler<SmartPlayerReinforcementConfig>, "Tarrowby.SmartPlayerReinforcementConfigHandler")

}

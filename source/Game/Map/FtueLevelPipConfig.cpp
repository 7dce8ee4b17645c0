/*
 * Turns the configuration of level pips into a map keyed by level number, which TryGetPipData()
 * searches. The root's FromObject() hands the list to ReadPips(), which converts each entry with
 * FtuePipData::FromObject(). A new list replaces all earlier pips; if there is none, they stay.
 */
#include "Game/Map/FtueLevelPipConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

static FtuePipType PipTypeNamed(const Value &value) {
    constexpr std::string_view names[] = {"booster", "boardPiece", "gameMode", "feature"};
    // The names stand in the order of FtuePipType, so the index found is the enum's value:
    // "gameMode" is at 2, which is GAME_MODE. An unknown name counts as BOOSTER.
    const auto found = std::ranges::find(names, ConfigReader::To<std::string>(value));
    return found == std::end(names) ? FtuePipType::BOOSTER : FtuePipType(found - names);
}

void FtueLevelPipConfig::FtuePipData::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("level", levelNumber)
        .Read("titleString", titleString)
        .Read("descriptionString", descriptionString)
        .Read("icon", icon)
        .ReadWith("pipType", [&](const Value &name) { pipType = PipTypeNamed(name); })
        .Read("variant", variantName)
        .Read("variantViewIndex", variantViewIndex);
}

void FtueLevelPipConfig::FromObject(const Value &value) {
    List pips = nullptr;
    if (const ConfigReader reader{value})
        reader.Read("enabled", enabled).ReadRequired("pips", pips);
    if (pips)
        ReadPips(pips);
}

void FtueLevelPipConfig::ReadPips(const List &pips) {
    ftuePipData.clear();
    for (const Value &item : pips) {
        if (!ConfigReader(item).Find("level"))
            continue;
        const auto pip = ConfigReader::To<FtuePipData>(item);
        // A second pip for the same level throws; the pips read before it are already stored then.
        if (ftuePipData.contains(pip.levelNumber))
            throw DuplicateKeyError(Format("Level {0} has two pips", pip.levelNumber));
        ftuePipData[pip.levelNumber] = pip;
    }
}

void FtueLevelPipConfig::Describe(TypeDescription<FtueLevelPipConfig> type) {
    type.Mark(ConfigRootAttribute{"ftueLevelPips"});
}
DESCRIBED_TYPE(FtueLevelPipConfig, "Tarrowby.FtueLevelPipConfig")
DESCRIBED_TYPE(ConfigRootHandler<FtueLevelPipConfig>, "Tarrowby.FtueLevelPipConfigHandler")

}

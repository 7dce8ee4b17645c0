/*
 * Reads the suggestions of boosters from the root "suggestedBooster". StrictReaderOf() makes each
 * level of the nested records throw for a value that is no dictionary, and the outermost
 * FromObject() writes its fields only after the records are read.
 */
#include "Game/Configuration/SuggestedBoosterConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

static ConfigReader StrictReaderOf(const Value &value) {
    if (!value.IsDictionary())
        throw CastError("A record of suggestedBooster is no dictionary");
    return ConfigReader(value);
}

void SuggestedBoosterPriority::FromObject(const Value &value) {
    StrictReaderOf(value).ReadAnew("boosters", boosters).Read("enabled", enabled).Read("gameMode", gameMode);
}

void SuggestedBoosterTrigger::FromObject(const Value &entry) {
    // The parameter is called entry because value would hide the field of that name.
    StrictReaderOf(entry).ReadRequired("key", key).ReadRequired("value", value);
}

void SuggestedBoosterData::FromObject(const Value &value) {
    StrictReaderOf(value)
        .Read("enabled", enabled)
        .Read("mode", mode)
        .ReadAnew("priorities", priorities)
        .Read("requiredLevel", requiredLevel)
        .ReadAnew("triggers", triggers)
        .Read("type", type);
}

// Throws an error if a record is faulty, and then changes nothing.
void SuggestedBoosterConfig::FromObject(const Value &value) {
    // Records are collected here first, so an error in a nested one leaves the function before
    // data is touched. Without a "data" key, data becomes empty.
    std::vector<SuggestedBoosterData> records;
    // Kept by value, since the temporary reader ends with this statement.
    const ConfigReader reader = StrictReaderOf(value).Read("data", records);
    data = std::move(records);
    reader.Read("enabled", enabled);
}

void SuggestedBoosterConfig::Describe(TypeDescription<SuggestedBoosterConfig> type) {
    type.Mark(ConfigRootAttribute{"suggestedBooster"});
}
DESCRIBED_TYPE(SuggestedBoosterConfig, "Tarrowby.SuggestedBoosterConfig")
DESCRIBED_TYPE(ConfigRootHandler<SuggestedBoosterConfig>, "Tarrowby.SuggestedBoosterConfigHandler")

}

#include "Game/Configuration/SuggestedBoosterConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/ConfigTexts.h"

namespace Tarrowby {

using namespace Norvex;

static ConfigReader StrictReaderOf(const Value &value) {
    if (!value.IsDictionary())
        throw CastError("A record of suggestedBooster is no dictionary");
    return ConfigReader(value);
}

// Empty where the key holds no list.
template <typename Record>
static std::vector<Record> SuggestionRecords(const ConfigReader &reader, std::string_view key) {
    std::vector<Record> records;
    const Value *list = reader.Find(key);
    for (const Value &entry : list && list->IsList() ? list->AsList() : List()) {
        if constexpr (std::is_same_v<Record, std::string>)
            records.push_back(ConfigText(entry));
        else
            records.emplace_back().FromObject(entry);
    }
    return records;
}

void SuggestedBoosterPriority::FromObject(const Value &value) {
    const ConfigReader reader = StrictReaderOf(value);
    boosters = SuggestionRecords<std::string>(reader, "boosters");
    reader.Read("enabled", enabled);
    if (const Value *mode = reader.Find("gameMode"); mode && !mode->IsNull())
        gameMode = Convert<std::string>(*mode);
}

void SuggestedBoosterTrigger::FromObject(const Value &entry) {
    const ConfigReader reader = StrictReaderOf(entry);
    if (!reader.Find("key") || !reader.Find("value"))
        throw MissingKeyError("A trigger of suggestedBooster needs a key and a value");
    ReadText(reader, "key", key);
    reader.Read("value", value);
}

void SuggestedBoosterData::FromObject(const Value &value) {
    const ConfigReader reader = StrictReaderOf(value);
    reader.Read("enabled", enabled).Read("requiredLevel", requiredLevel);
    ReadText(reader, "type", type);
    ReadText(reader, "mode", mode);
    priorities = SuggestionRecords<SuggestedBoosterPriority>(reader, "priorities");
    triggers = SuggestionRecords<SuggestedBoosterTrigger>(reader, "triggers");
}

void SuggestedBoosterConfig::FromObject(const Value &value) {
    const ConfigReader reader = StrictReaderOf(value);
    data = SuggestionRecords<SuggestedBoosterData>(reader, "data");
    reader.Read("enabled", enabled);
}

void SuggestedBoosterConfig::Describe(TypeDescription<SuggestedBoosterConfig> type) {
    type.Mark(ConfigRootAttribute{"suggestedBooster"});
}
DESCRIBED_TYPE(SuggestedBoosterConfig, "Tarrowby.SuggestedBoosterConfig")
DESCRIBED_TYPE(ConfigRootHandler<SuggestedBoosterConfig>, "Tarrowby.SuggestedBoosterConfigHandler")

}

/*
 * Keeps texts in two forms: a list of records for storage and a dictionary for use. OnLoaded
 * builds the dictionary from the list, and OnSaving rebuilds the list from the dictionary. New
 * JSON passes through both.
 */
#include "Engine/Utilities/LocalizationData.h"

#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Hostside/Frames/Console.h"

namespace Norvex {

void LocalizationData::OnLoaded() {
    translationData = Dictionary();
    for (const TranslationRecord &record : translations) {
        std::string key = record.Key;
        // A third record with the key a becomes a-Duplicate-Duplicate, so its text is kept too.
        while (translationData.Has(key)) {
            key += "-Duplicate";
            Console::ContentError("Duplicate Key Detected:" + key);
        }
        translationData.Set(key, record.Value);
    }
}

void LocalizationData::OnSaving() {
    translations.clear();
    if (!translationData)
        return;
    for (const auto &[key, text] : translationData)
        translations.push_back({std::string(key), Convert<std::string>(text)});
}

void LocalizationData::SetDictionary(std::string_view json) { LoadFromJSON(Json::Parse(json).AsDictionary()); }

void LocalizationData::LoadFromJSON(const Dictionary &texts) {
    translationData = texts;
    // Must come before OnLoaded, which would otherwise rebuild the dictionary from the old records
    // and drop the new texts.
    OnSaving();
    OnLoaded();
}

void LocalizationData::TranslationRecord::Describe(TypeDescription<TranslationRecord> type) {
    type.Fields<&TranslationRecord::Key, &TranslationRecord::Value>();
}

void LocalizationData::Describe(TypeDescription<LocalizationData> type) {
    type.Base<DataAsset>().Fields<&LocalizationData::translations>();
}
DESCRIBED_TYPE(LocalizationData, "Norvex.LocalizationData")

}

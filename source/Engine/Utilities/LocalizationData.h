#pragma once

#include "Foundation/Asset.h"
#include "Foundation/FieldKinds.h"

#include <string>
#include <vector>

namespace Norvex {

// The texts of one language, by their keys.
class LocalizationData : public DataAsset {
public:
    const Dictionary &TranslationData() const { return translationData; }
    void SetTranslationData(const Dictionary &texts) { translationData = texts; }
    // Read a JSON object of texts, unparsed or parsed.
    void SetDictionary(std::string_view json);
    void LoadFromJSON(const Dictionary &texts);

    static void Describe(TypeDescription<LocalizationData> type);

protected:
    void OnLoaded() override;
    void OnSaving() override;

private:
    struct TranslationRecord {
        std::string Key;
        std::string Value;

        static void Describe(TypeDescription<TranslationRecord> type);
    };

    // The texts as the file lists them. Only used for loading and saving.
    std::vector<TranslationRecord> translations;
    Dictionary translationData;
};

}

#pragma once

#include "Foundation/Asset.h"
#include "Foundation/FieldKinds.h"

#include <string>
#include <vector>

namespace Norvex {

// The texts of one language by their keys.
class LocalizationData : public DataAsset {
public:
    const Dictionary &TranslationData() const { return translationData; }
    void SetTranslationData(const Dictionary &texts) { translationData = texts; }
    // Each takes over a JSON object of texts, as a text or as it has been read.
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

    // As the file has them.
    std::vector<TranslationRecord> translations;
    Dictionary translationData;
};

}

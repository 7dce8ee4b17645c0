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
    // Takes over a JSON object of texts.
    void SetDictionary(std::string_view json);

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

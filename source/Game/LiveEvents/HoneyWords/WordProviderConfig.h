#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// The words that the word events ask for, and how soon one may come again.
class WordProviderConfig final : public Norvex::AbstractConfigRoot {
public:
    struct Word {
        std::string word;
        // The hint's text key; empty for the usual one.
        std::string hintOverride;

        void FromObject(const Value &value);
    };

    // Both maps are keyed by the number of different letters in a word.
    Norvex::ConfigMap<std::vector<Word>, int32_t> WordListDict;
    Norvex::ConfigMap<int32_t, int32_t> MaxUsedWordOverrides;
    int32_t MaxUsedWordPerLength = 10;
    int32_t UsedWordsReturnPercentage = 50;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<WordProviderConfig> type);

private:
    void ReadWords(const Value &words);
    void ReadOverrides(const Value *overrides);
};

}

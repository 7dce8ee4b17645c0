/*
 * Reads the words of the word events and sorts them by how many different letters they have.
 * FromObject replaces what an earlier reading left: ReadWords fills the word lists, ReadOverrides
 * the limits for single lengths, and the two general numbers come last.
 */
#include "Game/LiveEvents/HoneyWords/WordProviderConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/NumberedMembers.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

void WordProviderConfig::Word::FromObject(const Value &value) {
    if (!value.IsDictionary())
        throw CastError("A word of wordProvider is no dictionary");
    ConfigReader(value).ReadDefaulted("word", word, "").ReadDefaulted("customHintKey", hintOverride, "");
}

void WordProviderConfig::FromObject(const Value &value) {
    const ConfigReader reader(value);
    // Leaves before anything is cleared, so the words and limits of an earlier reading stay in
    // force.
    if (!reader)
        return;
    // A fresh object supplies the fallbacks, so a number missing from a later configuration
    // returns to 10 or 50 instead of keeping its last value.
    const WordProviderConfig defaults;
    WordListDict.clear();
    reader.ReadWith("wordList", [&](const Value &words) { ReadWords(words); });
    ReadOverrides(reader.Find("maxUsedWordOverrides"));
    reader.ReadDefaulted("maxUsedWordPerLength", MaxUsedWordPerLength, defaults.MaxUsedWordPerLength)
        .ReadDefaulted("usedWordsReturnPercentage", UsedWordsReturnPercentage, defaults.UsedWordsReturnPercentage);
}

void WordProviderConfig::ReadWords(const Value &words) {
    for (const Value &entry : ConfigReader::To<List>(words)) {
        const auto word = ConfigReader::To<Word>(entry);
        const std::u32string letters = ToUtf32(ToLower(word.word));
        // Counts characters, not bytes, and repeated ones once: "Hello" becomes h, e, l, o and
        // goes under 4.
        WordListDict[int32_t(std::set(letters.begin(), letters.end()).size())].push_back(word);
    }
}

// Entries that are no numbers are left out.
void WordProviderConfig::ReadOverrides(const Value *overrides) {
    MaxUsedWordOverrides.clear();
    ForEachNumberedMember(overrides, [&](int32_t letters, const Value &limit) {
        if (const std::optional<int32_t> count = TryConvert<int32_t>(limit))
            MaxUsedWordOverrides[letters] = *count;
    });
}

void WordProviderConfig::Describe(TypeDescription<WordProviderConfig> type) {
    type.Mark(ConfigRootAttribute{"wordProvider"});
}
DESCRIBED_TYPE(WordProviderConfig, "Tarrowby.WordProviderConfig")
DESCRIBED_TYPE(ConfigRootHandler<WordProviderConfig>, "Tarrowby.WordProviderConfigHandler")

}

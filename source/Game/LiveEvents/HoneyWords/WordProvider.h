#pragma once

#include "Game/LiveEvents/HoneyWords/WordProviderConfig.h"

#include "Foundation/Target.h"

#include <span>

namespace Tarrowby {

class BaseUser;
class WordProviderData;

// Chooses words for the word events: one that the player hasn't had lately, or the same one for all players. A word's
// "length" is the number of its different letters.
class WordProvider final : public Target {
public:
    using Word = WordProviderConfig::Word;

    explicit WordProvider(BaseUser &user);

    // Chooses and remembers a word that the player hasn't had lately. Returns ErrorWord if none has that length.
    Word GetWord(int32_t wordLength) const;
    // The word that all players get in round `index` of an event whose words have these lengths. Further occurrences of
    // the event go on in the same list of words.
    Word GetGlobalWord(std::span<const int32_t> wordLengths, int32_t index, int32_t seed,
                       int32_t recurrenceCount) const;

    // The words that the player hasn't had lately. When he has had all, the oldest become available again.
    std::vector<Word> GetAvailableWords(const std::vector<Word> &wordList, const List &usedWordObjectList) const;
    // How many used words of this length are remembered.
    int32_t GetMaxUsedWordLength(int32_t wordLength) const;
    // For testers.
    std::string PrintUsedWords() const;

    static Word ErrorWord() { return {.word = "error"}; }
    // The current configuration, or an empty one.
    const WordProviderConfig &Config() const;
    const WordProviderData &State() const { return state; }

    static void Describe(TypeDescription<WordProvider> type);

private:
    // Null if no word has this length.
    const std::vector<Word> *WordsOf(int32_t wordLength) const;

    BaseUser &user;
    const WordProviderData &state;
};

}

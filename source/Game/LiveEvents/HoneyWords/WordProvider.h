#pragma once

#include "Game/LiveEvents/HoneyWords/WordProviderConfig.h"

#include "Foundation/Target.h"

#include <span>

namespace Tarrowby {

class BaseUser;
class WordProviderData;

// Gives the word events their words: one that this player hasn't had lately, or the one that all players get for the
// same round. "Length" here means how many different letters a word has.
class WordProvider final : public Target {
public:
    using Word = WordProviderConfig::Word;

    explicit WordProvider(BaseUser &user);

    // Remembers that the player has had it. Without any word of that length it is the ErrorWord.
    Word GetWord(int32_t wordLength) const;
    // That of round `index` of an event whose rounds have these lengths. Each further occurrence goes on in the list.
    Word GetGlobalWord(std::span<const int32_t> wordLengths, int32_t index, int32_t seed,
                       int32_t recurrenceCount) const;

    // Those that the player hasn't had lately. When he has had all, the oldest are released.
    std::vector<Word> GetAvailableWords(const std::vector<Word> &wordList, const List &usedWordObjectList) const;
    // So many are remembered.
    int32_t GetMaxUsedWordLength(int32_t wordLength) const;
    // For testers.
    std::string PrintUsedWords() const;

    static Word ErrorWord() { return {.word = "error"}; }
    // As it is now.
    const WordProviderConfig &Config() const;
    const WordProviderData &State() const { return state; }

    static void Describe(TypeDescription<WordProvider> type);

private:
    // None or empty are none.
    const std::vector<Word> *WordsOf(int32_t wordLength) const;

    BaseUser &user;
    const WordProviderData &state;
};

}

/*
 * Picks hidden words from configured lists, one list for each word length. GetWord draws at random
 * for one player and records the word in the player's data, so that it doesn't soon come back.
 * GetGlobalWord works the word out from a seed and stores nothing, so equal arguments and lists
 * give equal words. Both return ErrorWord if the length has no words.
 */
#include "Game/LiveEvents/HoneyWords/WordProvider.h"

#include "Game/Player/Records/Collections.h"
#include "Game/Player/User.h"

#include "Engine/Services/Configuration/ConfigRootCache.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Describe.h"

#include <cmath>
#include <limits>
#include <set>

namespace Tarrowby {

using namespace Norvex;

WordProvider::WordProvider(BaseUser &user) : user(user), state(*user.GetComponent<WordProviderData>()) {}

// The static fallback outlives the call, so the reference is valid even when no configuration is
// found.
const WordProviderConfig &WordProvider::Config() const {
    static const WordProviderConfig none;
    const ServiceRef<ConfigRootCache> roots;
    const auto *config = roots ? roots->TryGet<WordProviderConfig>() : nullptr;
    return config ? *config : none;
}

const std::vector<WordProvider::Word> *WordProvider::WordsOf(int32_t wordLength) const {
    const std::vector<Word> *const words = Config().WordListDict.Find(wordLength);
    return words && !words->empty() ? words : nullptr;
}

// Returns the words not used yet. If none is left, the oldest used words are released until one is
// free: with 10 used words and 25 percent, ceil(2.5) = 3 go from the front. The clamp to at least
// 1 percent makes each round release something, so the loop ends. The removals change the caller's
// list.
std::vector<WordProvider::Word> WordProvider::GetAvailableWords(const std::vector<Word> &wordList,
                                                                const List &usedWordObjectList) const {
    const double released = std::clamp(Config().UsedWordsReturnPercentage, 1, 100) / 100.0;
    while (!usedWordObjectList.IsEmpty()) {
        std::set<std::string> used;
        for (const Value &word : usedWordObjectList.Items())
            used.insert(TryConvert<std::string>(word).value_or(""));
        std::vector<Word> available;
        std::ranges::copy_if(wordList, std::back_inserter(available),
                             [&](const Word &word) { return !used.contains(word.word); });
        if (!available.empty())
            return available;
        for (auto count = int32_t(std::ceil(released * double(usedWordObjectList.Count()))); count > 0; --count)
            usedWordObjectList.RemoveAt(0);
    }
    return wordList;
}

WordProvider::Word WordProvider::GetWord(int32_t wordLength) const {
    const std::vector<Word> *const words = WordsOf(wordLength);
    if (!words)
        return ErrorWord();
    const List used = state.GetUsedWordList(wordLength);
    const std::vector<Word> available = GetAvailableWords(*words, used);
    // There is at least one word to choose from, since WordsOf rejects empty lists.
    const Word &chosen =
        available[size_t(Randomizer(Randomizer::RandomSeed()).CreateInt(0, int32_t(available.size())))];
    used.Add(chosen.word);
    // New words go to the back, so trimming from the front drops the oldest. A limit of 0 or less
    // clears the list, and then even the last word may be drawn again.
    const auto limit = size_t(std::max(0, GetMaxUsedWordLength(wordLength)));
    while (used.Count() > limit)
        used.RemoveAt(0);
    user.ApplyChanges();
    return chosen;
}

WordProvider::Word WordProvider::GetGlobalWord(std::span<const int32_t> wordLengths, int32_t index, int32_t seed,
                                               int32_t recurrenceCount) const {
    if (index < 0 || size_t(index) >= wordLengths.size())
        return ErrorWord();
    const int32_t length = wordLengths[size_t(index)];
    const std::vector<Word> *const words = WordsOf(length);
    if (!words)
        return ErrorWord();
    // Draws one number per letter and keeps the last, so a 5-letter list is shuffled with the
    // fifth number and a 4-letter list with the fourth.
    Randomizer seeds(seed);
    int32_t ownSeed = 0;
    for (int32_t i = 0; i < length; ++i)
        ownSeed = seeds.CreateInt(std::numeric_limits<int32_t>::min(), std::numeric_limits<int32_t>::max());
    std::vector<Word> shuffled = *words;
    Randomizer(ownSeed).ShuffleList(shuffled);
    // Words of the same length take successive places in the shuffled list, and each recurrence
    // goes on where the last one stopped. With lengths 4, 5, 4, index 2 and recurrence 3, before
    // is 1 and same is 2, giving place 1 + 2 * 2 = 5; a list of 5 words wraps to place 0.
    // Recurrences 0 and 1 give the same word.
    const int64_t before = std::ranges::count(wordLengths.first(size_t(index)), length);
    const int64_t same = std::ranges::count(wordLengths, length);
    return shuffled[size_t(before + same * std::max(recurrenceCount - 1, 0)) % shuffled.size()];
}

int32_t WordProvider::GetMaxUsedWordLength(int32_t wordLength) const {
    const int32_t *const own = Config().MaxUsedWordOverrides.Find(wordLength);
    return own ? *own : Config().MaxUsedWordPerLength;
}

// Lists the used words by length, oldest first. An entry that isn't text is printed as empty.
std::string WordProvider::PrintUsedWords() const {
    std::string text;
    for (const auto &[length, words] : state.GetUsedWordDict()) {
        text.append(length).append(" :\n     ");
        const std::span<Value> used = words.AsList().Items();
        for (size_t i = 0; i < used.size(); ++i)
            text.append(i ? ",\n     " : "").append(TryConvert<std::string>(used[i]).value_or(""));
        text += "\n";
    }
    return text;
}

void WordProvider::Describe(TypeDescription<WordProvider> type) { type.Constructor<BaseUser &>(); }
DESCRIBED_TYPE(WordProvider, "Tarrowby.WordProvider")

using WordProviderInstaller = AbstractServiceInstaller<WordProvider>;
DESCRIBED_TYPE(WordProviderInstaller, "Tarrowby.WordProviderInstaller")

}

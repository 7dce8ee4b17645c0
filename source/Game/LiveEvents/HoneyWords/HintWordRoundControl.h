#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Random.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

// The rounds of the word event. In each round the player looks for one word, whose letters are among others on a board.
namespace Tarrowby {

class HintWordsTask;

// The letters of a round, and which of them the player has tried and found.
struct FindControl {
    std::set<char32_t> AllLettersOnDisplay;
    std::set<char32_t> MissingLettersToFind;
    // All letters that the player has tried, right and wrong.
    std::set<char32_t> TriedLetters;
    // A letter that occurs twice in the word is listed twice.
    std::vector<char32_t> CorrectlyFoundLetters;
};

struct RoundInfo {
    int32_t RoundNumber() const { return RoundIndex + 1; }
    bool HasWonRound() const { return FindControl && FindControl->MissingLettersToFind.empty(); }
    // The word with underscores for missing letters, such as "C_KE".
    std::string WordWithUnderscores() const;

    int32_t RoundIndex = 0;
    int32_t TotalRound = 0;
    std::string HiddenWord;
    std::string WordHintLocalizationKey;
    std::string AllLettersInDisplaySequence;
    std::optional<Tarrowby::FindControl> FindControl;
    Norvex::RewardModels Rewards;
    // True if the player hasn't seen this new word yet.
    bool PendingDisplayNewWordUnlocked = false;
};

// Mixes the letters of a word with random others, so that there are at least three vowels. Common consonants are
// favoured, and more so from word to word.
class HintWordsLetterScrambler {
public:
    static constexpr int32_t FORCE_VOWEL_COUNT = 3;

    struct ScrambledLettersInfo {
        std::vector<char32_t> AllLettersScrambled;
    };

    explicit HintWordsLetterScrambler(int32_t totalLettersOnScreen) : totalLettersOnScreen(totalLettersOnScreen) {}

    ScrambledLettersInfo GetScrambledLetters(std::u32string_view hiddenWord);

private:
    char32_t GetNextAvailableLetter(const std::vector<char32_t> &taken);
    static std::vector<char32_t> ScrambleAllLetters(const std::vector<char32_t> &letters);

    const int32_t totalLettersOnScreen;
    std::u32string letterPool = U"abcdefghijklmnopqrstuvwxyz";
};

class HintWordRoundControl {
public:
    HintWordRoundControl(HintWordsTask &task, int32_t totalLettersOnScreen)
        : task(task), scrambler(totalLettersOnScreen) {}

    // Null if the task has no word for the player.
    const RoundInfo *CurrentRoundInfo() const { return currentRoundInfo ? &*currentRoundInfo : nullptr; }
    int32_t NumberOfRounds() const;
    bool HasCompletedAllWords() const;

    // Loads the word of the saved state: the first word if there is none, or the next one if that word has been found.
    void LoadRoundFromState();
    void StartNewRound(int32_t roundIndex);
    void GoToNextRound();
    void DisplayedNewWord() { SetPendingDisplayNewWordUnlocked(false); }

    bool CanTryLetter() const;
    // Returns whether this has found a letter of the word. Uses up a guess, even if the letter was tried before.
    bool TryLetter(char32_t letter);

    void DebugSetRoundIndex(int32_t index);
    void DebugSetMissingLastLetter();
    void SetPendingDisplayNewWordUnlocked(bool isPending);

private:
    struct WordAndHint {
        std::string word, hint;
    };
    WordAndHint GetWordAndHint(int32_t round) const;
    void StoreBoard(const std::string &word);
    void InternalUpdateRoundInfo(int32_t round);
    FindControl BuildFindControl(const std::string &word) const;

    HintWordsTask &task;
    HintWordsLetterScrambler scrambler;
    std::optional<RoundInfo> currentRoundInfo;
};

}

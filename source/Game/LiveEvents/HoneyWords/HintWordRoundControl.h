#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Random.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

// One word of the word event is one round: its letters stand on a board among others.
namespace Tarrowby {

class HintWordsTask;

// How far the word is guessed.
struct FindControl {
    std::set<char32_t> AllLettersOnDisplay;
    std::set<char32_t> MissingLettersToFind;
    // Right or wrong.
    std::set<char32_t> TriedLetters;
    // One that stands in the word twice is here twice.
    std::vector<char32_t> CorrectlyFoundLetters;
};

struct RoundInfo {
    int32_t RoundNumber() const { return RoundIndex + 1; }
    bool HasWonRound() const { return FindControl && FindControl->MissingLettersToFind.empty(); }
    // "C_KE"
    std::string WordWithUnderscores() const;

    int32_t RoundIndex = 0;
    int32_t TotalRound = 0;
    std::string HiddenWord;
    std::string WordHintLocalizationKey;
    std::string AllLettersInDisplaySequence;
    std::optional<Tarrowby::FindControl> FindControl;
    Norvex::RewardModels Rewards;
    // The player has not seen yet that this word has come.
    bool PendingDisplayNewWordUnlocked = false;
};

// Hides the letters of a word among others, with at least three vowels. The longer it is used, the more often it takes
// consonants that many words have.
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

    // None where the task has no such word.
    const RoundInfo *CurrentRoundInfo() const { return currentRoundInfo ? &*currentRoundInfo : nullptr; }
    int32_t NumberOfRounds() const;
    // No word of the task is left to find.
    bool HasCompletedAllWords() const;

    // The word at which the player is, or the first one. Behind a word that was found comes the next.
    void LoadRoundFromState();
    void StartNewRound(int32_t roundIndex);
    void GoToNextRound();
    void DisplayedNewWord() { SetPendingDisplayNewWordUnlocked(false); }

    bool CanTryLetter() const;
    // Takes a guess, also for a letter that was tried before.
    bool TryLetter(char32_t letter);

    // For testers.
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

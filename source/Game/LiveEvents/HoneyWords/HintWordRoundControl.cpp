/*
 * Runs the rounds of a task: picks a word and its hint, builds a board of letters around the word
 * and checks guesses until no letter is missing. The saved state comes first: StartNewRound writes
 * word, hint and board there, and InternalUpdateRoundInfo builds the round in memory from it, so
 * new and loaded rounds take the same path. TryLetter changes both copies and must keep them in
 * step. A won round stays current until GoToNextRound is called.
 */
#include "Game/LiveEvents/HoneyWords/HintWordRoundControl.h"

#include "Game/LiveEvents/HoneyWords/HintWordsTask.h"
#include "Game/LiveEvents/HoneyWords/WordProvider.h"

#include "Engine/Services/Services.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

// Looks up the letter as stored and changes it to upper case only for display, since
// MissingLettersToFind holds the letters exactly as they are in HiddenWord. Without a FindControl
// the whole word is shown.
std::string RoundInfo::WordWithUnderscores() const {
    std::u32string shown = ToUtf32(HiddenWord);
    for (char32_t &letter : shown)
        letter = FindControl && FindControl->MissingLettersToFind.contains(letter) ? U'_' : ToUpper(letter);
    return ToUtf8(shown);
}

// --- Scrambled letters ---

HintWordsLetterScrambler::ScrambledLettersInfo
HintWordsLetterScrambler::GetScrambledLetters(std::u32string_view hiddenWord) {
    // Each letter of the word gets one place on the board, however often it occurs. With 10
    // letters on screen, "cake" brings 4 and 6 more are drawn: one vowel to make three, then five
    // from letterPool. A word with more different letters than the screen holds isn't cut.
    std::vector<char32_t> letters;
    for (const char32_t letter : hiddenWord)
        if (!std::ranges::count(letters, letter))
            letters.push_back(letter);
    while (int32_t(letters.size()) < totalLettersOnScreen)
        letters.push_back(GetNextAvailableLetter(letters));
    return {ScrambleAllLetters(letters)};
}

// Draws a letter that isn't on the board yet. Vowels come first, until FORCE_VOWEL_COUNT different
// ones are there, counting those of the word.
char32_t HintWordsLetterScrambler::GetNextAvailableLetter(const std::vector<char32_t> &taken) {
    static constexpr std::u32string_view vowels = U"aeiou", highChanceConsonants = U"rtsnmph";
    const auto isTaken = [&](char32_t letter) { return std::ranges::count(taken, letter) != 0; };
    const auto drawFrom = [&](std::u32string_view pool) {
        size_t index = size_t(SharedRandom().NextInt(0, int32_t(pool.size())));
        // Steps on from a taken letter to the next free one, wrapping at the end: with a and e
        // taken, a draw of index 0 gives i. The loop needs a free letter in the pool. Fewer than
        // three of the five vowels are taken when they are drawn from, and letterPool covers a to
        // z, which is enough for boards of up to 26 letters.
        while (isTaken(pool[index]))
            index = (index + 1) % pool.size();
        return pool[index];
    };
    if (std::ranges::count_if(vowels, isTaken) < FORCE_VOWEL_COUNT)
        return drawFrom(vowels);
    // The pool is a member and keeps growing, by seven letters a draw. At the first such draw r is
    // in it twice among 33 letters, at the second three times among 40.
    letterPool += highChanceConsonants;
    return drawFrom(letterPool);
}

std::vector<char32_t> HintWordsLetterScrambler::ScrambleAllLetters(const std::vector<char32_t> &letters) {
    // Holds the places that are still empty. Erasing a place once it is used gives every letter
    // its own, so the result is a permutation of the input.
    std::vector<size_t> free(letters.size());
    for (size_t i = 0; i < free.size(); ++i)
        free[i] = i;
    std::vector<char32_t> board(letters.size());
    for (const char32_t letter : letters) {
        const auto place = free.begin() + SharedRandom().NextInt(0, int32_t(free.size()));
        board[*place] = letter;
        free.erase(place);
    }
    return board;
}

// --- Rounds ---

int32_t HintWordRoundControl::NumberOfRounds() const { return task.CurrentTaskData().WordCount(); }

// Having no current round counts as completed, as StartNewRound clears it for an index past the
// last word. RoundNumber starts at 1, so the last of three rounds has number 3.
bool HintWordRoundControl::HasCompletedAllWords() const {
    return !currentRoundInfo ||
           (currentRoundInfo->RoundNumber() >= NumberOfRounds() && currentRoundInfo->HasWonRound());
}

// Chooses in steps: the FtueWord while the tutorial is unfinished, then the word configured for
// the round, then one from the WordProvider. An empty FtueWord falls through to the next step. The
// round must be a valid index into DataList.
HintWordRoundControl::WordAndHint HintWordRoundControl::GetWordAndHint(int32_t round) const {
    const HintWordsQuestModelConfigData &config = task.Config();
    WordAndHint chosen;
    if (!task.State().HasBuiltFtue() || !task.State().HasFtueCompleted)
        chosen = {config.FtueWord(), config.FtueCustomHintKey()};
    if (chosen.word.empty()) {
        const HintWordConfigData &entry = task.CurrentTaskData().DataList[size_t(round)];
        // Lower case matches the filler letters of the board; a capital would count as a different
        // letter.
        chosen = {ToLower(entry.Word), entry.CustomHintKey};
        if (entry.Word.empty()) {
            const ServiceRef<WordProvider> words;
            // The place counts through the words of the whole event: if WordsBeforeTask() is 6,
            // round 1 has place 7.
            const int32_t place = task.WordsBeforeTask() + round;
            const WordProvider::Word word =
                config.UseGlobalWordProvider()
                    ? words->GetGlobalWord(config.WordLengths(), place, config.WordProviderSeed(),
                                           config.RecurrenceCount())
                    : words->GetWord(entry.WordLength);
            chosen = {ToLower(word.word), word.hintOverride};
        }
    }
    if (chosen.hint.empty())
        chosen.hint = "bw_hint_" + ToLower(chosen.word);
    return chosen;
}

// Clears the tried letters together with the board, as they belong to the old one.
void HintWordRoundControl::StoreBoard(const std::string &word) {
    const std::vector<char32_t> letters = scrambler.GetScrambledLetters(ToUtf32(word)).AllLettersScrambled;
    task.State().AllLettersInDisplaySequenceSerialized = ToUtf8(std::u32string_view(letters.data(), letters.size()));
    task.State().TriedLettersSerialized = "";
}

void HintWordRoundControl::StartNewRound(int32_t roundIndex) {
    if (roundIndex >= NumberOfRounds())
        return currentRoundInfo.reset();
    HintWordsQuestModelStateData &state = task.State();
    state.TaskHasRoundData = true;
    state.RoundIndex = roundIndex;
    if (!state.HasBuiltFtue())
        task.Ftue().FlagUpFtue();
    // Word, hint, board and pending flag must be in the state before InternalUpdateRoundInfo,
    // which copies them into the round and would choose a word again if the word or hint were
    // empty.
    const WordAndHint chosen = GetWordAndHint(roundIndex);
    state.Hintword = chosen.word;
    state.HintwordHint = chosen.hint;
    StoreBoard(chosen.word);
    state.PendingDisplayNewWordUnlocked = true;
    InternalUpdateRoundInfo(roundIndex);
    task.TrackRoundStart();
}

void HintWordRoundControl::LoadRoundFromState() {
    if (!task.State().TaskHasRoundData)
        return StartNewRound(0);
    // A saved index outside the task's words leaves no current round, and GoToNextRound then does
    // nothing.
    InternalUpdateRoundInfo(task.State().RoundIndex);
    GoToNextRound();
}

void HintWordRoundControl::GoToNextRound() {
    if (!currentRoundInfo || !currentRoundInfo->HasWonRound())
        return;
    // Comes before StartNewRound, whose GetWordAndHint reads the tutorial's flags to decide
    // between the FtueWord and the task's own words.
    task.SetFtueCompleted();
    // RoundNumber is RoundIndex + 1 and thus also the index of the next round. After the last word
    // the won round stays current.
    if (currentRoundInfo->RoundNumber() < NumberOfRounds())
        StartNewRound(currentRoundInfo->RoundNumber());
}

// Rebuilds the round from the saved state and fills gaps in it: an empty word or hint is chosen
// again, and a board that lacks a letter of the word is replaced, which also clears the tried
// letters. This must happen before BuildFindControl reads the state.
void HintWordRoundControl::InternalUpdateRoundInfo(int32_t round) {
    currentRoundInfo.reset();
    HintWordsQuestModelStateData &state = task.State();
    if (round < 0 || round >= NumberOfRounds())
        return;
    if (state.Hintword.Value().empty() || state.HintwordHint.Value().empty()) {
        const WordAndHint chosen = GetWordAndHint(round);
        state.Hintword = chosen.word;
        state.HintwordHint = chosen.hint;
    }
    const std::string word = state.Hintword;
    const std::u32string board = ToUtf32(state.AllLettersInDisplaySequenceSerialized.Value());
    if (std::ranges::any_of(ToUtf32(word), [&](char32_t letter) { return board.find(letter) == board.npos; }))
        StoreBoard(word);
    currentRoundInfo = {.RoundIndex = round,
                        .TotalRound = NumberOfRounds(),
                        .HiddenWord = word,
                        .WordHintLocalizationKey = state.HintwordHint,
                        .AllLettersInDisplaySequence = state.AllLettersInDisplaySequenceSerialized,
                        .FindControl = BuildFindControl(word),
                        .Rewards = task.CurrentTaskData().DataList[size_t(round)].Rewards,
                        .PendingDisplayNewWordUnlocked = state.PendingDisplayNewWordUnlocked};
}

// Sorts the word's letters by whether they were tried. For "apple" with p and z tried, p is listed
// twice as found, and a, l and e are missing.
FindControl HintWordRoundControl::BuildFindControl(const std::string &word) const {
    const std::u32string tried = ToUtf32(task.State().TriedLettersSerialized.Value());
    const std::u32string board = ToUtf32(task.State().AllLettersInDisplaySequenceSerialized.Value());
    FindControl found{.AllLettersOnDisplay = {board.begin(), board.end()},
                      .TriedLetters = {tried.begin(), tried.end()}};
    for (const char32_t letter : ToUtf32(word)) {
        if (found.TriedLetters.contains(letter))
            found.CorrectlyFoundLetters.push_back(letter);
        else
            found.MissingLettersToFind.insert(letter);
    }
    return found;
}

void HintWordRoundControl::SetPendingDisplayNewWordUnlocked(bool isPending) {
    if (currentRoundInfo)
        currentRoundInfo->PendingDisplayNewWordUnlocked = isPending;
    task.State().PendingDisplayNewWordUnlocked = isPending;
}

// --- Guesses ---

// No letter can be tried between a found word and the next one.
bool HintWordRoundControl::CanTryLetter() const {
    return task.TryAmount() >= 1 && currentRoundInfo && !currentRoundInfo->HasWonRound();
}

bool HintWordRoundControl::TryLetter(char32_t letter) {
    if (!CanTryLetter())
        return false;
    task.SetTryAmount(task.TryAmount() - 1);
    // FindControl is set whenever there is a round, as InternalUpdateRoundInfo fills both.
    FindControl &found = *currentRoundInfo->FindControl;
    // A letter that isn't on the board costs a guess but isn't recorded as tried, because the
    // insertion is skipped.
    if (!found.AllLettersOnDisplay.contains(letter) || !found.TriedLetters.insert(letter).second)
        return false;
    task.State().TriedLettersSerialized =
        task.State().TriedLettersSerialized.Value() + ToUtf8(std::u32string_view(&letter, 1));
    if (!found.MissingLettersToFind.erase(letter))
        return false;
    const std::u32string word = ToUtf32(currentRoundInfo->HiddenWord);
    // Adds the letter as often as the word has it, as BuildFindControl does after loading, so that
    // the list reaches the length of the word when it is won.
    found.CorrectlyFoundLetters.insert(found.CorrectlyFoundLetters.end(), size_t(std::ranges::count(word, letter)),
                                       letter);
    return true;
}

// --- For testers ---

void HintWordRoundControl::DebugSetRoundIndex(int32_t index) {
    // With no rounds the upper limit is -1, so this passes 0 and StartNewRound clears the current
    // round.
    StartNewRound(std::max(0, std::min(index, NumberOfRounds() - 1)));
}

void HintWordRoundControl::DebugSetMissingLastLetter() {
    task.SetTryAmount(100);
    StartNewRound(std::max<int32_t>(0, task.State().RoundIndex));
    if (!currentRoundInfo)
        return;
    // A copy, since TryLetter erases from the original. For "cake" the set is a, c, e, k in order,
    // so k is left to find.
    const std::set<char32_t> missing = currentRoundInfo->FindControl->MissingLettersToFind;
    for (auto letter = missing.begin(); letter != std::prev(missing.end()); ++letter)
        TryLetter(*letter);
    SetPendingDisplayNewWordUnlocked(false);
}

}

/*
 * Makes the hidden pattern of a stage, takes the player's cupcakes one by one and judges full
 * guesses. A new pattern is drawn or taken from the settings, saved, and read back through
 * SyncDataFromState, which fills the members from the state. Placing and taking back change the
 * current guess and the tokens; TrySubmitCurrentGuess then records the guess and either keeps the
 * right cupcakes or moves on to the next stage. Guesses hold indices in the pattern, so two
 * cupcakes of one colour stay distinct, but they are judged by colour. State and members must
 * change together, or the next refresh brings back the saved version.
 */
#include "Game/LiveEvents/Cupcakes/ColorScrambleGemModel.h"
#include "Game/LiveEvents/Cupcakes/ColorScrambleTracking.h"
#include "Game/Player/Runs.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

#include <numeric>
#include <set>

// The rules of the Cupcake Window: how a pattern is made, guessed and remembered.
namespace Tarrowby {

using namespace Norvex;

static constexpr std::string_view CURRENT_PATTERN = "currentPattern", CURRENT_GUESS = "currentGuess",
                                  STARTING_SCRAMBLE = "startingScramble", COLOR_INDEX_FAILS = "colorIndexFails",
                                  PREVIOUS_GUESSES = "previousGuesses", PREVIOUS_PATTERNS = "previousPatterns";

// --- Saving: four bits for each place, the first place in the lowest bits ---

uint32_t ColorScrambleGemModel::ConvertPatternToStoredInt(const Colors &pattern) const {
    // Eight places of four bits fill the 32 bits, so a longer pattern wouldn't fit. Colour numbers
    // 3 and 5 give 3 + 5 * 16 = 83. A number above 15 would spill into the next place and is left
    // out, which leaves 0 there.
    uint32_t stored = 0;
    for (size_t i = 0; i < pattern.size() && i < size_t(MAX_PATTERN_LENGTH); ++i)
        if (const uint32_t number = palette->ColorIdToNumber(pattern[i]); number <= MAX_COLORS)
            stored |= number << (4 * i);
    return stored;
}

ColorScrambleGemModel::Colors ColorScrambleGemModel::ConvertStoredIntToPattern(uint32_t stored) const {
    Colors pattern;
    // Reads the lowest place first: 83 gives colour number 3, then 5. It stops when only zeros are
    // left, so zeros at the end are not restored. Without a palette the result is empty, which
    // SyncDataFromState takes as no pattern.
    for (; stored && palette; stored >>= 4)
        pattern.push_back(palette->ColorNumberToId(stored & 15));
    return pattern;
}

// Each index is stored plus 1, so that 0 can mean an empty place. The guess {2, -1, 0} gives 3 + 0
// * 16 + 1 * 256 = 259.
uint32_t ColorScrambleGemModel::ConvertIndexListToStoredInt(const Indices &indices) {
    uint32_t stored = 0;
    for (size_t i = 0; i < indices.size() && i < size_t(MAX_PATTERN_LENGTH); ++i)
        if (indices[i] >= 0 && indices[i] < MAX_PATTERN_LENGTH)
            stored |= uint32_t(indices[i] + 1) << (4 * i);
    return stored;
}

// Leaves out empty places at the end.
ColorScrambleGemModel::Indices ColorScrambleGemModel::ConvertStoredIntToIndexList(uint32_t stored) {
    Indices indices;
    for (; stored; stored >>= 4) {
        const auto number = int32_t(stored & 15);
        // Takes off the 1 that was added when saving, so 259 gives {2, -1, 0} again. Numbers from
        // 9 to 15 can't be an index and read as empty places.
        indices.push_back(number >= 1 && number <= MAX_PATTERN_LENGTH ? number - 1 : -1);
    }
    return indices;
}

// --- A stage's pattern ---

ColorScrambleGemModel::Colors ColorScrambleGemModel::ManualPatternOf(const ColorScrambleStage &stage) const {
    Colors pattern;
    for (const std::string &name : stage.ManualPattern) {
        std::optional<ColorId> color = ParseEnum<ColorId>(ToLower(name));
        // A number wins over a name and is used as the value of the colour itself.
        if (const std::optional<int32_t> number = TryParse<int32_t>(name))
            color = ColorId(*number);
        if (!color) {
            TypedLogger().Error("Failed to parse color ID: {0}", name);
            // One unreadable entry gives up the whole pattern, since a shorter row would be a
            // different puzzle.
            return {};
        }
        pattern.push_back(*color);
    }
    return pattern;
}

// An empty result means failure, and TryGenerateCurrentPattern then leaves the stage without a
// pattern. A manual pattern goes before the difficulty and skips the checks on it. The checks come
// before DrawPattern, which relies on them for its ranges and its palette.
ColorScrambleGemModel::Colors ColorScrambleGemModel::TryGeneratePattern(Randomizer &randomizer,
                                                                        int32_t stageIndex) const {
    const auto fail = [&](const std::string &fault) {
        TypedLogger().Error(fault);
        return Colors();
    };
    const std::string index = ToText(stageIndex);
    if (StageCount() == 0)
        return fail("No stage data exists");
    if (stageIndex < 0 || stageIndex >= StageCount())
        return fail("No stage data exists for index " + index);
    const ColorScrambleStage &stage = CustomData().Stages[size_t(stageIndex)];
    if (!stage.ManualPattern.empty())
        return ManualPatternOf(stage);
    if (stage.difficulty.empty())
        return fail("No valid manual data or difficulty exists for stage " + index);
    const auto found = CustomData().Difficulties.find(stage.difficulty);
    if (found == CustomData().Difficulties.end())
        return fail("No difficulty data exists for " + stage.difficulty + " for stage " + index);
    const ColorScrambleDifficulty &difficulty = found->second;
    // Both lengths are checked because a maximum of 0 means that none is set, and then the minimum
    // alone could be too great for the 32 bits.
    if (std::max(difficulty.MinPatternLength, difficulty.MaxPatternLength) > MAX_PATTERN_LENGTH)
        return fail(Format("Pattern length exceeds max of {0} for stage ", MAX_PATTERN_LENGTH) + index);
    if (difficulty.MaxPatternLength > 0 && difficulty.MaxPatternLength < difficulty.MinPatternLength)
        return fail("Min pattern length exceeds max pattern length for stage " + index);
    if (difficulty.MaxUniqueColors > 0 && difficulty.MaxUniqueColors < difficulty.MinUniqueColors)
        return fail("Min unique colors exceeds max unique colors for stage " + index);
    if (!palette || palette->Colors().empty())
        return fail("No palette data exists");
    return DrawPattern(randomizer, difficulty);
}

ColorScrambleGemModel::Colors ColorScrambleGemModel::DrawPattern(Randomizer &randomizer,
                                                                 const ColorScrambleDifficulty &difficulty) const {
    // The upper bound is exclusive, hence the added 1: lengths from 4 to 6 call for a draw between
    // 4 and 7.
    const int32_t length = randomizer.CreateInt(
        std::max(1, difficulty.MinPatternLength),
        (difficulty.MaxPatternLength > 0 ? difficulty.MaxPatternLength : MAX_VISUAL_PATTERN_LENGTH) + 1);
    // Unless repeats are allowed, one place gets a colour that no remembered pattern has there.
    // That alone makes the new pattern differ from each of them. If no such colour is left, the
    // pattern is drawn freely and may repeat.
    const auto unused =
        CustomData().RepeatPatternsEnabled ? std::nullopt : TryGenerateUnusedColorAtIndex(randomizer, length);

    Colors colors = palette->Colors();
    // The most colours that the pattern may have, but never more than there are.
    const auto available = int32_t(colors.size());
    // Without a set maximum the length isn't considered here, so there may be more colours than
    // places. The loop that hands out places stops when they run out.
    const int32_t most = difficulty.MaxUniqueColors > 0 ? std::min({available, length, difficulty.MaxUniqueColors})
                                                        : std::min(available, MAX_VISUAL_PATTERN_LENGTH);
    // The minimum is capped at the maximum, so that the range is never empty. With 10 colours, a
    // length of 5, a minimum of 3 and a maximum of 4, the count is 3 or 4.
    const int32_t colorCount = randomizer.CreateInt(std::min(most, std::max(1, difficulty.MinUniqueColors)), most + 1);
    randomizer.ShuffleList(colors);
    Indices places(size_t(length), 0);
    std::iota(places.begin(), places.end(), 0);
    if (unused) {
        // The unused colour moves to the front, so that it is among the first colorCount colours,
        // which are the ones used. Its place is taken out of the free ones, so that no other
        // colour gets it.
        std::erase(colors, unused->Color);
        colors.insert(colors.begin(), unused->Color);
        std::erase(places, unused->Index);
    }

    // Each chosen colour gets one place, so that it appears. The other places get any of these colours.
    std::map<int32_t, ColorId> chosen;
    if (unused)
        chosen[unused->Index] = unused->Color;
    // Skips the colour that already has its place: with 3 colours, only colors[1] and colors[2]
    // still need one.
    const size_t first = unused ? 1 : 0;
    if (size_t(colorCount) > first) {
        randomizer.ShuffleList(places);
        for (size_t i = 0; i + first < size_t(colorCount) && i < places.size(); ++i)
            chosen[places[i]] = colors[i + first];
    }
    Colors pattern;
    for (int32_t place = 0; place < length; ++place) {
        const auto own = chosen.find(place);
        // The other places draw from the first colorCount colours only, which keeps the number of
        // different colours within the limit.
        pattern.push_back(own != chosen.end() ? own->second : colors[size_t(randomizer.CreateInt(0, colorCount))]);
    }
    return pattern;
}

std::optional<ColorScrambleGemModel::ColorAtIndex>
ColorScrambleGemModel::TryGenerateUnusedColorAtIndex(Randomizer &randomizer, int32_t length) const {
    if (previousPatterns.empty())
        return std::nullopt;
    std::vector<std::pair<int32_t, Colors>> open;
    for (int32_t place = 0; place < length; ++place) {
        Colors candidates = palette->Colors();
        // Strikes out each colour that a remembered pattern has at this place. Patterns too short
        // to reach the place strike out nothing.
        for (const Colors &pattern : previousPatterns)
            if (size_t(place) < pattern.size())
                std::erase(candidates, pattern[size_t(place)]);
        if (!candidates.empty())
            open.emplace_back(place, candidates);
    }
    if (open.empty())
        return std::nullopt;
    // The place is drawn before the colour, so a place with many colours left is no more likely
    // than one with few.
    const auto &[place, candidates] = open[size_t(randomizer.CreateInt(0, int32_t(open.size())))];
    return ColorAtIndex{candidates[size_t(randomizer.CreateInt(0, int32_t(candidates.size())))], place};
}

void ColorScrambleGemModel::TryGenerateCurrentPattern() {
    if (HasCurrentPattern() || CurrentStageIndex() >= StageCount())
        return;
    // A stage that would pay nothing isn't started at all.
    if (!TryGetRewardsForStage(CurrentStageIndex())) {
        TypedLogger().Error("No reward data exists for index {0}", CurrentStageIndex());
        return;
    }
    // The seed isn't saved, unlike the one for rewards, since the finished pattern is saved
    // itself.
    Randomizer randomizer(Randomizer::RandomSeed());
    const Colors pattern = TryGeneratePattern(randomizer, CurrentStageIndex());
    if (pattern.empty())
        return;
    // When the states of two devices are merged, the higher run number wins. A wrong guess adds only 1 to it, so
    // guesses on another device can't undo the new pattern.
    BeginRun(*this, 1000);
    // Clears the guesses and failed colours of the last pattern, which would be wrong for the new
    // one. The history of patterns is kept.
    ResetCurrentPatternData();
    SetStateData(CURRENT_PATTERN, ConvertPatternToStoredInt(pattern));
    // The scramble holds each index of the pattern exactly once, in random order, so the player is
    // offered just the cupcakes that the solution needs.
    Indices scramble(pattern.size(), 0);
    std::iota(scramble.begin(), scramble.end(), 0);
    randomizer.ShuffleList(scramble);
    SetStateData(STARTING_SCRAMBLE, ConvertIndexListToStoredInt(scramble));
    // Fills the members from what was just saved, so that they match what a restart would read.
    SyncDataFromState();
}

// --- Reading and resetting the state ---

void ColorScrambleGemModel::SyncDataFromState() {
    currentPattern = ConvertStoredIntToPattern(GetStateData<uint32_t>(CURRENT_PATTERN, 0));
    const auto read = [this](std::string_view key, auto convert) {
        std::vector<decltype(convert(0u))> lists;
        if (const List stored = GetStateData<List>(key, nullptr))
            for (const Value &word : stored)
                lists.push_back(convert(Convert<uint32_t>(word)));
        return lists;
    };
    // Read before the checks on the current pattern, since the history is needed to draw the next
    // one even when there is none now.
    previousPatterns = read(PREVIOUS_PATTERNS, [this](uint32_t word) { return ConvertStoredIntToPattern(word); });
    if (currentPattern.empty())
        return ClearCurrentPattern();
    // A colour that can't be shown makes the puzzle unsolvable. Once it is cleared, Refresh can go
    // on to draw a new pattern for the same stage.
    if (std::ranges::count(currentPattern, ColorId::none) > 0) {
        TypedLogger().Error("CurrentPattern had an invalid colorId. Clearing.");
        return ClearCurrentPattern();
    }
    currentGuess = ConvertStoredIntToIndexList(GetStateData<uint32_t>(CURRENT_GUESS, 0));
    startingScramble = ConvertStoredIntToIndexList(GetStateData<uint32_t>(STARTING_SCRAMBLE, 0));
    previousGuesses = read(PREVIOUS_GUESSES, &ColorScrambleGemModel::ConvertStoredIntToIndexList);
    // Both work on the members just read: the first compares the newest previous guess with the
    // pattern, the second takes the placed cupcakes out of the scramble.
    RefreshGuessSolvedStatus();
    RefreshRemainingScramble();
}

// Drops the pattern and all that belongs to it, in the members and in the state. The stage index
// and the earlier patterns stay.
void ColorScrambleGemModel::ClearCurrentPattern() {
    currentPattern.clear();
    if (GetStateData<uint32_t>(CURRENT_PATTERN, 0) != 0)
        SetStateData(CURRENT_PATTERN, 0u);
    ResetCurrentPatternData();
}

// Writes only what has changed, since each refresh may call this.
void ColorScrambleGemModel::ResetCurrentPatternData() {
    currentGuess.clear();
    guessSolvedStatus.clear();
    startingScramble.clear();
    remainingScramble.clear();
    previousGuesses.clear();
    for (const std::string_view word : {CURRENT_GUESS, STARTING_SCRAMBLE})
        if (GetStateData<uint32_t>(word, 0) != 0)
            SetStateData(word, 0u);
    for (const std::string_view tree : {PREVIOUS_GUESSES, COLOR_INDEX_FAILS})
        if (!GetStateData<Value>(tree, nullptr).IsNull())
            SetStateData(tree, nullptr);
}

void ColorScrambleGemModel::RefreshRemainingScramble() {
    // Placed cupcakes turn to -1 but the others keep their positions, so the offered row doesn't
    // shift. The scramble {2, 0, 1} with the guess {0} gives {2, -1, 1}.
    remainingScramble = startingScramble;
    for (int32_t &index : remainingScramble)
        if (std::ranges::count(currentGuess, index) > 0)
            index = -1;
}

void ColorScrambleGemModel::RefreshGuessSolvedStatus() {
    guessSolvedStatus.clear();
    if (previousGuesses.empty())
        return;
    const Indices &newest = previousGuesses.front();
    // Compares colours, not indices. In the pattern red, blue, red the guess {2, 1, 0} is right
    // everywhere, though the two red cupcakes are swapped.
    for (size_t place = 0; place < std::min(newest.size(), currentPattern.size()); ++place)
        guessSolvedStatus.push_back(IsIndexValidForCurrentPattern(newest[place]) &&
                                    currentPattern[size_t(newest[place])] == currentPattern[place]);
}

// --- Current pattern and guess ---

int32_t ColorScrambleGemModel::CurrentPatternUniqueColorCount() const {
    return int32_t(std::set(currentPattern.begin(), currentPattern.end()).size());
}

ColorScrambleGemModel::Colors ColorScrambleGemModel::CurrentGuessColors() const {
    Colors colors;
    // An empty place becomes none, so that the colours after it keep their places.
    for (const int32_t index : currentGuess)
        if (index < int32_t(currentPattern.size()))
            colors.push_back(index < 0 ? ColorId::none : currentPattern[size_t(index)]);
    return colors;
}

bool ColorScrambleGemModel::IsCurrentStageStarted() const {
    return !previousGuesses.empty() ||
           std::ranges::any_of(currentGuess, [this](int32_t index) { return IsIndexValidForCurrentPattern(index); });
}

bool ColorScrambleGemModel::IsGuessIndexPreviouslySolved(int32_t guessIndex) const {
    return guessIndex >= 0 && guessIndex < int32_t(guessSolvedStatus.size()) && guessSolvedStatus[size_t(guessIndex)];
}

bool ColorScrambleGemModel::IsColorAlreadyFailedAtGuessIndex(ColorId colorId, int32_t guessIndex) const {
    // A place outside the row counts as failed, so that nothing can be put there.
    if (guessIndex < 0 || guessIndex >= MAX_PATTERN_LENGTH)
        return true;
    const Dictionary fails = GetStateData<Dictionary>(COLOR_INDEX_FAILS, nullptr);
    const Value *mask = fails ? fails.Find(NameOf(colorId)) : nullptr;
    // Bit n stands for place n: a mask of 5, binary 101, bars the colour from places 0 and 2.
    return mask && (Convert<uint32_t>(*mask) >> guessIndex & 1) != 0;
}

// --- Placing cupcakes ---

std::optional<int32_t> ColorScrambleGemModel::TryGetNextAvailableGuessIndex() const {
    if (!HasCurrentPattern())
        return std::nullopt;
    // Finds the first gap, or the end of the list if there is none. In a pattern of 3, the guess
    // {2, -1, 0} gives place 1 and {2} also gives 1. A full guess gives 3, which is past the
    // pattern, so there is no place.
    const auto free =
        std::ranges::find_if_not(currentGuess, [this](int32_t index) { return IsIndexValidForCurrentPattern(index); });
    const auto place = int32_t(free - currentGuess.begin());
    return IsIndexValidForCurrentPattern(place) ? std::optional(place) : std::nullopt;
}

std::optional<int32_t> ColorScrambleGemModel::CanAddPatternIndexToGuess(int32_t patternIndex) const {
    const std::optional<int32_t> place = TryGetNextAvailableGuessIndex();
    // The order of the tests matters: the place and the index must be valid before they are used
    // to look up the colour. An index that is already in the guess is refused, since each cupcake
    // exists once.
    const bool canGo = place && IsIndexValidForCurrentPattern(patternIndex) && Tokens() >= 1 &&
                       std::ranges::count(currentGuess, patternIndex) == 0 &&
                       !IsColorAlreadyFailedAtGuessIndex(currentPattern[size_t(patternIndex)], *place);
    return canGo ? place : std::nullopt;
}

// Each change to the guess during play must end here, or the saved guess and the offered cupcakes
// no longer match it.
void ColorScrambleGemModel::StoreCurrentGuess() {
    SetStateData(CURRENT_GUESS, ConvertIndexListToStoredInt(currentGuess));
    RefreshRemainingScramble();
}

std::optional<int32_t> ColorScrambleGemModel::TryAddPatternIndexToGuess(int32_t patternIndex) {
    const std::optional<int32_t> place = CanAddPatternIndexToGuess(patternIndex);
    if (!place)
        return std::nullopt;
    // The token is paid when the cupcake is placed, not when the guess is submitted.
    // TryRemoveLastAddedPatternIndexFromGuess gives it back.
    SetTokens(Tokens() - 1);
    TellBadge();
    // The guess can be shorter than the pattern, as empty places at its end aren't saved. The next
    // place is at most one past the end.
    if (size_t(*place) >= currentGuess.size())
        currentGuess.resize(size_t(*place) + 1, -1);
    currentGuess[size_t(*place)] = patternIndex;
    StoreCurrentGuess();
    return place;
}

std::optional<ColorScrambleGemModel::TakenBack> ColorScrambleGemModel::TryRemoveLastAddedPatternIndexFromGuess() {
    auto place = int32_t(currentGuess.size()) - 1;
    // Gaps are filled from the left, so the last added cupcake is the rightmost one. Those kept
    // from the last guess are skipped: they weren't paid for again, so taking one back would give
    // a token for nothing.
    while (place >= 0 &&
           (!IsIndexValidForCurrentPattern(currentGuess[size_t(place)]) || IsGuessIndexPreviouslySolved(place)))
        --place;
    if (place < 0)
        return std::nullopt;
    TakenBack taken{.GuessIndex = place, .PatternIndex = std::exchange(currentGuess[size_t(place)], -1)};
    // Must come before the search, because until the scramble is rebuilt this cupcake still shows
    // as -1 there.
    StoreCurrentGuess();
    const auto offered = std::ranges::find(remainingScramble, taken.PatternIndex);
    taken.ScrambleIndex = offered == remainingScramble.end() ? -1 : int32_t(offered - remainingScramble.begin());
    SetTokens(Tokens() + 1);
    TellBadge();
    return taken;
}

bool ColorScrambleGemModel::CanSubmitCurrentGuess() const {
    // An equal length isn't enough, since right cupcakes kept from the last guess leave gaps
    // between them.
    return HasCurrentPattern() && currentGuess.size() == currentPattern.size() &&
           std::ranges::all_of(currentGuess, [this](int32_t index) { return IsIndexValidForCurrentPattern(index); });
}

int32_t ColorScrambleGemModel::MissingTokens() const {
    const auto placed = int32_t(
        std::ranges::count_if(currentGuess, [this](int32_t index) { return IsIndexValidForCurrentPattern(index); }));
    // Only empty places need tokens: a pattern of 5 with 2 placed and 1 token in hand lacks 2.
    // Spare tokens give 0, not a negative number.
    return std::max(0, int32_t(currentPattern.size()) - placed - Tokens());
}

bool ColorScrambleGemModel::CanCompleteCurrentGuess() const {
    // A full guess gives false, as there is nothing left to place. The pattern is checked too,
    // since without one nothing is missing either.
    return HasCurrentPattern() && !CanSubmitCurrentGuess() && MissingTokens() == 0;
}

// --- Judging a guess ---

std::optional<bool> ColorScrambleGemModel::TrySubmitCurrentGuess() {
    if (!CanSubmitCurrentGuess())
        return std::nullopt;
    const Dictionary known = GetStateData<Dictionary>(COLOR_INDEX_FAILS, nullptr);
    // Works on a copy, so that the saved masks change only through SetStateData below.
    const Dictionary fails = known ? Value(known).Clone().AsDictionary() : Dictionary();
    int32_t right = 0;
    for (size_t place = 0; place < currentGuess.size(); ++place) {
        const ColorId color = currentPattern[size_t(currentGuess[place])];
        const Value *stored = fails.Find(NameOf(color));
        const uint32_t mask = stored ? Convert<uint32_t>(*stored) : 0, bit = 1u << place;
        const bool isRight = color == currentPattern[place];
        right += isRight;
        // The masks belong to colours, so cupcakes of one colour share them. A colour with mask 1
        // that is wrong at place 2 gets 1 | 4 = 5. A right colour has its bit cleared, so that it
        // can go there again.
        fails.Set(NameOf(color), isRight ? mask & ~bit : mask | bit);
    }
    // Tracked before the guess is emptied, while the full row can still be read.
    if (tracking)
        tracking->TrackGuessSubmitted(*this, right);
    // Each step needs the one before: the solved places are read from the newest saved guess, and
    // the reset keeps the cupcakes in those places.
    SavePreviousGuess();
    RefreshGuessSolvedStatus();
    ResetCurrentGuess();
    SetStateData(COLOR_INDEX_FAILS, fails);
    if (right < int32_t(currentPattern.size())) {
        BeginRun(*this);
        TryExitLastChance();
        return false;
    }
    // The pattern must be remembered before it is cleared. Clearing it and raising the index then
    // let TryGenerateCurrentPattern draw for the next stage, and that draw already avoids the
    // pattern just solved.
    SavePreviousPattern();
    ClearCurrentPattern();
    SetCurrentStageIndex(CurrentStageIndex() + 1);
    if (CurrentStageIndex() < StageCount()) {
        TryGenerateCurrentPattern();
        TryExitLastChance();
    } else {
        // Adds 1000 to the run number; a wrong guess adds only 1. The higher number wins when the states of two devices
        // are merged, so the solved pattern can't come back.
        BeginRun(*this, 1000);
        // The rewards of the last stage are still unclaimed as a rule, and then the event stays
        // open for them.
        TryCompleteEvent();
    }
    TellBadge();
    return true;
}

// Returns the list with the new word in front, cut to at most this length.
static List WithWord(const List &stored, uint32_t word, size_t most) {
    const List words{word};
    if (stored)
        for (const Value &older : stored)
            if (words.Count() < most)
                words.Add(older);
    return words;
}

void ColorScrambleGemModel::SavePreviousGuess() {
    // State and member get the same row in front and the same limit, so a later SyncDataFromState
    // reads back what is held here.
    SetStateData(PREVIOUS_GUESSES, WithWord(GetStateData<List>(PREVIOUS_GUESSES, nullptr),
                                            ConvertIndexListToStoredInt(currentGuess), MAX_PREVIOUS_GUESSES_HISTORY));
    previousGuesses.insert(previousGuesses.begin(), currentGuess);
    previousGuesses.resize(std::min(previousGuesses.size(), MAX_PREVIOUS_GUESSES_HISTORY));
}

// The patterns kept here are the ones that TryGenerateUnusedColorAtIndex avoids. A sixth one
// pushes out the oldest, which may then come again.
void ColorScrambleGemModel::SavePreviousPattern() {
    SetStateData(PREVIOUS_PATTERNS, WithWord(GetStateData<List>(PREVIOUS_PATTERNS, nullptr),
                                             ConvertPatternToStoredInt(currentPattern), MAX_PREVIOUS_PATTERN_HISTORY));
    previousPatterns.insert(previousPatterns.begin(), currentPattern);
    previousPatterns.resize(std::min(previousPatterns.size(), MAX_PREVIOUS_PATTERN_HISTORY));
}

// Empties the guess, except for the cupcakes that were right. They cost nothing more.
void ColorScrambleGemModel::ResetCurrentGuess() {
    const bool isAnySolved = std::ranges::count(guessSolvedStatus, true) > 0;
    // With nothing right, an empty list will do. Otherwise the list needs its full length, so that
    // kept cupcakes can stand behind gaps: if places 0 and 2 of {3, 1, 2, 0} were right, {3, -1,
    // 2, -1} remains. No tokens are given back for the wrong ones.
    currentGuess.assign(isAnySolved ? currentPattern.size() : 0, -1);
    for (int32_t place = 0; place < int32_t(currentGuess.size()); ++place)
        if (IsGuessIndexPreviouslySolved(place))
            currentGuess[size_t(place)] = previousGuesses.front()[size_t(place)];
    StoreCurrentGuess();
}

}

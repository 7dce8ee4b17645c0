/*
 * Stores the best results of levels compactly, so that they outlast the levels' full records.
 * Level n has the character at index n - 1 in the texts for stars and medals, while scores are
 * looked up by the level's number as text. Keep copies from a record into this store, Restore
 * copies back into a new record, and Of combines both sources.
 */
#include "Game/Player/LevelStars.h"

#include "Game/Player/Levels.h"

#include "Engine/State/UntypedDictionaryHelper.h"

#include <algorithm>

namespace Tarrowby {

// Fills the places of levels without a result, so that they differ from a stored 0.
static constexpr char unknown = '-';

static std::string KeptDigits(const Dictionary &state, std::string_view key) {
    return ReadStored<std::string>(state, key, "", IfMissing::LeaveMissing);
}

// In "31-2", level 4 gives 2, while level 3 gives nothing because its place is a filler. Levels
// below 1 or past the end give nothing either.
static std::optional<int32_t> KeptDigit(const Dictionary &state, std::string_view key, int32_t level) {
    const std::string kept = KeptDigits(state, key);
    const char digit = level >= 1 && size_t(level) <= kept.size() ? kept[size_t(level) - 1] : unknown;
    return digit >= '0' && digit <= '9' ? std::optional(digit - '0') : std::nullopt;
}

// The level must be at least 1 and the digit from 0 to 9; Keep sees to both. Storing 2 for level 4
// in "3" first pads it to "3---" and then gives "3--2". The text is never shortened.
static void KeepDigit(const Dictionary &state, std::string_view key, int32_t level, int32_t digit) {
    std::string kept = KeptDigits(state, key);
    kept.resize(std::max(kept.size(), size_t(level)), unknown);
    kept[size_t(level) - 1] = char('0' + digit);
    WriteStored<std::string>(state, key, kept);
}

static Dictionary RecordOfLevel(const Dictionary &state, int32_t level) {
    return Norvex::UntypedDictionaryHelper::GetSubSubDictionary(state, "levels", ToText(level), false, false);
}

static int32_t ScoreIn(const Dictionary &record) {
    return ReadStored<int32_t>(record, LevelData::SCORE, 0, IfMissing::LeaveMissing);
}

static int32_t KeptScore(const Dictionary &state, int32_t level) {
    return Norvex::UntypedDictionaryHelper::GetAtPath<int32_t>(state, LevelStars::SCORES_KEY, ToText(level), 0);
}

std::optional<int32_t> LevelStars::Of(int32_t level) const {
    std::optional<int32_t> best = KeptDigit(state, KEY, level);
    // A level that was only looked at has an empty record, which doesn't count as won with 0 stars.
    const Dictionary record = RecordOfLevel(state, level);
    // Limited to 9 because each level has a single character.
    const int32_t stars = std::clamp(ReadStored<int32_t>(record, LevelData::STARS, 0, IfMissing::LeaveMissing), 0, 9);
    // A score above 0 proves a win even with 0 stars, so the result is then 0 and not empty. A
    // kept 2 still beats a record with 1.
    if (stars > 0 || ScoreIn(record) > 0)
        best = std::max(best.value_or(0), stars);
    return best;
}

void LevelStars::Keep(int32_t level) const {
    if (level < 1)
        return;
    // Of already includes the kept digit, so a weaker record can't lower it.
    if (const std::optional<int32_t> stars = Of(level))
        KeepDigit(state, KEY, level, *stars);
    const Dictionary record = RecordOfLevel(state, level);
    const int32_t medal = ReadStored<int32_t>(record, LevelData::GOLD_MEDAL_STATE, 0, IfMissing::LeaveMissing);
    // The record's medal state replaces the kept one, even a higher one. A state of 0 leaves the
    // kept digit as it is.
    if (medal > 0 && medal <= 9)
        KeepDigit(state, MEDALS_KEY, level, medal);
    if (const int32_t score = ScoreIn(record); score > KeptScore(state, level))
        Norvex::UntypedDictionaryHelper::SetAtPath(state, SCORES_KEY, ToText(level), score);
}

// Writes only what has been kept; other fields of the record stay untouched.
void LevelStars::Restore(int32_t level, const LevelData &record) const {
    if (const std::optional<int32_t> stars = KeptDigit(state, KEY, level))
        record.SetStars(*stars);
    if (const std::optional<int32_t> medal = KeptDigit(state, MEDALS_KEY, level))
        record.SetGoldMedalState(GoldMedalStateEnum(*medal));
    if (const int32_t score = KeptScore(state, level); score > 0)
        record.SetScore(score);
}

// The first level must be at least 1, as one less is the length that remains: 3 turns "3122" into
// "31", and 1 empties the text. Texts that end before that level aren't written.
void LevelStars::Forget(int32_t firstLevel) const {
    for (const std::string_view key : {KEY, MEDALS_KEY})
        if (const std::string kept = KeptDigits(state, key); size_t(firstLevel) <= kept.size())
            WriteStored<std::string>(state, key, kept.substr(0, size_t(firstLevel) - 1));
    const Dictionary scores = Norvex::UntypedDictionaryHelper::GetSubDictionary(state, SCORES_KEY, false);
    if (!scores)
        return;
    const Dictionary left;
    // The scores to keep go into a new dictionary, so nothing is removed from the one being walked
    // through. A key that is no number counts as 0 and stays.
    for (const auto &[level, score] : scores)
        if (TryParse<int32_t>(level).value_or(0) < firstLevel)
            left.Set(level, score);
    state.Set(SCORES_KEY, left);
}

}

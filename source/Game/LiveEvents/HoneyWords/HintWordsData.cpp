/*
 * Reads the event's words from its configuration and resets its saved state between days. Parsing
 * is tolerant: unusable values become defaults instead of errors. The parsed tasks and the word
 * lengths derived from them are built on first use and kept until OnConfigChange.
 */
#include "Game/LiveEvents/HoneyWords/HintWordsData.h"

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/Player/Tutorials.h"

namespace Tarrowby {

using namespace Norvex;

// --- Configuration ---

RewardModels HintWordConfigData::GetRewards(const Value &rewards) {
    RewardModels models;
    if (rewards.IsList())
        for (const Value &reward : rewards.AsList().Items())
            models.emplace_back().FromObject(reward);
    return models;
}

void HintWordConfigData::FromObject(const Value &from) {
    if (!from.IsDictionary())
        return;
    const Dictionary entry = from.AsDictionary();
    Word = Lenient<std::string>(entry, "word").value_or("");
    CustomHintKey = Lenient<std::string>(entry, "customHintKey").value_or("");
    WordLength = Lenient<int32_t>(entry, "wordLength").value_or(0);
    Rewards = GetRewards(ValueAt(entry, "rewards"));
}

// An entry that isn't a dictionary still takes its place, with default values, so a list of three
// gives three rounds.
void HintWordConfigTaskData::FromObject(const Value &from) {
    DataList.clear();
    if (from.IsList())
        for (const Value &word : from.AsList().Items())
            DataList.emplace_back().FromObject(word);
}

int64_t HintWordsQuestModelConfigData::TaskStartTimeMs() const {
    // The cast isn't checked at run time, so the model passed to the constructor must be a
    // BaseTBQuestModel.
    return static_cast<const BaseTBQuestModel &>(model).StartTime();
}

Dictionary HintWordsQuestModelConfigData::TaskDataObject(int32_t index) const {
    const List all = Tasks();
    // The order of the checks matters: a negative index is rejected before it is converted to
    // size_t. An entry that isn't a dictionary gives null too.
    const bool isThere = index >= 0 && size_t(index) < all.Count() && all[size_t(index)].IsDictionary();
    return isThere ? all[size_t(index)].AsDictionary() : nullptr;
}

const std::vector<HintWordConfigTaskData> &HintWordsQuestModelConfigData::HintWordsConfigTaskDatas() const {
    if (!tasks) {
        tasks.emplace(size_t(NumberOfTasks()));
        for (size_t i = 0; i < tasks->size(); ++i)
            (*tasks)[i].FromObject(ValueAt(TaskDataObject(int32_t(i)), "hintWords"));
    }
    return *tasks;
}

// Days with lengths 4, 5 and 6, 7 give 4, 5, 6, 7, so a word's index here is the number of words
// before its day plus its round.
const std::vector<int32_t> &HintWordsQuestModelConfigData::WordLengths() const {
    if (!wordLengths) {
        wordLengths.emplace();
        for (const HintWordConfigTaskData &task : HintWordsConfigTaskDatas())
            for (const HintWordConfigData &word : task.DataList)
                wordLengths->push_back(word.WordLength);
    }
    return *wordLengths;
}

// Both caches go together, as the lengths come from the tasks. References returned earlier become
// invalid.
void HintWordsQuestModelConfigData::OnConfigChange() {
    tasks.reset();
    wordLengths.reset();
}

// --- Saved state ---

bool HintWordsQuestModelStateData::HasBuiltFtue() const { return tutorials.HasCompleted(TUTORIAL); }
void HintWordsQuestModelStateData::MarkTutorial(bool completed) { tutorials.SetCompleted(TUTORIAL, completed); }

// Reset writes the default, so TaskPendingStart and TaskPendingEndDisplay become true and
// RoundIndex -1. With TaskHasRoundData false, LoadRoundFromState starts round 0, which overwrites
// the old word and hint if the task has words.
void HintWordsQuestModelStateData::ResetTask() {
    TaskIndex.Reset();
    TaskPendingStart.Reset();
    TaskPendingEndDisplay.Reset();
    TaskTriedLastChance.Reset();
    TaskTriesAmount.Reset();
    TaskHasRoundData.Reset();
    TaskCompletedAllWordsTimeStampInSeconds.Reset();
    TaskDisplayedBadgeOnStartStateOnce.Reset();
    RoundIndex.Reset();
    AllLettersInDisplaySequenceSerialized.Reset();
    TriedLettersSerialized.Reset();
    PendingDisplayNewWordUnlocked.Reset();
}

}

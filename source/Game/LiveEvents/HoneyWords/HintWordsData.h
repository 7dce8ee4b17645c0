#pragma once

#include "Game/EventKit/Quests/BaseQuestModel.h"

#include "Engine/Rewards/RewardModel.h"

#include <optional>

// The configuration and the saved state of the word event.
namespace Tarrowby {

class Tutorials;

struct HintWordConfigData {
    void FromObject(const Value &from);
    static Norvex::RewardModels GetRewards(const Value &rewards);

    // If empty, the WordProvider chooses a word.
    std::string Word;
    // The text key of the hint; empty for the usual one.
    std::string CustomHintKey;
    // The number of different letters in the word that the WordProvider chooses.
    int32_t WordLength = 0;
    // The rewards for finding the word.
    Norvex::RewardModels Rewards;
};

// The words of a day.
struct HintWordConfigTaskData {
    void FromObject(const Value &from);
    int32_t WordCount() const { return int32_t(DataList.size()); }

    std::vector<HintWordConfigData> DataList;
};

class HintWordsQuestModelConfigData {
public:
    explicit HintWordsQuestModelConfigData(const BaseQuestModel &model) : model(model) {}

    bool OnlyProgressOnFirstWin() const { return model.ConfigData<bool>("onlyFirstWin", false); }
    bool UseDefaultHint() const { return model.ConfigData<bool>("useDefaultHint", false); }
    int32_t TaskDurationInSeconds() const { return model.ConfigData<int32_t>("taskDurationInSeconds", 86400); }
    List Tasks() const { return model.ConfigData<List>("tasks", List()); }
    int32_t NumberOfTasks() const { return int32_t(Tasks().Count()); }
    int32_t LastTaskIndex() const { return NumberOfTasks() - 1; }
    // The very first word, with which the player learns the game.
    std::string FtueWord() const { return model.ConfigData<std::string>("ftueWord", ""); }
    std::string FtueCustomHintKey() const { return model.ConfigData<std::string>("ftueCustomHintKey", ""); }
    int32_t WordProviderSeed() const { return model.ConfigData<int32_t>("wordProviderSeed", 0); }
    // Whether all players get the same words.
    bool UseGlobalWordProvider() const { return model.ConfigData<bool>("useGlobalWordProvider", false); }
    int32_t RecurrenceCount() const { return model.GetVarsData<int32_t>("recurrenceCount", 0); }
    int64_t TaskStartTimeMs() const;

    // Null for an index outside the list.
    Dictionary TaskDataObject(int32_t index) const;
    template <typename T>
    T TaskData(int32_t taskIndex, std::string_view dataName, const std::type_identity_t<T> &defaultValue) const {
        return Lenient<T>(TaskDataObject(taskIndex), dataName).value_or(defaultValue);
    }

    // The next two lists are cached until the configuration changes.
    const std::vector<HintWordConfigTaskData> &HintWordsConfigTaskDatas() const;
    // The lengths of all days' words, in order.
    const std::vector<int32_t> &WordLengths() const;
    void OnConfigChange();

private:
    const BaseQuestModel &model;
    mutable std::optional<std::vector<HintWordConfigTaskData>> tasks;
    mutable std::optional<std::vector<int32_t>> wordLengths;
};

// A value in the event's saved state. Nothing is cached: each read and each assignment goes to that state.
template <typename T>
class ConfigSimpleValue {
public:
    ConfigSimpleValue(BaseQuestModel &baseQuestModel, std::string_view key, T defaultValue = {})
        : baseQuestModel(baseQuestModel), key(key), defaultValue(std::move(defaultValue)) {}
    ConfigSimpleValue(const ConfigSimpleValue &) = delete;

    T Value() const { return baseQuestModel.GetStateData<T>(key, defaultValue); }
    operator T() const { return Value(); }
    void operator=(const T &value) { baseQuestModel.SetStateData(key, value); }
    void Reset() { *this = defaultValue; }

private:
    BaseQuestModel &baseQuestModel;
    const std::string_view key;
    const T defaultValue;
};

class HintWordsQuestModelStateData {
public:
    // The id of the tutorial. Once completed, it doesn't come in later events of this kind.
    static constexpr const char *TUTORIAL = "FTUE_HINT_WORDS";

    HintWordsQuestModelStateData(BaseQuestModel &model, Tutorials &tutorials) : model(model), tutorials(tutorials) {}

    bool HasBuiltFtue() const;
    bool IsFtueRound() const { return !HasBuiltFtue(); }
    void SetIsFtueRound(bool isFtueRound) { MarkTutorial(!isFtueRound); }
    void MarkTutorial(bool completed);
    // Resets the state for the next day, except the word, its hint and the …Ftue… values.
    void ResetTask();

private:
    BaseQuestModel &model;
    Tutorials &tutorials;

public:
    ConfigSimpleValue<int32_t> TaskIndex{model, "taskIndex"};
    ConfigSimpleValue<bool> TaskPendingStart{model, "taskPendingStart", true};
    ConfigSimpleValue<bool> TaskPendingDisplayFtue{model, "taskPendingDisplayFtue"};
    ConfigSimpleValue<bool> TaskPendingEndDisplay{model, "taskPendingEndDisplay", true};
    ConfigSimpleValue<bool> TaskTriedLastChance{model, "taskTriedLastChance"};
    ConfigSimpleValue<int32_t> TaskTriesAmount{model, "taskTriesAmount"};
    ConfigSimpleValue<bool> TaskHasRoundData{model, "taskHasRoundData"};
    ConfigSimpleValue<int64_t> TaskCompletedAllWordsTimeStampInSeconds{model, "taskAllWordsCompletedTimeStampKey"};
    ConfigSimpleValue<bool> TaskDisplayedBadgeOnStartStateOnce{model, "taskDisplayedBadgeOnStartStateOnce"};
    ConfigSimpleValue<int32_t> RoundIndex{model, "crIndex", -1};
    ConfigSimpleValue<std::string> Hintword{model, "hintword"};
    ConfigSimpleValue<std::string> HintwordHint{model, "hintwordHint"};
    // True once the event no longer uses the FtueWord.
    ConfigSimpleValue<bool> HasFtueCompleted{model, "hasFtueCompleted"};
    ConfigSimpleValue<std::string> AllLettersInDisplaySequenceSerialized{model, "crAllLettersInDisplaySequence"};
    ConfigSimpleValue<std::string> TriedLettersSerialized{model, "crTriedLetters"};
    ConfigSimpleValue<bool> PendingDisplayNewWordUnlocked{model, "crPendingDisplayNewWordUnlocked"};
};

}

#pragma once

#include "Game/EventKit/Gem/OwedPrizes.h"
#include "Game/EventKit/TerminationControl.h"
#include "Game/LiveEvents/HoneyWords/HintWordRoundControl.h"
#include "Game/LiveEvents/HoneyWords/HintWordsData.h"

namespace Tarrowby {

class HintWordsQuestModel;

// Grants guesses for won levels.
class HintWordsMatchListeners {
public:
    explicit HintWordsMatchListeners(HintWordsTask &task) : task(task) {}

    void OnLevelPreWin();
    // Also works before the level begins.
    bool CanMakeProgressOnLevelWin() const;

private:
    // Whether a win brings guesses. Doesn't check that the task has begun.
    bool InternalCanMakeProgressOnLevelWin() const;
    void ProcessWin();

    HintWordsTask &task;
};

// When the time is up, a player who has enough guesses to find the current word may play on.
class HintWordsLastChance {
public:
    explicit HintWordsLastChance(HintWordsTask &task) : task(task) {}

    bool HasLastChance() const;
    // Also true once the last chance has begun.
    bool CanPlayLastChance() const { return InternalHasLastChanceRequirements(); }
    // True if at the last check there were guesses, but too few for the word.
    bool HasLeftoverTries() const { return hasLeftoverTries; }

private:
    bool InternalHasLastChanceRequirements() const;

    HintWordsTask &task;
    mutable bool hasLeftoverTries = false;
};

class HintWordsFtue {
public:
    explicit HintWordsFtue(HintWordsTask &task) : task(task) {}

    void FlagUpFtue();
    bool ShouldDisplayFtue() const;
    // Notes that the guide has been shown, and gives a guess to a player who has none.
    void DisplayedFtue();

private:
    HintWordsTask &task;
};

class HintWordsTerminationRequirementsCheckerInfo final : public ITerminationRequirementsCheckerInfo {
public:
    explicit HintWordsTerminationRequirementsCheckerInfo(HintWordsTask &task) : task(task) {}

    bool IsEventActive() const override;
    bool IsEventOver() const override;
    int64_t EventOverTimestampMs() const override;
    int32_t SettingsLevelsToTerminate() const override;
    int64_t SettingsTimeToTerminateInPlay() const override;
    int64_t SettingsTimeToTerminateMax() const override;
    int32_t PersistedLevelsPlayedAfterEventOver() const override;
    void SetPersistedLevelsPlayedAfterEventOver(int32_t value) override;
    void Reset() { SetPersistedLevelsPlayedAfterEventOver(0); }

private:
    HintWordsTask &task;
};

// Decides when a day that is over makes room for the next one if the player hasn't seen its end popup.
class HintWordsTaskTermination {
public:
    explicit HintWordsTaskTermination(HintWordsTask &task) : info(task), checker(info) {}

    bool TerminationRequirementsMet() const { return terminationRequirementsMet; }
    void Refresh() { terminationRequirementsMet = checker.ShouldTerminate(); }
    void Reset();

    const ITerminationRequirementsCheckerInfo &DebugTerminationRequirementsCheckerInfo() const { return info; }
    const TerminationRequirementsChecker &DebugTerminationRequirementsChecker() const { return checker; }

private:
    HintWordsTerminationRequirementsCheckerInfo info;
    TerminationRequirementsChecker checker;
    bool terminationRequirementsMet = false;
};

// The rules of the word event. A task is one day with its words. The model creates a new object whenever the player's
// state is replaced.
class HintWordsTask {
public:
    static constexpr int32_t TOTAL_LETTERS_ON_SCREEN = 14;

    // Names the event as the source of guesses that the player is given.
    class GuessRewardContext final : public EventPrizeSource {
    public:
        explicit GuessRewardContext(const HintWordsQuestModel &model);
    };

    // The handler tells whether a won level counts by the rules of the model's base class.
    HintWordsTask(HintWordsQuestModel &model, const HintWordsQuestModelConfigData &config,
                  HintWordsQuestModelStateData &state, Delegate<bool()> baseQuestCanMakeProgressOnLevelWinHandler,
                  bool isTryingLastChance);

    // --- The days ---

    // Loads the day's current word from the saved state.
    void Initialize();
    void PrepareNewTask(int32_t newTaskIndex);
    void Reset() { PrepareNewTask(0); }
    void OnLoadWorld();
    void CheckFtueSettings();

    int32_t TaskIndex() const { return state.TaskIndex; }
    bool IsLastTask() const { return TaskIndex() >= config.LastTaskIndex(); }
    // Has no words if the task index is past the last day.
    const HintWordConfigTaskData &CurrentTaskData() const;
    // The number of words on all earlier days.
    int32_t WordsBeforeTask() const;
    // The index of the current day; nullopt before and after the event.
    std::optional<int32_t> CheckTaskBasedOnTime() const;
    int64_t CurrentTaskStartTimeInSeconds() const { return StartTimeOf(TaskIndex()); }
    int64_t CurrentTaskEndTimeInSeconds() const { return StartTimeOf(TaskIndex() + 1); }
    int64_t TaskTimeLeftInSeconds() const;
    int64_t TaskCompletedAllWordsTimeStampInSeconds() const { return state.TaskCompletedAllWordsTimeStampInSeconds; }

    // --- The day's state ---

    bool IsTaskOver() const;
    // True if the day is over, and its end popup needn't be shown any more: the player has seen it, has had time enough
    // to see it, or hasn't touched the day.
    bool IsTaskTerminated() const;
    // Whether the task hasn't started, or the player has seen none of its words and has no guesses to use.
    bool IsUntouched() const;
    bool AreAllTasksTerminated() const { return IsLastTask() && IsTaskTerminated(); }
    // END, START or PROGRESS.
    Norvex::PlayerFacingStates CurrentState() const;
    // Whether the next won level starts the task. The player must have seen its badge before.
    bool WillStartEvent() const { return state.TaskDisplayedBadgeOnStartStateOnce && state.TaskPendingStart; }
    void StartTask() { state.TaskPendingStart = false; }
    // TriedLastChance begins the last chance. Only ClosedLastChance uses it up, so a player who ends the app in between
    // still has it.
    void TriedLastChance();
    void ClosedLastChance();
    bool IsTryingLastChance() const { return isTryingLastChance; }
    bool LastChanceTried() const { return isTryingLastChance || state.TaskTriedLastChance; }
    bool HasLeftoverTries() const { return lastChance.HasLeftoverTries(); }

    // --- Words and guesses ---

    int32_t TryAmount() const { return state.TaskTriesAmount; }
    void SetTryAmount(int32_t tries) { state.TaskTriesAmount = tries; }
    void AddTries(int32_t amount);
    void IncrementTryAmount() { AddTries(1); }
    bool TryLetter(char32_t letter);
    const RoundInfo *CurrentRoundInfo() const { return roundControl.CurrentRoundInfo(); }
    bool HasCompletedAllWords() const { return roundControl.HasCompletedAllWords(); }
    bool IsFtueRound() const { return state.IsFtueRound(); }
    bool HasFtueCompleted() const { return state.HasFtueCompleted; }
    void SetFtueCompleted();
    void TrackRoundStart();

    // --- Parts of the task ---

    std::string Id() const;
    HintWordsQuestModel &Model() const { return model; }
    const HintWordsQuestModelConfigData &Config() const { return config; }
    HintWordsQuestModelStateData &State() const { return state; }
    HintWordRoundControl &Rounds() { return roundControl; }
    HintWordsMatchListeners &MatchListeners() { return matchListeners; }
    const HintWordsLastChance &LastChance() const { return lastChance; }
    HintWordsFtue &Ftue() { return ftue; }
    bool BaseQuestCanMakeProgressOnLevelWin() const { return baseQuestCanMakeProgressOnLevelWinHandler(); }

    HintWordRoundControl &DebugHintWordRoundControl() { return roundControl; }
    HintWordsTaskTermination &DebugHintWordsTaskTermination() { return termination; }

private:
    int64_t StartTimeOf(int32_t taskIndex) const;

    HintWordsQuestModel &model;
    const HintWordsQuestModelConfigData &config;
    HintWordsQuestModelStateData &state;
    const Delegate<bool()> baseQuestCanMakeProgressOnLevelWinHandler;

    bool isTryingLastChance;
    HintWordRoundControl roundControl{*this, TOTAL_LETTERS_ON_SCREEN};
    HintWordsMatchListeners matchListeners{*this};
    HintWordsLastChance lastChance{*this};
    HintWordsFtue ftue{*this};
    HintWordsTaskTermination termination{*this};
};

}

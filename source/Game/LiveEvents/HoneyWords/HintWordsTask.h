#pragma once

#include "Game/EventKit/Gem/OwedPrizes.h"
#include "Game/EventKit/TerminationControl.h"
#include "Game/LiveEvents/HoneyWords/HintWordRoundControl.h"
#include "Game/LiveEvents/HoneyWords/HintWordsData.h"

namespace Tarrowby {

class HintWordsQuestModel;

// What won levels bring.
class HintWordsMatchListeners {
public:
    explicit HintWordsMatchListeners(HintWordsTask &task) : task(task) {}

    void OnLevelPreWin();
    // Also before the level.
    bool CanMakeProgressOnLevelWin() const;

private:
    // Such a win brings guesses.
    bool InternalCanMakeProgressOnLevelWin() const;
    void ProcessWin();

    HintWordsTask &task;
};

// When the time is up, who has enough guesses to find the present word may play on.
class HintWordsLastChance {
public:
    explicit HintWordsLastChance(HintWordsTask &task) : task(task) {}

    bool HasLastChance() const;
    // Also once it has begun.
    bool CanPlayLastChance() const { return InternalHasLastChanceRequirements(); }
    // There are guesses, but too few. As of the last question.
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
    // It comes with a guess for who has none.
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

// When a day that is over makes room for the next, though the player has not looked at its end.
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

// The rules of the word event. A task is a day with its words; its model makes a new object whenever the player's state
// is replaced, and hands it what happens.
class HintWordsTask {
public:
    static constexpr int32_t TOTAL_LETTERS_ON_SCREEN = 14;

    // The source of granted guesses.
    class GuessRewardContext final : public EventPrizeSource {
    public:
        explicit GuessRewardContext(const HintWordsQuestModel &model);
    };

    // The handler is the rule of all quests for won levels.
    HintWordsTask(HintWordsQuestModel &model, const HintWordsQuestModelConfigData &config,
                  HintWordsQuestModelStateData &state, Delegate<bool()> baseQuestCanMakeProgressOnLevelWinHandler,
                  bool isTryingLastChance);

    // --- The days ---

    // Takes up where the player was.
    void Initialize();
    void PrepareNewTask(int32_t newTaskIndex);
    void Reset() { PrepareNewTask(0); }
    void OnLoadWorld();
    void CheckFtueSettings();

    int32_t TaskIndex() const { return state.TaskIndex; }
    bool IsLastTask() const { return TaskIndex() >= config.LastTaskIndex(); }
    // No words where the index is past the last day.
    const HintWordConfigTaskData &CurrentTaskData() const;
    // Of all days before this one.
    int32_t WordsBeforeTask() const;
    // That of the present time; none before and after the event.
    std::optional<int32_t> CheckTaskBasedOnTime() const;
    int64_t CurrentTaskStartTimeInSeconds() const { return StartTimeOf(TaskIndex()); }
    int64_t CurrentTaskEndTimeInSeconds() const { return StartTimeOf(TaskIndex() + 1); }
    int64_t TaskTimeLeftInSeconds() const;
    int64_t TaskCompletedAllWordsTimeStampInSeconds() const { return state.TaskCompletedAllWordsTimeStampInSeconds; }

    // --- How it stands ---

    bool IsTaskOver() const;
    // The player has seen its end, had time enough to, or has left it out.
    bool IsTaskTerminated() const;
    // The player has seen none of its words and has no guess, though he may have seen the invitation.
    bool IsUntouched() const;
    bool AreAllTasksTerminated() const { return IsLastTask() && IsTaskTerminated(); }
    // END, START or PROGRESS.
    Norvex::PlayerFacingStates CurrentState() const;
    // The next won level begins it, as its badge was seen.
    bool WillStartEvent() const { return state.TaskDisplayedBadgeOnStartStateOnce && state.TaskPendingStart; }
    void StartTask() { state.TaskPendingStart = false; }
    // It is used up when its window closes: who ends the game before that keeps his guesses.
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

    // --- Its parts ---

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

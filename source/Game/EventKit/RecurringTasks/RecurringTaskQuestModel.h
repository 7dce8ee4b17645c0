#pragma once

#include "Game/EventKit/RecurringTasks/RecurringTaskEventQuestModel.h"

namespace Tarrowby {

class RecurringTaskAttemptQuestModel;

// The quest that plays the tasks of an event with recurring tasks, one after the other. It begins anew for each task,
// with an empty state. A finished task can still be looked at until the next one begins.
class RecurringTaskQuestModel : public BaseTBQuestModel, public ICanShowProgress {
public:
    static constexpr std::string_view TASK_PROGRESS = "TaskProgress";

    void Activate() override;
    bool IsActive() const override;
    // The reward that the schedule names for the current task.
    Norvex::RewardInfo RewardInfo() const override;

    // The event that the task belongs to; null while there is none.
    RecurringTaskEventQuestModel *MainQuest() const;
    template <typename T>
    T *MainQuestAs() const {
        return dynamic_cast<T *>(MainQuest());
    }
    // The task's entry in the schedule, or null.
    Dictionary CurrentTask() const;

    int64_t TaskProgress() const { return GetStateData<int64_t>(TASK_PROGRESS, 0); }
    void SetTaskProgress(int64_t progress) { SetStateData(TASK_PROGRESS, progress); }

    // Tasks can be shown in groups. These return the size of this task's group, and the task's number in it, from 1; 0
    // if the task doesn't say.
    int64_t GroupSizeDisplay() const { return NumberInTask("groupSizeDisplay"); }
    int64_t GroupIndexDisplay() const { return NumberInTask("groupIndexDisplay"); }
    virtual bool IsFirstTaskOfGroup() const { return GroupIndexDisplay() < 2; }

    bool IsWaitingOrComplete() const;

    // Whether the player has something to play for his wins, such as a question to answer.
    virtual bool HasPendingAttempts() const { return false; }
    // A number that changes whenever a win brings the player something new to play.
    virtual int64_t LatestAttempt() const { return 0; }

    // Whether the guide or the warning is due. With incrementIfTrue, the answer "true" is counted as a showing. All
    // tasks of a group share one warning.
    virtual bool ShouldShowFtue(bool incrementIfTrue);
    virtual bool ShouldShowExpirationWarning(bool incrementIfTrue) const;
    bool CanShowProgress() override;
    QuestFtue *Ftue() const { return ftue.Get(); }

    // Whether a win of the current level counts. The level may have been lost at most lossThreshold times.
    virtual bool CanMakeProgress(int32_t lossThreshold) const;
    bool CanMakeProgressOnLevelWin() const override { return CanMakeProgress(0); }
    bool WillLoseProgressOnLoss() const override;

    static void Describe(TypeDescription<RecurringTaskQuestModel> type);

protected:
    virtual void ResetData();
    // Whether the warning is due after a lost level. The level must be the highest unlocked one, and have been won
    // before, so it can only be the last level of all.
    bool ShouldShowExpirationWarningAfterLevel() const;

private:
    int64_t NumberInTask(std::string_view key) const;

    // Null if the task has no guide.
    Ref<QuestFtue> ftue;
    mutable Ref<RecurringTaskEventQuestModel> mainQuest;
};

// A task that is played in attempts, which the player gets for won levels.
class RecurringTaskBonusQuestModel : public RecurringTaskQuestModel {
public:
    static constexpr std::string_view TOTAL_ATTEMPTS = "totalAttempts";
    static constexpr std::string_view SUCCESSFUL_ATTEMPTS = "successfulAttempts";
    static constexpr std::string_view TASK_ATTEMPT = "TaskAttempt";

    // How many of the TaskAttempts() were played, and how many of these succeeded.
    int64_t totalAttempts() const { return GetStateData<int64_t>(TOTAL_ATTEMPTS, 0); }
    void SetTotalAttempts(int64_t count) { SetStateData(TOTAL_ATTEMPTS, count); }
    int64_t successfulAttempts() const { return GetStateData<int64_t>(SUCCESSFUL_ATTEMPTS, 0); }
    void SetSuccessfulAttempts(int64_t count) { SetStateData(SUCCESSFUL_ATTEMPTS, count); }
    // How many attempts the player has got, played or not.
    int64_t TaskAttempts() const { return GetStateData<int64_t>(TASK_ATTEMPT, 0); }
    void SetTaskAttempts(int64_t count) { SetStateData(TASK_ATTEMPT, count); }

    // The sub-quest that is in progress while attempts wait to be played. Null if the task has none.
    RecurringTaskAttemptQuestModel *TaskAttemptQuestModel() const;
    bool HasPendingAttempts() const override;
    int64_t LatestAttempt() const override { return TaskAttempts(); }
    bool HasProgressed() const override { return HasPendingAttempts() || ShouldShowExpirationWarningAfterLevel(); }
    bool HasProgressedThisLevel() const { return PreviousTaskAttempts < TaskAttempts(); }
    void RefreshLastProgress() override;

    static void Describe(TypeDescription<RecurringTaskBonusQuestModel> type);

protected:
    // Empties the task's data, but keeps the attempts that haven't been played yet, for the next task.
    void ResetData() override;

private:
    mutable Ref<RecurringTaskAttemptQuestModel> taskAttemptQuestModel;
    int64_t PreviousTaskAttempts = 0;
};

}

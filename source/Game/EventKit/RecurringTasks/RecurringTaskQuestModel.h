#pragma once

#include "Game/EventKit/RecurringTasks/RecurringTaskEventQuestModel.h"

namespace Tarrowby {

class RecurringTaskAttemptQuestModel;

// The quest that plays the tasks of such an event, one after the other. It begins anew for each of them, without
// anything that it knew of the one before. A finished task can still be looked at until then.
class RecurringTaskQuestModel : public BaseTBQuestModel, public ICanShowProgress {
public:
    static constexpr std::string_view TASK_PROGRESS = "TaskProgress";

    void Activate() override;
    bool IsActive() const override;
    // That of the task in the schedule.
    Norvex::RewardInfo RewardInfo() const override;

    // None while it is not there.
    RecurringTaskEventQuestModel *MainQuest() const;
    template <typename T>
    T *MainQuestAs() const {
        return dynamic_cast<T *>(MainQuest());
    }
    // The entry of the schedule that it plays; none where there is none.
    Dictionary CurrentTask() const;

    // How far the player has come in it.
    int64_t TaskProgress() const { return GetStateData<int64_t>(TASK_PROGRESS, 0); }
    void SetTaskProgress(int64_t progress) { SetStateData(TASK_PROGRESS, progress); }

    // Tasks can be shown as groups: how large this one's is, and which of it this is, from 1. 0 where nothing says so.
    int64_t GroupSizeDisplay() const { return NumberInTask("groupSizeDisplay"); }
    int64_t GroupIndexDisplay() const { return NumberInTask("groupIndexDisplay"); }
    virtual bool IsFirstTaskOfGroup() const { return GroupIndexDisplay() < 2; }

    bool IsWaitingOrComplete() const;

    // Each counts as a showing where it is true and the caller says so. A group has one warning.
    virtual bool ShouldShowFtue(bool incrementIfTrue);
    virtual bool ShouldShowExpirationWarning(bool incrementIfTrue) const;
    bool CanShowProgress() override;
    QuestFtue *Ftue() const { return ftue.Get(); }

    // Whether a win of the present level counts that was lost at most so many times.
    virtual bool CanMakeProgress(int32_t lossThreshold) const;
    bool CanMakeProgressOnLevelWin() const override { return CanMakeProgress(0); }
    bool WillLoseProgressOnLoss() const override;

    static void Describe(TypeDescription<RecurringTaskQuestModel> type);

protected:
    virtual void ResetData();
    // The warning is due, and the player has just lost a level that he had won before.
    bool ShouldShowExpirationWarningAfterLevel() const;

private:
    int64_t NumberInTask(std::string_view key) const;

    // A guide; it may be missing.
    Ref<QuestFtue> ftue;
    mutable Ref<RecurringTaskEventQuestModel> mainQuest;
};

// A task that is played by attempts, which wins bring.
class RecurringTaskBonusQuestModel : public RecurringTaskQuestModel {
public:
    static constexpr std::string_view TOTAL_ATTEMPTS = "totalAttempts";
    static constexpr std::string_view SUCCESSFUL_ATTEMPTS = "successfulAttempts";
    static constexpr std::string_view TASK_ATTEMPT = "TaskAttempt";

    // Those that were played, and how many of them well. Popups count them.
    int64_t totalAttempts() const { return GetStateData<int64_t>(TOTAL_ATTEMPTS, 0); }
    void SetTotalAttempts(int64_t count) { SetStateData(TOTAL_ATTEMPTS, count); }
    int64_t successfulAttempts() const { return GetStateData<int64_t>(SUCCESSFUL_ATTEMPTS, 0); }
    void SetSuccessfulAttempts(int64_t count) { SetStateData(SUCCESSFUL_ATTEMPTS, count); }
    // Those that the player has got.
    int64_t TaskAttempts() const { return GetStateData<int64_t>(TASK_ATTEMPT, 0); }
    void SetTaskAttempts(int64_t count) { SetStateData(TASK_ATTEMPT, count); }

    // The step that is in progress while attempts wait to be played. None where the task has none.
    RecurringTaskAttemptQuestModel *TaskAttemptQuestModel() const;
    bool HasPendingAttempts() const;
    bool HasProgressed() const override { return HasPendingAttempts() || ShouldShowExpirationWarningAfterLevel(); }
    bool HasProgressedThisLevel() const { return PreviousTaskAttempts < TaskAttempts(); }
    void RefreshLastProgress() override;

    static void Describe(TypeDescription<RecurringTaskBonusQuestModel> type);

protected:
    // Attempts that were won but put off go on to the next task.
    void ResetData() override;

private:
    mutable Ref<RecurringTaskAttemptQuestModel> taskAttemptQuestModel;
    int64_t PreviousTaskAttempts = 0;
};

}

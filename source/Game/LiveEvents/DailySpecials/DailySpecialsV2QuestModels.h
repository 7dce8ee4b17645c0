#pragma once

#include "Game/EventKit/Quests/StandardizedTasksQuestModel.h"
#include "Game/LiveEvents/DailySpecials/Season/SeasonalRewardsMainQuestModel.h"
#include "Game/Store/IPurchaseContext.h"

namespace Tarrowby {

class QuestFtue;

// Today's Specials: three tasks a day, one after the other. Each asks for a number of wins that suits this player, and
// counts as claimed once he has chosen one of several rewards. It can also pay items of the season.
class DailySpecialsV2MainQuestModel final : public BaseTBQuestModel,
                                            public IDailySpecialsV2MainQuestModel,
                                            public IEventFTUE {
public:
    // What the popup shows.
    enum class SeasonalQuestsState : int32_t { FTUE, ComeBack, CompleteAll, Unclaimed, Expired };
    static constexpr int32_t TaskCount = 3;

    void Activate() override;
    // Whether the quest is active. It still is after the day's rewards have been granted.
    bool IsActive() const override;
    // True if a task is complete and its reward hasn't been chosen yet.
    bool MilestoneReached() const override { return AttemptsUsed() < AttemptsAvailable(); }
    void SetMilestoneReached(bool) override {}
    bool HasProgressed() const override { return HasCompletedTaskThisLevel(); }
    void RefreshLastProgress() override;
    // True as long as the day's tasks need more wins, even while a reward waits to be chosen.
    bool CanMakeProgressOnLevelWin() const override;
    bool WillLoseProgressOnLoss() const override;

    bool ShouldShowFtue(bool incrementIfTrue);
    bool HasShownFTUE() const override;
    void SetHasShownFTUE(bool) override {}

    // --- Settings ---

    int32_t MinWinsPerDay() const { return ConfigData<int32_t>("minWinsPerDay", 4); }
    int32_t MaxWinsPerDay() const { return ConfigData<int32_t>("maxWinsPerDay", 49); }
    float WinTargetBellCurveZTableConstant() const {
        return ConfigData<float>("winTargetBellCurveZTableConstant", 0.84f);
    }
    // True rounds the required wins down. False rounds them to the nearest number, halves to the even one.
    bool ShouldTruncateLevelsToBeat() const { return ConfigData<bool>("shouldTruncateLevelsToBeat", true); }
    bool LoopDailyQuests() const { return ConfigData<bool>("loopDailyQuests", false); }
    std::string SeasonalQuestId() const { return ConfigData<std::string>("seasonalQuestId", ""); }

    // --- Saved state ---

    // The numbers of completed tasks (AttemptsAvailable) and of claimed ones (AttemptsUsed) since the player first had
    // this event.
    int64_t AttemptsAvailable() const { return GetStateData<int64_t>("TaskAttempt", 0); }
    void SetAttemptsAvailable(int64_t count) { SetStateData("TaskAttempt", count); }
    int64_t AttemptsUsed() const { return GetStateData<int64_t>("TaskProgress", 0); }
    void SetAttemptsUsed(int64_t count) { SetStateData("TaskProgress", count); }
    int64_t CompletionCount() const { return GetStateData<int64_t>("completionCount", 0); }
    void SetCompletionCount(int64_t count) { SetStateData("completionCount", count); }
    int32_t LastCompletedGoal() const override { return GetStateData<int32_t>("LastCompletedGoal", 0); }
    void SetLastCompletedGoal(int32_t wins) { SetStateData("LastCompletedGoal", wins); }
    int32_t TabIndex() const { return GetStateData<int32_t>("EnterTab", 0); }
    void SetTabIndex(int32_t tab) override { SetStateData("EnterTab", tab); }
    // The last task that the popup has shown as unlocked.
    int32_t LastTaskIndex() const { return GetStateData<int32_t>("LastTaskIndex", 0); }
    void SetLastTaskIndex(int32_t task) { SetStateData("LastTaskIndex", task); }

    // --- The tasks ---

    int32_t CurrentTaskIndex() const;
    // The day's stored data of a task; empty if there is no such task.
    Dictionary GetTaskData(int32_t task) const;
    int32_t GetWinsRequired(int32_t task) const;
    int32_t CurrentTaskWinsRequired() const override { return GetWinsRequired(CurrentTaskIndex()); }
    // The running task, or the last one while its reward waits. May be null.
    WinLevelsQuestModel *CurrentTask() const override;
    WinLevelsQuestModel *GetTaskQuestByNumber(int32_t number) const;
    int32_t CurrentTaskWins() const override;
    int32_t GetCurrentProgress(int32_t task) const;
    bool HasCompletedTaskThisLevel() const override { return previousTaskAttempts < AttemptsAvailable(); }
    Tarrowby::RewardChoiceQuestModel *RewardChoiceQuestModel() const;

    // May be null.
    SeasonalRewardsMainQuestModel *SeasonalQuestModel() const override;
    bool SeasonVisible() const override;
    bool SeasonInProgress() const;

    bool IsValid() const override { return true; }
    SeasonalQuestsState PlayerFacingState() const { return seasonalQuestsState; }
    void SetPlayerFacingState(SeasonalQuestsState state) { seasonalQuestsState = state; }
    // Updates PlayerFacingState(). With LoopDailyQuests, also starts new tasks once the day's rewards have been
    // granted.
    void DetermineState();
    void ResetDailyQuests();

    static void Describe(TypeDescription<DailySpecialsV2MainQuestModel> type);

private:
    void CalculateLevels();
    template <typename T, typename Condition>
    T *FindSubQuest(Condition matches) const;

    Ref<QuestFtue> ftue;
    SeasonalQuestsState seasonalQuestsState = SeasonalQuestsState::FTUE;
    int64_t previousTaskAttempts = 0;
};

// A task that begins each day without the data of the day before.
class DailySpecialsV2TaskQuestModel : public BaseTBQuestModel {
public:
    void Activate() override;
    virtual void ResetData();
    virtual void CalculateLevels() {}

    static void Describe(TypeDescription<DailySpecialsV2TaskQuestModel> type);
};

// A choice of rewards, which reports to analytics for which task it was made.
class DailySpecialsV2RewardChoiceQuestModel final : public RewardChoiceQuestModel, public IAlternateSourceID {
public:
    std::string AlternateID() const override;

    static void Describe(TypeDescription<DailySpecialsV2RewardChoiceQuestModel> type);
};

}

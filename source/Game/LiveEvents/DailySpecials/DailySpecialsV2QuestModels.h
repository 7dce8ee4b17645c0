#pragma once

#include "Game/EventKit/Quests/StandardizedTasksQuestModel.h"
#include "Game/LiveEvents/DailySpecials/Season/SeasonalRewardsMainQuestModel.h"
#include "Game/Store/IPurchaseContext.h"

namespace Tarrowby {

class QuestFtue;

// Today's Specials: three tasks a day, one after the other, each for as many wins as suit this player. For each he
// chooses one of several rewards, and it can pay items of the season. A task whose reward has been chosen is claimed.
class DailySpecialsV2MainQuestModel final : public BaseTBQuestModel,
                                            public IDailySpecialsV2MainQuestModel,
                                            public IEventFTUE {
public:
    // What the popup shows.
    enum class SeasonalQuestsState : int32_t { FTUE, ComeBack, CompleteAll, Unclaimed, Expired };
    static constexpr int32_t TaskCount = 3;

    void Activate() override;
    // Also once the day's rewards have been granted.
    bool IsActive() const override;
    // A task is complete, and its reward has not been chosen.
    bool MilestoneReached() const override { return AttemptsUsed() < AttemptsAvailable(); }
    void SetMilestoneReached(bool) override {}
    bool HasProgressed() const override { return HasCompletedTaskThisLevel(); }
    void RefreshLastProgress() override;
    // As long as the day's tasks ask for more wins, also while a treat of today waits.
    bool CanMakeProgressOnLevelWin() const override;
    bool WillLoseProgressOnLoss() const override;

    bool ShouldShowFtue(bool incrementIfTrue);
    bool HasShownFTUE() const override;
    void SetHasShownFTUE(bool) override {}

    // --- What designers set ---

    int32_t MinWinsPerDay() const { return ConfigData<int32_t>("minWinsPerDay", 4); }
    int32_t MaxWinsPerDay() const { return ConfigData<int32_t>("maxWinsPerDay", 49); }
    float WinTargetBellCurveZTableConstant() const {
        return ConfigData<float>("winTargetBellCurveZTableConstant", 0.84f);
    }
    // Else half a win goes to the even number.
    bool ShouldTruncateLevelsToBeat() const { return ConfigData<bool>("shouldTruncateLevelsToBeat", true); }
    bool LoopDailyQuests() const { return ConfigData<bool>("loopDailyQuests", false); }
    std::string SeasonalQuestId() const { return ConfigData<std::string>("seasonalQuestId", ""); }

    // --- What is kept ---

    // The completed tasks, and the claimed ones, since the player has this event.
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
    // The last one that the popup has shown unlocked.
    int32_t LastTaskIndex() const { return GetStateData<int32_t>("LastTaskIndex", 0); }
    void SetLastTaskIndex(int32_t task) { SetStateData("LastTaskIndex", task); }

    // --- The tasks ---

    int32_t CurrentTaskIndex() const;
    // That of the day, as it is kept. One that isn't there is empty.
    Dictionary GetTaskData(int32_t task) const;
    int32_t GetWinsRequired(int32_t task) const;
    int32_t CurrentTaskWinsRequired() const override { return GetWinsRequired(CurrentTaskIndex()); }
    // The one that runs, or the last one while its reward waits. May be none.
    WinLevelsQuestModel *CurrentTask() const override;
    WinLevelsQuestModel *GetTaskQuestByNumber(int32_t number) const;
    int32_t CurrentTaskWins() const override;
    int32_t GetCurrentProgress(int32_t task) const;
    bool HasCompletedTaskThisLevel() const override { return previousTaskAttempts < AttemptsAvailable(); }
    Tarrowby::RewardChoiceQuestModel *RewardChoiceQuestModel() const;

    // May be none.
    SeasonalRewardsMainQuestModel *SeasonalQuestModel() const override;
    bool SeasonVisible() const override;
    bool SeasonInProgress() const;

    bool IsValid() const override { return true; }
    SeasonalQuestsState PlayerFacingState() const { return seasonalQuestsState; }
    void SetPlayerFacingState(SeasonalQuestsState state) { seasonalQuestsState = state; }
    // Works that out anew, and begins the next run where runs follow each other.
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

// A task that remembers nothing of the day before.
class DailySpecialsV2TaskQuestModel : public BaseTBQuestModel {
public:
    void Activate() override;
    virtual void ResetData();
    virtual void CalculateLevels() {}

    static void Describe(TypeDescription<DailySpecialsV2TaskQuestModel> type);
};

// Tells analytics for which task a reward was chosen.
class DailySpecialsV2RewardChoiceQuestModel final : public RewardChoiceQuestModel, public IAlternateSourceID {
public:
    std::string AlternateID() const override;

    static void Describe(TypeDescription<DailySpecialsV2RewardChoiceQuestModel> type);
};

}

#pragma once

#include "Game/EventKit/ISmallGame.h"
#include "Game/LiveEvents/TreasureHunt/ITreasureHuntModels.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntData.h"
#include "Game/Map/Island/MapProgression.h"
#include "Game/Map/Pan/PanTargetMapView.h"

#include "Foundation/EarlyStart.h"

namespace Tarrowby {

// Implements EventWasStarted with the flag that all standardized events have in their state.
class StartedTreasureHunt : public ITreasureHuntV2GemModel {
public:
    bool EventWasStarted() const final { return WasStarted(); }

protected:
    virtual bool WasStarted() const = 0;
};

// The Captain's Chests, the second hunt. The player starts each task, and then has a window of time to win some levels.
// If he is too late, he loses tasks, as "streakLossType" says, or pays for a new window. Tasks in a row with the same
// "chestIndex" are one chest tier.
class TreasureHuntV2GemModel final : public StandardizedTasksGemModel<TreasureHuntV2ConfigTaskData>,
                                     public StartedTreasureHunt,
                                     public IOnMapProgression,
                                     public IMapPanAnimationModel,
                                     public ISmallGame {
    using Base = StandardizedTasksGemModel;
    using Settings = TreasureHuntV2ConfigData;

public:
    static constexpr std::string_view scoreKey = "score";
    static constexpr std::string_view currentTaskStartTimeKey = "currentTaskStartTime";

    using Base::EventWasStarted;

    // --- What designers set ---

    TreasureHuntV2ConfigData Config() const { return TreasureHuntV2ConfigData(ConfigTree()); }
    std::string StreakLossType() const { return ConfigData<std::string>(Settings::streakLossType.key, StandardLoss()); }
    int32_t StreakLossAmount() const { return Read(Settings::streakLossAmount); }
    bool StreakRepairEnabled() const { return Read(Settings::streakRepairEnabled); }
    int64_t StreakRepairMinTimeLeftMs() const { return Read(Settings::streakRepairMinTimeLeftMs); }
    bool InLevelTimerEnabled() const override { return Read(Settings::inLevelTimerEnabled); }
    int64_t InLevelTimerMaxTimeLeftMs() const override { return Read(Settings::inLevelTimerMaxTimeLeftMs); }
    int32_t InLevelTimerMaxLevelsLeft() const override { return Read(Settings::inLevelTimerMaxLevelsLeft); }
    int32_t InLevelTimerMinTier() const override { return Read(Settings::inLevelTimerMinTier); }
    bool DbBannerEnabled() const override { return Read(Settings::dbBannerEnabled); }
    bool LossAversionEnabled() const { return Read(Settings::lossAversionEnabled); }
    double LossAversionProgressTrigger() const { return Read(Settings::lossAversionProgressTrigger); }
    int32_t LossAversionGoalTrigger() const { return Read(Settings::lossAversionGoalTrigger); }
    Settings::LossAversionTriggerMode LossAversionTrigger() const {
        return Settings::LossAversionTriggerMode(Read(Settings::lossAversionTriggerMode));
    }
    // The settings of the current task. The duration is in seconds; its default is some 41 days.
    int32_t Goal() const override { return TaskData<int32_t>("goal", 1); }
    int64_t TaskDuration() const { return TaskData<int64_t>("duration", 3'600'000); }
    int32_t StreakRepairCost() const { return TaskData<int32_t>("streakRepairCost", 10); }

    // --- The tasks ---

    int32_t CurrentTaskIndex() const override { return TaskIndex(); }
    EventTaskState TaskState() const override { return Base::TaskState(); }
    int32_t ChestIndexFromTaskIndex(int32_t taskIndex) const override;
    Norvex::RewardModels RewardsFromTaskIndex(int32_t taskIndex) const override {
        return TaskRewards(taskIndex, true, true);
    }
    Norvex::RewardModels TaskRewards(int32_t taskIndex, bool won, bool expandRewards) const override;
    int32_t DisplayChestNumber() const { return ChestIndex() + 1; }
    // Repetitions of the last task are counted, too.
    int32_t DisplayTaskNumber() const override { return Base::DisplayTaskNumber() + FinalTaskCompletedCount(); }
    bool TaskWonInternal() const override;
    bool TaskLostInternal() const override;

    // --- The player's progress ---

    int32_t Score() const override { return GetStateData<int32_t>(scoreKey, 0); }
    void SetScore(int32_t value) { SetStateData(scoreKey, value); }
    // In Unix seconds.
    int64_t CurrentTaskStartTime() const { return GetStateData<int64_t>(currentTaskStartTimeKey, 0); }
    void SetCurrentTaskStartTime(int64_t value) { SetStateData(currentTaskStartTimeKey, value); }
    int32_t ResetIndex() const override { return resetIndex; }
    int32_t LevelsLeft() const override { return Goal() - Score(); }
    int64_t GoalWindowTimeLeft() const override;
    bool EventComplete() const override { return Base::EventComplete(); }
    bool FeatureServiceReady() const override { return Base::FeatureServiceReady(); }
    Standing CurrentStanding() const override;

    // Whether the main popup must show the new task on the map before it closes. The popup resets this flag.
    bool ShowStartTaskAnimation() const { return showStartTaskAnimation; }
    void SetShowStartTaskAnimation(bool value) { showStartTaskAnimation = value; }
    // Whether the player has won a chest that he hasn't seen yet.
    bool ShowClaimPopup() const override { return showClaimPopup; }
    void SetShowClaimPopup(bool value) { showClaimPopup = value; }

    // --- The current level ---

    bool CanMakeProgressThisLevel() const { return canMakeProgressThisLevel; }
    void SetCanMakeProgressThisLevel(bool value) { canMakeProgressThisLevel = value; }
    bool HasProgressed() const override { return hasProgressed; }
    bool CanMakeProgressOnLevelWin() const override;
    bool WillLoseProgressOnLoss() const override;
    // Whether a win of the current level still opens the chest after the window's end, since the level was begun in
    // time.
    bool CanCompleteGoalInLevelAfterExpiration() const override { return LevelsLeft() < 2 && canMakeProgressThisLevel; }
    bool IsGoalCompletable() const override;
    // Whether enough is at stake to warn a player who gives up.
    bool ShouldShowLossAversion() const;

    // --- Losses ---

    // The first task of the same chest.
    int32_t ChestTierStart(int32_t taskIndex) const;
    // How many tasks the player falls back if he is too late.
    int32_t CalculatedStreakLossAmount() const;
    bool WillLoseStreakProgress() const;
    bool CanStreakRepair() const;
    // Must be called once the player has paid for not losing any tasks: the time for the current task begins anew, and
    // what he won in it still counts.
    void OnStreakRepair();

    // --- Times ---

    bool IsOnLowTime() const override;
    // The time left of the event. Once the event is complete, the text says instead that it has ended.
    std::string TimerText() const override;
    Color TimerColor() const override;
    std::string TaskTimerText() const override { return StandardizedTimer::TimerText(GoalWindowTimeLeft()); }
    Color TaskTimerColor() const;
    // How long the player would have for a task that begins now.
    std::string DurationText() const;

    // --- The map ---

    int32_t TargetLevelId() const override;
    bool ShouldPlayMapPanAnimation() const override { return showStartTaskAnimation; }
    bool CanShowForLevel(int32_t level, bool allowCurrent) const override;
    bool ShowAllIcons() const override { return false; }
    Norvex::View *MapView() const override;
    void RefreshMapMarker() const override;

    void Initialize(UserEvent userEvent) override;
    void Refresh() override;
    void PopupShown() override;

    // --- For testers ---

    void DebugSetScore(int32_t score);
    void DebugSetTaskTimeLeft(int64_t seconds);
    void DebugResetTask() override;

    static void Describe(TypeDescription<TreasureHuntV2GemModel> type);

protected:
    bool WasStarted() const override { return Base::EventWasStarted(); }
    void OnActivate() override;
    void ResetEventState() override;
    void CleanupCompletedState() override;
    void OnStartTask() override;
    void OnPrepareForNextTask(bool won) override;
    void AddEventListeners() override;
    void RemoveEventListeners() override { Base::RemoveEventListeners(); }

private:
    static std::string StandardLoss() { return std::string(Settings::streakLossType.defaultValue); }
    template <typename T>
    T Read(const Settings::Setting<T> &setting) const {
        return ConfigData<T>(setting.key, setting.defaultValue);
    }
    // Returns the last task for all later ones, since they repeat it.
    int32_t Existing(int32_t taskIndex) const { return std::min(taskIndex, NumTasks() - 1); }
    bool EndsWithLoss() const { return StreakLossType() == Settings::END_EVENT; }
    bool IsUnderWay() const;

    void OnLevelLoadComplete();
    void OnLevelPreWin();
    void StartGoalWindow();
    void SettleGoalWindow(TimeSpan ahead);
    void ResetTaskState();
    void CheckTermination();

    // The view that marks the level which opens the chest.
    Ref<Norvex::View> mapViewTemplate;

    int32_t resetIndex = 1;
    EarlyStart windowStart;
    bool showStartTaskAnimation = false;
    bool showClaimPopup = false;
    bool canMakeProgressThisLevel = false;
    bool hasProgressed = false;
};

}

#pragma once

#include "Game/Bots/BotProfileSequenceGenerator.h"
#include "Game/EventKit/Quests/StandardizedTasksQuestModel.h"
#include "Game/EventKit/Rivals/LeaderboardConfigHelper.h"
#include "Game/EventKit/Rivals/LeaderboardSimulator.h"
#include "Game/LiveEvents/SugarSprint/IVazedUreradV2QuestModel.h"
#include "Game/Map/Island/MapProgression.h"
#include "Game/Map/Pan/PanTargetMapView.h"

namespace Tarrowby {

struct NewSessionDataEvent;

// The sugar sprint: races against simulated rivals, one after the other. A number of wins opens a race. Then each win
// of the newest level takes the player one step ahead, while the rivals move with time and with his steps. The first to
// reach the goal ends the race. The player is rewarded by his rank, and runs a lost race again.
class VazedUreradV2QuestModel final : public StandardizedTasksQuestModel,
                                      public virtual IVazedUreradV2QuestModel,
                                      public ILeaderboardConfig,
                                      public ILeaderboardState,
                                      public IBotConfig,
                                      public IBotState,
                                      public IOnMapProgression,
                                      public IMapPanAnimationModel {
public:
    static constexpr auto TIE_BREAK_RULE = ILeaderboardSimulator::LeaderboardTieBreakRule::LeaderboardOrder;
    static constexpr int32_t defaultGoal = 20;
    static constexpr int32_t defaultPreLevels = 1;

    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    void Activate() override;

    // --- The current race ---

    int32_t Goal() const { return TaskData<int32_t>("goal", defaultGoal); }
    int32_t Score() const { return GetStateData<int32_t>("score", 0); }
    int32_t LevelsLeft() const override { return Goal() - Score(); }
    // The number of wins that open the race.
    int32_t PrerequisiteLevelGoal() const { return TaskData<int32_t>("preLevels", defaultPreLevels); }
    int32_t PrerequisiteLevelsWon() const { return GetStateData<int32_t>("preLvlsWon", 0); }
    bool PrerequisiteCompleted() const override { return PrerequisiteLevelsWon() >= PrerequisiteLevelGoal(); }
    bool TaskWonInternal() const override;
    bool TaskLostInternal() const override;
    EventTaskState TaskState() const override { return StandardizedTasksQuestModel::TaskState(); }
    bool IsTaskSequenceCompleted() const override { return TaskSequenceCompleted(); }
    void TryStartTask();

    // Returns the player's rank, from 1, as it is with playerScoreDelta more steps.
    int32_t GetPlayerLeaderboardRank(int32_t playerScoreDelta) const;
    std::vector<int32_t> GetBotRanks() const;
    const ILeaderboardSimulator::Bots &GetLeaderboardBots() const { return LeaderboardSimulator.GetBots(); }
    std::shared_ptr<IBotProfile> GetBotProfile(int32_t botIndex) const;
    int64_t LeaderboardUpdatedAtTimestamp() const { return LeaderboardSimulator.LastUpdatedAt(); }
    // Moves the rivals ahead: they advance with time, and when the player earns points.
    void UpdateLeaderboard(int32_t noOfPointsPlayerEarned);

    // The rewards for this rank. With expandRewards, bundles are replaced by their contents.
    Norvex::RewardModels RankRewards(int32_t rank, int32_t taskIndex, bool expandRewards) const;
    Norvex::RewardModels RankRewards(int32_t rank, bool expandRewards) const {
        return RankRewards(rank, TaskIndex(), expandRewards);
    }
    Norvex::RewardModels TaskRewards(int32_t taskIndex, bool won, bool expandRewards) const override;

    bool HasProgressed() const override { return hasProgressed; }
    bool CanMakeProgressOnLevelWin() const override;
    bool WillLoseProgressOnLoss() const override;

    // --- What is shown ---

    std::string RaceText() const;
    std::string TimerText() const override { return StandardizedTasksQuestModel::TimerText(); }
    // Rises with each race, so that views forget what they have shown of the last one.
    int32_t ResetIndex() const { return resetIndex; }
    // True until the player has been told that a race has begun. False once the race is decided or the sprint is over,
    // since he is then told of the end instead.
    bool ShowUnlockPopup() const override { return IsRaceOn() && GetStateData<bool>("showUnlockPopup", false); }
    bool ShowRaceStartAnimation() const { return IsRaceOn() && GetStateData<bool>("showRaceStartAnim", false); }
    bool ConsumeRaceStartAnimation();
    bool ShowFullRaceEndAnimation() const override { return GetStateData<bool>("playFullRaceEndAnim", false); }
    bool skipFullscreenWinAnim() const { return ConfigData<bool>("skipFullscreenWin", false); }
    bool skipFullscreenLoseAnim() const { return ConfigData<bool>("skipFullscreenLose", false); }
    void PopupShown() override;
    bool CanShowContextPreGameSlider() const override;

    // --- The finish on the map: the level that the player reaches with his last step ---

    int32_t TargetLevelId() const override;
    bool CanShowForLevel(int32_t level, bool allowCurrent) const override;
    bool ShowAllIcons() const override { return false; }
    Norvex::View *MapView() const override { return mapViewTemplate.Get(); }
    bool ShouldPlayMapPanAnimation() const override { return ShowRaceStartAnimation(); }
    static void RefreshMapMarker();

    // --- For the simulated rivals: the race's settings, and the quest's state ---

    using ILeaderboardConfig::LeaderboardConfigData;
    Value LeaderboardConfigData(std::string_view key, const Value &defaultValue) const override;
    int32_t NumBotsConfig() const override { return LeaderboardConfigHelper::NumBots(BotData()); }
    using ILeaderboardState::GetLeaderboardStateData;
    Value GetLeaderboardStateData(std::string_view key, const Value &defaultValue) const override;
    void SetLeaderboardStateData(std::string_view key, const Value &value) override { SetStateData(key, value); }
    using IBotConfig::BotConfigData;
    Value BotConfigData(int32_t botIndex, std::string_view key, const Value &defaultValue) const override;
    using IBotState::GetBotStateData;
    Value GetBotStateData(int32_t botIndex, std::string_view key, const Value &defaultValue) const override;
    void SetBotStateData(int32_t botIndex, std::string_view key, const Value &value) override;

    // --- For testers ---

    void DebugRegenerateBots();
    void DebugSetScore(int32_t score);
    void DebugSetPrerequisiteLevelsWon(int32_t levelsWon);

    static void Describe(TypeDescription<VazedUreradV2QuestModel> type);

protected:
    void AddEventListeners() override;
    void RemoveEventListeners() override;
    void ResetEventState() override;
    void OnStartTask() override;
    void OnPrepareForNextTask(bool won) override;

private:
    bool IsRaceOn() const { return TaskState() == EventTaskState::InProgress && !EventComplete(); }
    List BotData() const { return TaskData<List>("botData", LeaderboardConfigHelper::EmptyBotData()); }
    void OpenRace();
    void SetRaceStartShown(bool isShown);
    void CreateBots();
    void OnLevelLoadComplete();
    void OnLevelPreWin();
    void OnNewSession(NewSessionDataEvent &event);
    // Restores and saves the order of the rivals' faces in the quest's state.
    void RestoreFaces();
    void StoreFaces();

    Ref<AbstractEventTracking> prerequisiteTracking;
    Ref<Norvex::View> mapViewTemplate;

    Tarrowby::LeaderboardSimulator LeaderboardSimulator;
    Dictionary faces;
    std::optional<BotProfileSequenceGenerator> botProfiles;
    int32_t resetIndex = 1;
    bool canMakeProgressThisLevel = false;
    bool hasProgressed = false;
};

}

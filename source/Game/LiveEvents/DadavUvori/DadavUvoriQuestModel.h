#pragma once

#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/EventKit/Quests/BaseStandardizedQuestModel.h"
#include "Game/EventKit/Rivals/ParameterizedLeaderboard.h"
#include "Game/EventKit/Tasks/StandardizedTasks.h"
#include "Game/LiveEvents/DadavUvori/IDadavUvoriQuestModel.h"

#include "Engine/State/UntypedDictionaryHelper.h"
#include "Hostside/Drawing/Sprite.h"

namespace Norvex {
class Randomizer;
}

namespace Tarrowby {

class DadavUvoriQuestModel;

// A rival who, like the player, can lose his streak: by chance, whenever the player wins a level.
class DadavUvoriLeaderboardBot final : public ParameterizedLeaderboardBot {
public:
    float MakeProgress(int64_t timeElapsed, int32_t pointsAdded, int32_t maxPossibleScore) override;

    // The profile that gives him his face; -1 until it is known.
    int32_t Id = -1;
};

// The component that simulates the rivals of the race.
class DadavUvoriLeaderboardSimulator final : public ParameterizedLeaderboardSimulator<DadavUvoriLeaderboardBot> {
public:
    using ParameterizedLeaderboardSimulator::SetupLeaderboard;
    void SetupLeaderboard(const Setups &setups) override;

    DadavUvoriQuestModel *Model() const { return model; }
    void SetModel(DadavUvoriQuestModel *value) { model = value; }
    // For a rival without a profile.
    Sprite *DefaultBotProfileImage() const { return defaultBotProfileImage.Get(); }

    static void Describe(TypeDescription<DadavUvoriLeaderboardSimulator> type);

private:
    Ref<Sprite> defaultBotProfileImage;
    DadavUvoriQuestModel *model = nullptr;
};

// The doughnut race, which has several tasks. In each, the player races simulated rivals to win a set number of levels
// in a row. A win is paid and leads to the next task, or ends the event if there is none. After a loss, the player can
// try the task again.
class DadavUvoriQuestModel final : public BaseStandardizedQuestModel, public virtual IDadavUvoriQuestModel {
public:
    using TaskRewardContext = Tarrowby::TaskRewardContext;
    using Bots = std::vector<DadavUvoriLeaderboardBot>;

    static constexpr int32_t maxPlayers = 5;
    static constexpr int32_t uninitializedUITrackingNumber = -1;
    static constexpr int32_t noDailyLevelWinsInfo = -1;
    static constexpr int32_t defaultGoal = 3;

    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    void Activate() override;

    // --- Tasks ---

    List Tasks() const { return ConfigData<List>("tasks", nullptr); }
    int32_t NumTasks() const { return Tasks() ? int32_t(Tasks().Count()) : 0; }
    // Null if TaskIndex is outside the list of tasks.
    Dictionary CurrentTask() const { return TaskAt(TaskIndex()); }
    int32_t TaskIndex() const override { return GetStateData<int32_t>("task", 0); }
    int32_t DisplayTaskNumber() const { return TaskIndex() + 1; }
    bool IsFinalTask() const { return TaskIndex() >= NumTasks() - 1; }
    int32_t Goal() const;
    Norvex::RewardModels Rewards() const { return TaskRewards(TaskIndex()); }
    Norvex::RewardModels TaskRewards(int32_t taskIndex) const;
    bool DonutDuelEnabled() const override { return ConfigData<bool>("donutDuelEnabled", false); }

    // --- How the race stands ---

    int32_t Streak() const { return GetStateData<int32_t>("streak", 0); }
    bool TaskStarted() const override { return GetStateData<bool>("started", false); }
    bool Started() const override { return TaskStarted(); }
    bool FinalRewardClaimed() const { return GetStateData<bool>("finalRewardClaimed", false); }
    bool IsTaskInProgress() const;
    // True if the task is won or lost, while the event goes on.
    bool IsTaskOver() const { return TaskStarted() && !IsTaskInProgress() && !EventComplete(); }
    bool TaskLost() const;
    bool TaskWon() const { return TaskStarted() && Streak() >= Goal(); }
    bool EventComplete() const override { return TimeLeft() < 1 || FinalRewardClaimed() || IsTerminated(); }
    // From 1. The player is placed before rivals with the same score.
    int32_t GetPlayerLeaderboardRank() const;

    // --- Start and end of a task ---

    // Called when the player joins for the current task.
    void StartEvent() override;
    // Grants the won task's rewards, and goes on to the next task or ends the event. Returns the source of the rewards,
    // or null if there are none.
    std::shared_ptr<Norvex::IRewardSource> ClaimRewards();
    void EndTask(bool goToNext);
    void TerminateEvent() override;
    bool HasTerminationBlockers() const override { return CurrentState() == Norvex::PlayerFacingStates::CLAIM; }
    Norvex::PlayerFacingStates CurrentState() const override;
    bool MustPopOnActivate() const override { return ActivationAutoPopReady() && IsActive() && AutoPopupOnActivate(); }
    bool MustPopOnDeactivate() const override;
    void PopupShown();
    // Whether the race is over and its result hasn't been shown yet. A shown result counts as seen, even if the player
    // didn't claim his prize.
    bool HasUnseenResult() const override;

    bool HasProgressed() const override { return canMakeProgressThisLevel; }
    // As long as the race runs, progress can be lost. After its end only a level whose win would reach the goal still
    // counts.
    bool WillLoseProgressOnLoss() const override {
        return canMakeProgressThisLevel && ((IsTaskInProgress() && !EventComplete()) || Streak() + 1 >= Goal());
    }
    bool CanMakeProgressOnLevelWin() const override;

    // --- Rivals ---

    // The settings of each rival: from the task, or else from the event.
    List BotConfig() const;
    // The rivals. Empty if the event has no component that simulates them.
    const Bots &LeaderboardBots() const;
    int64_t LeaderboardUpdatedAtTimestamp() const { return GetStateData<int64_t>("leaderboardUpdatedAtTimestamp", 0); }
    // Moves the rivals on by the time that has passed.
    void UpdateLeaderboard() { UpdateLeaderboard(0); }
    const std::vector<int32_t> &BotProfileSequence() const { return botProfileSequence; }
    int32_t GetBotProfileId(int32_t botIndex) const;

    template <typename T>
    T BotConfigData(int32_t botIndex, std::string_view key, const std::type_identity_t<T> &defaultValue) const {
        return Norvex::UntypedDictionaryHelper::Get<T>(BotConfigAt(botIndex), key, defaultValue);
    }
    // Returns defaultValue for an index beyond the configured rivals.
    template <typename T>
    T GetBotStateData(int32_t botIndex, std::string_view key, const std::type_identity_t<T> &defaultValue) const {
        return IsBot(botIndex) ? GetStateDataAtPath<T>(key, defaultValue, {BotStateKey(botIndex)}) : defaultValue;
    }
    void SetBotStateData(int32_t botIndex, std::string_view key, const Value &value) {
        if (IsBot(botIndex))
            SetStateDataAtPath(key, value, {BotStateKey(botIndex)});
    }

    // --- What the player has been shown ---

    int32_t LastDisplayedRank() const;
    void RankDisplayed() { lastDisplayedRank = GetPlayerLeaderboardRank(); }
    void StreakEarnedDisplayed() { LastDisplayedStreakEarnedThisSession = StreakEarnedThisSession; }
    void ResetUITrackingParameters();
    // Returns the score that this row showed last, and remembers the new one. Row 0 is the player's.
    int32_t GetPreviousScore(int32_t index, int32_t score);

    int32_t StreakEarnedThisSession = 0;
    int32_t LastDisplayedStreakEarnedThisSession = 0;
    int32_t CurrentCoffeeCupLane = uninitializedUITrackingNumber;
    bool AutoShowRewardTooltip = false;

    std::string TitleText() const override;
    std::string TimerText() const override;
    void BindThemeData(const Delegate<void(DadavUvoriThemeData *)> &callback) override;

    // --- For testers ---

    void DebugUpdateBotStates();
    void DebugResetTask();
    void DebugRegenerateBots();
    void DebugResetEvent();
    void DebugSimulatePlayerWin() { UpdateLeaderboard(1); }
    void DebugSimulateTimePassed(int32_t minutes);
    void DebugSetStreak(int32_t streak);

    static void Describe(TypeDescription<DadavUvoriQuestModel> type);

protected:
    void AddEventListeners() override;
    void RemoveEventListeners() override;

private:
    using Multipliers = ParameterizedLeaderboardBot::PlayerMultipliers;

    // Differs for each player and second.
    static int32_t RaceSeed();
    static std::string BotStateKey(int32_t botIndex) { return "botState" + ToText(botIndex); }
    // Null for an index outside the list.
    Dictionary TaskAt(int32_t index) const;
    Dictionary BotConfigAt(int32_t index) const;
    bool IsBot(int32_t index) const { return index >= 0 && size_t(index) < BotConfig().Count(); }
    DadavUvoriLeaderboardSimulator *Simulator() const { return GetComponent<DadavUvoriLeaderboardSimulator>(); }

    void ResetEvent();
    void SetStreak(int32_t streak) { SetStateData("streak", streak); }
    void LoseStreak();
    void TrackProgress(bool force);
    void OnLevelLoaded() { canMakeProgressThisLevel = CanMakeProgressOnLevelWin(); }
    void OnLevelPreWin();
    void OnLevelQuitOrLose();

    void UpdateLeaderboard(int32_t playerPointsEarned);
    // Creates new rivals with reset, otherwise restores those of the saved state.
    void InitializeLeaderboard(bool reset);
    Multipliers DrawMultipliers(int32_t botIndex, Norvex::Randomizer &randomizer) const;
    Multipliers RestoreMultipliers(int32_t botIndex) const;
    void StoreBot(int32_t slot, const Multipliers &multipliers, float score);
    void StartBotProfileSequence();
    void RefreshPreviousScores();

    // Defaults for values that a rival's settings leave out.
    int32_t defaultMinTargetDailyLevelWins = noDailyLevelWinsInfo;
    int32_t defaultMaxTargetDailyLevelWins = noDailyLevelWinsInfo;
    int32_t defaultMinTargetDailyLevelWinPercentile = 0;
    int32_t defaultMaxTargetDailyLevelWinPercentile = 100;
    int32_t defaultMinPlayerPointsMultiplier = 70;
    int32_t defaultMaxPlayerPointsMultiplier = 90;
    int32_t defaultMinPlayerPointAccumulationChance = 10;
    int32_t defaultMaxPlayerPointAccumulationChance = 30;
    int32_t defaultMinStreakLossChance = 5;
    int32_t defaultMaxStreakLossChance = 15;

    mutable int32_t lastDisplayedRank = uninitializedUITrackingNumber;
    std::vector<int32_t> botProfileSequence;
    std::vector<int32_t> previousScores;
    bool canMakeProgressThisLevel = false;
    // nullopt until the theme is loaded.
    std::optional<Ref<DadavUvoriThemeData>> themeData;
};

// Reports the race to analytics, including the rivals.
class DadavUvoriQuestTracking final : public BaseQuestTracking {
public:
    void TrackProgress(Norvex::IEventModel &model) override;
    // Also reports unchanged progress of the player.
    void ForceTrackProgress(Norvex::IEventModel &model);

    std::string GetEventId(Norvex::IEventModel &model) const override { return model.Id(); }
    std::string GetSubEventId(Norvex::IEventModel &model) const override;
    int32_t GetRequiredQuantity(Norvex::IEventModel &model) const override;
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override;
    int32_t GetCompletionRate(Norvex::IEventModel &model) const override;
    Details GetData(Norvex::IEventModel &model) const override;

    static void Describe(TypeDescription<DadavUvoriQuestTracking> type);
};

}

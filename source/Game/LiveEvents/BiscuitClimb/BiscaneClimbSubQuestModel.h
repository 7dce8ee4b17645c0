#pragma once

#include "Game/EventKit/Rivals/ILeaderboardProviders.h"
#include "Game/EventKit/Rivals/LeaderboardConfigHelper.h"
#include "Game/EventKit/Tasks/IEventTaskSequencerData.h"
#include "Game/LiveEvents/BiscuitClimb/BaseSequencedEventSTaskQuestModel.h"
#include "Game/LiveEvents/BiscuitClimb/IBiscaneClimbModels.h"
#include "Game/Map/Island/MapProgression.h"
#include "Game/Map/Pan/PanTargetMapView.h"
#include "Game/Player/AtStake.h"

namespace Tarrowby {

class BiscaneClimbEventTaskSequencerComponent;
class BiscaneClimbQuestModel;
class BiscaneClimbSubQuestModelCustomTracking;
class SimpleWinStreakTrackerComponent;

// The settings from which the rivals of one attempt are generated.
struct LevelStreakAttributes {
    bool UseBots = true;
    int64_t BotSeed = 0;
    int32_t BotMaxLevelStreak = 0;
    int32_t LevelNumber = 0;
    int32_t NumDesiredCompetitors = 0;
    bool PadBotsIfNotEnoughRealCompetitors = false;
    std::string Context;
};

// One climb: the ladder of tiers, or the champions' climb with its single tier. The player joins while a window of time
// is open, gets rivals, and has to win a number of levels in a row before his time is over. Each rival drops out after
// his own number of wins; those left at the top share the prize. After a loss there is a pause, after a win the next
// tier.
//
// A task sequencer determines the climb's state from the numbers and times below, by rules that designers define
// (content/events/biscuit-climb). A level that is being played counts as lost until it is won.
class BiscaneClimbSubQuestModel final : public BaseSequencedEventSTaskQuestModel,
                                        public virtual IBiscaneClimbSubQuestModel,
                                        public IBiscaneClimbEventTaskSequencerData,
                                        public IBotConfig,
                                        public IOnMapProgression,
                                        public IMapPanAnimationModel {
public:
    using Competitors = LevelStreakCompetitors;

    BiscaneClimbSubQuestType SubQuestModelType() const override;
    IBiscaneClimbQuestModel *ParentQuestModel() const override;
    FeaturedEventType IsFeatured() const override { return FeaturedEventType::WelcomeScreen; }
    std::string GetTitleKey() const override;

    // --- Time ---

    int64_t StartTime() const override;
    int64_t EndTime() const override;
    int64_t StartTimeMs() const override { return StartTime(); }
    int64_t EndTimeMs() const override { return EndTime(); }
    // True while the climb runs and joining isn't suppressed.
    bool TimeIsActive() const;
    std::vector<Range> SuppressionRanges() const override;

    // The windows for joining follow each other from the climb's start. OptInVal is their length.
    int64_t OptInVal() const override { return ConfigData<int64_t>("optInTimeDurationMs", 0); }
    int64_t OptInRemindTimeMs() const override { return ConfigData<int64_t>("optInRemindTimeMs", 0); }
    int64_t GetOptInIterationNumber(int64_t timeMs) const;
    int64_t GetCurrentOptInIterationNumber() const;
    int64_t OptInIterationStartTimeMs(int64_t number) const { return StartTimeMs() + number * OptInVal(); }
    int64_t CurrentOptInStartedVal() const override;
    int64_t OptInEndWonVal() const override { return GetStateData<int64_t>("oiewtms", 0); }
    // True if the pause after a loss lasts longer than the current window for joining.
    bool InsufficientOptInRemaining() const;
    int64_t TaskVal() const override { return ConfigData<int64_t>("taskTimeDurationMs", 0); }
    int64_t CurrentTaskStartedVal() const override { return AtStake::Get<int64_t>(*this, "ctstms", 0); }
    int64_t LockedVal() const override { return ConfigData<int64_t>("lossCooldownDurationMs", 0); }
    int64_t CurrentLockedStartedVal() const override { return AtStake::Get<int64_t>(*this, "clstms", 0); }

    // --- Progress and state ---

    EventTaskState CurrentModelTaskState() const override { return currentModelTaskState; }
    void UpdateEventTaskSequencer() override;
    Dictionary SequencerData() const override;
    // True from the beginning of an attempt until the player has claimed its prize or confirmed its loss.
    bool HasOpenAttempt() const;
    bool Unlocked() const override;
    int32_t CurrentWinStreakCount() const override { return AtStake::Get<int32_t>(*this, "cwsc", 0); }
    int32_t WinStreakGoal() const override { return TaskData<int32_t>(TaskIndex(), "numLevels", 0); }
    std::string LossReason() const override { return GetStateData<std::string>("lr", ""); }
    float Progress() const override;
    int32_t CurrentProgressInt() const override;
    // The wins that the player has last seen, or -1 if he has seen nothing of this attempt.
    int32_t LastProgressInt() const override;
    bool HasProgressed() const override { return isAttemptUnseen || BaseStandardizedQuestModel::HasProgressed(); }
    void RefreshLastProgress() override;
    int32_t CurrentTierIndex() const override { return TaskIndex(); }
    int32_t LastTierIndex() const override { return MaxTaskIndex(); }
    int32_t CurrentTierNumber() const { return TaskIndex() + 1; }
    bool OptInTierIsMaxTier() const override { return GetStateData<int32_t>("oiti", 0) >= MaxTaskIndex(); }
    bool CanShowPostGamePopup() override;
    bool CanShowRewardsPopup() const override;

    // --- The player's actions ---

    Kelvane::CommonSdk::FuturePtr<bool> OptIn() override;
    // Joins with these rivals. Returns false if they can't be made to fit the tier.
    bool FinalizeOptIn(Competitors competitors, const LevelStreakAttributes &request);
    void ClaimRewards() override;
    void ConfirmLoss() override;
    void IncrementTier();
    void ZeroTier() { SetTaskIndex(0); }

    // --- Rivals ---

    LevelStreakAttributes GenerateLevelStreakAttributes() const;
    Kelvane::CommonSdk::FuturePtr<Competitors> GenerateBotCompetitors(const LevelStreakAttributes &request) const;
    // Makes as many rivals drop out after each level as the tier asks for.
    bool FilterCompetitors(const LevelStreakAttributes &request, Competitors &competitors) const;
    // Returns the levels, each with the range for the number of rivals who drop out there. The range's end isn't
    // included, unless both numbers are equal.
    std::vector<std::pair<int32_t, std::pair<int32_t, int32_t>>> GetDropoffDictionary(int32_t optInLevel) const;
    std::pair<int32_t, int32_t> GetDropoffTupleForRelativeLevelIndex(int32_t levelIndex) const;
    List TierDropoffCountConfig() const { return TaskData<List>(TaskIndex(), "tierDropoffCount", nullptr); }
    using IBotConfig::BotConfigData;
    Value BotConfigData(int32_t index, std::string_view key, const Value &defaultValue) const override;

    const Competitors &CachedCompetitors() const;
    void SetCachedCompetitors(Competitors competitors);
    // The number of rivals who drop out after each level, such as "2,1,1,2".
    static std::string GetDataStringForCompetitors(const Competitors &competitors);
    bool CompetitorsContainBots() const;
    int32_t NumOtherCompetitors() const override { return TaskData<int32_t>(TaskIndex(), "numOtherCompetitors", 0); }
    int32_t GetNumCompetitorsCompeting(int32_t streak, bool includePlayer) override;
    float GetNumCompetitorsCompetingDecimal(int32_t streak, bool includePlayer) override;
    Competitors GetCompetitorsCompeting(int32_t streak) override;
    int32_t GetNumCompetitorsWhoHaveStreak(int32_t streak) override;
    Competitors GetCompetitorsWithStreakCount(int32_t streak) override;

    // --- Prizes ---

    Norvex::RewardModels TaskRewards(int32_t tierIndex) const;
    Norvex::RewardModels GetCurrentTaskRewards() const override { return TaskRewards(TaskIndex()); }
    Norvex::RewardModels GetRewardSplit(int32_t streak) override;
    int32_t TaskRewardSeed() const override { return RewardSeed({ToText(TaskIndex())}); }

    // --- The goal on the map ---

    int32_t TargetLevelId() const override { return GetStateData<int32_t>("oils", 0) + WinStreakGoal(); }
    bool CanShowForLevel(int32_t level, bool) const override;
    bool ShowAllIcons() const override { return false; }
    Norvex::View *MapView() const override { return mapView.Get(); }
    bool ShouldPlayMapPanAnimation() const override { return shouldPlayMapPanAnimation; }
    void SetPlayedMapPanAnimation() override { shouldPlayMapPanAnimation = false; }
    bool MapGoalSeen() const override { return GetStateData<bool>("mgs", false); }
    void SetMapGoalSeen() override { SetStateData("mgs", true); }
    float MapBadgeSliderThreshold() const override { return ConfigData<float>("mapBadgeSliderThreshold", 0); }

    // --- Popups that open by themselves ---

    bool AutoPopupOnTaskStart() const override { return BaseStandardizedQuestModel::AutoPopupOnTaskStart(); }
    bool AutoPopOnStartTaskSeen() const override { return GetStateData<bool>("apss", false); }
    bool AutoPopOnStartTaskOptInReminderSeen() const override { return GetStateData<bool>("apssoir", false); }
    void SetAutoPopOnStartTaskSeen() override { SetStateData("apss", true); }
    void SetAutoPopOnStartTaskOptInReminderSeen() override { SetStateData("apssoir", true); }

    // --- Attempts at each tier, for analytics ---

    Dictionary AnalyticsAttemptsDict() const { return GetStateData<Dictionary>("aad", nullptr); }
    void IncrementAttempt(int32_t tierIndex);
    int32_t GetAttemptsAtCurrentTaskIndex() const;

    void Activate() override;

    static void Describe(TypeDescription<BiscaneClimbSubQuestModel> type);

protected:
    void AddEventListeners() override;
    void RemoveEventListeners() override;

private:
    BiscaneClimbQuestModel *Parent() const;
    void OnBiscaneClimbTaskEventStateChanged(EventTaskState newState);
    void OnBiscaneClimbSequencerAbort();
    void TellTaskState(EventTaskState newState);
    void FollowWinStreak(int32_t winStreak);
    void StopFollowingWinStreak();
    void OnWinStreakUpdated(int32_t newWinStreak, bool isFinal);
    void EndAttempt();

    Ref<Norvex::View> mapView;

    // The start of the attempt in Unix milliseconds, noted when a level begins. Until the level ends, the sequencer is
    // paused.
    int64_t cachedTaskStartedVal = 0;
    bool eventTaskSequencerUpdatesLocked = false;
    bool shouldPlayMapPanAnimation = false;
    bool isAttemptUnseen = false;
    mutable std::optional<Competitors> cachedCompetitors;
};

// Reports the beginning and the course of an attempt to analytics.
class BiscaneClimbSubQuestModelCustomTracking final : public DataAsset {
public:
    using Details = std::map<std::string, std::string>;

    void TrackTaskStart(Norvex::IEventModel &model, const std::string &dataBased, const std::string &playerFacing,
                        int64_t botSeed);
    void TrackTaskProgressEvent(Norvex::IEventModel &model);
    // Empty for any event but a climb.
    static Details GetStartData(const Norvex::IEventModel &model, const std::string &dataBased,
                                const std::string &playerFacing, int64_t botSeed);
    static Details GetProgressData(Norvex::IEventModel &model);

    static void Describe(TypeDescription<BiscaneClimbSubQuestModelCustomTracking> type);
};

}

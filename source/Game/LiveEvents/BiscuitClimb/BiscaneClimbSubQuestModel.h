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

// What the player's rivals of one attempt are made from.
struct LevelStreakAttributes {
    bool UseBots = true;
    int64_t BotSeed = 0;
    int32_t BotMaxLevelStreak = 0;
    int32_t LevelNumber = 0;
    int32_t NumDesiredCompetitors = 0;
    bool PadBotsIfNotEnoughRealCompetitors = false;
    std::string Context;
};

// One climb: the ladder of tiers, or the champions' single one. The player joins while a window is open, gets rivals,
// and has to win so many levels in a row before his time is over. Each rival has his own number of wins after which he
// drops out; who is left at the top shares the prize. After a loss there is a pause, after a win the next tier.
//
// Where the player stands is told by a task sequencer, whose rules designers draw (content/events/biscuit-climb). It
// goes by the numbers and times below. A level that is being played counts as lost until it is won.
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
    // It runs, and joining isn't suppressed.
    bool TimeIsActive() const;
    std::vector<Range> SuppressionRanges() const override;

    // The windows follow each other from the start on.
    int64_t OptInVal() const override { return ConfigData<int64_t>("optInTimeDurationMs", 0); }
    int64_t OptInRemindTimeMs() const override { return ConfigData<int64_t>("optInRemindTimeMs", 0); }
    int64_t GetOptInIterationNumber(int64_t timeMs) const;
    int64_t GetCurrentOptInIterationNumber() const;
    int64_t OptInIterationStartTimeMs(int64_t number) const { return StartTimeMs() + number * OptInVal(); }
    int64_t CurrentOptInStartedVal() const override;
    int64_t OptInEndWonVal() const override { return GetStateData<int64_t>("oiewtms", 0); }
    // The pause outlasts the window.
    bool InsufficientOptInRemaining() const;
    int64_t TaskVal() const override { return ConfigData<int64_t>("taskTimeDurationMs", 0); }
    int64_t CurrentTaskStartedVal() const override { return AtStake::Get<int64_t>(*this, "ctstms", 0); }
    int64_t LockedVal() const override { return ConfigData<int64_t>("lossCooldownDurationMs", 0); }
    int64_t CurrentLockedStartedVal() const override { return AtStake::Get<int64_t>(*this, "clstms", 0); }

    // --- Where the player stands ---

    EventTaskState CurrentModelTaskState() const override { return currentModelTaskState; }
    void UpdateEventTaskSequencer() override;
    Dictionary SequencerData() const override;
    // He has begun one, and has neither claimed its prize nor been told of its loss.
    bool HasOpenAttempt() const;
    bool Unlocked() const override;
    int32_t CurrentWinStreakCount() const override { return AtStake::Get<int32_t>(*this, "cwsc", 0); }
    int32_t WinStreakGoal() const override { return TaskData<int32_t>(TaskIndex(), "numLevels", 0); }
    std::string LossReason() const override { return GetStateData<std::string>("lr", ""); }
    float Progress() const override;
    int32_t CurrentProgressInt() const override;
    // -1 until he has seen any of this attempt.
    int32_t LastProgressInt() const override;
    bool HasProgressed() const override { return isAttemptUnseen || BaseStandardizedQuestModel::HasProgressed(); }
    void RefreshLastProgress() override;
    int32_t CurrentTierIndex() const override { return TaskIndex(); }
    int32_t LastTierIndex() const override { return MaxTaskIndex(); }
    int32_t CurrentTierNumber() const { return TaskIndex() + 1; }
    bool OptInTierIsMaxTier() const override { return GetStateData<int32_t>("oiti", 0) >= MaxTaskIndex(); }
    bool CanShowPostGamePopup() override;
    bool CanShowRewardsPopup() const override;

    // --- What he does ---

    Kelvane::CommonSdk::FuturePtr<bool> OptIn() override;
    // With the rivals as they were drawn. False where they can't be made to fit the tier.
    bool FinalizeOptIn(Competitors competitors, const LevelStreakAttributes &request);
    void ClaimRewards() override;
    void ConfirmLoss() override;
    void IncrementTier();
    void ZeroTier() { SetTaskIndex(0); }

    // --- His rivals ---

    LevelStreakAttributes GenerateLevelStreakAttributes() const;
    Kelvane::CommonSdk::FuturePtr<Competitors> GenerateBotCompetitors(const LevelStreakAttributes &request) const;
    // So that after each level as many drop out as the tier asks for.
    bool FilterCompetitors(const LevelStreakAttributes &request, Competitors &competitors) const;
    // How many drop out, by level: from the first number up to, but without, the second; exactly that where both are
    // the same.
    std::vector<std::pair<int32_t, std::pair<int32_t, int32_t>>> GetDropoffDictionary(int32_t optInLevel) const;
    std::pair<int32_t, int32_t> GetDropoffTupleForRelativeLevelIndex(int32_t levelIndex) const;
    List TierDropoffCountConfig() const { return TaskData<List>(TaskIndex(), "tierDropoffCount", nullptr); }
    using IBotConfig::BotConfigData;
    Value BotConfigData(int32_t index, std::string_view key, const Value &defaultValue) const override;

    const Competitors &CachedCompetitors() const;
    void SetCachedCompetitors(Competitors competitors);
    // How many drop out after each level: "2,1,1,2".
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

    // --- Its goal on the map ---

    int32_t TargetLevelId() const override { return GetStateData<int32_t>("oils", 0) + WinStreakGoal(); }
    bool CanShowForLevel(int32_t level, bool) const override;
    bool ShowAllIcons() const override { return false; }
    Norvex::View *MapView() const override { return mapView.Get(); }
    bool ShouldPlayMapPanAnimation() const override { return shouldPlayMapPanAnimation; }
    void SetPlayedMapPanAnimation() override { shouldPlayMapPanAnimation = false; }
    bool MapGoalSeen() const override { return GetStateData<bool>("mgs", false); }
    void SetMapGoalSeen() override { SetStateData("mgs", true); }
    float MapBadgeSliderThreshold() const override { return ConfigData<float>("mapBadgeSliderThreshold", 0); }

    // --- What has come by itself ---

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

    // While a level is played: when the attempt began, and that nothing is to be judged.
    int64_t cachedTaskStartedVal = 0;
    bool eventTaskSequencerUpdatesLocked = false;
    bool shouldPlayMapPanAnimation = false;
    bool isAttemptUnseen = false;
    mutable std::optional<Competitors> cachedCompetitors;
};

// Tells analytics when an attempt begins, and how it goes.
class BiscaneClimbSubQuestModelCustomTracking final : public DataAsset {
public:
    using Details = std::map<std::string, std::string>;

    void TrackTaskStart(Norvex::IEventModel &model, const std::string &dataBased, const std::string &playerFacing,
                        int64_t botSeed);
    void TrackTaskProgressEvent(Norvex::IEventModel &model);
    // Empty for any other event.
    static Details GetStartData(const Norvex::IEventModel &model, const std::string &dataBased,
                                const std::string &playerFacing, int64_t botSeed);
    static Details GetProgressData(Norvex::IEventModel &model);

    static void Describe(TypeDescription<BiscaneClimbSubQuestModelCustomTracking> type);
};

}

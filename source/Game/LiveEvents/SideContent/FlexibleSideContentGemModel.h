#pragma once

#include "Game/EventKit/Components/DynamicAssetBundleComponent.h"
#include "Game/EventKit/Components/EventTriggerComponent.h"
#include "Game/EventKit/Gem/AbstractGemModel.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentData.h"
#include "Game/LiveEvents/SideContent/IFlexibleSideContentWorld.h"
#include "Game/Store/IPurchaseContext.h"

#include "Engine/LiveEvents/ILowTimeProvider.h"

namespace Tarrowby {

class FlexibleSideContentTrackingComponent;

// Side content, such as the "Moonlight bakery" (content/events/side-content): an event with a short track of levels,
// its stages, beside the main map. Each win leads to the next stage, and some wins bring a reward, whose id in the
// definition is the number of wins. The event may wait until the player has won or lost some levels in a row; then its
// time begins.
//
// The components are listed in that folder's SideContent.json. A missing one only switches off what it does. But the
// one that counts the wins must keep its _progressEligibilityConfig: without it, wins in side content don't count.
class FlexibleSideContentGemModel final : public AbstractGemModel,
                                          public Norvex::ILowTimeProvider,
                                          public IAlternateSourceID,
                                          public IFlexibleSideContentWorld {
public:
    enum class LevelProgressState : int32_t { None, Win, Lose };

    using RewardList = Norvex::RewardModels;
    using ThemeLoaded = Delegate<void(const FlexibleSideContentThemeData *theme)>;

    // --- Lifecycle ---

    void Initialize(UserEvent userEvent) override;
    // Sets the event's start time, from which its duration counts.
    void Activate() override;
    void Refresh() override;
    void Dispose() override;
    // Ends the event for the player, after claiming the rewards that he has won.
    void TerminateEvent();

    // Whether the event has been activated, but not yet terminated, and its assets are ready.
    bool IsActive() const override;
    FeaturedEventType IsFeatured() const override { return FeaturedEventType::Badge; }
    std::string AlternateID() const override;
    std::string Uuid() const override { return GemUserEvent()->Uuid; }
    std::shared_ptr<ILevelProgression> CreateProgression() override;

    // Reads the definition at each call.
    FlexibleSideContentCustomData CustomData() const { return GetGemEventData<FlexibleSideContentCustomData>(); }
    bool AllowRetries() const { return ConfigData<bool>(FlexibleSideContentConstants::ALLOW_RETRIES, false); }
    // The settings of the level-win coordinator; may be null.
    Dictionary ProgressCoordinatorConfig() const {
        return ConfigData<Dictionary>(FlexibleSideContentConstants::PROGRESS_COORDINATOR_CONFIG, nullptr);
    }

    // --- Time, in milliseconds ---

    int64_t TimeLeft() const override;
    int64_t Duration() const override { return ConfigData<int64_t>(FlexibleSideContentConstants::DURATION, 0); }
    int64_t EndTime() const { return StartTime() + Duration(); }
    bool IsEnded() const { return TimeLeft() < 1; }
    bool IsOnLowTime() const override { return ILowTimeProvider::IsOnLowTime(TimeLeft(), Duration()); }

    // In Unix milliseconds; 0 before the event is activated.
    int64_t StartTime() const { return GetStateData<int64_t>(FlexibleSideContentConstants::START_TIME, 0); }
    void SetStartTime(int64_t value) { SetStateData(FlexibleSideContentConstants::START_TIME, value); }
    int32_t CurrentRound() const { return GetStateData<int32_t>(FlexibleSideContentConstants::CURRENT_ROUND, 0); }
    void SetCurrentRound(int32_t value) { SetStateData(FlexibleSideContentConstants::CURRENT_ROUND, value); }
    bool StartPopupSeen() const { return GetStateData<bool>(FlexibleSideContentConstants::START_POPUP_SEEN, false); }
    void SetStartPopupSeen(bool value) { SetStateData(FlexibleSideContentConstants::START_POPUP_SEEN, value); }

    // --- Stages ---

    int32_t CurrentWinCount() const { return currentWinCount; }
    // The number of the next stage to play. After the last stage it is greater than MaxAvailableTiers.
    int32_t CurrentLevel() const { return currentWinCount + 1; }
    int32_t MaxAvailableTiers() const { return int32_t(GetAvailableTiers().size()); }
    bool HasReachedLastTier() const { return MaxAvailableTiers() < CurrentLevel(); }

    // The result of the stage played last, until the event's screen has shown it; then None.
    LevelProgressState CurrentLevelProgressState() const { return currentlevelProgressState; }
    bool HasMadeProgress() const { return currentlevelProgressState == LevelProgressState::Win; }
    bool HasLostProgress() const { return currentlevelProgressState == LevelProgressState::Lose; }
    void ProgressAnimationDone() { SetLevelProgressState(LevelProgressState::None); }

    // Begin and end the counting of wins, which is done only while the player is at the event's stages.
    void RegisterLevelWinProgressCoordinator();
    void UnRegisterLevelWinProgressCoordinator();
    void UpdateScore(const std::string &progressCoordinatorId, int32_t score);
    // Leads the player back to the first stage. Claimed rewards stay claimed.
    void ResetProgression();

    // --- Rewards, by their ids ---

    // Whether the tier has an unclaimed reward. After a claim, the answer only changes with the next CacheTierRewards.
    bool DoesTierHasReward(const std::string &tierKey) const { return GetRewardsForTier(tierKey) != nullptr; }
    // Null if the tier has no rewards.
    const RewardList *GetRewardsForTier(const std::string &tierKey) const;
    // The rewards as they are granted, with the contents of chests in place of the chests.
    RewardList GetExpandedRewardsForTier(const std::string &tierKey) const;
    // Whether winning the next stage brings a reward.
    bool DoesCurrentLevelHasReward() const { return DoesTierHasReward(ToText(CurrentLevel())); }
    // The first tier that was won and not claimed; empty if there is none.
    std::string GetUnclaimedTier() const;
    void ClaimTierReward(const std::string &tierKey, Action success, Action fail);

    // 'progress' gets the wins since the last reward, and 'target' the wins between that reward and the next one. They
    // are 0 and 1 if there is no next reward.
    void GetCurrentProgressToNextReward(int32_t &progress, int32_t &target) const;
    // The progress towards the next reward, and its target, both before the latest win. Despite its name,
    // GetProgressTarget is a progress: the one after that win.
    int32_t PreviousProgress() const { return preProgress; }
    int32_t PreviousTarget() const { return preTarget; }
    int32_t GetProgressTarget() const { return currentWinCount + preProgress - preWinCount; }

    // --- Theme. Callbacks may be called later, and with null ---

    const FlexibleSideContentThemeData *ThemeData() const { return cachedThemeData.Get(); }
    void LoadThemeData(ThemeLoaded onComplete);
    // Loads the asset from the theme's bundle, or if it isn't there, from the game's own content.
    template <typename T>
    void LoadThemeAsset(const WeakReference &reference, Delegate<void(T *asset)> onComplete) {
        if (reference.IsEmpty())
            return onComplete(nullptr);
        const auto loadOwn = [reference, onComplete] {
            Norvex::Services::Asset()->Load<T>(reference)->WithValue(
                [onComplete](const Ref<T> &asset) { onComplete(asset.Get()); });
        };
        const std::string bundle = ThemeBundleName();
        if (bundle.empty())
            return loadOwn();
        LoadThemeAssetFromBundle<T>(bundle, reference.GUID(),
                                    [loadOwn, onComplete](T *asset) { asset ? onComplete(asset) : loadOwn(); });
    }
    template <typename T>
    void LoadThemeAssetFromBundle(const std::string &bundleName, const std::string &guid,
                                  Delegate<void(T *asset)> onComplete) {
        if (DynamicAssetBundleComponent *const bundles = BundlesForTheme(bundleName, guid))
            bundles->LoadAssetFromBundle<T>(bundleName, guid,
                                            [onComplete](const Ref<T> &asset) { onComplete(asset.Get()); });
        else
            onComplete(nullptr);
    }

    // --- Trigger, levels and bundles ---

    // Whether the player has won or lost as many levels in a row as the event waits for.
    bool PrerequisiteComplete() const { return IsTriggerConditionMet(); }
    bool UsesTriggerActivation() const { return usesTriggerActivation; }
    bool IsTriggerConditionMet() const {
        return eventTriggerComponent && eventTriggerComponent->IsTriggerConditionMet();
    }
    std::string GetTriggeredByType() const {
        return eventTriggerComponent ? eventTriggerComponent->GetTriggeredByType() : "";
    }
    int32_t GetCurrentWinStreak() const {
        return eventTriggerComponent ? eventTriggerComponent->GetCurrentWinStreak() : 0;
    }
    int32_t GetCurrentLoseStreak() const {
        return eventTriggerComponent ? eventTriggerComponent->GetCurrentLoseStreak() : 0;
    }

    // Empty if the tier has no level.
    std::string GetRandomLevelFromTier(std::string_view tierKey) const;
    void MarkLevelAsPlayed(const std::string &levelName);
    std::vector<std::string> GetAvailableTiers() const;
    int32_t GetUnplayedCountInTier(std::string_view tierKey) const;
    std::vector<std::string> GetLevelsInTier(std::string_view tierKey) const;
    void ResetLevelPoolHistory();

    bool AreDynamicAssetBundlesReady() const { return !bundleComponent || bundleComponent->IsReady(); }
    std::vector<std::string> GetDynamicAssetBundleNames() const;
    bool IsBundleReady(std::string_view name) const { return bundleComponent && bundleComponent->IsBundleReady(name); }

    static void Describe(TypeDescription<FlexibleSideContentGemModel> type);

protected:
    void InitializeComponents() override;
    void OnGemUserEventSet() override;
    void OnDestroyed() override;

private:
    std::string ThemeBundleName() const {
        return ConfigData<std::string>(FlexibleSideContentConstants::THEME_BUNDLE, "");
    }
    void SetUpTriggers(const FlexibleSideContentCustomData &data);
    void SetUpBundles(const FlexibleSideContentCustomData &data);
    void SetUpLevelPool(const FlexibleSideContentCustomData &data);
    void JoinWorlds();
    void LeaveWorlds();

    int32_t StoredWinCount() const;
    void CacheTierRewards();
    void RebuildSortedTierKeys();
    // Like GetCurrentProgressToNextReward, but after `winCount` wins. Returns false if no reward lies ahead.
    bool FindSegment(int32_t winCount, int32_t &progress, int32_t &target) const;
    void OnUpdateScore(int32_t score);
    // Saves whether the stage was lost, so that nobody avoids the consequences by closing the game.
    void SetLevelProgressState(LevelProgressState state);
    std::vector<std::string> UnclaimedTiers() const;
    void OnRewardClaimed();
    void SettleStart(TimeSpan ahead);
    void CheckTimeRemaining();
    void FinishEvent();

    DynamicAssetBundleComponent *BundlesForTheme(const std::string &bundleName, const std::string &guid) const;

    bool initializedComponents = false;
    bool initialized = false;
    // Each may be null.
    Ref<DynamicAssetBundleComponent> bundleComponent;
    Ref<EventTriggerComponent> eventTriggerComponent;
    Ref<RandomLevelPoolComponent> levelPoolComponent;
    Ref<FlexibleSideContentThemeData> cachedThemeData;
    bool usesTriggerActivation = false;
    bool isClaimingLastRewards = false;
    // Whether the start time was taken from the device's clock, because the servers' time wasn't known yet.
    bool isStartEarly = false;

    int32_t currentWinCount = 0;
    // The number of wins before the latest one.
    int32_t preWinCount = 0;
    LevelProgressState currentlevelProgressState = LevelProgressState::None;
    int32_t preProgress = 0;
    int32_t preTarget = 0;

    std::vector<std::pair<std::string, RewardList>> tierRewards;
    // The numeric ids of the rewards, in ascending order.
    std::vector<int32_t> sortedTierKeys;
};

}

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

// Side content, such as the "Moonlight bakery". It is a short track of levels beside the main map, which an event
// brings along: its stages (content/events/side-content). Each win leads to the next one, and some of them pay a
// reward, whose id in the definition is the number of wins. It may wait until the player has won or lost some levels in
// a row; then its time begins.
//
// Its components: a ProgressCoordinatorSelectorComponent with the coordinator "levelWin" for this world, a
// RandomLevelPoolComponent, an EventTriggerComponent, a DynamicAssetBundleComponent, a
// FlexibleSideContentTrackingComponent and a validator for its start. What is missing does nothing.
class FlexibleSideContentGemModel final : public AbstractGemModel,
                                          public Norvex::ILowTimeProvider,
                                          public IAlternateSourceID,
                                          public IFlexibleSideContentWorld {
public:
    enum class LevelProgressState : int32_t { None, Win, Lose };

    using RewardList = Norvex::RewardModels;
    using ThemeLoaded = Delegate<void(const FlexibleSideContentThemeData *theme)>;

    // --- Life ---

    void Initialize(UserEvent userEvent) override;
    // Its time begins.
    void Activate() override;
    void Refresh() override;
    void Dispose() override;
    // The player is through with it, or it with him. What he has won and not claimed is claimed before.
    void TerminateEvent();

    // Not yet between its start and its activation, which gives it its time.
    bool IsActive() const override;
    FeaturedEventType IsFeatured() const override { return FeaturedEventType::Badge; }
    std::string AlternateID() const override;
    std::string Uuid() const override { return GemUserEvent()->Uuid; }
    std::shared_ptr<ILevelProgression> CreateProgression() override;

    // Read anew at each call.
    FlexibleSideContentCustomData CustomData() const { return GetGemEventData<FlexibleSideContentCustomData>(); }
    bool AllowRetries() const { return ConfigData<bool>(FlexibleSideContentConstants::ALLOW_RETRIES, false); }
    // For the level-win coordinator. Or none.
    Dictionary ProgressCoordinatorConfig() const {
        return ConfigData<Dictionary>(FlexibleSideContentConstants::PROGRESS_COORDINATOR_CONFIG, nullptr);
    }

    // --- Time, in milliseconds ---

    int64_t TimeLeft() const override;
    int64_t Duration() const override { return ConfigData<int64_t>(FlexibleSideContentConstants::DURATION, 0); }
    int64_t EndTime() const { return StartTime() + Duration(); }
    bool IsEnded() const { return TimeLeft() < 1; }
    bool IsOnLowTime() const override { return ILowTimeProvider::IsOnLowTime(TimeLeft(), Duration()); }

    // Unix time; 0 before it is activated.
    int64_t StartTime() const { return GetStateData<int64_t>(FlexibleSideContentConstants::START_TIME, 0); }
    void SetStartTime(int64_t value) { SetStateData(FlexibleSideContentConstants::START_TIME, value); }
    int32_t CurrentRound() const { return GetStateData<int32_t>(FlexibleSideContentConstants::CURRENT_ROUND, 0); }
    void SetCurrentRound(int32_t value) { SetStateData(FlexibleSideContentConstants::CURRENT_ROUND, value); }
    bool StartPopupSeen() const { return GetStateData<bool>(FlexibleSideContentConstants::START_POPUP_SEEN, false); }
    void SetStartPopupSeen(bool value) { SetStateData(FlexibleSideContentConstants::START_POPUP_SEEN, value); }

    // --- Stages ---

    int32_t CurrentWinCount() const { return currentWinCount; }
    // The stage to play next. After the last one there is none of this number.
    int32_t CurrentLevel() const { return currentWinCount + 1; }
    int32_t MaxAvailableTiers() const { return int32_t(GetAvailableTiers().size()); }
    bool HasReachedLastTier() const { return MaxAvailableTiers() < CurrentLevel(); }

    // The result of the last stage, until the event's screen has shown it.
    LevelProgressState CurrentLevelProgressState() const { return currentlevelProgressState; }
    bool HasMadeProgress() const { return currentlevelProgressState == LevelProgressState::Win; }
    bool HasLostProgress() const { return currentlevelProgressState == LevelProgressState::Lose; }
    void ProgressAnimationDone() { SetLevelProgressState(LevelProgressState::None); }

    // While its stages are played.
    void RegisterLevelWinProgressCoordinator();
    void UnRegisterLevelWinProgressCoordinator();
    void UpdateScore(const std::string &progressCoordinatorId, int32_t score);
    // Back to the first stage. What was claimed stays claimed.
    void ResetProgression();

    // --- Rewards, by their ids ---

    // Those that were not claimed when the model was made, or at the last reset.
    bool DoesTierHasReward(const std::string &tierKey) const { return GetRewardsForTier(tierKey) != nullptr; }
    // Or none.
    const RewardList *GetRewardsForTier(const std::string &tierKey) const;
    // As they are granted: chests are opened.
    RewardList GetExpandedRewardsForTier(const std::string &tierKey) const;
    // A win now reaches one.
    bool DoesCurrentLevelHasReward() const { return DoesTierHasReward(ToText(CurrentLevel())); }
    // The first one that was won and not claimed; empty for none.
    std::string GetUnclaimedTier() const;
    void ClaimTierReward(const std::string &tierKey, Action success, Action fail);

    // Wins since the last reward, and as many as it takes from there to the next one. 0 of 1 without a next one.
    void GetCurrentProgressToNextReward(int32_t &progress, int32_t &target) const;
    // The same before the last win, and where that win has led to.
    int32_t PreviousProgress() const { return preProgress; }
    int32_t PreviousTarget() const { return preTarget; }
    int32_t GetProgressTarget() const { return currentWinCount + preProgress - preWinCount; }

    // --- Its look. Answers may come later, and with none ---

    const FlexibleSideContentThemeData *ThemeData() const { return cachedThemeData.Get(); }
    void LoadThemeData(ThemeLoaded onComplete);
    // From the theme's bundle, or else from the game's own content.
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

    // --- Its components ---

    // It has waited for a row of results, and that has come.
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

    // Empty where there is none.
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
    // False where no reward lies ahead.
    bool FindSegment(int32_t winCount, int32_t &progress, int32_t &target) const;
    void OnUpdateScore(int32_t score);
    // A loss is remembered over a restart: nobody gets around its consequences by closing the game.
    void SetLevelProgressState(LevelProgressState state);
    std::vector<std::string> UnclaimedTiers() const;
    void OnRewardClaimed();
    void SettleStart(TimeSpan ahead);
    void CheckTimeRemaining();
    void FinishEvent();

    DynamicAssetBundleComponent *BundlesForTheme(const std::string &bundleName, const std::string &guid) const;

    bool initializedComponents = false;
    bool initialized = false;
    // Each may be none.
    Ref<DynamicAssetBundleComponent> bundleComponent;
    Ref<EventTriggerComponent> eventTriggerComponent;
    Ref<RandomLevelPoolComponent> levelPoolComponent;
    Ref<FlexibleSideContentThemeData> cachedThemeData;
    bool usesTriggerActivation = false;
    bool isClaimingLastRewards = false;
    // It was dated by the device's clock.
    bool isStartEarly = false;

    int32_t currentWinCount = 0;
    // Before the last win.
    int32_t preWinCount = 0;
    LevelProgressState currentlevelProgressState = LevelProgressState::None;
    int32_t preProgress = 0;
    int32_t preTarget = 0;

    std::vector<std::pair<std::string, RewardList>> tierRewards;
    // Those of their ids that are numbers.
    std::vector<int32_t> sortedTierKeys;
};

}

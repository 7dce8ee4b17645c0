#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/LiveEvents/IslandPass/BattlePassViewUIFlow.h"
#include "Game/LiveEvents/IslandPass/IBattlePassMainQuestModel.h"
#include "Game/Rewards/Tracks/ProgressRewardTracks.h"
#include "Game/Store/Purchases/PurchaseContexts.h"

#include "Foundation/Signal.h"

namespace Hostside {
class Sprite;
class Transform;
}

namespace Tarrowby {

enum class AchievementConfigSource : int32_t;
class IAirshipService;
struct UnawaitedItemGranted;

// The Island Pass, for a season. Each win on the newest level brings items, and with enough items the player reaches
// the next tier. A free and a paid track have rewards for the tiers, which the player claims in the pass's popup. The
// definition:
//
//     "tasks": [{"r1": {"amount": 10}}, …]                                     items for a win, by difficulty
//     "progressTrack": [{"tier": 0, "progress": 0, "premiumProgress": 1}, …]
//     "rewardTrackId": ["free", "paid"],
//     "rewardTracks": {"free": {"tiers": [{"tier": 0, "rewards": […]}, …], "ProgressRequirements": […]}, …}
//
// The i-th entry of each track has the tier number i.
class BattlePassMainQuestModel final : public BaseTBQuestModel,
                                       public IBattlePassMainQuestModel,
                                       public IBattlePassModel,
                                       public ITrackTierModel,
                                       public IUnderAgeSafe {
public:
    // Values of the settings "BP_ForceOpenOnLogin" and "PP_ForceOpenOnLogin".
    static constexpr int32_t DO_NOT_FORCE_OPEN = 0;
    static constexpr int32_t OPEN_ON_FIRST_LOGIN_TODAY = 1;
    static constexpr int32_t OPEN_ON_LOGIN = 2;
    static constexpr int32_t REGULAR_TRACK_INDEX = 0;
    static constexpr int32_t DELUXE_TRACK_INDEX = 1;
    static constexpr int32_t MAX_TRACK = 2;
    static constexpr std::string_view SEASONPASSTOKEN_DATA_PATH = "quests.{0}.data.SeasonPassToken";
    static constexpr std::string_view SEASONAL_QUEST_ITEM = "SeasonalQuestItem";
    static constexpr std::string_view SEASON_PASS_TOKEN = "SeasonPassToken";

    // What testers can change.
    struct DebugWidgetInputNumberType {
        static constexpr std::string_view Tokens = "Tokens";
        static constexpr std::string_view SeasonalPass = "Seasonal Pass";
    };

    struct CurrentTier {
        int32_t tier = 0;
        // The items collected since this tier began, and the number that it takes to reach the next tier. On the last
        // tier, both count from the beginning of the tier before.
        int32_t progress = 0;
        int32_t goal = 0;
    };

    // Which tracks have tiers.
    enum TrackTypes : int32_t { Both, RegularOnly, DeluxeOnly };

    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    // Also removes everything left of an earlier season.
    void Activate() override;
    void ResetEvent();
    void RefreshLastProgress() override;

    // Also true once the quest's own rewards have been granted, and after the season until all rewards have been
    // claimed.
    bool IsActive() const override;
    bool HasEnded() const;
    bool IsUnderAgeSafe() const override;
    bool IsQuestValid() const override { return RegularRewardTrack() || DeluxeRewardTrack(); }
    bool FeatureServiceReady() const override { return BaseTBQuestModel::FeatureServiceReady(); }
    bool HasQuestConfig() const override { return Config().Count() > 0; }

    // --- Items ---

    int32_t SeasonalQuestItems() const { return GetStateData<int32_t>(SEASONAL_QUEST_ITEM, 0); }
    void SetSeasonalQuestItems(int32_t items) { SetStateData(SEASONAL_QUEST_ITEM, items); }
    int32_t ProgressToken() const override { return SeasonalQuestItems(); }
    int32_t SafeProgress() const override { return std::min(SeasonalQuestItems(), MaxProgress()); }
    int32_t MaxProgress() const { return trackController ? trackController->MaxProgress() : 0; }
    bool IsCompleted() const override { return SafeProgress() >= MaxProgress(); }
    bool CanMakeProgressOnLevelWin() const override;
    bool CanShowBadge() const { return CanMakeProgressOnLevelWin(); }
    int32_t BadgeTokenCount() const override;
    // The task for this difficulty; empty if there is none.
    Dictionary GetTaskConfigData(int32_t difficulty) const;

    // --- Tiers ---

    // The player's tier at this progress. With inclusive, a tier whose goal has just been reached counts, too.
    int32_t GetTierFromProgress(int32_t progress, bool inclusive) const;
    int32_t GetGoalFromTier(int32_t tier) const;
    CurrentTier GetCurrentTier(int32_t progress, bool inclusive) const;
    CurrentTier GetCurrentTier(bool inclusive) const { return GetCurrentTier(SafeProgress(), inclusive); }
    int32_t MaxPossibleTier() const { return trackController ? trackController->MaxTier() : 0; }
    // The tier's index in the free track, or -1.
    int32_t GetTrackIndexFromTier(int32_t tier) const;
    // Null if there is no such track.
    const IRewardTrack *RewardTrackAt(int32_t trackIndex) const;
    const IRewardTrack *RegularRewardTrack() const { return RewardTrackAt(REGULAR_TRACK_INDEX); }
    const IRewardTrack *DeluxeRewardTrack() const { return RewardTrackAt(DELUXE_TRACK_INDEX); }
    List RewardTrackId() const { return ConfigData<List>("rewardTrackId", List()); }
    std::string GetRewardTrackId(int32_t index) const override;
    TrackTypes TrackType() const;
    std::string AnalyticsTrackType() const;
    bool ProgressRequirementIsForNextTier() const { return false; }

    // --- Rewards ---

    // Records the claim and grants the tier's rewards. Returns true if they include a chest, since a popup then shows
    // them.
    bool ClaimReward(int32_t trackIndex, int32_t tier);
    // Null if there is no such tier.
    std::shared_ptr<ITrackTier> GetTierData(int32_t trackIndex, int32_t tier) const;
    bool HasClaimedReward(int32_t trackIndex, int32_t tier) const override;
    void MarkClaimReward(int32_t trackIndex, int32_t tier);
    Dictionary ClaimedRewardData() const { return GetStateData<Dictionary>("claimedRewardData", Dictionary()); }
    void SetClaimedRewardData(const Dictionary &claims) { SetStateData("claimedRewardData", claims); }
    void ClearAllClaimedReward() { SetClaimedRewardData(Dictionary()); }
    bool HasUnclaimedReward() const override { return NumUnclaimedRewards() > 0; }
    int32_t NumUnclaimedRewards() const;
    // For analytics: the track and the tier being claimed, else empty and -1.
    std::string RewardTrackTrackingData;
    int32_t TierTrackingData = -1;

    // --- When the popup opens by itself ---

    // Whether the popup opens after a level.
    bool ShowShowProgress();
    bool MilestoneReached() const override { return const_cast<BattlePassMainQuestModel *>(this)->ShowShowProgress(); }
    bool ShowShowProgressAnimation() const { return IsActive() && canShowProgress; }
    bool ShowOnRankUp() const { return hasRankedUp && ForceOpenOnRankUp(); }
    bool ShouldShowUnclaimed() const { return ForceOpenAfterLevelIfUnclaimed() && HasUnclaimedReward(); }
    // Of all calls to these four in a run of the app, only the very first counts as a login.
    bool ShouldShowMapIdle() { return IsLogin(ForceOpenOnLogin()) || FirstSessionToday(); }
    bool ShouldShowOnLogin() { return IsLogin(ForceOpenOnLogin()); }
    bool ShouldShowPPMapIdle() { return IsLogin(PPForceOpenOnLogin()) || FirstSessionToday(); }
    bool ShouldShowPPOnLogin() { return IsLogin(PPForceOpenOnLogin()); }
    // Returns true only for the first call of a day.
    bool FirstSessionToday();
    // True if the last win has reached a tier that the player hasn't seen yet.
    bool HasRankedUp() const { return hasRankedUp; }
    void SetHasRankedUp(bool value) { hasRankedUp = value; }
    void RankedUp(int32_t tier);
    bool CanShowProgress() const { return canShowProgress; }
    void SetCanShowProgress(bool value) { canShowProgress = value; }

    bool ForceOpenOnRankUp() const { return ConfigData<bool>("BP_ForceOpenOnRankUp", true); }
    bool ForceOpenAfterLevelIfUnclaimed() const { return ConfigData<bool>("BP_ForceOpenAfterLevelIfUnclaimed", true); }
    int32_t ForceOpenOnLogin() const { return ConfigData<int32_t>("BP_ForceOpenOnLogin", OPEN_ON_FIRST_LOGIN_TODAY); }
    int32_t ForceFTUE() const { return ConfigData<int32_t>("BP_ForceFTUE", 1); }

    // --- Progress that the badge has still to show ---

    std::shared_ptr<BattlePassViewProgressEvent> ViewProgressEvent() const;
    std::shared_ptr<ViewEvent> PeekViewEvent() const;
    void RemoveViewEvent(const std::shared_ptr<ViewEvent> &event);
    bool HasProgressed() const override { return GrantedSeasonalQuestItems() > 0; }
    bool HasGrantedSeasonalQuestItems() const { return HasProgressed(); }
    int32_t GrantedSeasonalQuestItems() const;
    // Ignores negative numbers.
    void SetGrantedSeasonalQuestItems(int32_t items);

    // --- First-time guide ---

    // In Unix seconds; 0 if never.
    int64_t FTUETimestamp() const { return GetStateData<int64_t>("ftue_timestamp", 0); }
    bool FTUEShown() const { return FTUETimestamp() > 0; }
    void MarkFTUEShown();
    void ClaimFTUEReward();
    int64_t FirstSeenAt() const { return GetStateData<int64_t>("firstSeenAt", 0); }
    // Returns true once in the whole event, at the first call.
    bool FirstSession();
    // In days since 1970.
    int32_t TodayTimestamp() const { return GetStateData<int32_t>("todayTS", 0); }
    static int64_t TimeCachedNowInMS();

    // --- Airships among the rewards ---

    bool DoesPlayerOwnAirship(const std::string &airshipId) const override;
    void AddAirShipReward(int32_t trackIndex, int32_t tier, const std::string &airshipId) override;
    std::optional<std::string> TryGetAirship(int32_t trackIndex, int32_t tier) const;
    std::string GetAirshipReward(int32_t trackIndex, int32_t tier) const {
        return TryGetAirship(trackIndex, tier).value_or("");
    }
    bool HasAirshipReward(int32_t trackIndex, int32_t tier) const {
        return TryGetAirship(trackIndex, tier).has_value();
    }
    struct AirshipReward {
        int32_t track = 0;
        int32_t tier = 0;
        std::string id;
    };
    // The first airship that is still to be claimed; its id is empty if there is none.
    AirshipReward GetNextAirshipRewardId() const;
    std::vector<std::string> GetFirstThreeAirshipRewardIds() const;
    // The airships that this event has granted, by id.
    Dictionary RewardedAirships() const { return GetStateData<Dictionary>("newlyRewardedAirships", Dictionary()); }
    void AddRewardedAirship(const std::string &airshipId);
    bool IsAirshipRewardedInThisEvent(const std::string &airshipId) const override;
    // The claimed airship, which takes off once its popup has closed.
    std::string LastRewardAirshipId;

    // --- The paid track ---

    // The purchase of the paid track. Its id contains the tier that the player is working towards.
    class PremiumPurchaseContext final : public StoredPurchaseContext {};

    int32_t SeasonalPassToken() const { return GetStateData<int32_t>(SEASON_PASS_TOKEN, 0); }
    void SetSeasonalPassToken(int32_t tokens) { SetStateData(SEASON_PASS_TOKEN, tokens); }
    int32_t PremiumProgressToken() const override { return SeasonalPassToken(); }
    bool PassUnlocked() const override { return SeasonalPassToken() > 0; }
    std::string ProductId() const { return ConfigData<std::string>("seasonPassSKU", ""); }
    // The advertised value of the pass, as a multiple of its price.
    float premiumValue() const { return ConfigData<float>("premiumValue", 0); }
    // Checked each second by popups that show the price.
    bool IsForSale() const {
        return IsActive() && !HasEnded() && TimeLeft() > 0 && TrackType() != RegularOnly && !PassUnlocked();
    }
    // Buys nothing while another purchase runs, or when the pass isn't for sale.
    void Purchase();
    void PurchaseComplete(bool success);
    // Reports to analytics the tiers that can be claimed from now on.
    void PurchaseDexluseUnlockAnalytics() const;

    bool ShouldShowPremiumPurchasePopup() override;
    bool ShowPPOnRankUp() const { return hasRankedUp && PPForceOpenOnRankUp(); }
    bool ShouldShowPPUnclaimed() const { return PPForceOpenAfterLevelIfUnclaimed() && HasUnclaimedReward(); }
    bool PPForceOpenOnRankUp() const { return ConfigData<bool>("PP_ForceOpenOnRankUp", false); }
    bool PPForceOpenAfterLevelIfUnclaimed() const {
        return ConfigData<bool>("PP_ForceOpenAfterLevelIfUnclaimed", false);
    }
    int32_t PPForceOpenOnLogin() const { return ConfigData<int32_t>("PP_ForceOpenOnLogin", OPEN_ON_FIRST_LOGIN_TODAY); }
    // In milliseconds.
    int32_t PPPopupCooldown() const { return ConfigData<int32_t>("premiumPurchasePopupCooldown", 0); }
    int64_t PPLastShownTimeStamp = 0;
    void SetPPLastShownTimestamp() { PPLastShownTimeStamp = TimeCachedNowInMS(); }

    // --- For the views ---

    Signal<BattlePassMainQuestModel, bool> onPurchaseComplete;
    Signal<BattlePassMainQuestModel> onClaimFTUEReward;
    Signal<BattlePassMainQuestModel, int32_t, int32_t> onClaimReward;
    Signal<BattlePassMainQuestModel> RefreshBadge;
    void DoRefreshBadge() { RefreshBadge.Raise(); }
    void OnClaimReward(int32_t trackIndex, int32_t tier) { onClaimReward.Raise(trackIndex, tier); }

    Ref<Hostside::Transform> RewardAnimationOrigin;
    std::vector<Ref<Hostside::Sprite>> rewardAnimationSprites;

    // Unused. Named after members of IAchievementModel.
    bool CanShowComponents = false;
    int32_t Source = 0;
    Dictionary Data = nullptr;

    static void Describe(TypeDescription<BattlePassMainQuestModel> type);

protected:
    void AddEventListeners() override;
    void OnFinishUserStateChangeEvent() override;

private:
    void OpenIfPaid();
    BattlePassViewUIFlow *ViewFlow() const { return GetComponent<BattlePassViewUIFlow>(); }
    void BuildTracks();
    void OnLevelWin();
    void OnUnawaitedItemGranted(UnawaitedItemGranted &event);
    int32_t ItemsForPresentLevel() const;
    bool IsLogin(int32_t setting) { return shouldShowLoginCount++ == 0 && setting == OPEN_ON_LOGIN; }

    ProgressRewardTracksController *trackController = nullptr;
    std::vector<AirshipReward> airshipRewards;
    int32_t shouldShowLoginCount = 0;
    bool hasRankedUp = false;
    bool canShowProgress = true;
    bool canPurchase = true;
    std::shared_ptr<PremiumPurchaseContext> purchase;
};

}

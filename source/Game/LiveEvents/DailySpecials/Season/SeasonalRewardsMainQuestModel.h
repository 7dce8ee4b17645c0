#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/EventKit/Quests/QuestCombinedRewardTrack.h"
#include "Game/LiveEvents/DailySpecials/Season/ISeasonalQuestItems.h"
#include "Game/LiveEvents/DailySpecials/Season/ISeasonalRewardsViews.h"
#include "Game/Store/Purchases/PurchaseContexts.h"

#include "Foundation/Signal.h"

namespace Tarrowby {

class RewardTrack;
struct UnawaitedItemGranted;

// The purchase of the season's premium track.
class SeasonalRewardsPurchaseContext final : public StoredPurchaseContext {};

// The season of the daily specials. Their tasks pay items, with which the player climbs a reward track with a free and
// a paid side. The popup marks a tier's reward as claimed, and only then lets this model pay it.
class SeasonalRewardsMainQuestModel final : public BaseTBQuestModel,
                                            public ISeasonalRewardsMainQuestModel,
                                            public ISeasonalQuestItems {
public:
    static constexpr int32_t REGULAR_TRACK_INDEX = 0;
    static constexpr int32_t DELUXE_TRACK_INDEX = 1;
    static constexpr int32_t MAX_TRACK = 2;
    static constexpr std::string_view DAILY_QUEST_ID = "dailyQuestId";
    static constexpr std::string_view REWARD_TRACK_ID = "rewardTrackId";
    static constexpr std::string_view CLAIMED_REWARD_DATA = "claimedRewardData";
    static constexpr std::string_view SKU = "seasonPassSKU";
    static constexpr std::string_view SEASON_PASS_TOKEN = "SeasonPassToken";
    static constexpr std::string_view SEASONAL_QUEST_ITEM = "SeasonalQuestItem";

    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    // Also removes everything left of an earlier season.
    void Activate() override;
    void RefreshLastProgress() override;

    // --- Settings ---

    std::string DailyQuestId() const { return ConfigData<std::string>(DAILY_QUEST_ID, ""); }
    // The ids of the free track and of the paid one.
    List RewardTrackId() const { return ConfigData<List>(REWARD_TRACK_ID, List()); }
    std::string RegularTrackId() const { return TrackId(REGULAR_TRACK_INDEX); }
    std::string DeluxeTrackId() const { return TrackId(DELUXE_TRACK_INDEX); }
    std::string ProductId() const { return ConfigData<std::string>(SKU, ""); }

    IDailySpecialsV2MainQuestModel *DailyQuestModel() const override;

    // --- How far the player is ---

    int32_t SeasonalQuestItems() const override { return GetStateData<int32_t>(SEASONAL_QUEST_ITEM, 0); }
    // The items of the latest grant that the views haven't shown yet.
    int32_t GrantedSeasonalQuestItems() const override { return grantedSeasonalQuestItems; }
    // Ignores negative numbers.
    void SetGrantedSeasonalQuestItems(int32_t items);
    bool PassUnlocked() const { return IsActive() && GetStateData<int32_t>(SEASON_PASS_TOKEN, 0) > 0; }

    // Both tracks combined; null without such a component.
    QuestCombinedRewardTrack *ProgressTrack() const { return GetComponent<QuestCombinedRewardTrack>(); }
    // Rebuilds ProgressTrack from the free and paid tracks. Its progress is the number of items gathered this season.
    void JoinTracks();
    // Both may be null.
    std::shared_ptr<RewardTrack> RegularRewardTrack() const { return Track(REGULAR_TRACK_INDEX); }
    std::shared_ptr<RewardTrack> DeluxeRewardTrack() const { return Track(DELUXE_TRACK_INDEX); }

    // The tier that the player is working towards. With inclusive, a player who has just reached a tier's goal still
    // counts as working towards that tier.
    int32_t GetTierFromProgress(int32_t progress, bool inclusive) const;
    int32_t GetTierFromProgress(int32_t progress) const override { return GetTierFromProgress(progress, false); }
    int32_t GetGoalFromTier(int32_t tier) const override;
    int32_t GetTrackIndexFromTier(int32_t tier) const;
    int32_t MaxProgress() const override;
    int32_t MaxPossibleTier() const override;
    int32_t HighestTierCollected() const;
    int32_t HighestTierEarned() const { return GetTierFromProgress(SeasonalQuestItems(), false); }
    // Returns the season's running task or, if MilestoneReached, the last complete one. May be null.
    Norvex::IQuestModel *CurrentTask() const;

    Dictionary ClaimedRewardData() const { return GetStateData<Dictionary>(CLAIMED_REWARD_DATA, Dictionary()); }
    void SetClaimedRewardData(const Dictionary &claims) { SetStateData(CLAIMED_REWARD_DATA, claims); }
    bool HasClaimedReward(int32_t trackIndex, int32_t tier) const;
    void MarkClaimReward(int32_t trackIndex, int32_t tier);
    // Whether a reached tier has a reward to claim. The paid side only counts once it is unlocked.
    bool HasRewardToClaim() const;

    // --- Purchase of the pass ---

    bool IsForSale() const { return IsActive() && TimeLeft() > 0 && !PassUnlocked(); }
    // Buys nothing while another purchase runs, or when the paid side isn't for sale.
    void Purchase();
    void PurchaseComplete(bool success);
    const SeasonalRewardsPurchaseContext &PurchaseContext() const { return purchase; }
    Signal<SeasonalRewardsMainQuestModel, bool> onPurchaseComplete;

    static void Describe(TypeDescription<SeasonalRewardsMainQuestModel> type);

protected:
    void AddEventListeners() override;
    void OnFinishUserStateChangeEvent() override;

private:
    void OpenIfPaid();
    void OnConfigChange();
    void OnUnawaitedItemGranted(UnawaitedItemGranted &event);
    std::string TrackId(int32_t index) const;
    std::shared_ptr<RewardTrack> Track(int32_t index) const;

    int32_t grantedSeasonalQuestItems = 0;
    bool canPurchase = true;
    SeasonalRewardsPurchaseContext purchase;
};

// One of the season's own tasks.
class SeasonProgressQuestModel final : public BaseTBQuestModel {
public:
    static void Describe(TypeDescription<SeasonProgressQuestModel> type);
};

}

#pragma once

#include "Game/EventKit/Gem/GemEventSequentialRewards.h"

// The data that designers define for a collection, and the progress that a level has brought.
namespace Tarrowby {

// Which chest a tier shows.
struct TierChestOrdinal {
    // Counts from 0.
    int32_t Tier = 0;
    // 1 for the golden chest, 2 for the silver one, 3 for the bronze one; any other number stands for the default
    // chest.
    int32_t ChestOrdinal = 0;

    static void Describe(TypeDescription<TierChestOrdinal> type);
};

// The data of the event's definition. A required key that is missing throws a MissingKeyError.
struct CollectionV2Data {
    // Text keys, except for the sprite, the colour and the character.
    std::string PopupTitleKey;
    std::string PopupBodyKey;
    std::string PopupSpriteKey;
    std::string PopupColorKey;
    std::string WelcomeBannerCharKey;
    std::optional<std::string> InfoPopupStep1TextKey;
    std::vector<TierChestOrdinal> TierChestMap;

    // nullopt for a tier without a chest of its own.
    std::optional<int32_t> ChestOrdinalOf(int32_t tier) const;

    void ReadRest(const Dictionary &data) const;
    static void Describe(TypeDescription<CollectionV2Data> type);
};

// The data of a reward: which pieces the player collects for it. The variant "AnyVariant" stands for all variants.
struct CollectionV2RewardData {
    std::string BlockName;
    std::string VariantName;

    void ReadRest(const Dictionary &data) const;
    static void Describe(TypeDescription<CollectionV2RewardData> type);
};

struct CollectionV2SequentialScoreRewardTier
    : SequentialScoreRewardTier<CollectionV2RewardData, CollectionV2SequentialScoreRewardTier> {
    // The kind of piece that fills the tier, or empty if nothing does.
    std::string BlockName() const { return RewardCustomData ? RewardCustomData->BlockName : ""; }
    std::string VariantName() const { return RewardCustomData ? RewardCustomData->VariantName : ""; }
};
using CollectionV2GemEventSequentialRewards =
    GemEventSequentialRewards<CollectionV2RewardData, CollectionV2SequentialScoreRewardTier>;

// The progress that a level has brought to one tier, or a full tier whose reward hasn't been claimed yet.
struct CollectionV2CollectedStuffTierInfo {
    int32_t TierIndex = 0;
    // The tier's score before and after the level, and the one at which it is full.
    int32_t TierPreviousValue = 0;
    int32_t TierNewValue = 0;
    int32_t TierTargetValue = 0;
    std::string TierRewardId;
    Kelvane::GemSdk::ItemMap RewardItemAmountByItemId;
    std::string ObjectType;
    std::string ObjectVariant;
    // True if an earlier level has filled the tier.
    bool WasFull = false;

    bool HasReachedTargetScore() const { return TierNewValue == TierTargetValue; }
    // Whether the reward is shown as a box.
    bool IsRewardBundle() const;
    std::string ToString() const;
};

// The tiers whose rewards haven't been claimed yet, and the progress that the last level has brought.
struct CollectionV2CollectedStuff {
    // The number of new pieces; if there are none, the number of full tiers that wait for their rewards.
    int32_t TotalCollectedAmount = 0;
    // True if at least one tier is full.
    bool HasRewardsToBeCollected = false;
    // Ordered by tier. All are full, except perhaps the last one.
    std::vector<CollectionV2CollectedStuffTierInfo> CollectedStuffTierInfos;
    // True if the new pieces have filled the event's last tier.
    bool HasFinishedEvent = false;

    int32_t TierCount() const { return int32_t(CollectedStuffTierInfos.size()); }
    std::string ToString() const;
};

// In the order of the map.
std::vector<std::string> ItemIdsOf(const Kelvane::GemSdk::ItemMap &items);
// Whether a reward is shown as a box: if it has several items, or one that is a payout table.
bool IsRewardBundle(const std::vector<std::string> &itemIds);

}

#pragma once

#include "Game/EventKit/Gem/GemEventSequentialRewards.h"

// What designers say of a collection, and what a level has brought it.
namespace Tarrowby {

// Which chest a tier shows.
struct TierChestOrdinal {
    // From 0.
    int32_t Tier = 0;
    // Its rank in the event's RewardContainerProvider.
    int32_t ChestOrdinal = 0;

    static void Describe(TypeDescription<TierChestOrdinal> type);
};

// The data of the event's definition. What has to be there and isn't is a MissingKeyError.
struct CollectionV2Data {
    // Keys of the translation, but for the sprite, the colour and the character.
    std::string PopupTitleKey;
    std::string PopupBodyKey;
    std::string PopupSpriteKey;
    std::string PopupColorKey;
    std::string WelcomeBannerCharKey;
    std::optional<std::string> InfoPopupStep1TextKey;
    std::vector<TierChestOrdinal> TierChestMap;

    // None for a tier without a chest of its own.
    std::optional<int32_t> ChestOrdinalOf(int32_t tier) const;

    void ReadRest(const Dictionary &data) const;
    static void Describe(TypeDescription<CollectionV2Data> type);
};

// The data of each of its rewards: which piece fills the tier. The variant "AnyVariant" stands for all.
struct CollectionV2RewardData {
    std::string BlockName;
    std::string VariantName;

    void ReadRest(const Dictionary &data) const;
    static void Describe(TypeDescription<CollectionV2RewardData> type);
};

struct CollectionV2SequentialScoreRewardTier
    : SequentialScoreRewardTier<CollectionV2RewardData, CollectionV2SequentialScoreRewardTier> {
    // Empty for a tier that names no piece. Nothing fills that one.
    std::string BlockName() const { return RewardCustomData ? RewardCustomData->BlockName : ""; }
    std::string VariantName() const { return RewardCustomData ? RewardCustomData->VariantName : ""; }
};
using CollectionV2GemEventSequentialRewards =
    GemEventSequentialRewards<CollectionV2RewardData, CollectionV2SequentialScoreRewardTier>;

// What one tier has got of a collection.
struct CollectionV2CollectedStuffTierInfo {
    int32_t TierIndex = 0;
    // The score within the tier before and after, and the one at which it is full.
    int32_t TierPreviousValue = 0;
    int32_t TierNewValue = 0;
    int32_t TierTargetValue = 0;
    std::string TierRewardId;
    Kelvane::GemSdk::ItemMap RewardItemAmountByItemId;
    std::string ObjectType;
    std::string ObjectVariant;
    // An earlier level has filled it.
    bool WasFull = false;

    bool HasReachedTargetScore() const { return TierNewValue == TierTargetValue; }
    // It comes in a box: see IsRewardBundle.
    bool IsRewardBundle() const;
    std::string ToString() const;
};

// What has been won and not been collected, and what the last level has brought.
struct CollectionV2CollectedStuff {
    // Pieces; after a start tiers.
    int32_t TotalCollectedAmount = 0;
    // A tier has become full.
    bool HasRewardsToBeCollected = false;
    // In their order. Only the last one may not be full.
    std::vector<CollectionV2CollectedStuffTierInfo> CollectedStuffTierInfos;
    // The last tier, too.
    bool HasFinishedEvent = false;

    int32_t TierCount() const { return int32_t(CollectedStuffTierInfos.size()); }
    std::string ToString() const;
};

// In their order.
std::vector<std::string> ItemIdsOf(const Kelvane::GemSdk::ItemMap &items);
// Several items, or one that stands for others, are shown as a box.
bool IsRewardBundle(const std::vector<std::string> &itemIds);

}

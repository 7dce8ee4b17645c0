#pragma once

#include "Game/Store/Purchases/IAirshipVaultPurchase.h"
#include "Game/Store/Purchases/PurchaseContexts.h"

#include "Engine/Rewards/RewardModel.h"

// Features that sell something of their own bring a context of their own class, by which their handler knows it.
namespace Tarrowby {

class HardStoreItem;

class OfferPurchaseContext : public StoredPurchaseContext, public IStoreTitledPurchaseContext {
public:
    std::string StoreTitleKey() const override { return storeTitleKey; }

    std::string storeTitleKey;
    std::string OfferId;
};

// Each teammate gets something too.
class TeamOfferPurchaseContext final : public OfferPurchaseContext {
public:
    std::shared_ptr<Norvex::RewardModel> TeamReward;
};

class AvatarWearablePurchaseContext final : public StoredPurchaseContext {
public:
    enum class Source : int32_t { STORE, PET_SHOP, WELCOME_SCREEN, POPUP };

    AvatarWearablePurchaseContext() { placementID = "avatar_wearable"; }

    Source source = Source::STORE;
};

// The vault sets the price, and says which airship its reward is.
class AirshipVaultPurchaseContext final : public StoredPurchaseContext, public IAirshipVaultPurchase {
public:
    AirshipVaultPurchaseContext() { placementID = "airship"; }
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) override;

    std::string AirshipKey;
    int32_t CostInCoins = 0;
};

// Sells the coins in the bank, whatever the item holds.
class PiggyBankPurchaseContext final : public IWendalPurchaseContextWithItem,
                                       public IRewardSetDataOverrider,
                                       public IPurchaseSourceId {
public:
    PiggyBankPurchaseContext(std::string modelId, const HardStoreItem *hardItem, std::string sku, int32_t coins,
                             std::shared_ptr<const Norvex::RewardSetData> rewardSetData);

    std::string ProductId() const override { return sku; }
    std::optional<std::string> Id() const override { return modelId; }
    std::optional<std::string> DisplayName() const override { return {}; }
    std::string PlacementID() const override { return "piggy_bank"; }
    std::optional<std::string> SourceId() const override { return "PiggyBank"; }
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem>) override {}
    bool ShouldOverrideRewardSetData() const override { return true; }
    const Norvex::RewardSetData &OverrideRewardSetData() const override { return *rewardSetData; }

private:
    const std::string modelId;
    const std::string sku;
    const std::shared_ptr<const Norvex::RewardSetData> rewardSetData;
};

// A prize at its own price.
class PrizeShopPurchaseContext final : public StoredPurchaseContext {
public:
    PrizeShopPurchaseContext() { placementID = "prize_shop"; }
    std::optional<std::string> Id() const override { return Slot; }
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) override;

    int32_t Cost = 0;
    // In place of the item's own, unless there are none.
    Norvex::RewardModels Rewards;
    std::string Slot;
};

// Marks the contexts by which the premium tracks of passes are bought.
class IBattlePassPremiumPurchase {
public:
    virtual ~IBattlePassPremiumPurchase() = default;
};
class ISeasonPassPurchase {
public:
    virtual ~ISeasonPassPurchase() = default;
};

// --- What they need of other features. While nothing is bound, there is nothing to do. ---

class IPetShop {
public:
    virtual ~IPetShop() = default;
    // The collection that a wearable belongs to. May be empty.
    virtual std::string CollectionOf(std::string_view wearableId) const = 0;
    // Shows the new wearables, and then the room where they are tried on.
    virtual void ShowNewWearables(Norvex::IRewardSource &source, const std::string &collectionId) = 0;
};

class IPrizeShop {
public:
    virtual ~IPrizeShop() = default;
    // False while there is no such event.
    virtual bool Open(const Action &onAffirmative) = 0;
};

struct FeaturePurchases {
    // What follows from a purchase for money, wherever it was paid: offers are counted, and teammates get their gift.
    static void OnGranted(IPurchaseContextWithItem &context);

    // For testers: the buyer gets the gift too, and needs no teammate.
    static bool DebugSendTeamGiftToSelf;
};

}

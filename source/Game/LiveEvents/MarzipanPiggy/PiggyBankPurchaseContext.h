/*
 * Describes the purchase of one bank to the store: what is sold, under which SKU, and which
 * rewards are shown for it. The constructor fixes the number of coins, so coins that enter the
 * bank later are not part of this purchase.
 */
#pragma once

#include "Game/Store/Purchases/PurchaseContexts.h"

#include "Engine/Rewards/RewardSetData.h"

namespace Tarrowby {

class HardStoreItem;

// The purchase of a bank. Grants the coins in the bank instead of the store item's own rewards.
class PiggyBankPurchaseContext final : public IWendalPurchaseContextWithItem,
                                       public Norvex::IRewardSetDataOverrider,
                                       public IPurchaseSourceId {
public:
    PiggyBankPurchaseContext(std::string modelId, const HardStoreItem *hardItem, std::string sku, int32_t coins,
                             std::shared_ptr<Norvex::RewardSetData> rewardSetData);

    std::string ProductId() const override { return sku; }
    std::optional<std::string> Id() const override { return modelId; }
    std::optional<std::string> DisplayName() const override { return {}; }
    std::string PlacementID() const override { return "piggy_bank"; }
    PurchaseNote Note() const override { return {.title = "pb_title", .event = modelId}; }
    std::optional<std::string> SourceId() const override { return "PiggyBank"; }
    // Ignores the given item, so that the copy made by the constructor, with the bank's coins as
    // its rewards, stays in place.
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem>) override {}
    bool ShouldOverrideRewardSetData() const override { return true; }
    // Null if the constructor was given null, although the override is still announced.
    std::shared_ptr<Norvex::RewardSetData> OverrideRewardSetData() const override { return rewardSetData; }

private:
    const std::string modelId;
    const std::string sku;
    const std::shared_ptr<Norvex::RewardSetData> rewardSetData;
};

}

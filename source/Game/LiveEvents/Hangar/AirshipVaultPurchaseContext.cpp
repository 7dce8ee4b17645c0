/*
 * Adapts the store's item to the current sale, by putting in the vault's price and the key of the
 * airship.
 */
#include "Game/LiveEvents/Hangar/AirshipVaultPurchaseContext.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Store/Purchases/FeaturePurchaseHandlers.h"

namespace Tarrowby {

using namespace Norvex;

// CostInCoins and AirshipKey must be set before this runs, as AirshipVaultHelper::Purchase does,
// because their values are copied into the item here.
void AirshipVaultPurchaseContext::SetItem(std::shared_ptr<IPurchasableItem> newItem) {
    StoredPurchaseContext::SetItem(std::move(newItem));
    if (!item)
        return;
    if (auto *soft = dynamic_cast<SoftStoreItem *>(item.get()))
        soft->Cost = CostInCoins;
    for (RewardModel &reward : item->Rewards) {
        if (reward.Key == "AirshipChallenge")
            reward.Data = Dictionary{{"id", AirshipKey}};
    }
}

using AirshipVaultPurchaseHandler = FeatureCoinPurchaseHandler<AirshipVaultPurchaseContext>;
DESCRIBED_TYPE(AirshipVaultPurchaseHandler, "Tarrowby.AirshipVaultPurchaseHandler")

}

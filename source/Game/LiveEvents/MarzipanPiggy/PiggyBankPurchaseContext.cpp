/*
 * Builds the purchase context around a private copy of the store item, whose rewards are replaced
 * by the bank's coins.
 */
#include "Game/LiveEvents/MarzipanPiggy/PiggyBankPurchaseContext.h"

#include "Game/Configuration/Economy/StoreItems.h"

namespace Tarrowby {

using namespace Norvex;

PiggyBankPurchaseContext::PiggyBankPurchaseContext(std::string newModelId, const HardStoreItem *hardItem,
                                                   std::string newSku, int32_t coins,
                                                   std::shared_ptr<RewardSetData> newRewardSetData)
    : modelId(std::move(newModelId)), sku(std::move(newSku)), rewardSetData(std::move(newRewardSetData)) {
    if (!hardItem)
        return;
    // The catalogue's item must keep its own rewards, so only a clone is changed.
    const std::shared_ptr<HardStoreItem> own = hardItem->Clone();
    own->Rewards = {{"Coins", coins}};
    item = own;
}

}

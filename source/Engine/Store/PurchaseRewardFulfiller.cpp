/*
 * Grants a paid item by marking the player as a payer, applying the item's rewards through the
 * reward service, and returning a record of their keys and quantities. The fulfiller passes itself
 * as the source of the rewards, and answers questions about the source from the item that it
 * keeps.
 */
#include "Engine/Store/PurchaseRewardFulfiller.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/State/IUserStateService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"

namespace Norvex {

std::shared_ptr<StorekitGrantedItems> PurchaseRewardFulfiller::FulfillPurchase(const std::shared_ptr<StoreItem> &item) {
    // Must come before ApplyAll, which receives this object as the source: Id and DisplayName read
    // the stored item, and would otherwise describe the previous purchase or none.
    storeItem = item;
    user.SetHasPaid(DateTimeUtil::GetUnixTime());
    rewardService.ApplyAll(item->Rewards, this);
    return RecordOf(item->Rewards);
}

std::shared_ptr<StorekitGrantedItems> PurchaseRewardFulfiller::RecordOf(const RewardModels &rewards) {
    const auto granted = std::make_shared<StorekitGrantedItems>();
    for (const RewardModel &reward : rewards)
        granted->AddItem(reward.Key, reward.Quantity);
    return granted;
}

std::optional<std::string> PurchaseRewardFulfiller::Id() const {
    return storeItem ? std::optional(storeItem->BundleID) : std::nullopt;
}

std::optional<std::string> PurchaseRewardFulfiller::DisplayName() const {
    return storeItem ? std::optional(storeItem->Sku) : std::nullopt;
}

void PurchaseRewardFulfiller::Describe(TypeDescription<PurchaseRewardFulfiller> type) {
    type.Interface<IPurchaseFulfiller>().Constructor<IUserStateService &, IRewardService &>();
}
DESCRIBED_TYPE(PurchaseRewardFulfiller, "Norvex.PurchaseRewardFulfiller")

void InertPurchaseFulfiller::Describe(TypeDescription<InertPurchaseFulfiller> type) {
    type.Interface<IPurchaseFulfiller>().Constructor<>();
}
DESCRIBED_TYPE(InertPurchaseFulfiller, "Norvex.InertPurchaseFulfiller")

}

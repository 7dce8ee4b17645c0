/*
 * Connects the prize shop with the store. PrizeShopQuestModel fills the Cost, Rewards and Slot of
 * a PrizeShopPurchaseContext before it starts a purchase, and SetItem writes the cost and the
 * rewards over those of the item. The purchase handler in turn serves needs and items that are
 * counted in prize shop tickets.
 */
#include "Game/LiveEvents/VillageFair/PrizeShopPurchaseContext.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/LiveEvents/VillageFair/PrizeShopPopupConfigs.h"
#include "Game/LiveEvents/VillageFair/PrizeShopQuestModel.h"
#include "Game/Store/Purchases/PurchaseHandlers.h"

#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void PrizeShopPurchaseContext::SetItem(std::shared_ptr<IPurchasableItem> newItem) {
    StoredPurchaseContext::SetItem(std::move(newItem));
    // Reads the item from the base class, since newItem has been moved from. An item of another
    // kind keeps its own price and rewards.
    auto *soft = dynamic_cast<SoftStoreItem *>(item.get());
    if (!soft)
        return;
    soft->Cost = Cost;
    if (!Rewards.empty())
        soft->Rewards = Rewards;
}

// A player who is short of tickets is taken to the prize shop.
class PrizeShopTicketPurchaseHandler final : public InAppPurchaseHandler {
public:
    using InAppPurchaseHandler::IsAvailable;

    bool CanProvide(const RewardModel &reward) override { return reward.Key == Store::Currencies::PRIZE_SHOP_TICKETS; }
    void DisplayStore(const RewardModel &, const Action &onPurchaseSuccess) override {
        if (const auto *const shop = PrizeShopQuestModel::Find()) {
            const auto config = std::make_shared<PrizeShopPopupConfig>();
            config->ID = shop->Id();
            config->affirmativeActions = {onPurchaseSuccess};
            Services::Popup()->DisplayImmediate(config);
        }
        onPurchaseSuccess();
    }
    // Items that aren't soft store items, or that are priced in another currency, are refused
    // before the base class is asked. The using declaration above keeps its other overloads
    // visible beside this one.
    bool IsAvailable(IPurchaseContextWithItem &context, bool setItem) override {
        const std::shared_ptr<SoftStoreItem> item = FindItem<SoftStoreItem>(context);
        return item && item->Currency == Store::Currencies::PRIZE_SHOP_TICKETS &&
               InAppPurchaseHandler::IsAvailable(context, setItem);
    }
    static void Describe(TypeDescription<PrizeShopTicketPurchaseHandler> type) {
        type.Base<ScriptablePurchaseHandler>();
    }
};
DESCRIBED_TYPE(PrizeShopTicketPurchaseHandler, "Tarrowby.PrizeShopTicketPurchaseHandler")

}

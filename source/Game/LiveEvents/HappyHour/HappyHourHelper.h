#pragma once

#include "Game/LiveEvents/HappyHour/IHappyHourHelper.h"

#include "Engine/LiveEvents/TimeboxEvents.h"
#include "Engine/Rewards/RewardModel.h"
#include "Engine/Services/BusHandlers.h"
#include "Foundation/Types.h"

#include <map>
#include <memory>

namespace Norvex {
struct PurchaseSuccessEvent;
}

namespace Tarrowby {

class SoftStoreItem;
struct SoftPurchaseSuccess;

// Follows the timebox of the happy hour, whose data lists the products on sale.
class HappyHourHelper final : public IHappyHourHelper, public Target {
public:
    // The store's section with the products on sale.
    static constexpr std::string_view HAPPY_HOUR_SECTION_ID = "storeBannerHappyHour";
    // The key of the list of products in the timebox's data.
    static constexpr std::string_view SALE_PRODUCTS_IDS = "saleProductIds";
    static constexpr int32_t ANY_QUANTITY = -1;

    HappyHourHelper();

    bool IsHappyHourActive() const override { return happyHourConfig && happyHourConfig->IsActive(); }
    const std::vector<std::string> &SaleProductIds() const override { return saleProductIds; }
    // The reward keys of all products on sale, in the order of the products. A key may occur twice.
    const std::vector<std::string> &HappyHourBoosterTargetRewardKeys() const;
    bool IsProductOnSale(std::string_view productName) const;
    bool IsBoosterItemOnSale(std::string_view itemName) const override;
    // The first product that gives exactly this quantity, or null.
    std::shared_ptr<SoftStoreItem> GetHappyHourProductByBoosterAndQuantity(std::string_view itemName,
                                                                           int32_t quantity) const;
    // In coins; -1 without such a product.
    int32_t GetItemSalePrice(std::string_view itemName, int32_t quantity) const;
    bool DoesPurchasableContainHappyHourItems(const Norvex::IPurchasableItem &purchasable) const override;
    // The item's rewards by their keys, with equal keys added up.
    static std::map<std::string, Norvex::RewardModel>
    GetStoreRewardsFromStoreItem(const Norvex::IPurchasableItem &storeItem);

    // Opens the store at the sale.
    static void OpenStore(std::vector<Action> completeActions = {});

    static void Describe(TypeDescription<HappyHourHelper> type);

private:
    void InitializeTimeboxEvent();
    void OnTimeboxStartedOrUpdated(Norvex::AbstractTimeboxEventEvent &event);
    void OnTimeboxFinished(Norvex::TimeboxEventFinishedEvent &event);
    void OnPurchaseSuccess(Norvex::PurchaseSuccessEvent &event);
    void OnSoftPurchaseSuccess(SoftPurchaseSuccess &event);

    Norvex::ITimeboxService::Timebox happyHourConfig;
    std::vector<std::string> saleProductIds;
    // Filled when HappyHourBoosterTargetRewardKeys is first called.
    mutable std::vector<std::string> happyHourBoosterTargetRewardKeys;
    Norvex::BusHandlers handlers;
};

}

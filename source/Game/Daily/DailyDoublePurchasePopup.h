#pragma once

#include "Game/Daily/DailyRewardConfig.h"
#include "Game/Store/IPurchaseContext.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/PlainPopupConfigs.h"

#include "Engine/Services/BusHandlers.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

// Sells the daily double, for coins or money. How long it lasts depends on when the next daily reward is due.
class DailyDoublePurchasePopup final : public BasePopup<DailyDoublePurchasePopupConfig>,
                                       public IWendalPurchaseContextWithItem {
public:
    void OnPurchaseButtonClicked();
    // Does nothing while a purchase runs.
    void Close() override;
    void OnHideComplete() override;

    std::string ProductId() const override { return productId; }
    std::optional<std::string> Id() const override { return {}; }
    std::optional<std::string> DisplayName() const override { return {}; }
    std::string Context() const override { return context; }
    std::string PlacementID() const override { return "daily_double"; }
    // Sets the item that is sold, but keeps the offer's own rewards instead of the item's.
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) override;
    void OnComplete(bool success) override { HandleOnComplete(success); }

    void HandleOnComplete(bool success);
    void OnPurchaseSuccessEvent() { EndPurchase(); }
    void OnHardPurchaseFailureEvent() { EndPurchase(); }
    void HandleInsufficientCurrencyEvent();

    static void Describe(TypeDescription<DailyDoublePurchasePopup> type);

protected:
    bool Setup() override;

private:
    bool IsForMoney() const { return rewardInfo && rewardInfo->PurchaseType == EventPurchaseType::HardStoreItem; }
    void ShowPrice();
    int32_t QuantityNow() const;
    void AddPurchaseEventHandlers();
    void RemovePurchaseEventHandlers();
    void EndPurchase();

    Ref<Label> purchaseButtonText;
    Ref<Label> descriptionText;

    // The offer that is sold: the first of the configuration.
    std::optional<DailyDoubleRewardInfo> rewardInfo;
    Norvex::RewardModels rewards;
    std::string productId;
    std::string context;
    bool isInPurchaseFlow = false;
    Norvex::BusHandlers handlers;
};

}

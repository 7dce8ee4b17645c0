#pragma once

#include "Game/Store/Products/StoreProductPurchaseButton.h"
#include "Game/Store/PurchaseContextWithItemAndOverriddenReward.h"

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {
struct PurchaseSuccessEvent;
struct PurchaseFailureEvent;
struct PurchasePendingEvent;
}

namespace Tarrowby {

struct HardPurchaseFailure;
struct UnawaitedItemGranted;

// Buys the product of one button in a sale, and keeps the button busy until the store has answered. A pending purchase
// counts as failed, but RewardsCompleteCallback is still called if it is paid while the sale is open.
class SaleLayoutPurchaseHelperComponent final : public Component {
public:
    using Context = PurchaseContextWithItemAndOverriddenReward;
    using Outcome = Delegate<void(bool success)>;

    Action PurchaseBeginCallback;
    // Called when the store has answered, and when the rewards have been handed over.
    Outcome PurchaseCompleteCallback;
    Outcome RewardsCompleteCallback;

    // Sets what the button sells, and the callbacks. Without a context nothing changes.
    void Setup(std::shared_ptr<Context> context, Action purchaseBeginCallback, Outcome purchaseCompleteCallback,
               Outcome rewardsCompleteCallback);
    void OnPurchaseButtonClicked();

    static void Describe(TypeDescription<SaleLayoutPurchaseHelperComponent> type);

private:
    void ListenToStore(bool listens);
    void SetLoadingIconVisible(bool isVisible) const;
    bool IsOwn(std::string_view productId) const;
    // Whether the product has this SKU in the device's store.
    bool IsOwnSku(std::string_view sku) const;

    void OnPurchaseSuccess(Norvex::PurchaseSuccessEvent &event);
    void OnPaidLate(UnawaitedItemGranted &event);
    void OnPurchasePending(Norvex::PurchasePendingEvent &event);
    void OnPurchaseFailure(Norvex::PurchaseFailureEvent &event);
    void OnHardPurchaseFailure(HardPurchaseFailure &event);
    void FailPurchaseFlow();

    Ref<StoreProductPurchaseButton> scalingBuyButton;
    std::shared_ptr<Context> purchaseContextWithOverriddenReward;
    Norvex::BusHandlers handlers;
};

}

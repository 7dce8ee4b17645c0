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

// Buys the product of one button in a sale, and keeps the button busy until the store has answered. A purchase that is
// left pending counts as failed. If it is paid while the sale is still open, that ends as after any other.
class SaleLayoutPurchaseHelperComponent final : public Component {
public:
    using Context = PurchaseContextWithItemAndOverriddenReward;
    using Outcome = Delegate<void(bool success)>;

    Action PurchaseBeginCallback;
    // It has been paid, and then its rewards have been handed over.
    Outcome PurchaseCompleteCallback;
    Outcome RewardsCompleteCallback;

    // Without a context nothing changes.
    void Setup(std::shared_ptr<Context> context, Action purchaseBeginCallback, Outcome purchaseCompleteCallback,
               Outcome rewardsCompleteCallback);
    void OnPurchaseButtonClicked();

    static void Describe(TypeDescription<SaleLayoutPurchaseHelperComponent> type);

private:
    void ListenToStore(bool listens);
    void SetLoadingIconVisible(bool isVisible) const;
    bool IsOwn(std::string_view productId) const;
    // As the device's store calls it.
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

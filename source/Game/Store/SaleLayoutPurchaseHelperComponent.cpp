/*
 * Runs the purchase behind one sale button and reports to the sale through callbacks. Setup comes
 * first, as it supplies the context that the click and the event handlers read. A click makes the
 * button busy, starts listening to the store and passes the context to the purchase service. The
 * first answer that concerns the purchase ends the listening, frees the button and calls
 * PurchaseCompleteCallback. The rewards are reported separately, when the context completes.
 */
#include "Game/Store/SaleLayoutPurchaseHelperComponent.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/Purchases/PurchaseHandlers.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

void SaleLayoutPurchaseHelperComponent::Setup(std::shared_ptr<Context> context, Action purchaseBeginCallback,
                                              Outcome purchaseCompleteCallback, Outcome rewardsCompleteCallback) {
    if (!context)
        return;
    // The lambda reads the member when it is called, so it finds the callback that is stored a few
    // lines below.
    context->onComplete = {this, [this](bool success) { RewardsCompleteCallback(success); }};
    purchaseContextWithOverriddenReward = std::move(context);
    PurchaseBeginCallback = std::move(purchaseBeginCallback);
    PurchaseCompleteCallback = std::move(purchaseCompleteCallback);
    RewardsCompleteCallback = std::move(rewardsCompleteCallback);
    // Registered apart from the store handlers, because a late payment arrives after
    // FailPurchaseFlow has removed those.
    Norvex::Services::Event()->AddEventHandler<UnawaitedItemGranted>(this,
                                                                     &SaleLayoutPurchaseHelperComponent::OnPaidLate);
}

void SaleLayoutPurchaseHelperComponent::OnPurchaseButtonClicked() {
    // This copy keeps the context alive through the whole click, even if PurchaseBeginCallback
    // calls Setup and replaces the member.
    const std::shared_ptr<Context> context = purchaseContextWithOverriddenReward;
    if (!context)
        return;
    SetLoadingIconVisible(true);
    // Listening starts before Purchase, or an answer given during that call would be missed.
    ListenToStore(true);
    PurchaseBeginCallback();
    Norvex::ServiceRef<IPurchaseService>()->Purchase(*context);
}

void SaleLayoutPurchaseHelperComponent::ListenToStore(bool listens) {
    using Self = SaleLayoutPurchaseHelperComponent;
    if (!listens)
        return handlers.Remove();
    handlers.Add<Norvex::PurchaseSuccessEvent>(this, &Self::OnPurchaseSuccess);
    handlers.Add<Norvex::PurchasePendingEvent>(this, &Self::OnPurchasePending);
    handlers.Add<Norvex::PurchaseFailureEvent>(this, &Self::OnPurchaseFailure);
    handlers.Add<HardPurchaseFailure>(this, &Self::OnHardPurchaseFailure);
    // These two handlers take no event and compare no product: if the store isn't ready, the
    // purchase fails whatever it was for.
    handlers.Add<Norvex::UninitializedStoreEvent>(this, &Self::FailPurchaseFlow);
    handlers.Add<Norvex::UninitializedStorePurchaseEvent>(this, &Self::FailPurchaseFlow);
}

void SaleLayoutPurchaseHelperComponent::SetLoadingIconVisible(bool isVisible) const {
    if (!scalingBuyButton)
        return;
    scalingBuyButton->BuyButton().SetEnabled(!isVisible);
    scalingBuyButton->BuyButton().SetInteractable(!isVisible);
    scalingBuyButton->SetLoadingIconVisible(isVisible);
}

// Needs a context. The handlers that call this are added only after Setup has stored one.
bool SaleLayoutPurchaseHelperComponent::IsOwn(std::string_view productId) const {
    return productId == purchaseContextWithOverriddenReward->ProductId();
}

bool SaleLayoutPurchaseHelperComponent::IsOwnSku(std::string_view sku) const {
    // An item that isn't a HardStoreItem has no SKU to compare, so store events that name one
    // never match it.
    const auto *item = dynamic_cast<const HardStoreItem *>(purchaseContextWithOverriddenReward->Item().get());
    return item && item->IsSoldAs(sku);
}

void SaleLayoutPurchaseHelperComponent::OnPurchaseSuccess(Norvex::PurchaseSuccessEvent &event) {
    if (!event.storeItem || !IsOwn(event.storeItem->ProductId))
        return;
    // Stops listening before the callback, so that a further answer isn't reported as a second
    // result.
    ListenToStore(false);
    PurchaseCompleteCallback(true);
    SetLoadingIconVisible(false);
}

void SaleLayoutPurchaseHelperComponent::OnPaidLate(UnawaitedItemGranted &event) {
    // Does nothing while the sale is closed or disabled. Otherwise OnComplete(true) leads to
    // RewardsCompleteCallback through the onComplete set in Setup, but only after the messages.
    if (IsActiveAndEnabled() && IsOwn(event.Item->ProductId))
        PurchaseDisplay::AfterMessages(*purchaseContextWithOverriddenReward,
                                       [](IPurchaseContextWithItem &context) { context.OnComplete(true); });
}

void SaleLayoutPurchaseHelperComponent::OnPurchasePending(Norvex::PurchasePendingEvent &event) {
    // Frees the button, since the payment may take long. If it does arrive, OnPaidLate handles it.
    if (IsOwnSku(event.productSku))
        FailPurchaseFlow();
}

void SaleLayoutPurchaseHelperComponent::OnPurchaseFailure(Norvex::PurchaseFailureEvent &event) {
    if (IsOwnSku(event.productSku))
        FailPurchaseFlow();
}

void SaleLayoutPurchaseHelperComponent::OnHardPurchaseFailure(HardPurchaseFailure &event) {
    // This event carries a context instead of a SKU, and both the context and its item may be
    // null, so products are compared by ID.
    if (event.Context && event.Context->Item() && IsOwn(event.Context->Item()->ProductId))
        FailPurchaseFlow();
}

void SaleLayoutPurchaseHelperComponent::FailPurchaseFlow() {
    // One failed purchase can raise both PurchaseFailureEvent and HardPurchaseFailure. Removing
    // the handlers first means that only one of them is reported.
    ListenToStore(false);
    SetLoadingIconVisible(false);
    PurchaseCompleteCallback(false);
}

void SaleLayoutPurchaseHelperComponent::Describe(TypeDescription<SaleLayoutPurchaseHelperComponent> type) {
    type.Base<Component>()
        .Fields<&SaleLayoutPurchaseHelperComponent::scalingBuyButton>()
        .Methods<&SaleLayoutPurchaseHelperComponent::OnPurchaseButtonClicked>();
}
DESCRIBED_TYPE(SaleLayoutPurchaseHelperComponent, "Tarrowby.SaleLayoutPurchaseHelperComponent")

}

/*
 * Plays a store in memory: products get made-up prices, and a purchase is a made-up receipt on the
 * product. Requests are checked at once, but most answers go through DispatchDelayedAction, so
 * that the game meets them later, as with a real store. Before answering, the store looks into the
 * shared simulations for a failure, a deferral or an ended subscription, and clears what it has
 * used. The receipt is the state that links the steps: buying adds it, consuming removes it, and
 * products that still have one are reported as pending purchases.
 */
#include "StorekitSdk/FakeStorekit.h"

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Format.h"
#include "Foundation/Random.h"
#include "Hostside/Frames/Console.h"
#include "StorekitSdk/RoutineUtils.h"

namespace Kelvane::StorekitSdk {

// --- Simulations ---

void FakeStorekitSimulations::SimulateDeferredPurchase(std::string purchaseSKU, float successDelay, bool uncompleted) {
    DeferredPurchase = std::move(purchaseSKU);
    // A delay of 0.2 becomes 1 second, so a deferred payment can't arrive together with its
    // deferral.
    DeferredPurchaseDelay = std::max(successDelay, 1.0f);
    SimulateUncompletedDeferredPurchase = uncompleted;
}

void FakeStorekitSimulations::SetCustomStorePricing(const std::string &productId,
                                                    const std::optional<std::string> &price) {
    if (productId.empty())
        return;
    if (price)
        FakeStorePrices[productId] = *price;
    else
        FakeStorePrices.erase(productId);
}

void FakeStorekitSimulations::ResetSimulations() {
    // The flag for an uncompleted purchase stays as it is. AnswerPurchase reads it only after
    // DeferredPurchase has matched, and SimulateDeferredPurchase sets both together.
    PendingPurchase.reset();
    EndedSubscription.reset();
    DeferredPurchase.reset();
    ConsumeFailureReason.reset();
    InitializeFailureReason.reset();
    PurchaseFailureReason.reset();
}

// --- The products ---

FakeStorekit::FakeStorekit(IStorekitListener *listener, const std::shared_ptr<IAnalyticsProvider> &analyticsProvider,
                           std::shared_ptr<IGSProvider> provider, bool disableRetryInit,
                           std::shared_ptr<FakeStorekitSimulations> simulations)
    : BaseStorekit(analyticsProvider, std::move(provider), disableRetryInit),
      fakeSimulations(simulations ? std::move(simulations) : std::make_shared<FakeStorekitSimulations>()) {
    AddListener(listener);
}

void FakeStorekit::DoInitialize(const StorekitProductList &productList) {
    // The exchange takes the reason out, so the next attempt isn't failed by it again. Until the
    // delayed failure arrives, the store kit still counts as initializing.
    if (const auto reason = std::exchange(fakeSimulations->InitializeFailureReason, std::nullopt))
        return DispatchDelayedAction([this, reason] {
            initialized = initializing = false;
            DispatchOnInitializeFail({"[FAKE FLOW] Failed to Initialize.", *reason});
        });
    try {
        CreateProducts(productList);
        // The store is usable from here on, although the listeners hear of it only after the
        // delay. The success is queued before the pending purchases, which make sense to the game
        // only once it knows the store is ready.
        initialized = true;
        initializing = false;
        DispatchDelayedAction([this] { DispatchOnInitializeSuccess(); });
        SimulatePendingPurchase();
    } catch (...) {
        // The failure is built in the capture, while the exception is still being handled. Inside
        // the delayed action there would be no exception left to describe.
        DispatchDelayedAction(
            [this, failure = CreateFailure("Failed to Initialize.")] { DispatchOnInitializeFail(failure); });
    }
}

void FakeStorekit::CreateProducts(const StorekitProductList &productList) {
    // A new initialization starts with new product objects, so receipts on the old ones no longer
    // count. If a sku is listed twice, the last entry stays.
    products.clear();
    for (const auto &[sku, type] : productList) {
        const auto custom = fakeSimulations->FakeStorePrices.find(sku);
        const std::string price = custom != fakeSimulations->FakeStorePrices.end()
                                      ? custom->second
                                      : Format("${0:0.00}", SharedRandom().NextInt(99, 10000) / 100.0);
        products[sku] = std::make_shared<StorekitProduct>(
            sku + " (" + price + ")", "Fake Description for (" + price + ")", "USD", price, sku, nullptr, type);
    }
}

// --- Buying and consuming ---

void FakeStorekit::PurchaseProduct(const std::string &productId) {
    try {
        const StorekitProductPtr product = GetStorekitProduct(productId);
        // If this is false, the listeners have already been told why, without the delay.
        if (CanPurchaseProduct(product))
            DispatchDelayedAction([this, product] { AnswerPurchase(product); });
    } catch (...) {
        DispatchDelayedAction([this, failure = CreateFailure("Failed to Purchase " + productId + ".")] {
            DispatchOnPurchaseFail(nullptr, failure);
        });
    }
}

void FakeStorekit::AnswerPurchase(const StorekitProductPtr &product) {
    const std::string &id = product->ProductId;
    // A simulated failure goes before a deferral. If both are set, this purchase fails and the
    // deferral waits for the next purchase of its product.
    if (const auto reason = std::exchange(fakeSimulations->PurchaseFailureReason, std::nullopt))
        return DispatchOnPurchaseFail(product, {"[FAKE FLOW] Failed to Purchase " + id + ".", *reason});
    // An empty optional differs from every id, so this also covers the case without a deferral.
    if (fakeSimulations->DeferredPurchase != id)
        return CreateFakePurchaseSuccess(product);
    fakeSimulations->DeferredPurchase.reset();
    Console::Log("[FAKE FLOW] Dispatching purchase deferred for product: " + id);
    // The pending receipt blocks another purchase and the consumption until the payment arrives.
    // In the uncompleted case no payment follows, and the receipt stays pending.
    AddFakeReceiptToProduct(product, StorekitPurchaseStatus::Pending);
    analytics.TrackDeferred(product.get());
    DispatchOnPurchaseDeferred(product);
    if (std::exchange(fakeSimulations->SimulateUncompletedDeferredPurchase, false))
        Console::Log("[FAKE FLOW] Simulating uncompleted deferred purchase for product: " + id);
    else
        DispatchDelayedAction([this, product] { CreateFakePurchaseSuccess(product); },
                              fakeSimulations->DeferredPurchaseDelay);
}

void FakeStorekit::CreateFakePurchaseSuccess(const StorekitProductPtr &product) {
    // After a deferral this replaces the pending receipt by a new one with another token. The
    // receipt is set before the event, so that listeners can consume the product right in their
    // handler.
    AddFakeReceiptToProduct(product, StorekitPurchaseStatus::Purchased);
    analytics.TrackPurchase(*product);
    DispatchOnPurchaseSuccess(product);
}

void FakeStorekit::AddFakeReceiptToProduct(const StorekitProductPtr &product, StorekitPurchaseStatus status) const {
    const auto object = std::make_shared<AndroidStorekitReceipt>();
    // The status must be set before the object is turned into JSON below, or the text and the
    // object would differ.
    object->purchaseState = status;
    const auto receipt = std::make_shared<StorekitReceipt>(GenerateToken());
    receipt->productId = product->ProductId;
    // One token serves as transaction id, order id and consume token.
    receipt->orderId = receipt->consumeToken = receipt->AnalyticsTransactionId;
    receipt->receipt = CommonSdk::ToJson(*object);
    receipt->ReceiptObject = object;
    OverrideProductReceipt(product->ProductId, receipt);
}

void FakeStorekit::ConsumeProduct(const StorekitProductPtr &product, const StorekitGrantedItems *grantedItems) {
    try {
        if (!CanConsumeProduct(product))
            return;
        // The rewards are tracked now and not in the delayed answer, as grantedItems is a plain
        // pointer that may not live that long. They are therefore tracked even if a simulated
        // failure follows.
        analytics.TrackRewards(*product, grantedItems);
        DispatchDelayedAction([this, product] { AnswerConsume(product); });
    } catch (...) {
        // The product may be null here, as the check above also reports null products to
        // listeners, and these may throw.
        const std::string id = product ? product->ProductId : "";
        DispatchDelayedAction([this, failure = CreateFailure("Failed to Consume " + id + ".")] {
            DispatchOnConsumeFail(nullptr, failure);
        });
    }
}

void FakeStorekit::AnswerConsume(const StorekitProductPtr &product) {
    const std::string &id = product->ProductId;
    if (const auto reason = fakeSimulations->ConsumeFailureReason) {
        // The receipt stays after a failure, so the product can be consumed again, and the next
        // try isn't failed by this reason.
        DispatchOnConsumeFail(product, {"[FAKE FLOW] Failed to Consume " + id + ".", *reason});
        fakeSimulations->ConsumeFailureReason.reset();
        return;
    }
    // Listeners still see the receipt during this event. It is removed afterwards, and only then
    // can the product be bought again.
    DispatchOnConsumeSuccess(product);
    OverrideProductReceipt(id, nullptr);
}

// --- Subscriptions ---

bool FakeStorekit::IsSubscriptionActive(const StorekitProductPtr &product) const {
    // Asking is what ends the subscription: the first query for this product removes its receipt
    // and uses up the simulation, so the result below is false. Unlike the base class, this reads
    // no expiration dates; a subscription with a receipt counts as active.
    if (product && fakeSimulations->EndedSubscription == product->ProductId) {
        OverrideProductReceipt(product->ProductId, nullptr);
        fakeSimulations->EndedSubscription.reset();
        Console::Log("[FAKE FLOW] Removing subscription receipt for product: " + product->ProductId);
    }
    return product && product->Type == StorekitProductType::Subscription && product->hasReceipt();
}

void FakeStorekit::IsSubscriptionReallyActive(const StorekitProductPtr &product) {
    // The state is read when the answer is due, so a change during the delay still counts.
    DispatchDelayedAction([this, product] { DispatchOnSubscriptionChecked(product, IsSubscriptionActive(product)); });
}

// --- Earlier purchases ---

void FakeStorekit::SimulatePendingPurchase() {
    // The simulation is used up even if its product is unknown.
    if (const auto sku = std::exchange(fakeSimulations->PendingPurchase, std::nullopt)) {
        const StorekitProductPtr product = GetStorekitProduct(*sku);
        if (!product)
            return Console::Warning("[FAKE FLOW] No products found for fake pending purchase. ProductId: " + *sku);
        AddFakeReceiptToProduct(product, StorekitPurchaseStatus::Purchased);
        Console::Log("[FAKE FLOW] Dispatching pending purchase for: " + *sku);
    }
    // This reports every product with a receipt and not just the simulated one. An unconsumed
    // purchase is therefore reported again at each refresh or restore.
    for (const StorekitProductPtr &product : GetProcessedProducts())
        DispatchDelayedAction([this, product] { DispatchOnPendingPurchase(product); });
}

void FakeStorekit::RestorePurchases() {
    SimulatePendingPurchase();
    Console::Log("RestorePurchases only works on iOS devices.");
}

// --- Helpers ---

void FakeStorekit::DispatchDelayedAction(const std::function<void()> &action, float time) const {
    RoutineUtils::AfterDelay(time, {this, action});
}

StorekitFailure FakeStorekit::CreateFailure(const std::string &error) {
    try {
        // Throwing again lets the handlers below tell the types apart: an Error adds its stack,
        // others only their message. Without a current exception, this would end the program.
        throw;
    } catch (const Error &thrown) {
        return {error + " " + thrown.Message() + "\n" + thrown.StackText()};
    } catch (...) {
        return {error + " " + MessageOf(std::current_exception())};
    }
}

std::string FakeStorekit::GenerateToken() {
    std::string token;
    // The upper bound is exclusive, so the index runs from 0 to 35 for the 36 glyphs.
    for (int i = 0; i < 8; ++i)
        token += GLYPHS[SharedRandom().NextInt(0, int32_t(GLYPHS.size()))];
    return token;
}

}

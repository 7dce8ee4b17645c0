/*
 * Keeps the products by their ids and decides from their receipts what may be bought or consumed.
 * Initialize resets the state and hands the list to a strategy, which is given the subclass's
 * DoInitialize to call; the subclass then fills the products and sets the flags. A refused
 * purchase or consumption is reported to the listeners by the check itself, so callers just stop
 * when it returns false.
 */
#include "StorekitSdk/BaseStorekit.h"

#include "Foundation/Format.h"

#include <algorithm>

namespace Kelvane::StorekitSdk {

void StorekitEventDispatcher::AddListener(IStorekitListener *listener) {
    // Null is ignored, and a listener added twice is still listed once, so it doesn't hear an
    // event twice.
    if (listener && std::ranges::count(listeners, listener) == 0)
        listeners.push_back(listener);
}

// The parameter `provider` is moved from here, so analytics takes the member gsProvider, which
// must stay declared before it. The strategy receives a bound virtual method, which must not be
// called before the subclass is constructed.
BaseStorekit::BaseStorekit(const std::shared_ptr<IAnalyticsProvider> &analyticsProvider,
                           std::shared_ptr<IGSProvider> provider, bool disableRetryInit)
    : gsProvider(provider ? std::move(provider) : GSProviderResolver::InitGSProvider()),
      analytics(analyticsProvider, gsProvider),
      initStrategy(IStorekitInitialization::Create(*this, {this, &BaseStorekit::DoInitialize}, disableRetryInit)) {}

void BaseStorekit::Initialize(const StorekitProductList &productList) {
    if (productList.size() >= SKU_LIMIT)
        LogError(Format("You're initializing {0} skus. Initializing more than {1} skus will be unsafe and can lead to "
                        "crashes on production.",
                        productList.size(), SKU_LIMIT));
    // The flags change before the strategy runs, because DoInitialize may set them during that
    // call. Set afterwards, they would overwrite its result.
    initialized = false;
    initializing = true;
    initStrategy->Initialize(productList);
}

// --- What may be bought and consumed ---

bool BaseStorekit::CanPurchaseProduct(const StorekitProductPtr &product) {
    // This check comes first, since before the initialization the lookup of a product may give
    // null for a valid id. A receipt of whatever status blocks a purchase, so a pending payment
    // does too.
    if (!initialized)
        DispatchOnPurchaseFail(product, {"Storekit not initialized", StorekitFailureReason::NotInitialized});
    else if (!product)
        DispatchOnPurchaseFail(nullptr, {"Product not found.", StorekitFailureReason::ProductUnavailable});
    else if (product->hasReceipt())
        DispatchOnPurchaseFail(product, {"Product already owned.", StorekitFailureReason::ExistingPurchasePending});
    else
        return true;
    return false;
}

// The order matters: the status and the acknowledgement are read from a receipt, so its existence
// is checked before. A consumable skips the acknowledgement check, while an acknowledged
// subscription is refused.
bool BaseStorekit::CanConsumeProduct(const StorekitProductPtr &product) const {
    if (!initialized)
        DispatchOnConsumeFail(product, {"Storekit not initialized", StorekitFailureReason::NotInitialized});
    else if (!product)
        DispatchOnConsumeFail(nullptr, {"Product not found.", StorekitFailureReason::ProductUnavailable});
    else if (!product->hasReceipt())
        DispatchOnConsumeFail(product, {"Product is not purchased.", StorekitFailureReason::ProductUnavailable});
    else if (product->PurchaseStatus() != StorekitPurchaseStatus::Purchased)
        DispatchOnConsumeFail(product, {"Product payment is pending.", StorekitFailureReason::PaymentPending});
    else if (product->Type != StorekitProductType::Consumable && product->Receipt->WasAcknowledged())
        DispatchOnConsumeFail(
            product, {"The Product has already been acknowledged.", StorekitFailureReason::AlreadyAcknowledged});
    else
        return true;
    return false;
}

// --- The products ---

StorekitProductPtr BaseStorekit::GetStorekitProduct(std::string_view productId) const {
    const auto found = products.find(productId);
    return found == products.end() ? nullptr : found->second;
}

std::vector<StorekitProductPtr> BaseStorekit::GetAllProducts() const {
    std::vector<StorekitProductPtr> all;
    for (const auto &[id, product] : products)
        all.push_back(product);
    return all;
}

std::vector<StorekitProductPtr> BaseStorekit::GetProcessedProducts() const {
    std::vector<StorekitProductPtr> processed = GetAllProducts();
    // A receipt is enough here, so products with a pending payment are included.
    std::erase_if(processed, [](const StorekitProductPtr &product) { return !product->hasReceipt(); });
    return processed;
}

bool BaseStorekit::IsSubscriptionActive(const StorekitProductPtr &product) const {
    if (!product || product->Type != StorekitProductType::Subscription || !product->hasReceipt())
        return false;
    const auto *receipt = dynamic_cast<const AndroidStorekitReceipt *>(product->Receipt->ReceiptObject.get());
    if (!receipt)
        return false;
    // The end is exclusive: with an expiration of 1000, the subscription is active at 999 and no
    // longer at 1000.
    return DateTimeHelper::GetUnixTime() <
           (product->IsFreeTrial ? receipt->subscriptionFreeTrialExpirationDate : receipt->subscriptionExpirationDate);
}

void BaseStorekit::OverrideProductReceipt(const std::string &productId,
                                          const std::shared_ptr<StorekitReceipt> &receipt) const {
    // Only the shared product changes and not the map, so the method can be const, and everyone
    // who holds the product sees the new receipt. Null takes the receipt away.
    if (const StorekitProductPtr product = GetStorekitProduct(productId))
        product->SetReceipt(receipt);
    else
        LogError("OverrideProductReceipt. Failed to override receipt. ProductId: " + productId +
                 ". Error: There is no such product");
}

}

#pragma once

#include "StorekitSdk/StorekitRecords.h"

#include <map>

// The store kit: the layer over the store of the device.
namespace Kelvane::StorekitSdk {

// The store kit's own object of a product, which changes with its purchases. May be none where a callback says so.
using StorekitProductPtr = std::shared_ptr<StorekitProduct>;
// By SKU.
using StorekitProductList = std::map<std::string, StorekitProductType, std::less<>>;

// Hears what the store answers, always on the main thread. A listener must not add or remove others meanwhile.
class IStorekitListener {
public:
    virtual ~IStorekitListener() = default;

    virtual void OnPurchaseSuccess(const StorekitProductPtr &product) = 0;
    // The payment is still to come.
    virtual void OnPurchaseDeferred(const StorekitProductPtr &product) = 0;
    // The product may be none, here and below.
    virtual void OnPurchaseFail(const StorekitProductPtr &product, const StorekitFailure &failure) = 0;
    virtual void OnConsumeSuccess(const StorekitProductPtr &product) = 0;
    virtual void OnConsumeFail(const StorekitProductPtr &product, const StorekitFailure &failure) = 0;
    virtual void OnPurchasesRestoreSuccess() = 0;
    virtual void OnPurchasesRestoreFail(const StorekitFailure &failure) = 0;
    virtual void OnInitializeSuccess() = 0;
    virtual void OnInitializeFail(const StorekitFailure &failure) = 0;
    virtual void OnPurchaseInitiatedFromStore(const StorekitProductPtr &product) = 0;
    virtual void OnSubscriptionChecked(const StorekitProductPtr &product, bool active) = 0;
    // One that has been paid before, and never consumed.
    virtual void OnPendingPurchase(const StorekitProductPtr &product) = 0;
};

// Its calls answer nothing themselves: the listeners are told, at once or later.
class IStorekit {
public:
    virtual ~IStorekit() = default;

    virtual bool Initialized() const = 0;
    virtual bool Initializing() const = 0;
    // None for an id that the store does not know.
    virtual StorekitProductPtr GetStorekitProduct(std::string_view productId) const = 0;
    virtual std::vector<StorekitProductPtr> GetAllProducts() const = 0;
    // Those with a receipt.
    virtual std::vector<StorekitProductPtr> GetProcessedProducts() const = 0;
    virtual void Initialize(const StorekitProductList &productList) = 0;
    // The items are for analytics, and may be none. Both may be none.
    virtual void ConsumeProduct(const StorekitProductPtr &product, const StorekitGrantedItems *grantedItems) = 0;
    virtual void PurchaseProduct(const std::string &productId) = 0;
    virtual void RefreshPurchases() = 0;
    virtual void RestorePurchases() = 0;
    virtual void AddListener(IStorekitListener *listener) = 0;
    virtual void RemoveListener(IStorekitListener *listener) = 0;
    // What forbids it is told to the listeners.
    virtual bool CanPurchaseProduct(const StorekitProductPtr &product) = 0;
    virtual bool IsSubscriptionActive(const StorekitProductPtr &product) const = 0;
    // Asks the store: see OnSubscriptionChecked.
    virtual void IsSubscriptionReallyActive(const StorekitProductPtr &product) = 0;
};

// What the game's catalogue tells analytics of a product.
class IProductDetailsProvider {
public:
    virtual ~IProductDetailsProvider() = default;
    // None for an id that it does not know.
    virtual std::shared_ptr<StorekitProductDetails> GetProductDetails(std::string_view productId) const = 0;
    virtual std::string GetProductBundleId(std::string_view productId) const = 0;
};

}

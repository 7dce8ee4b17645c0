#pragma once

#include "StorekitSdk/StorekitRecords.h"

#include <map>

// The store kit: the layer over the store of the device.
namespace Kelvane::StorekitSdk {

// The store kit's own object of a product, which changes with its purchases. It is only null where a comment allows
// that.
using StorekitProductPtr = std::shared_ptr<StorekitProduct>;
// The keys are the SKUs of the products.
using StorekitProductList = std::map<std::string, StorekitProductType, std::less<>>;

// Gets the store's answers, always on the main thread. During a call, no listener may be added or removed.
class IStorekitListener {
public:
    virtual ~IStorekitListener() = default;

    virtual void OnPurchaseSuccess(const StorekitProductPtr &product) = 0;
    // Called if the payment will come later.
    virtual void OnPurchaseDeferred(const StorekitProductPtr &product) = 0;
    // The product may be null, here and below.
    virtual void OnPurchaseFail(const StorekitProductPtr &product, const StorekitFailure &failure) = 0;
    virtual void OnConsumeSuccess(const StorekitProductPtr &product) = 0;
    virtual void OnConsumeFail(const StorekitProductPtr &product, const StorekitFailure &failure) = 0;
    virtual void OnPurchasesRestoreSuccess() = 0;
    virtual void OnPurchasesRestoreFail(const StorekitFailure &failure) = 0;
    virtual void OnInitializeSuccess() = 0;
    virtual void OnInitializeFail(const StorekitFailure &failure) = 0;
    virtual void OnPurchaseInitiatedFromStore(const StorekitProductPtr &product) = 0;
    virtual void OnSubscriptionChecked(const StorekitProductPtr &product, bool active) = 0;
    // Called if the product was paid for earlier, but never consumed.
    virtual void OnPendingPurchase(const StorekitProductPtr &product) = 0;
};

// Sells the products of a store. The store's answers go to the listeners, at once or later.
class IStorekit {
public:
    virtual ~IStorekit() = default;

    virtual bool Initialized() const = 0;
    virtual bool Initializing() const = 0;
    // Null for an id that the store does not know.
    virtual StorekitProductPtr GetStorekitProduct(std::string_view productId) const = 0;
    virtual std::vector<StorekitProductPtr> GetAllProducts() const = 0;
    // The products with a receipt.
    virtual std::vector<StorekitProductPtr> GetProcessedProducts() const = 0;
    virtual void Initialize(const StorekitProductList &productList) = 0;
    // The items are for analytics. Both arguments may be null.
    virtual void ConsumeProduct(const StorekitProductPtr &product, const StorekitGrantedItems *grantedItems) = 0;
    virtual void PurchaseProduct(const std::string &productId) = 0;
    virtual void RefreshPurchases() = 0;
    virtual void RestorePurchases() = 0;
    virtual void AddListener(IStorekitListener *listener) = 0;
    virtual void RemoveListener(IStorekitListener *listener) = 0;
    // If the product can't be bought, tells the listeners why.
    virtual bool CanPurchaseProduct(const StorekitProductPtr &product) = 0;
    virtual bool IsSubscriptionActive(const StorekitProductPtr &product) const = 0;
    // Asks the store whether the subscription is active. The listeners get the answer in OnSubscriptionChecked.
    virtual void IsSubscriptionReallyActive(const StorekitProductPtr &product) = 0;
};

// Gives analytics the details of a product from the game's catalogue.
class IProductDetailsProvider {
public:
    virtual ~IProductDetailsProvider() = default;
    // Null for an id that the catalogue does not know.
    virtual std::shared_ptr<StorekitProductDetails> GetProductDetails(std::string_view productId) const = 0;
    virtual std::string GetProductBundleId(std::string_view productId) const = 0;
};

}

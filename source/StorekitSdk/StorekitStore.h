#pragma once

#include "Hostside/Frames/Routine.h"
#include "StorekitSdk/IStorekit.h"
#include "StorekitSdk/PersistablePurchaseHandler.h"

#include <set>

// The store kit as the game uses it: the game buys a product together with the items that it grants, and is told when
// to hand them out, even if the app was closed in between.
namespace Kelvane::StorekitSdk {

using GrantedItemsPtr = std::shared_ptr<StorekitGrantedItems>;

class IStorekitClientListener {
public:
    virtual ~IStorekitClientListener() = default;
    virtual void OnInitializeSuccess() = 0;
    virtual void OnInitializeFail(const StorekitFailure &failure) = 0;
    // Grants the items, which may be null. The purchase counts as fulfilled when the routine has ended.
    virtual Routine OnFulfillPurchase(const StorekitProductPtr &product, const GrantedItemsPtr &grantedItems) = 0;
    virtual void OnPurchaseDeferred(const StorekitProductPtr &product) = 0;
    // The product may be null.
    virtual void OnPurchaseFail(const StorekitProductPtr &product, const StorekitFailure &failure) = 0;
};

// Calls the game's listeners in the order in which they were added. During a call, none may be added or removed.
class StorekitClientNotifier final : public Target {
public:
    void AddListener(IStorekitClientListener *listener);
    void RemoveListener(IStorekitClientListener *listener) { std::erase(listeners, listener); }

    void DispatchOnInitializeSuccess() const;
    void DispatchOnInitializeFail(const StorekitFailure &failure) const;
    void DispatchOnPurchaseDeferred(const StorekitProductPtr &product) const;
    void NotifyOnPurchaseFail(const StorekitProductPtr &product, const StorekitFailure &failure) const;
    // Waits for each listener's routine before it calls the next listener.
    Routine DispatchOnFulfillPurchase(StorekitProductPtr product, GrantedItemsPtr grantedItems) const;

private:
    std::vector<IStorekitClientListener *> listeners;
};

class IStorekitStore {
public:
    virtual ~IStorekitStore() = default;

    virtual bool Initialized() const = 0;
    virtual bool Initializing() const = 0;
    // The subscription that was last found active; may be empty.
    virtual std::string SubscriptionSKU() const = 0;
    virtual std::vector<StorekitProductPtr> Products() const = 0;
    virtual void Initialize(const StorekitProductList &productList) = 0;
    virtual void BuySKU(const std::string &sku, const GrantedItemsPtr &grantedItems) = 0;
    virtual void RestorePurchases() = 0;
    virtual void RefreshPurchases() = 0;
    virtual bool IsValid(const std::string &sku) const = 0;
    // Empty if the store doesn't know the SKU.
    virtual std::string GetLocalizedPriceStringForSKU(const std::string &sku) const = 0;
    virtual GrantedItemsPtr GetSavedItemsForPurchase(const std::string &sku) const = 0;
    virtual void AddListener(IStorekitClientListener *listener) = 0;
    virtual void RemoveListener(IStorekitClientListener *listener) = 0;
};

// A purchase is saved before the store is asked, marked when it has been fulfilled, and deleted when it has been
// consumed. At every start, the store reports the purchases that were not consumed.
class DefaultStorekitStore final : public IStorekitStore, public IStorekitListener, public Target {
public:
    // The store kit may be null: then nothing is sold.
    DefaultStorekitStore(std::shared_ptr<IStorekit> storekit, IStorekitClientListener *clientListener,
                         std::shared_ptr<IGSProvider> gsProvider,
                         std::shared_ptr<IPersistablePurchaseHandler> persistablePurchaseHandler);
    ~DefaultStorekitStore() override;

    bool Initialized() const override { return storekit && storekit->Initialized(); }
    bool Initializing() const override { return storekit && storekit->Initializing(); }
    std::string SubscriptionSKU() const override { return subscriptionSKU; }
    std::vector<StorekitProductPtr> Products() const override;
    void Initialize(const StorekitProductList &productList) override;
    void BuySKU(const std::string &sku, const GrantedItemsPtr &grantedItems) override;
    void RestorePurchases() override;
    void RefreshPurchases() override;
    bool IsValid(const std::string &sku) const override;
    std::string GetLocalizedPriceStringForSKU(const std::string &sku) const override;
    GrantedItemsPtr GetSavedItemsForPurchase(const std::string &sku) const override;
    void AddListener(IStorekitClientListener *listener) override { notifier.AddListener(listener); }
    void RemoveListener(IStorekitClientListener *listener) override { notifier.RemoveListener(listener); }

private:
    void OnPurchaseSuccess(const StorekitProductPtr &product) override;
    void OnPurchaseDeferred(const StorekitProductPtr &product) override;
    void OnPurchaseFail(const StorekitProductPtr &product, const StorekitFailure &failure) override;
    void OnConsumeSuccess(const StorekitProductPtr &product) override;
    void OnConsumeFail(const StorekitProductPtr &product, const StorekitFailure &failure) override;
    void OnPurchasesRestoreSuccess() override;
    void OnPurchasesRestoreFail(const StorekitFailure &failure) override;
    void OnInitializeSuccess() override;
    void OnInitializeFail(const StorekitFailure &failure) override;
    void OnPurchaseInitiatedFromStore(const StorekitProductPtr &product) override;
    void OnSubscriptionChecked(const StorekitProductPtr &product, bool active) override;
    void OnPendingPurchase(const StorekitProductPtr &product) override;

    Routine FulfillPurchase(StorekitProductPtr product, bool fromPendingPurchase);
    // Reads the product's record, or makes one if it is missing. Returns false if it can't be made. Returns true after
    // an exception, so that the purchase is consumed even without a record.
    bool ObtainRecord(const StorekitProductPtr &product, bool fromPendingPurchase,
                      std::optional<PersistablePurchase> &record);
    void UpdateSubscriptionStatus();

    void LogDebug(std::string_view message) const;
    void LogError(std::string_view message) const;
    void LogWarning(std::string_view message) const;

    const std::shared_ptr<IStorekit> storekit;
    const std::shared_ptr<IGSProvider> gsProvider;
    const std::shared_ptr<IPersistablePurchaseHandler> persistablePurchaseHandler;
    StorekitClientNotifier notifier;
    std::string subscriptionSKU;
    // The products whose items are being granted. A second report of one must not grant them again.
    std::set<std::string> inFulfillment;
};

}

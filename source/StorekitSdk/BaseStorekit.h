#pragma once

#include "CommonSdk/Injection/Injector.h"
#include "StorekitSdk/StorekitAnalytics.h"
#include "StorekitSdk/StorekitEventDispatcher.h"
#include "StorekitSdk/StorekitInitialization.h"

namespace Kelvane::StorekitSdk {

// What all store kits have in common: the products that the store knows, and what may be bought and consumed.
// Subclasses talk to a store.
class BaseStorekit : public StorekitEventDispatcher, public CommonSdk::IDisposable {
public:
    // A store may fail with more products than this.
    static constexpr size_t SKU_LIMIT = 500;

    bool Initialized() const override { return initialized; }
    bool Initializing() const override { return initializing; }
    void Initialize(const StorekitProductList &productList) override;
    bool CanPurchaseProduct(const StorekitProductPtr &product) override;

    StorekitProductPtr GetStorekitProduct(std::string_view productId) const override;
    std::vector<StorekitProductPtr> GetAllProducts() const override;
    std::vector<StorekitProductPtr> GetProcessedProducts() const override;
    bool IsSubscriptionActive(const StorekitProductPtr &product) const override;
    void Dispose() override {}

protected:
    // Without a provider for the game-services client, GSProviderResolver chooses one.
    BaseStorekit(const std::shared_ptr<IAnalyticsProvider> &analyticsProvider, std::shared_ptr<IGSProvider> provider,
                 bool disableRetryInit);

    virtual void DoInitialize(const StorekitProductList &productList) = 0;
    // If the product can't be consumed, tells the listeners why.
    bool CanConsumeProduct(const StorekitProductPtr &product) const;
    // The receipt may be null.
    void OverrideProductReceipt(const std::string &productId, const std::shared_ptr<StorekitReceipt> &receipt) const;
    void LogError(std::string_view message) const { gsProvider->LogError(message, Type::OfObject(*this)); }

    const std::shared_ptr<IGSProvider> gsProvider;
    StorekitAnalytics analytics;
    std::map<std::string, StorekitProductPtr, std::less<>> products;
    bool initialized = false;
    bool initializing = false;

private:
    const std::unique_ptr<IStorekitInitialization> initStrategy;
};

}

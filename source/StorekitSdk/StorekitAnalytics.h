#pragma once

#include "StorekitSdk/GSProvider.h"
#include "StorekitSdk/IStorekit.h"

namespace Kelvane::StorekitSdk {

// How the store kit reports to analytics: purchases, late payments, granted items and the events of the native side.
class IAnalyticsProvider {
public:
    virtual ~IAnalyticsProvider() = default;
    virtual StorekitStore GetStore() const = 0;
    virtual void TrackMTX(const StorekitProduct &product) = 0;
    // Reports the start of a subscription.
    virtual void TrackEvent(const StorekitProduct &product) = 0;
    // The product may be null.
    virtual void TrackDeferred(const StorekitProduct *product) = 0;
    // The items may be null.
    virtual void TrackRewards(const StorekitProduct &product, const StorekitGrantedItems *grantedItems) = 0;
    virtual void SendAnalyticsTrace(const PluginCore::PluginEvent &event) = 0;
};

class NullAnalyticsProvider final : public IAnalyticsProvider {
public:
    explicit NullAnalyticsProvider(StorekitStore store) : store(store) {}
    static void Describe(TypeDescription<NullAnalyticsProvider> type);

    StorekitStore GetStore() const override { return store; }
    void TrackMTX(const StorekitProduct &) override {}
    void TrackEvent(const StorekitProduct &) override {}
    void TrackDeferred(const StorekitProduct *) override {}
    void TrackRewards(const StorekitProduct &, const StorekitGrantedItems *) override {}
    void SendAnalyticsTrace(const PluginCore::PluginEvent &) override {}

private:
    const StorekitStore store;
};

// Reports to the analytics of the game-services client.
class GSAnalyticsProvider final : public IAnalyticsProvider {
public:
    // Throws an APIError before the client has been started, and an OutOfRangeError for a store without a market code.
    // The provider may be null, and must outlive this object.
    GSAnalyticsProvider(const IProductDetailsProvider *productDetailsProvider, StorekitStore store);
    static void Describe(TypeDescription<GSAnalyticsProvider> type);

    StorekitStore GetStore() const override { return store; }
    void TrackMTX(const StorekitProduct &product) override;
    void TrackEvent(const StorekitProduct &product) override;
    void TrackDeferred(const StorekitProduct *product) override;
    void TrackRewards(const StorekitProduct &product, const StorekitGrantedItems *grantedItems) override;
    void SendAnalyticsTrace(const PluginCore::PluginEvent &event) override;

private:
    const IProductDetailsProvider *const productDetailsProvider;
    const StorekitStore store;
    const std::string marketId;
    const std::string subMarket = StorekitStoreUtils::GetFlexionSubmarket();
};

// Passes the store kits' reports to a provider. Failures are only logged, since a purchase has to go on.
class StorekitAnalytics {
public:
    StorekitAnalytics(std::shared_ptr<IAnalyticsProvider> analyticsProvider, std::shared_ptr<IGSProvider> gsProvider)
        : Store(Require(analyticsProvider, "analyticsProvider").GetStore()),
          analyticsProvider(std::move(analyticsProvider)), gsProvider(std::move(gsProvider)) {}

    // Reports each order only once, even if the store reports it again.
    void TrackPurchase(const StorekitProduct &product);
    void TrackDeferred(const StorekitProduct *product) const;
    void TrackRewards(const StorekitProduct &product, const StorekitGrantedItems *grantedItems) const;
    void SendAnalyticsTrace(const PluginCore::PluginEvent &event) const;

    const StorekitStore Store;

private:
    // Returns whether the report succeeded.
    template <typename F>
    bool Track(F track) const;

    const std::shared_ptr<IAnalyticsProvider> analyticsProvider;
    const std::shared_ptr<IGSProvider> gsProvider;
    std::vector<std::string> trackedTransactions;
};

}

#pragma once

#include "StorekitSdk/BaseStorekit.h"
#include "StorekitSdk/NativeStorekit.h"

namespace Kelvane::StorekitSdk {

// The store kit for the device's store. Listeners get a product as the store has just reported it. GetStorekitProduct
// returns another object for the same product, in which only the receipt is brought up to date.
class KvStorekit final : public BaseStorekit, public PluginCore::IPluginContextListener {
public:
    static constexpr std::string_view GAME_OBJECT_NAME = "GSStorekit";

    struct Options {
        std::string storePublicKey;
        std::string googleMerchantId;
        // If gsProvider or nativeStorekit is null, the store kit chooses its own.
        std::shared_ptr<IGSProvider> gsProvider;
        std::shared_ptr<INativeStorekit> nativeStorekit;
        bool disableContext = false;
        bool disableRetryInit = false;
    };

    KvStorekit(IStorekitListener *listener, const std::shared_ptr<IAnalyticsProvider> &analyticsProvider,
               Options options);
    // Stops listening to changes of the configuration.
    void Dispose() override;

    void ConsumeProduct(const StorekitProductPtr &product, const StorekitGrantedItems *grantedItems) override;
    void PurchaseProduct(const std::string &productId) override;
    bool IsSubscriptionActive(const StorekitProductPtr &product) const override;
    void IsSubscriptionReallyActive(const StorekitProductPtr &product) override;
    void RefreshPurchases() override;
    void RestorePurchases() override;

    void OnEventReceived(const PluginCore::PluginEvent &event) override;
    void OnLogReceived(const PluginCore::PluginLog &log) override;

private:
    using ConfigChangedArgs = std::shared_ptr<gs::configuration::ConfigChangedArgs>;

    void DoInitialize(const StorekitProductList &productList) override;
    std::shared_ptr<INativeStorekit> GetNativeBinding(const Options &options) const;
    // Returns the text of the error, or nullopt if there was none.
    template <typename F>
    std::optional<std::string> CallNative(std::string_view operation, F call) const;

    void OnMessageReceived(const std::string &eventType, const NativeMessage &message, const StorekitFailure &failure);
    void OnProductsReceived(const NativeMessage &message);
    void OnPurchased(const StorekitProductPtr &product);
    void OnConsumed(const StorekitProductPtr &product) const;
    // Both functions report purchases that were paid for, but never consumed.
    void CheckAndroidPendingPurchases();
    void ProcessPendingPurchase(const StorekitProductPtr &product);
    void OnGSConfigChange(const ConfigChangedArgs &args);

    const StorekitStore store;
    std::unique_ptr<PluginCore::PluginContext> pluginContext;
    std::shared_ptr<INativeStorekit> nativeBinding;
};

}

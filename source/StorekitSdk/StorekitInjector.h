#pragma once

#include "CommonSdk/Injection/ServiceInjector.h"
#include "StorekitSdk/FakeStorekit.h"
#include "StorekitSdk/StorekitStore.h"

namespace Kelvane::StorekitSdk {

using IProductProvider = IProductDetailsProvider;

struct StorekitSettings {
    // If true, the game itself repeats a failed initialisation, and not the store kit.
    bool DisableRetryInit = false;
    // Obsolete: use StorePublicKey.
    std::string GoogleLicenseKey;
    std::string GoogleMerchantId;
    // The key for the signatures of the store's receipts. It comes from the game, and is never stored here.
    std::string StorePublicKey;
    bool UseFakeStorekit = false;
    // May be null.
    std::shared_ptr<Kelvane::StorekitSdk::FakeStorekitSimulations> FakeStorekitSimulations;
};

class StorekitSettingsBuilder {
public:
    static StorekitSettingsBuilder Create() { return {}; }

    StorekitSettingsBuilder &DisableRetryInitializationLogic();
    StorekitSettingsBuilder &GoogleLicense(const std::string &licenseKey);
    StorekitSettingsBuilder &StorePublicKey(const std::string &publicKey);
    StorekitSettingsBuilder &GoogleMerchantId(const std::string &merchantId);
    StorekitSettingsBuilder &UseFakeStorekit(bool flag);
    StorekitSettingsBuilder &SetFakeStorekitSimulations(std::shared_ptr<FakeStorekitSimulations> simulations);
    // Returns the same object every time.
    std::shared_ptr<StorekitSettings> Build() const { return settings; }

private:
    std::shared_ptr<StorekitSettings> settings = std::make_shared<StorekitSettings>();
};

// Chooses the real or the fake store kit, and puts the library together.
class StorekitInjector final : public CommonSdk::ServiceInjector<IStorekitStore> {
public:
    using Pointer = std::shared_ptr<CommonSdk::IServiceInjector<IStorekitStore>>;

    // Returns the scope's injector, which is made at the first call. The listener and the provider must outlive it.
    static Pointer Create(IStorekitClientListener *clientListener, const IProductProvider *productProvider,
                          const std::shared_ptr<StorekitSettings> &settings, const CommonSdk::ScopePtr &scope);
    // The settings may be null.
    StorekitInjector(IStorekitClientListener *clientListener, const IProductProvider *productProvider,
                     const std::shared_ptr<StorekitSettings> &settings);

    CommonSdk::Holder<IAnalyticsProvider> StorekitAnalyticsProvider;
    CommonSdk::Holder<IStorekit> StorekitClient;

private:
    std::shared_ptr<IStorekit> CreateStorekit();

    const std::shared_ptr<const StorekitSettings> settings;
    const StorekitStore store;
    const std::shared_ptr<IGSProvider> gsProvider;
    const std::shared_ptr<IPersistablePurchaseHandler> purchaseHandler;
};

// Creates the store kit, and gives the game access to it.
struct HostsideStorekitService {
    // Sets up the store kit in the current InjectorScope. Further calls do nothing until that scope is disposed.
    static void Init(IStorekitClientListener *clientListener, const IProductProvider *productProvider,
                     const std::shared_ptr<StorekitSettings> &settings = nullptr);
    // Throws an InvalidOperationError before Init.
    static std::shared_ptr<IStorekitStore> Service();
};

}

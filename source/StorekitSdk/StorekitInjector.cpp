/*
 * Puts the store kit together from the game's settings, and offers it as a service of an injector
 * scope. The constructor settles the store, the game-services provider and the purchase storage at
 * once, but gives the holders only functions. Asking for the service needs the store kit client,
 * and making that needs the analytics provider. Init has to come before Service, which only looks
 * up what Init has set up.
 */
#include "StorekitSdk/StorekitInjector.h"

#include "CommonSdk/Utils/BuildInfo.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Device/Platform.h"
#include "StorekitSdk/KvStorekit.h"

namespace Kelvane::StorekitSdk {

struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.StorekitSdk";
    static constexpr std::string_view Version = "7.1.5";
    // Milliseconds since the Unix epoch.
    static constexpr int64_t BuildTime = 1788547145256;
};
static const CommonSdk::RegisteredBuildInfo<KelvaneBuildInfo> storekitBuildInfo;

// --- Settings ---

StorekitSettingsBuilder &StorekitSettingsBuilder::DisableRetryInitializationLogic() {
    // Like the other setters, this writes into the one shared settings object. A call after Build
    // therefore still changes what Build has returned.
    settings->DisableRetryInit = true;
    return *this;
}

StorekitSettingsBuilder &StorekitSettingsBuilder::GoogleLicense(const std::string &licenseKey) {
    // Sets both keys, so the order of calls matters: of GoogleLicense and StorePublicKey, the
    // later call decides which key CreateStorekit passes on.
    settings->GoogleLicenseKey = settings->StorePublicKey = licenseKey;
    return *this;
}

StorekitSettingsBuilder &StorekitSettingsBuilder::StorePublicKey(const std::string &publicKey) {
    settings->StorePublicKey = publicKey;
    return *this;
}

StorekitSettingsBuilder &StorekitSettingsBuilder::GoogleMerchantId(const std::string &merchantId) {
    settings->GoogleMerchantId = merchantId;
    return *this;
}

StorekitSettingsBuilder &StorekitSettingsBuilder::UseFakeStorekit(bool flag) {
    settings->UseFakeStorekit = flag;
    return *this;
}

StorekitSettingsBuilder &
StorekitSettingsBuilder::SetFakeStorekitSimulations(std::shared_ptr<FakeStorekitSimulations> simulations) {
    settings->FakeStorekitSimulations = std::move(simulations);
    return *this;
}

// --- Making the store ---

static std::shared_ptr<CommonSdk::IStorageDictionary> CreatePurchaseStorage() {
    // The purchases lie in a file storage below the persistent data folder, so that they outlive
    // the process. With another path or name, purchases kept by an installed game would no longer
    // be found.
    return CommonSdk::FileSystemStorageDictionaryFactory(Folders::PersistentData() / "com.kelvane.gs" /
                                                         "LocalDictionary")
        .Create("Kelvane.StorekitSdk.Pending");
}

// The members are initialised in the order of their declaration, which has to stay as it is: store
// reads settings, and purchaseHandler is given gsProvider.
StorekitInjector::StorekitInjector(IStorekitClientListener *clientListener, const IProductProvider *productProvider,
                                   const std::shared_ptr<StorekitSettings> &givenSettings)
    : settings(givenSettings ? givenSettings : std::make_shared<StorekitSettings>()),
      store(settings->UseFakeStorekit ? StorekitStore::Fake : StorekitStoreUtils::GetCurrentPlatformStore()),
      gsProvider(GSProviderResolver::InitGSProvider()),
      purchaseHandler(std::make_shared<DefaultPersistablePurchaseHandler>(gsProvider, CreatePurchaseStorage())) {
    // The functions given to the holders capture this, and the listener and the product provider
    // as bare pointers, so they may run only while all of these are alive.
    StorekitAnalyticsProvider = [this, productProvider] {
        return std::make_shared<GSAnalyticsProvider>(productProvider, store);
    };
    StorekitClient = [this] { return CreateStorekit(); };
    service = [this, clientListener] {
        return std::make_shared<DefaultStorekitStore>(StorekitClient.Value(), clientListener, gsProvider,
                                                      purchaseHandler);
    };
}

std::shared_ptr<IStorekit> StorekitInjector::CreateStorekit() {
    // In the editor the fake store kit is used even if store names a real one. The analytics
    // provider still gets the value of store, and so reports under that store's market code.
    if (store == StorekitStore::Fake || Platform::IsEditor)
        return std::make_shared<FakeStorekit>(nullptr, StorekitAnalyticsProvider.Value(), gsProvider,
                                              settings->DisableRetryInit, settings->FakeStorekitSimulations);
    return std::make_shared<KvStorekit>(nullptr, StorekitAnalyticsProvider.Value(),
                                        KvStorekit::Options{.storePublicKey = settings->StorePublicKey,
                                                            .googleMerchantId = settings->GoogleMerchantId,
                                                            .gsProvider = gsProvider,
                                                            .disableRetryInit = settings->DisableRetryInit});
}

StorekitInjector::Pointer StorekitInjector::Create(IStorekitClientListener *clientListener,
                                                   const IProductProvider *productProvider,
                                                   const std::shared_ptr<StorekitSettings> &settings,
                                                   const CommonSdk::ScopePtr &scope) {
    // If the scope has its injector already, the listener, provider and settings given here are
    // not used.
    return CommonSdk::InjectorScope::GetInjector<CommonSdk::IServiceInjector<IStorekitStore>>(
        scope, [&] { return std::make_shared<StorekitInjector>(clientListener, productProvider, settings); });
}

void HostsideStorekitService::Init(IStorekitClientListener *clientListener, const IProductProvider *productProvider,
                                   const std::shared_ptr<StorekitSettings> &settings) {
    CommonSdk::ScopedService::InitService<IStorekitStore>([&](const CommonSdk::ScopePtr &scope) {
        StorekitInjector::Create(clientListener, productProvider, settings, scope);
    });
}

std::shared_ptr<IStorekitStore> HostsideStorekitService::Service() {
    return CommonSdk::ScopedService::GetService<IStorekitStore>();
}

}

/*
 * Creates the store kit, either a simulated one or the real one for the Google store, and the
 * analytics provider that it reports to. The provider is chosen by its type when the services are
 * built, and is then shared by the kits that this factory creates.
 */
#include "Engine/Store/StorekitFactory.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "StorekitSdk/FakeStorekit.h"
#include "StorekitSdk/KvStorekit.h"

namespace Norvex {

using namespace Kelvane::StorekitSdk;

StorekitFactory::StorekitFactory(std::shared_ptr<IAnalyticsProvider> provider)
    : analyticsProvider(provider ? std::move(provider)
                                 : std::make_shared<NullAnalyticsProvider>(StorekitStore::Google)) {}

std::shared_ptr<IStorekit> StorekitFactory::Create(IStorekitListener &listener, const std::string &licenseKey,
                                                   bool isFake) {
    if (isFake)
        return std::make_shared<FakeStorekit>(&listener, analyticsProvider, nullptr, false, nullptr);
    // The kit's own retries are turned off, because StorekitManager schedules new attempts itself
    // after a failure.
    return std::make_shared<KvStorekit>(&listener, analyticsProvider,
                                        KvStorekit::Options{.storePublicKey = licenseKey, .disableRetryInit = true});
}

std::shared_ptr<IAnalyticsProvider> StorekitFactory::CreateAnalyticsProvider(const Type *type) {
    // Types are compared by the address of their description. A null or unknown type is logged and
    // gives null, which the constructor replaces with a provider that tracks nothing.
    if (type == &Type::Of<NullAnalyticsProvider>())
        return std::make_shared<NullAnalyticsProvider>(StorekitStore::Google);
    if (type == &Type::Of<GSAnalyticsProvider>())
        return std::make_shared<GSAnalyticsProvider>(Services::Container().Resolve<IStoreItemProvider>(),
                                                     StorekitStore::Google);
    Console::Error("StoreManagerInstaller can't create an analytics provider!");
    return nullptr;
}

void StorekitFactory::Describe(TypeDescription<StorekitFactory> type) {
    type.Interface<IStorekitFactory>().Constructor<std::shared_ptr<IAnalyticsProvider>>();
}
DESCRIBED_TYPE(StorekitFactory, "Norvex.StorekitFactory")

}

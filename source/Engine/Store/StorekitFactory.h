#pragma once

#include "Engine/Store/StorekitManager.h"
#include "StorekitSdk/StorekitAnalytics.h"

namespace Norvex {

// Creates the store kit of the device's own store, or the simulated one.
class StorekitFactory final : public IStorekitFactory {
public:
    // If the provider is null, nothing is tracked.
    explicit StorekitFactory(std::shared_ptr<Kelvane::StorekitSdk::IAnalyticsProvider> analyticsProvider);
    static void Describe(TypeDescription<StorekitFactory> type);

    std::shared_ptr<IStorekit> Create(IStorekitListener &listener, const std::string &licenseKey, bool isFake) override;

    static std::shared_ptr<Kelvane::StorekitSdk::IAnalyticsProvider> CreateAnalyticsProvider(const Type *type);

private:
    const std::shared_ptr<Kelvane::StorekitSdk::IAnalyticsProvider> analyticsProvider;
};

}

#pragma once

#include "Engine/Store/StorekitManager.h"
#include "StorekitSdk/StorekitAnalytics.h"

namespace Norvex {

// Of the device's own store, or the one that is made up.
class StorekitFactory final : public IStorekitFactory {
public:
    // Without a provider nothing is tracked.
    explicit StorekitFactory(std::shared_ptr<Kelvane::StorekitSdk::IAnalyticsProvider> analyticsProvider);
    static void Describe(TypeDescription<StorekitFactory> type);

    std::shared_ptr<IStorekit> Create(IStorekitListener &listener, const std::string &licenseKey, bool isFake) override;

    static std::shared_ptr<Kelvane::StorekitSdk::IAnalyticsProvider> CreateAnalyticsProvider(const Type *type);

private:
    const std::shared_ptr<Kelvane::StorekitSdk::IAnalyticsProvider> analyticsProvider;
};

}

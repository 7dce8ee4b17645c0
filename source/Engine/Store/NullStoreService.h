/*
 * Lets code that needs an IStoreService run without a real store: setters and purchase calls do
 * nothing, and getters return false, zero or an empty text. A purchase begun here sends no event,
 * so check Initialized() before waiting for one.
 */
#pragma once

#include "Engine/Store/IStoreService.h"

namespace Norvex {

// A store that is never ready, and sells nothing.
class NullStoreService : public IStoreService {
public:
    bool AllowFakePurchasesOnDebugBuilds() const override { return false; }
    void SetAllowFakePurchasesOnDebugBuilds(bool) override {}
    bool FakePurchaseDelay() const override { return false; }
    void SetFakePurchaseDelay(bool) override {}
    bool FakePurchaseFulfillmentExceptionOnDebugBuilds() const override { return false; }
    void SetFakePurchaseFulfillmentExceptionOnDebugBuilds(bool) override {}
    std::string SubscriptionSKU() const override { return {}; }
    bool Initialized() const override { return false; }
    bool Initializing() const override { return false; }
    // False doesn't mean that an initialisation is running, as Initializing() is false too.
    // Repeating the call changes nothing.
    bool Initialize() override { return false; }
    // Zero is the contract's answer for an unknown product.
    double GetProductStorePrice(const std::string &) const override { return 0; }
    std::string GetProductCountry(const std::string &) const override { return {}; }
    void BuySKU(const std::string &) override {}
    void BuySKU(const std::shared_ptr<StoreItem> &) override {}
    void RestorePurchases() override {}
    void RefreshPurchases() override {}
    std::string GetLocalizedPriceStringForSKU(const std::string &) const override { return {}; }
};

}

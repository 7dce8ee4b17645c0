#pragma once

#include "Engine/Store/StoreItem.h"

namespace Norvex {

// Sells items for money in the device's store. The events in StoreFrontEvents.h tell how a purchase goes on; exactly
// one of them ends it.
class IStoreService {
public:
    virtual ~IStoreService() = default;

    // --- In development builds: simulated purchases, which can also be slow, or fail to be granted ---

#ifdef DEVELOPMENT_BUILD
    static constexpr bool CAN_FAKE_PURCHASES = true;
#else
    static constexpr bool CAN_FAKE_PURCHASES = false;
#endif
    virtual bool AllowFakePurchasesOnDebugBuilds() const = 0;
    virtual void SetAllowFakePurchasesOnDebugBuilds(bool value) = 0;
    virtual bool FakePurchaseDelay() const = 0;
    virtual void SetFakePurchaseDelay(bool value) = 0;
    virtual bool FakePurchaseFulfillmentExceptionOnDebugBuilds() const = 0;
    virtual void SetFakePurchaseFulfillmentExceptionOnDebugBuilds(bool value) = 0;

    // The SKU of the active subscription; may be empty.
    virtual std::string SubscriptionSKU() const = 0;
    // Whether the device's store has sent its products.
    virtual bool Initialized() const = 0;
    virtual bool Initializing() const = 0;
    // Returns false if the store is being initialised already.
    virtual bool Initialize() = 0;

    // Return 0 and an empty text for a product that the store doesn't know.
    virtual double GetProductStorePrice(const std::string &sku) const = 0;
    virtual std::string GetProductCountry(const std::string &sku) const = 0;

    virtual void BuySKU(const std::string &sku) = 0;
    virtual void BuySKU(const std::shared_ptr<StoreItem> &item) = 0;
    virtual void RestorePurchases() = 0;
    // Asks the store for purchases that were paid for, but never completed.
    virtual void RefreshPurchases() = 0;
    // Returns the price as text for the player. May be empty.
    virtual std::string GetLocalizedPriceStringForSKU(const std::string &sku) const = 0;
};

}

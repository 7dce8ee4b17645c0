#pragma once

#include "Engine/Store/StoreItem.h"

namespace Norvex {

// The store front: buys for money in the device's store. What becomes of a purchase is told by the events of
// StoreFrontEvents.h, exactly one of which ends it.
class IStoreService {
public:
    virtual ~IStoreService() = default;

    // --- In a development build: purchases without the store, which also can be slow, or fail to be fulfilled ---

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

    // Of the active subscription; may be empty.
    virtual std::string SubscriptionSKU() const = 0;
    // The device's store has answered with its products.
    virtual bool Initialized() const = 0;
    virtual bool Initializing() const = 0;
    // False while a start is under way.
    virtual bool Initialize() = 0;

    // 0 and the empty text for a product that the store doesn't know.
    virtual double GetProductStorePrice(const std::string &sku) const = 0;
    virtual std::string GetProductCountry(const std::string &sku) const = 0;

    virtual void BuySKU(const std::string &sku) = 0;
    virtual void BuySKU(const std::shared_ptr<StoreItem> &item) = 0;
    virtual void RestorePurchases() = 0;
    // Asks the store for purchases that have not come to their end.
    virtual void RefreshPurchases() = 0;
    // As the player reads it. May be empty.
    virtual std::string GetLocalizedPriceStringForSKU(const std::string &sku) const = 0;
};

}

#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <memory>
#include <string>

// What campaigns bring into the store.
namespace Tarrowby {

class TemplateSaleStoreProductLayout;

// The store's interface to a campaign's sale.
class ITemplateSaleAction {
public:
    virtual ~ITemplateSaleAction() = default;
    virtual const std::string &ActionId() const = 0;
    // What the campaign has set, or empty: a sprite's key, a colour as "#rrggbb", and a percentage or the key of a
    // text.
    virtual std::string StoreProductLayoutBackgroundImage() const = 0;
    virtual std::string PopupBannerColor() const = 0;
    virtual std::string PopupBadgeText() const = 0;
    // In milliseconds; 0 where it has no end.
    virtual int64_t GetTimeRemaining() const = 0;
    // Below 1 there is no limit.
    virtual int32_t GetPurchaseCountLimit() const = 0;
    virtual int32_t GetPurchaseCountRemaining() const = 0;
    // Records the click, and buys.
    virtual void OnPurchaseButtonClicked(const std::string &buttonId) = 0;
    // Null for a sale that is not shown in the store.
    virtual std::shared_ptr<const TemplateSaleStoreProductLayout> StoreProductLayout() const = 0;
};

// Tells what the campaigns sell. Found by a dynamic_cast of the ICRMv3Manager, which may give null.
class IStorefrontCampaigns {
public:
    virtual ~IStorefrontCampaigns() = default;
    // Null while there is no sale.
    virtual std::shared_ptr<ITemplateSaleAction> CurrentTemplateSale() const = 0;
    // Finds what the campaigns have for sale: the list "products" in the data of a custom action at the trigger
    // "dynamic_storefront", or null. Calls back once, at once or later. If the campaigns need too long, passes their
    // last answer; StorefrontChanged is sent if the new answer differs.
    virtual void FindStorefront(Delegate<void(const Value &definition)> callback) = 0;
};

}

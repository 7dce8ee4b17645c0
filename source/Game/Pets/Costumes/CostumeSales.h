#pragma once

#include "Game/Pets/Costumes/AvatarWearablePurchaseContext.h"
#include "Game/Store/IStoreLayoutProvider.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Foundation/Signal.h"

namespace Tarrowby {

class WearableCollectionDefinition;

// The sale that runs at the moment. The data of its timebox "Sale" holds the id of the layout for the offered product.
class CostumeSale {
public:
    using Arrived = Delegate<void(const StoreProductLayoutPtr &layout)>;

    // Empty while there is no sale.
    static std::optional<CostumeSale> Running();

    const Norvex::ITimeboxService::Timebox &Timebox() const { return timebox; }
    // Empty if the sale names no layout.
    std::string LayoutId() const;
    // Passes the layout of the offered product to the callback, which is never called if there is none. The context
    // names the caller in the log.
    void RequestLayout(std::string context, const Arrived &arrived) const;

    // The time left, such as "2 days". Never negative.
    static std::string TimeLeftIn(const Norvex::ITimeboxEventModel &timebox);

private:
    explicit CostumeSale(Norvex::ITimeboxService::Timebox timebox) : timebox(std::move(timebox)) {}

    Norvex::ITimeboxService::Timebox timebox;
};

// Buys a product with clothes for the pets. After the purchase the clothes are shown, and the player is led into the
// wardrobe.
class CostumePurchase {
public:
    using Source = AvatarWearablePurchaseContext::Source;

    void Buy(const std::string &productId, const std::string &context, Source source,
             Delegate<void(bool success)> onComplete = {});

private:
    // Kept alive here, because the store may answer late.
    std::shared_ptr<AvatarWearablePurchaseContext> purchase;
};

}

#pragma once

#include "Game/Pets/Costumes/AvatarWearablePurchaseContext.h"
#include "Game/Store/IStoreLayoutProvider.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Foundation/Signal.h"

namespace Tarrowby {

class WearableCollectionDefinition;

// The sale that runs at the moment: its timebox "Sale" names the layout of the product that it offers.
class CostumeSale {
public:
    using Arrived = Delegate<void(const StoreProductLayoutPtr &layout)>;

    // Empty while there is no sale.
    static std::optional<CostumeSale> Running();

    const Norvex::ITimeboxService::Timebox &Timebox() const { return timebox; }
    // Empty if the sale names no layout.
    std::string LayoutId() const;
    // Calls arrived with the layout of the offered product, but never if nobody knows the layout. The context names the
    // caller in the log.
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

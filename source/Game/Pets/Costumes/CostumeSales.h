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

    // None while there is no sale.
    static std::optional<CostumeSale> Running();

    const Norvex::ITimeboxService::Timebox &Timebox() const { return timebox; }
    // Empty where it names none.
    std::string LayoutId() const;
    // "context" is who asks, for the log. There is no call where nobody knows the layout.
    void RequestLayout(std::string context, const Arrived &arrived) const;

    // How long it lasts, such as "2 days". Never less than nothing.
    static std::string TimeLeftIn(const Norvex::ITimeboxEventModel &timebox);

private:
    explicit CostumeSale(Norvex::ITimeboxService::Timebox timebox) : timebox(std::move(timebox)) {}

    Norvex::ITimeboxService::Timebox timebox;
};

// Buys something as clothes for the pets: such a purchase shows them, and leads into the wardrobe.
class CostumePurchase {
public:
    using Source = AvatarWearablePurchaseContext::Source;

    void Buy(const std::string &productId, const std::string &context, Source source,
             Delegate<void(bool success)> onComplete = {});

private:
    // The store may answer late.
    std::shared_ptr<AvatarWearablePurchaseContext> purchase;
};

}

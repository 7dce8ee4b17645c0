/*
 * Finds the running sale of pet clothes and starts purchases. Running wraps the active sale
 * timebox; LayoutId reads the offered product from its data, and RequestLayout asks the store for
 * that layout. CostumePurchase fills a context and hands it to the purchase service.
 */
#include "Game/Pets/Costumes/CostumeSales.h"

#include "Game/Configuration/Constants/TimeboxNames.h"
#include "Game/Store/IPurchaseService.h"

#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"

namespace Tarrowby {

using namespace Norvex;

std::optional<CostumeSale> CostumeSale::Running() {
    const ServiceRef<ITimeboxService> timeboxes;
    const auto timebox = timeboxes ? timeboxes->GetEvent(TimeboxEventType::SALE) : nullptr;
    return timebox && timebox->IsActive() ? std::optional(CostumeSale(timebox)) : std::nullopt;
}

std::string CostumeSale::LayoutId() const {
    const Dictionary data = timebox->Data();
    const Value *id = data ? data.Find("productLayoutId") : nullptr;
    // An id that is not text counts as missing.
    return id && id->IsText() ? std::string(id->AsText()) : "";
}

void CostumeSale::RequestLayout(std::string context, const Arrived &arrived) const {
    StoreLayoutAttributes attributes;
    attributes.layoutId = LayoutId();
    attributes.context = std::move(context);
    const ServiceRef<IStoreLayoutProvider> layouts;
    // The layout is delivered through a callback, so it may arrive after this method has returned.
    if (const auto layout = layouts ? layouts->GetStoreProductLayout(attributes) : nullptr)
        layout->WithValue(arrived);
}

std::string CostumeSale::TimeLeftIn(const ITimeboxEventModel &timebox) {
    // The end may have passed already: an end 30 seconds ago gives 0, not -30.
    const int64_t seconds = std::max<int64_t>(0, timebox.EndTime() - DateTimeUtil::GetUnixTime());
    return TimeFormat::SecondsToHumanReadable(seconds, TimePrecision::Days);
}

void CostumePurchase::Buy(const std::string &productId, const std::string &context, Source source,
                          Delegate<void(bool success)> onComplete) {
    // Each call makes a new context and lets go of the one from the purchase before.
    purchase = std::make_shared<AvatarWearablePurchaseContext>();
    purchase->productId = productId;
    purchase->context = context;
    purchase->source = source;
    purchase->onComplete = std::move(onComplete);
    ServiceRef<IPurchaseService>()->Purchase(*purchase);
}

}

/*
 * Answers what a store button needs to know about its item: which catalogue entry it stands for,
 * whether its price has changed and whether it is still on offer. Each call asks the item or
 * layout service afresh, and a missing service leads to null or false instead of an error. The
 * remaining functions describe the validators and template definitions to the type system.
 */
#include "Game/Store/StoreContent.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

IStoreItemProvider *StoreContentContext::StoreItemProvider() { return FindService<IStoreItemProvider>(); }
IStoreLayoutProvider *StoreContentContext::StoreLayoutProvider() { return FindService<IStoreLayoutProvider>(); }

std::shared_ptr<Norvex::IPurchasableItem> StoreContentContext::FindItem(std::string_view productId) {
    const IStoreItemProvider *items = StoreItemProvider();
    std::shared_ptr<HardStoreItem> hard;
    std::shared_ptr<SoftStoreItem> soft;
    // The type of the second argument selects the kind of item, so an id known as both kinds comes
    // back as the HardStoreItem.
    if (items && items->TryGetItem(productId, hard))
        return hard;
    return items && items->TryGetItem(productId, soft) ? soft : nullptr;
}

bool StoreContentContext::HasNewPrice(const Norvex::IPurchasableItem *shown) {
    const auto *old = dynamic_cast<const SoftStoreItem *>(shown);
    // Null if the id has left the catalogue or now belongs to a HardStoreItem, and then no new
    // price is reported. If the button shows 100 and the catalogue says 120, the result is true.
    const auto now = old ? std::dynamic_pointer_cast<SoftStoreItem>(FindItem(old->ProductId)) : nullptr;
    return now && (now->Cost != old->Cost || now->Currency != old->Currency);
}

bool StoreContentContext::IsGone(const Norvex::IPurchasableItem *shown, const StoreProductLayoutPtr &layout) {
    const IStoreLayoutProvider *shelves = StoreLayoutProvider();
    // The cast is what excludes items for money. Without a layout or a provider the item counts as
    // still on offer.
    return dynamic_cast<const SoftStoreItem *>(shown) && layout && shelves && !shelves->IsOffered(layout, nullptr);
}

void AbstractStoreProductValidator::Describe(TypeDescription<AbstractStoreProductValidator> type) {
    type.Base<AssetValidator>();
}
DESCRIBED_TYPE(AbstractStoreProductValidator, "Tarrowby.AbstractStoreProductValidator")

void AbstractStoreSectionValidator::Describe(TypeDescription<AbstractStoreSectionValidator> type) {
    type.Base<AssetValidator>();
}
DESCRIBED_TYPE(AbstractStoreSectionValidator, "Tarrowby.AbstractStoreSectionValidator")

void StoreProductFactoryDefinition::Describe(TypeDescription<StoreProductFactoryDefinition> type) {
    type.Base<FactoryProductDefinition>().Fields<&StoreProductFactoryDefinition::templateType>();
}
DESCRIBED_TYPE(StoreProductFactoryDefinition, "Tarrowby.StoreProductFactoryDefinition")

void StoreSectionFactoryDefinition::Describe(TypeDescription<StoreSectionFactoryDefinition> type) {
    type.Base<FactoryProductDefinition>().Fields<&StoreSectionFactoryDefinition::templateType>();
}
DESCRIBED_TYPE(StoreSectionFactoryDefinition, "Tarrowby.StoreSectionFactoryDefinition")

}

/*
 * Resolves a wearable's source to the store item and the live events behind it.
 */
#include "Game/Pets/Wardrobe/WearableSource.h"

#include "Game/EventKit/EventValidators.h"

#include "Foundation/Describe.h"

#include <algorithm>

namespace Tarrowby {

const Norvex::IPurchasableItem *WearableSource::PurchaseItem() const {
    // Without an item the answer is null, which callers use as the sign that nothing is for sale.
    return purchaseItem ? &purchaseItem->Data() : nullptr;
}

Norvex::IEventModelManager::Events WearableSource::GetEventModels() const { return FindEventsOfType(eventType); }

Norvex::IEventModel *WearableSource::GetFirstActiveEventModel() const {
    const auto models = GetEventModels();
    // Takes the first active event in the order given and skips null models.
    const auto active = std::ranges::find_if(models, [](const auto *model) { return model && model->IsActive(); });
    return active == models.end() ? nullptr : *active;
}

void WearableSource::Describe(TypeDescription<WearableSource> type) {
    type.Fields<&WearableSource::eventType, &WearableSource::purchaseItem>();
}

}

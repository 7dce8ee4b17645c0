#include "Game/Pets/Wardrobe/WearableSource.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

#include <algorithm>

namespace Tarrowby {

const Type *WearableSource::EventType() const { return HasEventSource() ? Type::Find(eventType) : nullptr; }

const Norvex::IPurchasableItem *WearableSource::PurchaseItem() const {
    return purchaseItem ? &purchaseItem->Data() : nullptr;
}

Norvex::IEventModelManager::Events WearableSource::GetEventModels() const {
    const Norvex::ServiceRef<Norvex::IEventModelManager> events;
    const Type *type = EventType();
    return type && events ? events->GetEventsByType(*type) : Norvex::IEventModelManager::Events();
}

Norvex::IEventModel *WearableSource::GetFirstActiveEventModel() const {
    const auto models = GetEventModels();
    const auto active = std::ranges::find_if(models, [](const auto *model) { return model && model->IsActive(); });
    return active == models.end() ? nullptr : *active;
}

void WearableSource::Describe(TypeDescription<WearableSource> type) {
    type.Fields<&WearableSource::eventType, &WearableSource::purchaseItem>();
}

}

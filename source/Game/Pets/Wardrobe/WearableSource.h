#pragma once

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Store/StoreItem.h"

namespace Tarrowby {

// Where something to wear comes from: the live event that hands it out, and the item of the store that sells it. Either
// may be missing.
class WearableSource {
public:
    // None where the name is that of no class.
    const Type *EventType() const;
    // As designers wrote it.
    const std::string &EventTypeName() const { return eventType; }
    const Norvex::IPurchasableItem *PurchaseItem() const;
    bool HasEventSource() const { return !eventType.empty(); }
    bool Purchasable() const { return bool(purchaseItem); }

    Norvex::IEventModelManager::Events GetEventModels() const;
    Norvex::IEventModel *GetFirstActiveEventModel() const;

    static void Describe(TypeDescription<WearableSource> type);

private:
    // The full name of the model's class.
    std::string eventType;
    Ref<Norvex::ScriptablePurchasableItem> purchaseItem;
};

}

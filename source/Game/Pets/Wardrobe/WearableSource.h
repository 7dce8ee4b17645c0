#pragma once

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/LiveEvents/ModelKind.h"
#include "Engine/Store/StoreItem.h"

namespace Tarrowby {

// Where something to wear comes from: the live event that hands it out, and the item of the store that sells it. Either
// may be missing.
class WearableSource {
public:
    // The kind of the live event. The text "wardrobe_event_NAME", with the name of this kind, tells players about it.
    const Norvex::ModelKind &EventType() const { return eventType; }
    const Norvex::IPurchasableItem *PurchaseItem() const;
    bool HasEventSource() const { return !eventType.name.empty(); }
    bool Purchasable() const { return bool(purchaseItem); }

    Norvex::IEventModelManager::Events GetEventModels() const;
    Norvex::IEventModel *GetFirstActiveEventModel() const;

    static void Describe(TypeDescription<WearableSource> type);

private:
    Norvex::ModelKind eventType;
    Ref<Norvex::ScriptablePurchasableItem> purchaseItem;
};

}

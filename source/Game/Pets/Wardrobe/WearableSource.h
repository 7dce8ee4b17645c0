#pragma once

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/LiveEvents/ModelKind.h"
#include "Engine/Store/StoreItem.h"

namespace Tarrowby {

// Where something to wear comes from: the live event that hands it out, and the item of the store that sells it. Either
// may be missing.
class WearableSource {
public:
    // As designers wrote it.
    std::string EventTypeName() const { return Convert<std::string>(eventType.ToValue()); }
    const Norvex::IPurchasableItem *PurchaseItem() const;
    bool HasEventSource() const { return !EventTypeName().empty(); }
    bool Purchasable() const { return bool(purchaseItem); }

    Norvex::IEventModelManager::Events GetEventModels() const;
    Norvex::IEventModel *GetFirstActiveEventModel() const;

    static void Describe(TypeDescription<WearableSource> type);

private:
    // Or else a name that only a text is kept under.
    Norvex::ModelKind eventType;
    Ref<Norvex::ScriptablePurchasableItem> purchaseItem;
};

}

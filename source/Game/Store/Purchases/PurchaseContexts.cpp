/*
 * Completes purchase contexts whose values are plain fields: the note, the product ID, the title
 * and the item on sale. The constructors take what they need from their arguments, so such a
 * context has its item and name as soon as it exists. Rewards that override those of an item go
 * into a clone of it.
 */
#include "Game/Store/Purchases/PurchaseContexts.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Store/PurchaseContextWithItemAndOverriddenReward.h"

#include "Foundation/Bytes.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

PurchaseNote StoredPurchaseContext::Note() const {
    // Works on a copy, so the stored note keeps its empty title and a later change of displayName
    // still counts.
    PurchaseNote whole = note;
    if (const auto *row = dynamic_cast<const IStoreTitledPurchaseContext *>(this); row && whole.title.empty())
        whole.title = row->StoreTitleKey();
    if (whole.title.empty())
        whole.title = displayName.value_or("");
    return whole;
}

AdHocPurchaseContextWithItem::AdHocPurchaseContextWithItem(std::shared_ptr<Norvex::IPurchasableItem> newItem,
                                                           std::string newId, std::string newDisplayName,
                                                           Delegate<void(bool success)> newOnComplete) {
    // Reads the product ID before the last line moves newItem away.
    productId = newItem ? newItem->ProductId : "";
    id = std::move(newId);
    displayName = std::move(newDisplayName);
    onComplete = std::move(newOnComplete);
    item = std::move(newItem);
}

LatePurchaseContext::LatePurchaseContext(std::shared_ptr<IPurchasableItem> newItem, PurchaseNote newNote)
    : AdHocPurchaseContextWithItem(std::move(newItem), "late_purchase_" + ToText(Uuid::Random()),
                                   newNote.title.empty() ? "sc_Thanks" : newNote.title) {
    // Moved only here, because the base class had to read the title first.
    note = std::move(newNote);
}

void LatePurchaseContext::Describe(TypeDescription<LatePurchaseContext> type) { type.Interface<IRewardSource>(); }
DESCRIBED_TYPE(LatePurchaseContext, "Tarrowby.LatePurchaseContext")

void PurchaseContextWithItemAndOverriddenReward::SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) {
    const auto *hard = dynamic_cast<const HardStoreItem *>(newItem.get());
    if (!hard || Rewards.empty())
        return StoredPurchaseContext::SetItem(std::move(newItem));
    // Others may share the item, so the overriding rewards must not be written into it.
    const std::shared_ptr<HardStoreItem> own = hard->Clone();
    own->Rewards = Rewards;
    StoredPurchaseContext::SetItem(own);
}

}

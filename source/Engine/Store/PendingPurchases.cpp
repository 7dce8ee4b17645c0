/*
 * Keeps each pending purchase as one JSON text under its SKU. A purchase passes through Add(),
 * then Consume() once its rewards are granted, then Remove(); the receipt that Consume() sets is
 * what marks it as granted. Each change ends in Save(). Call Write() when a change must be on the
 * disk before going on.
 */
#include "Engine/Store/PendingPurchases.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/State/ClientStore.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"

namespace Norvex {

static void ReportPending(const PendingPurchaseTexts &source, std::string_view text, std::string_view sku) {
    Services::GetLogger(Type::OfObject(source)).Error(text, sku);
}

// Fields that are absent or of another type stay unset: a record with a null "storeItem" gives a
// purchase without an item.
static PendingStoreItem ReadPending(const Dictionary &record) {
    PendingStoreItem item;
    if (const Value *stored = record.Find("storeItem"); stored && stored->IsDictionary()) {
        item.StoreItem = std::make_shared<StoreItem>();
        item.StoreItem->FromObject(*stored);
    }
    if (const Value *receipt = record.Find("mobileReceiptID"); receipt && receipt->IsText())
        item.MobileReceiptID = std::string(receipt->AsText());
    if (const Value *blob = record.Find("webBlob"); blob && blob->IsDictionary())
        item.WebBlob = blob->AsDictionary();
    return item;
}

// Returns null for an empty, unknown or unreadable entry, and logs only the last. Contains() still
// finds an unreadable one, as it checks just the key.
std::optional<PendingStoreItem> PendingPurchaseTexts::Read(const Dictionary &texts, std::string_view sku) const {
    if (sku.empty() || !texts.Has(sku))
        return std::nullopt;
    try {
        return ReadPending(Json::Parse(Convert<std::string>(texts[sku])).AsDictionary());
    } catch (const Error &) {
        ReportPending(*this, "The pending purchase of SKU '{0}' cannot be read.", sku);
        return std::nullopt;
    }
}

std::vector<PendingStoreItem> PendingPurchaseTexts::Items() const {
    std::vector<PendingStoreItem> items;
    for (const auto &[sku, text] : Texts()) {
        // Skips the entry's version, which is stored beside the purchases.
        if (!text.IsText())
            continue;
        if (std::optional<PendingStoreItem> item = Get(sku))
            items.push_back(*std::move(item));
    }
    return items;
}

bool PendingPurchaseTexts::HasConsumed(std::string_view sku) const {
    const std::optional<PendingStoreItem> item = Get(sku);
    // An empty receipt counts as none.
    return item && !item->MobileReceiptID.value_or("").empty();
}

void PendingPurchaseTexts::Add(std::string_view sku, const std::shared_ptr<StoreItem> &storeItem,
                               const Dictionary &webBlob) {
    // Replaces an entry that is consumed or unreadable. With receipt "r1" the SKU can be added
    // again; without a receipt the old entry stays.
    if (const auto own = Read(Texts(), sku); !own || !own->MobileReceiptID.value_or("").empty())
        return Store(sku, {storeItem, std::nullopt, webBlob});
    ReportPending(*this,
                  "Tried to add SKU '{0}', but it is already saved and should not be purchasable again until consumed.",
                  sku);
}

void PendingPurchaseTexts::Consume(std::string_view sku, const std::string &receiptID) {
    // A SKU without a readable entry is ignored silently. Otherwise the item and the web data are
    // kept, and only the receipt changes.
    if (std::optional<PendingStoreItem> item = Get(sku)) {
        item->MobileReceiptID = receiptID;
        Store(sku, *item);
    }
}

void PendingPurchaseTexts::Remove(std::string_view sku) {
    // Texts() returns by value, so this and the Set() in Store() rely on copies of a Dictionary
    // sharing their entries.
    if (Texts().Remove(sku))
        Save();
    else
        ReportPending(*this, "Tried to remove SKU '{0}' with no associated store item.", sku);
}

bool PendingPurchaseTexts::Write() {
    // Must come first, or the disk would get the client store without the latest change.
    Flush();
    return WriteClientStore();
}

void PendingPurchaseTexts::Store(std::string_view sku, const PendingStoreItem &item) {
    // Unset parts are written as null, which ReadPending() reads back as unset.
    const Dictionary record{{"storeItem", item.StoreItem ? Value(item.StoreItem->ToObject()) : Value()},
                            {"mobileReceiptID", item.MobileReceiptID ? Value(*item.MobileReceiptID) : Value()},
                            {"webBlob", item.WebBlob}};
    Texts().Set(sku, Json::Stringify(record));
    Save();
}

void PendingPurchases::Describe(TypeDescription<PendingPurchases> type) {
    type.Base<PersistableStateHandler>().Interface<IPendingPurchases>().Constructor<>();
}
DESCRIBED_TYPE(PendingPurchases, "Norvex.Service.Store.PendingPurchases")

}

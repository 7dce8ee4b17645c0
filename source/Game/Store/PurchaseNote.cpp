/*
 * Turns a PurchaseNote into the GameDetails dictionary of a store item and back. AddTo writes the
 * note into the item that goes to the store front, and Of reads it from an item again. ToObject
 * leaves out what is empty, and From reads missing entries as empty, so a note survives the round
 * trip.
 */
#include "Game/Store/PurchaseNote.h"

#include "Game/Configuration/Economy/StoreItems.h"

#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

PurchaseNote PurchaseNote::Of(const IPurchasableItem *item) {
    // The cast gives null for a null item as well as for another kind of item, and both end as an
    // empty note.
    const auto *sold = dynamic_cast<const StoreItem *>(item);
    return From(sold ? sold->GameDetails : nullptr);
}

PurchaseNote PurchaseNote::From(const Dictionary &record) {
    if (!record)
        return {};
    const auto text = [&](std::string_view key) { return Lenient<std::string>(record, key).value_or(""); };
    PurchaseNote note{.title = text("title"), .event = text("event"), .offer = text("offer")};
    if (const Dictionary gift = DictionaryAt(record, "teamGift"))
        note.teamGift.emplace().FromObject(gift);
    return note;
}

Dictionary PurchaseNote::ToObject() const {
    const Dictionary record;
    // The pairs hold pointers to the texts, so nothing is copied before the test for empty.
    for (const auto &[key, text] : {std::pair("title", &title), std::pair("event", &event), std::pair("offer", &offer)})
        if (!text->empty())
            record.Set(key, *text);
    if (teamGift)
        record.Set("teamGift",
                   Dictionary{{"key", teamGift->Key}, {"quantity", teamGift->Quantity}, {"data", teamGift->Data}});
    return record;
}

std::shared_ptr<StoreItem> PurchaseNote::AddTo(const HardStoreItem &item) const {
    std::shared_ptr<StoreItem> sold = item.GenerateStoreItem();
    sold->GameDetails = ToObject();
    return sold;
}

}

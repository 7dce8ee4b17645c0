#pragma once

#include "Engine/Rewards/RewardModel.h"

#include <memory>
#include <optional>
#include <string>

namespace Norvex {
class IPurchasableItem;
class StoreItem;
}

namespace Tarrowby {

class HardStoreItem;

// What a purchase for money was for. It is stored with the record of the purchase until that is consumed, so that a
// payment that comes late or after a restart ends in the same way.
struct PurchaseNote {
    // The text key of what was bought.
    std::string title;
    // The live event and the offer that sold it. Each may be empty.
    std::string event;
    std::string offer;
    // What each teammate gets.
    std::optional<Norvex::RewardModel> teamGift;

    // Empty if the item has no note, as for purchases of older versions.
    static PurchaseNote Of(const Norvex::IPurchasableItem *item);
    static PurchaseNote From(const Dictionary &record);
    Dictionary ToObject() const;
    // The item for the store front, with this note.
    std::shared_ptr<Norvex::StoreItem> AddTo(const HardStoreItem &item) const;
};

}

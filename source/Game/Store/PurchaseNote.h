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

// What a purchase for money was for. It lies with the record of the purchase until that is consumed, so that a payment
// ends alike when nobody waits for it any more: it came late, or after a restart.
struct PurchaseNote {
    // Of what was bought, as a key.
    std::string title;
    // The live event that sold it, and which of its offers it was.
    std::string event;
    std::string offer;
    // What each teammate gets.
    std::optional<Norvex::RewardModel> teamGift;

    // An empty one where there is none, as for purchases of older versions.
    static PurchaseNote Of(const Norvex::IPurchasableItem *item);
    static PurchaseNote From(const Dictionary &record);
    Dictionary ToObject() const;
    // What the store front is to sell.
    std::shared_ptr<Norvex::StoreItem> AddTo(const HardStoreItem &item) const;
};

}

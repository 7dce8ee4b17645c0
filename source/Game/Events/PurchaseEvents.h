#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Foundation/Value.h"

#include <memory>
#include <string>

namespace Tarrowby {

class StoreItem;

// What the player has bought for money has been handed to him.
struct PurchaseSuccessEvent : Norvex::GameEvent<PurchaseSuccessEvent> {
    std::shared_ptr<const StoreItem> storeItem;
    std::string transactionID;
    std::string displayedPrice;
    std::string currency;
    double price = 0;
    // It was made outside the app.
    bool wasExternalPurchase = false;
    Dictionary data = nullptr;
};

}

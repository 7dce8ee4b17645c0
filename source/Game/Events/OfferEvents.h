#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

// What analytics are told of offers for money.
namespace Tarrowby {

struct OfferEvent : FlowEvent<OfferEvent> {
    // The SKU of what is offered.
    std::string ItemID;
    // The place of the offer, such as "store".
    std::string ItemType;
    // The player's coins.
    int32_t HcBalance = 0;
};
struct OfferShownEvent : FlowEvent<OfferShownEvent, OfferEvent> {};
struct OfferClickedEvent : FlowEvent<OfferClickedEvent, OfferEvent> {};
// An offer has come into view in the store.
struct OfferScrolledEvent : FlowEvent<OfferScrolledEvent, OfferEvent> {
    std::string OfferId;
};

// The player has tapped a bundle that was offered to him because he is out of coins.
struct OutOfCoinsClickedEvent : FlowEvent<OutOfCoinsClickedEvent> {
    std::string ItemID;
    int32_t Coins = 0;
    float Price = 0;
    // Whether the popup had opened without a tap.
    bool ForcedPopup = false;
};

}

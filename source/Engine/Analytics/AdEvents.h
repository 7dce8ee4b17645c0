#pragma once

#include "Engine/Analytics/ClickEvents.h"

namespace Norvex {

// The player wants to watch an advert. itemID names the network that provides it.
struct AdRequestEvent : IAdEvent {
    std::string ItemID() const override { return itemID; }
    std::string CategoryID() const override { return {}; }
    void Reset() override { itemID.clear(); }

    std::string itemID;
};

// The provider has answered whether it has an advert to show.
struct AdResponseEvent : IAdEvent {
    std::string ItemID() const override { return itemID; }
    std::string CategoryID() const override { return {}; }
    void Reset() override {
        itemID.clear();
        Success = false;
    }

    std::string itemID;
    bool Success = false;
};

}

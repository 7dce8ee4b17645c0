#pragma once

#include "Engine/Analytics/ClickEvents.h"

namespace Norvex {

// The player wants to watch an advert. The item is its provider.
struct AdRequestEvent : IAdEvent {
    std::string ItemID() const override { return itemID; }
    std::string CategoryID() const override { return {}; }
    void Reset() override { itemID.clear(); }

    std::string itemID;
};

// Whether there is one.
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

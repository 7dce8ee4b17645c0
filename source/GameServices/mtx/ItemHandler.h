#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

namespace gs::mtx {

// Lets campaigns hand out items that only the game knows. An item's data may be null.
class ItemHandler {
public:
    virtual ~ItemHandler() = default;
    virtual bool IsValid(std::string_view itemId, const Dictionary &data) = 0;
    virtual void GiveItem(std::string_view itemId, int32_t amount, bool isGift, const Dictionary &data) = 0;

    // Calls giveItems. An override must do this only once for each gift, even after a restart. So before it returns, it
    // saves the items together with a mark that they were given.
    virtual void GiveGift(std::string_view, const Action &giveItems) { giveItems(); }
    virtual bool HasGivenGift(std::string_view) { return false; }
    // Removes the mark that the gift was given. Called once the report of the gift to the backend is saved.
    virtual void ForgetGift(std::string_view) {}
};

}

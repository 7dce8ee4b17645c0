#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

namespace gs::mtx {

// Lets campaigns hand out the game's items without knowing them. The data may be null.
class ItemHandler {
public:
    virtual ~ItemHandler() = default;
    virtual bool IsValid(std::string_view itemId, const Dictionary &data) = 0;
    virtual void GiveItem(std::string_view itemId, int32_t amount, bool isGift, const Dictionary &data) = 0;

    // Saves the gift together with a mark that it was given, before this returns. A marked gift is not given again,
    // also after a restart.
    virtual void GiveGift(std::string_view, const Action &giveItems) { giveItems(); }
    virtual bool HasGivenGift(std::string_view) { return false; }
    // Called once the report of the gift is stored.
    virtual void ForgetGift(std::string_view) {}
};

}

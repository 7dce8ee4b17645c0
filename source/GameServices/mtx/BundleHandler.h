#pragma once

#include "Foundation/Value.h"

namespace gs::mtx {

// The same for several items: {"Coins": {"amount": 50, "data": {}}}.
class BundleHandler {
public:
    virtual ~BundleHandler() = default;
    virtual bool IsValid(const Dictionary &items) = 0;
    // An entry without an amount throws, after those before it were given.
    virtual void GiveItems(const Dictionary &items, bool isGift) = 0;

    // As in ItemHandler.
    virtual void GiveGift(std::string_view, const Dictionary &items) { GiveItems(items, true); }
    virtual bool HasGivenGift(std::string_view) { return false; }
    virtual void ForgetGift(std::string_view) {}
};

}

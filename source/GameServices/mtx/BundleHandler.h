#pragma once

#include "Foundation/Value.h"

namespace gs::mtx {

// An ItemHandler for several items at once: {"Coins": {"amount": 50, "data": {}}}.
class BundleHandler {
public:
    virtual ~BundleHandler() = default;
    virtual bool IsValid(const Dictionary &items) = 0;
    // Throws at an entry without an amount, after giving those before it.
    virtual void GiveItems(const Dictionary &items, bool isGift) = 0;

    // GiveGift, HasGivenGift and ForgetGift keep a gift from being given twice: see ItemHandler.
    virtual void GiveGift(std::string_view, const Dictionary &items) { GiveItems(items, true); }
    virtual bool HasGivenGift(std::string_view) { return false; }
    virtual void ForgetGift(std::string_view) {}
};

}

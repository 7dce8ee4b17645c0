#pragma once

#include "Foundation/Value.h"

namespace Tarrowby {

// For a popup that tells analytics more of itself than the name of its object.
class IPopUpDataSource {
public:
    virtual ~IPopUpDataSource() = default;
    // The popup's name in the events of its clicks, and in that of its display.
    virtual std::string GetPopupCd(std::string_view key) const = 0;
    virtual std::string GetPopupCdDisplayed(std::string_view key) const { return GetPopupCd(key); }
    // Only for popups that sell something.
    virtual Value GetStoreItems() const { return {}; }
    virtual Value GetNotEnoughCoinsPurchaseTargets() const { return {}; }
};

}

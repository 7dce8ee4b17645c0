#pragma once

#include "Foundation/Value.h"

namespace Tarrowby {

// Implemented by popups that tell analytics more about themselves than the name of their object.
class IPopUpDataSource {
public:
    virtual ~IPopUpDataSource() = default;
    // The popup's name in analytics. PopupDisplayedEvent uses GetPopupCdDisplayed.
    virtual std::string GetPopupCd(std::string_view key) const = 0;
    virtual std::string GetPopupCdDisplayed(std::string_view key) const { return GetPopupCd(key); }
    // Overridden by popups that sell something.
    virtual Value GetStoreItems() const { return {}; }
    virtual Value GetNotEnoughCoinsPurchaseTargets() const { return {}; }
};

}

#pragma once

#include "Foundation/Signal.h"

#include <string_view>

namespace Tarrowby {

// A place on a card for the offer of a location. Without an offer it takes no room.
class IOfferContainerComponent {
public:
    virtual ~IOfferContainerComponent() = default;
    // Without a location it is its own.
    virtual void Initialize(std::string_view overrideLocation, Action purchaseButtonCallback) = 0;
    virtual bool IsShowing() const = 0;
    virtual void Cleanup() = 0;
};

}

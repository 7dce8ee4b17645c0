#pragma once

#include "Foundation/Signal.h"

#include <string_view>

namespace Tarrowby {

// The place in a popup for the offer of one location, such as "winLevel". Takes no room without an offer.
class IOfferContainerComponent {
public:
    virtual ~IOfferContainerComponent() = default;
    // Shows the offer for overrideLocation or, if that is empty, for the location of this component.
    virtual void Initialize(std::string_view overrideLocation, Action purchaseButtonCallback) = 0;
    virtual bool IsShowing() const = 0;
    virtual void Cleanup() = 0;
};

}

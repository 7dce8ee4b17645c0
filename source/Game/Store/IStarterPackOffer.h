#pragma once

#include "Foundation/Signal.h"
#include "Game/Store/IStoreFeatures.h"

namespace Tarrowby {

class ProductContentContext;

class IStarterPackOffer : public IOffer {
public:
    // None while it is not made.
    virtual const OfferRequirements *CurrentRequirements() const = 0;
};

// Shows and sells the starter pack.
class IStarterPackProductView {
public:
    virtual ~IStarterPackProductView() = default;
    virtual void Setup(const ProductContentContext &context) = 0;
    virtual void ValidateAndBind() = 0;
    virtual void Unbind() = 0;
    // Its time has run out.
    Signal<IStarterPackProductView> StarterPackOfferExpiredAction;

protected:
    void RaiseExpired() { StarterPackOfferExpiredAction.Raise(); }
};

}

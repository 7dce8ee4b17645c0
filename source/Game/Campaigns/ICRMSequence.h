#pragma once

#include "Engine/Utilities/Validators.h"
#include "Foundation/Signal.h"

#include <memory>

namespace Tarrowby {

// Lets the campaigns show their popups, one after another.
class ICRMSequence {
public:
    virtual ~ICRMSequence() = default;
    // The context may be null.
    virtual void Execute(Action whenComplete, std::shared_ptr<Norvex::IContext> context) = 0;
    // Whether the latest run ended because it had made an offer.
    virtual bool HasMadeOffer() const = 0;
};

}

#pragma once

#include "Engine/Utilities/Observable.h"

#include <string>

namespace Tarrowby {

// What the player has of one countable thing. Listeners are told of every change.
class ICurrency : public Norvex::Observable {
public:
    virtual const std::string &Key() const = 0;
    virtual int32_t Quantity() const = 0;
    // What the player owns, without what is free for a while.
    virtual int32_t StoredQuantity() const { return Quantity(); }
    virtual void SetQuantity(int32_t value) = 0;
    // An amount of 0 or less does nothing. The source is one of gs::currency::CurrencySource; without one it counts as
    // bought.
    virtual void Add(int32_t amount, std::string_view source = {}) = 0;
    // More than the player has is not taken.
    virtual void Consume(int32_t amount) = 0;
};

}

#pragma once

#include "Engine/Utilities/Observable.h"

#include <optional>
#include <string>

namespace Tarrowby {

class DefaultTimedModifier;

// What a timebox can make free for a while.
class ITimedModifiable {
public:
    virtual ~ITimedModifiable() = default;

    bool IsTimeModifierActive() const;
    // In seconds.
    int64_t ModifierTimeLeft() const;
    // The source that last made this free to use for a while, such as the id of a bought product.
    std::optional<std::string> TimedModifierActivationHistory() const;

    // The mode in which the currency is free to use for a while. Null if it has no such mode.
    virtual DefaultTimedModifier *TimedModifier() const { return nullptr; }
};

// What the player has of one countable thing. Listeners are told of every change.
class ICurrency : public Norvex::Observable, public ITimedModifiable {
public:
    virtual const std::string &Key() const = 0;
    virtual int32_t Quantity() const = 0;
    // What the player owns, not counting temporary free use.
    virtual int32_t StoredQuantity() const { return Quantity(); }
    virtual void SetQuantity(int32_t value) = 0;
    // Adds the amount; 0 or less does nothing. The source is one of gs::currency::CurrencySource; without one it is the
    // currency's usual one.
    virtual void Add(int32_t amount, std::string_view source = {}) = 0;
    // Does nothing if the player has less.
    virtual void Consume(int32_t amount) = 0;
    // The dictionary in which the game keeps data of its own about the currency. It is saved with the currency's next
    // change. Null for a currency that isn't stored.
    virtual Dictionary Data() const { return nullptr; }
};

}

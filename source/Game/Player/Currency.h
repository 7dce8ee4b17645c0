#pragma once

#include "Engine/Utilities/Observable.h"

#include <string>

namespace gs {
namespace state {
struct StateEventArgs;
}
namespace currency {
class Currency;
}
}

namespace Tarrowby {

// What the player has of one countable thing. Listeners are told of every change.
class ICurrency : public Norvex::Observable {
public:
    virtual const std::string &Key() const = 0;
    virtual int32_t Quantity() const = 0;
    virtual void SetQuantity(int32_t value) = 0;
    // An amount of 0 or less does nothing. The source is one of gs::currency::CurrencySource; without one it counts as
    // bought.
    virtual void Add(int32_t amount, std::string_view source = {}) = 0;
    // More than the player has is not taken.
    virtual void Consume(int32_t amount) = 0;
};

// One that the client's wallet keeps under the key. The interface is ICurrency or one that extends it.
template <std::derived_from<ICurrency> Interface>
class WalletCurrency : public Interface {
public:
    explicit WalletCurrency(std::string key);

    const std::string &Key() const override { return key; }
    int32_t Quantity() const override;
    void SetQuantity(int32_t value) override;
    void Add(int32_t amount, std::string_view source = {}) override;
    void Consume(int32_t amount) override;

private:
    void OnStateChange(const gs::state::StateEventArgs &args);

    const std::string key;
    gs::currency::Currency &currency;
};
using BaseCurrency = WalletCurrency<ICurrency>;

}

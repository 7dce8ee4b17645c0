#pragma once

#include "Game/Player/ICurrency.h"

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

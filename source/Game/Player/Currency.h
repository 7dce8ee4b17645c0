#pragma once

#include "Game/Player/ICurrency.h"

#include <memory>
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

// A currency that the client's wallet keeps under the key. The interface is ICurrency or one that extends it.
template <std::derived_from<ICurrency> Interface>
class WalletCurrency : public Interface {
public:
    // timedModifierType is the timebox that makes the currency free, if there is one.
    explicit WalletCurrency(std::string_view key, std::string_view timedModifierType = {});
    ~WalletCurrency() override;

    const std::string &Key() const override { return key; }
    int32_t Quantity() const override;
    // Uses Add or Consume, so their rules hold.
    void SetQuantity(int32_t value) override;
    void Add(int32_t amount, std::string_view source = {}) override;
    void Consume(int32_t amount) override;
    Dictionary Data() const final;
    DefaultTimedModifier *TimedModifier() const final { return timedModifier.get(); }

    // The source of additions that name none. By default they count as bought.
    virtual std::string_view DefaultCurrencySource() const;

protected:
    virtual void OnStateChange(const gs::state::StateEventArgs &args) { NotifyAtEndOfFrame(); }
    virtual void OnStateRecovered(const gs::state::StateEventArgs &args) { NotifyAtEndOfFrame(); }
    void NotifyAtEndOfFrame();

    gs::currency::Currency &currency;

private:
    const std::string key;
    const std::unique_ptr<DefaultTimedModifier> timedModifier;
};
using BaseCurrency = WalletCurrency<ICurrency>;

}

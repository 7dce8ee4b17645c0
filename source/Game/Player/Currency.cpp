/*
 * Gives the game a currency whose balance lives in the client's wallet, so that no copy of the
 * amount is kept here. Add and Consume change that balance and notify the listeners at once. State
 * changes and recoveries reported by the client instead put the notification off to the end of the
 * frame.
 */
#include "Game/Player/Boosters.h"
#include "Game/Player/Wallet/TimedModifier.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "GameServices/Client.h"
#include "GameServices/currency/Wallet.h"
#include "GameServices/state/StateManager.h"

namespace Tarrowby {

using gs::currency::CurrencySource;
using Norvex::Services;

// Members are set in the order of their declaration, so currency and key are ready when the
// modifier receives *this. The overrides of a derived class are not yet in effect at that point.
template <std::derived_from<ICurrency> Interface>
WalletCurrency<Interface>::WalletCurrency(std::string_view key, std::string_view timedModifierType)
    : currency(Services::Client()->Wallet().GetCurrency(key)), key(key),
      timedModifier(timedModifierType.empty() ? nullptr
                                              : std::make_unique<DefaultTimedModifier>(timedModifierType, *this)) {
    Services::Client()->OnStateChange.Add(Delegate(this, &WalletCurrency::OnStateChange));
    Services::Client()->OnStateRecovered.Add(Delegate(this, &WalletCurrency::OnStateRecovered));
}

template <std::derived_from<ICurrency> Interface>
WalletCurrency<Interface>::~WalletCurrency() = default;

template <std::derived_from<ICurrency> Interface>
void WalletCurrency<Interface>::NotifyAtEndOfFrame() {
    Services::Async()->AtEndOfFrame(Action(this, [this] { this->NotifyListeners(); }));
}

template <std::derived_from<ICurrency> Interface>
int32_t WalletCurrency<Interface>::Quantity() const {
    return currency.Balance();
}

template <std::derived_from<ICurrency> Interface>
void WalletCurrency<Interface>::SetQuantity(int32_t value) {
    // With 5 stored, a value of 8 adds 3 and a value of 2 consumes 3. An equal value ends in
    // Consume(0), which does nothing.
    const int32_t change = value - this->StoredQuantity();
    if (change > 0)
        Add(change);
    else
        Consume(-change);
}

template <std::derived_from<ICurrency> Interface>
void WalletCurrency<Interface>::Add(int32_t amount, std::string_view source) {
    // Zero and negative amounts neither change the balance nor notify anyone.
    if (amount <= 0)
        return;
    currency.Add(amount, source.empty() ? DefaultCurrencySource() : source);
    this->NotifyListeners();
}

template <std::derived_from<ICurrency> Interface>
void WalletCurrency<Interface>::Consume(int32_t amount) {
    if (amount <= 0)
        return;
    currency.Consume(amount);
    // Unlike Add, spending also updates the client, before the listeners hear of it.
    Services::Client()->Update();
    this->NotifyListeners();
}

template <std::derived_from<ICurrency> Interface>
Dictionary WalletCurrency<Interface>::Data() const {
    return currency.Data();
}

template <std::derived_from<ICurrency> Interface>
std::string_view WalletCurrency<Interface>::DefaultCurrencySource() const {
    return CurrencySource::HARD;
}

// The member bodies are visible only here, so a further interface needs its own line or it will
// not link.
template class WalletCurrency<ICurrency>;
template class WalletCurrency<IBooster>;

}

#include "Game/Player/Boosters.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "GameServices/Client.h"
#include "GameServices/currency/Wallet.h"
#include "GameServices/state/StateManager.h"

namespace Tarrowby {

using gs::currency::CurrencySource;
using Norvex::Services;

template <std::derived_from<ICurrency> Interface>
WalletCurrency<Interface>::WalletCurrency(std::string key)
    : key(std::move(key)), currency(Services::Client()->Wallet().GetCurrency(this->key)) {
    Services::Client()->OnStateChange.Add(Delegate(this, &WalletCurrency::OnStateChange));
}

template <std::derived_from<ICurrency> Interface>
void WalletCurrency<Interface>::OnStateChange(const gs::state::StateEventArgs &) {
    Services::Async()->AtEndOfFrame(Action(this, [this] { this->NotifyListeners(); }));
}

template <std::derived_from<ICurrency> Interface>
int32_t WalletCurrency<Interface>::Quantity() const {
    return currency.Balance();
}

template <std::derived_from<ICurrency> Interface>
void WalletCurrency<Interface>::SetQuantity(int32_t value) {
    const int32_t change = value - currency.Balance();
    if (change > 0)
        Add(change);
    else
        Consume(-change);
}

template <std::derived_from<ICurrency> Interface>
void WalletCurrency<Interface>::Add(int32_t amount, std::string_view source) {
    if (amount <= 0)
        return;
    currency.Add(amount, source.empty() ? CurrencySource::HARD : source);
    this->NotifyListeners();
}

template <std::derived_from<ICurrency> Interface>
void WalletCurrency<Interface>::Consume(int32_t amount) {
    if (amount <= 0)
        return;
    currency.Consume(amount);
    this->NotifyListeners();
}

template class WalletCurrency<ICurrency>;
template class WalletCurrency<IBooster>;

}

/*
 * Reports changes of the coin balance, and finds currencies by their keys. The inventory's
 * constructor enters the boosters, and subclasses add their own currencies through Enter. Timed
 * modifiers are bound to the timeboxes at initialization and again whenever the state dictionary
 * is replaced.
 */
#include "Game/Player/Inventory.h"

#include "Game/Accounts/ICrossPlayManager.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Player/Wallet/TimedModifier.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

namespace {

void Announce(const Coins &coins, int32_t previousBalance) {
    CoinBalanceChanged event;
    event.PreviousBalance = previousBalance;
    event.CurrentBalance = coins.Quantity();
    Norvex::Services::Event()->Dispatch(event);
}

}

void Coins::Add(int32_t amount, std::string_view source) {
    const int32_t before = Quantity();
    BaseCurrency::Add(amount, source);
    Announce(*this, before);
}

void Coins::Consume(int32_t amount) {
    const int32_t before = Quantity();
    BaseCurrency::Consume(amount);
    // Compares with the balance from before the payment: of 100 coins, paying 70 leaves 30, which
    // would make the payment look refused.
    if (amount > before)
        return;
    Announce(*this, before);
    if (const Norvex::ServiceRef<ICrossPlayManager> crossPlay; crossPlay && amount > 0)
        crossPlay->UseCoins(amount);
}

Inventory::Inventory(const Timebox &timeboxes) : timeboxes(timeboxes) {
    for (IBooster *booster : boosters.All())
        Enter(*booster);
}

void Inventory::Enter(ICurrency &currency) {
    // The map keeps only a pointer, so the currency must live as long as the inventory. A second
    // currency with the same key throws, and the first stays entered.
    if (!currencies.emplace(currency.Key(), &currency).second)
        throw DuplicateKeyError("The inventory has " + currency.Key() + " already");
}

ICurrency *Inventory::GetCurrency(std::string_view key) const {
    const auto found = currencies.find(key);
    return found == currencies.end() ? nullptr : found->second;
}

std::map<std::string, int32_t> Inventory::DebugSnapshot() const {
    std::map<std::string, int32_t> quantities;
    for (const auto &[key, currency] : currencies)
        quantities.emplace(key, currency->Quantity());
    return quantities;
}

void Inventory::BindTimedModifiers() const {
    for (const auto &[key, currency] : currencies)
        if (DefaultTimedModifier *modifier = currency->TimedModifier())
            modifier->Bind(timeboxes);
}

}

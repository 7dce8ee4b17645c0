#include "Game/Player/Inventory.h"

#include "Game/Events/StoreEvents.h"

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
    Announce(*this, before);
}

ICurrency *Inventory::GetCurrency(std::string_view key) {
    if (key == coins.Key())
        return &coins;
    return boosters[key];
}

}

#pragma once

#include "Game/Player/Boosters.h"
#include "Game/Player/StateComponent.h"

namespace Tarrowby {

// Every change of the balance is announced.
class Coins final : public BaseCurrency {
public:
    Coins() : BaseCurrency("Coins") {}
    void Add(int32_t amount, std::string_view source = {}) override;
    void Consume(int32_t amount) override;
};

// Everything countable that the player owns.
class Inventory final : public IUserComponent, public Target {
public:
    const Wallet::Boosters &Boosters() const { return boosters; }
    // A currency or a booster; none for a key that is not there.
    ICurrency *GetCurrency(std::string_view key);

private:
    Wallet::Boosters boosters;
    Coins coins;
};

}

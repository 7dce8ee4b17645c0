#pragma once

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Player/Boosters.h"
#include "Game/Player/StateComponent.h"

namespace Tarrowby {

class Timebox;

// Announces every addition and payment with a CoinBalanceChanged, except payments that are refused.
class Coins final : public BaseCurrency {
public:
    Coins() : BaseCurrency(Store::Currencies::COINS) {}
    void Add(int32_t amount, std::string_view source = {}) override;
    void Consume(int32_t amount) override;
};

class IInventory {
public:
    virtual ~IInventory() = default;

    virtual const Wallet::Boosters &Boosters() const = 0;
    // A currency or a booster; null for an unknown key.
    virtual ICurrency *GetCurrency(std::string_view key) const = 0;
    bool TryGetCurrency(std::string_view key, ICurrency *&currency) const {
        currency = GetCurrency(key);
        return currency != nullptr;
    }
};

// Everything countable that the player owns.
class Inventory : public IInventory, public IUserComponent, public Target {
public:
    const Wallet::Boosters &Boosters() const override { return boosters; }
    ICurrency *GetCurrency(std::string_view key) const override;
    // The quantity of every currency and booster.
    std::map<std::string, int32_t> DebugSnapshot() const;

    void Initialize() override { BindTimedModifiers(); }
    void UpdateStateDictionary(const Dictionary &) override { BindTimedModifiers(); }

protected:
    explicit Inventory(const Timebox &timeboxes);
    void Enter(ICurrency &currency);

private:
    void BindTimedModifiers() const;

    const Timebox &timeboxes;
    Wallet::Boosters boosters;
    std::map<std::string, ICurrency *, std::less<>> currencies;
};

}

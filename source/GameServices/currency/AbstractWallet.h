#pragma once

#include "GameServices/currency/Wallet.h"
#include "GameServices/di/Service.h"

#include <array>
#include <map>

namespace gs::environment {
class Environment;
}
namespace gs::state {
class StateManager;
}

namespace gs::currency {

// The part of a balance that came from one source.
struct CurrencyHandler {
    void Add(int32_t amount) { Balance += amount; }
    // Throws an APIError if the amount is above the balance.
    void Consume(int32_t amount);

    std::string_view source;
    int32_t Balance = 0;
};

// Keeps the balances and writes the audit log. Subclasses decide where the balances are stored.
class AbstractCurrency : public Currency {
public:
    bool Migrate(int32_t amount) override;
    void Add(int32_t amount, std::string_view source) override;
    bool Consume(int32_t amount) override;

    int32_t Balance() const override;
    int32_t Balance(std::string_view source) const override { return handlers[IndexOf(source)].Balance; }
    bool Migrated() const { return migrated; }
    Dictionary Data() override;

    // Returns the record to be stored.
    virtual Dictionary ToObject() const;
    // Null means a balance of 0 for all sources.
    virtual void FromObject(const Dictionary &record);

protected:
    explicit AbstractCurrency(std::string type) : type(std::move(type)) {}

    const std::string type;

private:
    size_t IndexOf(std::string_view source) const;

    std::array<CurrencyHandler, 3> handlers{{{CurrencySource::LEGACY}, {CurrencySource::SOFT}, {CurrencySource::HARD}}};
    bool migrated = false;
    Dictionary data = nullptr;
};

// Holds the currencies in the player's state. Missing ones are added: coins, and all that the descriptor gives to a new
// player.
class AbstractWallet : public di::Service, public Wallet, public di::Lifecycle {
public:
    void OnStartup() override;
    Currency &GetCurrency(std::string_view type) override;

protected:
    AbstractWallet(state::StateManager &stateManager, const environment::Environment &env)
        : stateManager(stateManager), env(env) {}

    // `initialData` is null if the stored record is no dictionary.
    virtual std::unique_ptr<AbstractCurrency> CreateCurrency(const std::string &type,
                                                             const Dictionary &initialData) = 0;
    virtual std::string AdaptCurrencyType(std::string_view type) const { return std::string(type); }

    state::StateManager &stateManager;
    const environment::Environment &env;
    std::map<std::string, std::unique_ptr<AbstractCurrency>, std::less<>> currencies;

private:
    // Leaves out types that the wallet already has.
    void AddCurrencies(const Dictionary &records);
};

}

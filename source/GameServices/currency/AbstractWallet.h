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

// The balance of one source.
struct CurrencyHandler {
    void Add(int32_t amount) { Balance += amount; }
    // More than there is is an APIError.
    void Consume(int32_t amount);

    std::string_view source;
    int32_t Balance = 0;
};

// Counts and audits; derived classes say where the balances are kept.
class AbstractCurrency : public Currency {
public:
    bool Migrate(int32_t amount) override;
    void Add(int32_t amount, std::string_view source) override;
    bool Consume(int32_t amount) override;

    int32_t Balance() const override;
    int32_t Balance(std::string_view source) const override { return handlers[IndexOf(source)].Balance; }
    bool Migrated() const { return migrated; }
    Dictionary Data() override;

    // The stored form.
    virtual Dictionary ToObject() const;
    // None means nothing of anything.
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

// Holds the currencies of the player's state, those of a new player that are missing there, and coins.
class AbstractWallet : public di::Service, public Wallet, public di::Lifecycle {
public:
    void OnStartup() override;
    Currency &GetCurrency(std::string_view type) override;

protected:
    AbstractWallet(state::StateManager &stateManager, const environment::Environment &env)
        : stateManager(stateManager), env(env) {}

    // The initial data may be none.
    virtual std::unique_ptr<AbstractCurrency> CreateCurrency(const std::string &type,
                                                             const Dictionary &initialData) = 0;
    virtual std::string AdaptCurrencyType(std::string_view type) const { return std::string(type); }

    state::StateManager &stateManager;
    const environment::Environment &env;
    std::map<std::string, std::unique_ptr<AbstractCurrency>, std::less<>> currencies;

private:
    // Those of a type that is there already are left out.
    void AddCurrencies(const Dictionary &records);
};

}

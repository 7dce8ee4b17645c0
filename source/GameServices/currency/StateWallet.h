#pragma once

#include "GameServices/currency/AbstractWallet.h"
#include "GameServices/state/SyncOp.h"

namespace gs::currency {

// A currency whose record is under "wallet" in the player's state. Follows the backend's changes to the record.
class StateCurrency final : public AbstractCurrency, public Target {
public:
    StateCurrency(const environment::Environment &env, state::StateManager &stateManager, std::string type,
                  const Dictionary &initialData);

    void Save() override;
    void Refresh() override;

private:
    const environment::Environment &env;
    state::StateManager &stateManager;
    // The version of the state protocol.
    const int32_t version;
};

// Keeps the currencies in the player's state, so that the backend has them too.
class StateWallet final : public AbstractWallet {
public:
    StateWallet(const environment::Environment &env, state::StateManager &stateManager)
        : AbstractWallet(stateManager, env) {}
    static void Describe(TypeDescription<StateWallet> type);

    // Adds those records whose types the state's wallet lacks. The records may be null.
    static void AddMissingCurrencies(const Dictionary &state, const Dictionary &records);
    void OnConstructed() override;

    void Refresh() override;

private:
    std::unique_ptr<AbstractCurrency> CreateCurrency(const std::string &type, const Dictionary &initialData) override;
};

// Replaces the record of the currency "type" by "data".
class UpdateCurrencyOp final : public state::SyncOp {
public:
    static void Describe(TypeDescription<UpdateCurrencyOp> type);

    void Execute(const Dictionary &state, const Dictionary &params, state::SyncOpServices &services) override;
};

}

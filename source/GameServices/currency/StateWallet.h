#pragma once

#include "GameServices/currency/AbstractWallet.h"
#include "GameServices/state/SyncOp.h"

namespace gs::currency {

// A record under "wallet" in the player's state. It follows what the backend changes there.
class StateCurrency final : public AbstractCurrency, public Target {
public:
    StateCurrency(const environment::Environment &env, state::StateManager &stateManager, std::string type,
                  const Dictionary &initialData);

    void Save() override;
    void Refresh() override;

private:
    const environment::Environment &env;
    state::StateManager &stateManager;
    // Of the state protocol.
    const int32_t version;
};

// Keeps the currencies in the player's state, so that the backend has them too.
class StateWallet final : public AbstractWallet {
public:
    StateWallet(const environment::Environment &env, state::StateManager &stateManager)
        : AbstractWallet(stateManager, env) {}
    static void Describe(TypeDescription<StateWallet> type);

    // Gives a state those of the records, which may be none, whose types its wallet lacks.
    static void AddMissingCurrencies(const Dictionary &state, const Dictionary &records);
    void OnConstructed() override;

    void Refresh() override;

private:
    std::unique_ptr<AbstractCurrency> CreateCurrency(const std::string &type, const Dictionary &initialData) override;
};

// Puts the record "data" in the place of the currency "type".
class UpdateCurrencyOp final : public state::SyncOp {
public:
    static void Describe(TypeDescription<UpdateCurrencyOp> type);

    void Execute(const Dictionary &state, const Dictionary &params, state::SyncOpServices &services) override;
};

}

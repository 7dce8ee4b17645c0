#pragma once

#include "GameServices/currency/AbstractWallet.h"
#include "GameServices/persist/Persistence.h"

namespace gs::currency {

// A currency with its own entry in the store. Stored values replace the initial data.
class PersistableCurrency final : public AbstractCurrency, public persist::Persistable {
public:
    static constexpr std::string_view PERSISTENCE_PREFIX = "currency_";

    PersistableCurrency(persist::Persistence &persistence, const std::string &type, const Dictionary &initialData);

    void Save() override { handle->Persist(); }

    uint32_t PersistableVersion() const override { return 0; }
    void Recover(const std::string &, uint32_t, const Dictionary &record) override { FromObject(record); }
    Dictionary Persist(const std::string &) override { return ToObject(); }

private:
    std::shared_ptr<persist::PersistenceHandle> handle;
};

// Reads the coins that an older client has stored.
class CoinsCurrencyV1 final : public persist::Persistable {
public:
    explicit CoinsCurrencyV1(persist::Persistence &persistence);

    // The older client's coins, as the initial data for a currency; null if there were none.
    Dictionary Recovered() const;

    uint32_t PersistableVersion() const override { return 0; }
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &record) override;
    Dictionary Persist(const std::string &key) override;

private:
    int32_t legacyCoins = 0;
    int32_t freeCoins = 0;
    int32_t purchasedCoins = 0;
    bool dataRecovered = false;
};

// Saves the currencies through Persistence, not in the player's state.
class PersistableWallet final : public AbstractWallet {
public:
    PersistableWallet(state::StateManager &stateManager, persist::MandatoryPersistence &persistence,
                      const environment::Environment &env)
        : AbstractWallet(stateManager, env), persistence(persistence) {}
    static void Describe(TypeDescription<PersistableWallet> type);

private:
    std::unique_ptr<AbstractCurrency> CreateCurrency(const std::string &type, const Dictionary &initialData) override;

    persist::Persistence &persistence;
    std::optional<CoinsCurrencyV1> olderCoins;
};

}

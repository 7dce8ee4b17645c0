/*
 * Stores each currency as an entry of its own in Persistence, named by a prefix and the type.
 * CreateCurrency first looks for coins in the older client's entry and prefers them to the initial
 * data. Values already stored in the currency's own entry replace both.
 */
#include "GameServices/currency/PersistableWallet.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/state/StateManager.h"

namespace gs::currency {

PersistableCurrency::PersistableCurrency(persist::Persistence &persistence, const std::string &type,
                                         const Dictionary &initialData)
    : AbstractCurrency(type) {
    FromObject(initialData);
    // Comes after FromObject so that recovered values overwrite the initial ones, not the reverse.
    // Save needs the handle, so nothing may save before this.
    handle = persistence.Register(*this, std::string(PERSISTENCE_PREFIX) + type);
}

CoinsCurrencyV1::CoinsCurrencyV1(persist::Persistence &persistence) {
    persistence.Register(*this, "gs.currency.CoinsCurrency");
}

Dictionary CoinsCurrencyV1::Recovered() const {
    if (!dataRecovered)
        return nullptr;
    return {{CurrencySource::LEGACY, legacyCoins},
            {CurrencySource::SOFT, freeCoins},
            {CurrencySource::HARD, purchasedCoins}};
}

void CoinsCurrencyV1::Recover(const std::string &, uint32_t, const Dictionary &record) {
    // A record with this marker holds no coins. Leaving dataRecovered false makes Recovered return
    // null, and CreateCurrency then falls back to the initial data.
    if (Lenient<bool>(record, "evaluated").value_or(false))
        return;
    legacyCoins = Lenient<int32_t>(record, "cl").value_or(0);
    freeCoins = Lenient<int32_t>(record, "cf").value_or(0);
    purchasedCoins = Lenient<int32_t>(record, "cp").value_or(0);
    dataRecovered = true;
}

Dictionary CoinsCurrencyV1::Persist(const std::string &) {
    if (!dataRecovered)
        return {{"evaluated", true}};
    return {{"cl", legacyCoins}, {"cf", freeCoins}, {"cp", purchasedCoins}};
}

std::unique_ptr<AbstractCurrency> PersistableWallet::CreateCurrency(const std::string &type,
                                                                    const Dictionary &initialData) {
    // The reader is a member because it registers itself with persistence by reference and has to
    // outlive this call. Recovered is read at once, which relies on Register having called
    // Recover.
    const Dictionary older = type == CurrencyType::COINS ? olderCoins.emplace(persistence).Recovered() : nullptr;
    return std::make_unique<PersistableCurrency>(persistence, type, older ? older : initialData);
}

void PersistableWallet::Describe(TypeDescription<PersistableWallet> type) {
    type.Constructor<state::StateManager &, persist::MandatoryPersistence &, const environment::Environment &>();
}
DESCRIBED_TYPE(PersistableWallet, "gs.currency.PersistableWallet")

}

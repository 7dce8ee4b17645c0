/*
 * Does the bookkeeping for balances that are split by source, and fills a wallet with such
 * currencies. A successful change checks the request, alters the handlers in memory, calls the
 * subclass's Save and then writes an audit line, so a Save that throws leaves no audit line.
 * ToObject and FromObject turn balances, migration flag and extra data into a record and back.
 * OnStartup creates the currencies and has to run before GetCurrency can find one.
 */
#include "GameServices/currency/AbstractWallet.h"

#include "Foundation/Lenient.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/log/Logger.h"
#include "GameServices/state/StateManager.h"

#include <algorithm>

namespace gs::currency {

static log::DefaultLogger Audit() { return LoggerFactory::GetLogger("audit.currency"); }
static log::DefaultLogger CurrencyLog() { return LoggerFactory::GetLogger("gs.currency.AbstractCurrency"); }

void CurrencyHandler::Consume(int32_t amount) {
    if (Balance < amount)
        throw APIError("{0}: Can't consume more coins ({1}) than current balance ({2})", source, amount, Balance);
    Balance -= amount;
}

size_t AbstractCurrency::IndexOf(std::string_view source) const {
    const auto found = std::ranges::find(handlers, source, &CurrencyHandler::source);
    if (found == handlers.end())
        throw APIError("Invalid currency source: {0} for type: {1}", source, type);
    return size_t(found - handlers.begin());
}

int32_t AbstractCurrency::Balance() const { return handlers[0].Balance + handlers[1].Balance + handlers[2].Balance; }

bool AbstractCurrency::Migrate(int32_t amount) {
    CurrencyHandler &legacy = handlers[IndexOf(CurrencySource::LEGACY)];
    if (migrated)
        return false;
    if (legacy.Balance >= 1) {
        CurrencyLog().Error("wrong coins migration state");
        return false;
    }
    if (amount < 1) {
        CurrencyLog().Warn("trying to migrate an invalid amount of coins: {0}", amount);
        return false;
    }
    legacy.Add(amount);
    // Must be set before Save, because ToObject stores the flag; otherwise the saved record would
    // still allow another migration.
    migrated = true;
    Save();
    Audit().Info("migrate({0})", amount);
    return true;
}

void AbstractCurrency::Add(int32_t amount, std::string_view source) {
    if (amount < 1)
        throw APIError("trying to add an invalid amount of coins: {0} ({1})", amount, source);
    if (source == CurrencySource::LEGACY)
        throw APIError("use 'migrate' method to modify legacy coins balance");
    CurrencyHandler &handler = handlers[IndexOf(source)];
    const int32_t before = handler.Balance;
    handler.Add(amount);
    Save();
    Audit().Info("add({0}, {1}, {2}, {3}, {4})", source, type, before, amount, handler.Balance);
}

bool AbstractCurrency::Consume(int32_t amount) {
    if (amount < 0 || amount > Balance()) {
        CurrencyLog().Warn("not enough coins to consume ({0}, {1})", amount, Balance());
        return false;
    }
    std::string entries;
    int32_t remaining = amount;
    // This order, not that of the handlers array, decides what is spent first. With legacy 5, hard
    // 10 and soft 20, an amount of 12 takes 5 legacy and 7 hard units and leaves soft alone. The
    // entries then show balance, remaining amount and new balance: 5, 12, 0 and 10, 7, 3.
    for (const std::string_view source : {CurrencySource::LEGACY, CurrencySource::HARD, CurrencySource::SOFT}) {
        CurrencyHandler &handler = handlers[IndexOf(source)];
        const int32_t taken = std::min(remaining, handler.Balance);
        if (remaining == 0 || taken == 0)
            continue;
        entries += Format("{0}[{1}, {2}, {3}, {4}, {5}]", entries.empty() ? "" : ",", source, type, handler.Balance,
                          remaining, handler.Balance - taken);
        handler.Consume(taken);
        remaining -= taken;
    }
    Save();
    Audit().Info("consume({0})", entries);
    return true;
}

Dictionary AbstractCurrency::Data() {
    if (!data)
        data = Dictionary();
    return data;
}

Dictionary AbstractCurrency::ToObject() const {
    const Dictionary record;
    for (const CurrencyHandler &handler : handlers)
        record.Set(handler.source, handler.Balance);
    record.Set("m", migrated);
    record.Set("d", data);
    return record;
}

void AbstractCurrency::FromObject(const Dictionary &record) {
    // Overwrites all three balances, so a null record or a missing key gives 0 and not the former
    // balance.
    for (CurrencyHandler &handler : handlers)
        handler.Balance = Lenient<int32_t>(record, handler.source).value_or(0);
    migrated = Lenient<bool>(record, "m").value_or(false);
    data = DictionaryAt(record, "d");
}

void AbstractWallet::OnStartup() {
    // The order sets the priority, since AddCurrencies skips types that exist. If the player's
    // state has 50 coins and the descriptor 100, the wallet starts with 50; the empty coins record
    // counts only if neither has coins.
    AddCurrencies(DictionaryAt(stateManager.UserState(), "wallet"));
    AddCurrencies(DictionaryAt(DictionaryAt(env.StartupInfo(), "state0"), "wallet"));
    AddCurrencies({{CurrencyType::COINS, Dictionary()}});
}

void AbstractWallet::AddCurrencies(const Dictionary &records) {
    for (const auto &[key, record] : records ? records : Dictionary()) {
        const std::string type = AdaptCurrencyType(key);
        // Compares adapted types, so if two keys adapt to the same type, the first one wins.
        if (!currencies.contains(type))
            currencies.emplace(type, CreateCurrency(type, DictionaryAt(records, key)));
    }
}

Currency &AbstractWallet::GetCurrency(std::string_view type) {
    // Adapts the type as AddCurrencies does, or the key would not match.
    const auto found = currencies.find(AdaptCurrencyType(type));
    if (found == currencies.end())
        throw MissingKeyError("The wallet has no currency " + std::string(type));
    return *found->second;
}

}

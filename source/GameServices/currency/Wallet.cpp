/*
 * Implements a currency whose balances are split by source, and a wallet that keeps such
 * currencies in the client's state. Add and Consume change the balances in memory, call Save and
 * then write an audit line. Save puts the whole record into the state and calls the client's
 * Update; a state change leads back through Refresh to FromObject. The entries of balances and
 * sources belong together by index.
 */
#include "GameServices/currency/Wallet.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Conversion.h"
#include "GameServices/APIError.h"
#include "GameServices/Client.h"

#include <algorithm>
#include <numeric>

namespace gs::currency {

using Kelvane::CommonSdk::Logger;
using Kelvane::CommonSdk::LoggerManager;

namespace {

constexpr std::string_view WALLET = "wallet";
constexpr std::string_view COINS = "coins";
// ToObject writes and FromObject reads this key and the next. If one changed, records stored
// before would lose their migration flag or their data.
constexpr std::string_view MIGRATED = "m";
constexpr std::string_view DATA = "d";

Logger &Audit() {
    static Logger &log = LoggerManager::GetLogger("audit.currency");
    return log;
}

// A null record, a missing key and a value that doesn't convert all give T(), which is 0 or false
// here.
template <typename T>
T Read(const Dictionary &record, std::string_view key) {
    const Value *value = record ? record.Find(key) : nullptr;
    return value ? TryConvert<T>(*value).value_or(T()) : T();
}

// Returns null for a null record, a missing key or another kind of value, so calls can be nested
// without checks between them.
Dictionary DictionaryIn(const Dictionary &record, std::string_view key) {
    const Value *value = record ? record.Find(key) : nullptr;
    return value && value->IsDictionary() ? value->AsDictionary() : nullptr;
}

}

// Currency

size_t Currency::IndexOf(std::string_view source) const {
    const auto found = std::ranges::find(sources, source);
    if (found == std::end(sources))
        throw APIError("Invalid currency source: {0} for type: {1}", source, type);
    return size_t(found - sources);
}

int32_t Currency::Balance() const { return std::accumulate(balances.begin(), balances.end(), 0); }

void Currency::Add(int32_t amount, std::string_view source) {
    if (amount < 1)
        throw APIError("trying to add an invalid amount of coins: {0} ({1})", amount, source);
    if (source == CurrencySource::LEGACY)
        throw APIError("use 'migrate' method to modify legacy coins balance");
    // A reference, so the audit line shows the new balance: adding 5 to 10 logs 10, 5, 15.
    int32_t &balance = balances[IndexOf(source)];
    const int32_t before = balance;
    balance += amount;
    Save();
    Audit().Info("add({0}, {1}, {2}, {3}, {4})", source, type, before, amount, balance);
}

bool Currency::Consume(int32_t amount) {
    // Comparing with the total first ensures that the loop never has to stop halfway with part of
    // the amount taken.
    if (amount < 0 || amount > Balance()) {
        LoggerManager::GetLogger("gs.currency.Currency")
            .Warn("not enough coins to consume ({0}, {1})", amount, Balance());
        return false;
    }
    std::string entries;
    int32_t remaining = amount;
    // Spends in index order, so the order of sources is the order of use. With balances of 5, 10
    // and 20, an amount of 12 takes 5 and 7 and leaves 0, 3 and 20.
    for (size_t i = 0; i < balances.size(); ++i) {
        const int32_t taken = std::min(remaining, balances[i]);
        if (taken == 0)
            continue;
        entries += Format("{0}[{1}, {2}, {3}, {4}, {5}]", entries.empty() ? "" : ",", sources[i], type, balances[i],
                          remaining, balances[i] - taken);
        balances[i] -= taken;
        remaining -= taken;
    }
    Save();
    Audit().Info("consume({0})", entries);
    return true;
}

Dictionary Currency::Data() {
    // The new dictionary is kept in the member, so what the caller adds to it is in the next
    // record.
    if (!data)
        data = Dictionary();
    return data;
}

Dictionary Currency::ToObject() const {
    // Missing data is written as an explicit null, which DictionaryIn turns back into a null
    // dictionary on reading.
    const Dictionary record{{MIGRATED, migrated}, {DATA, data ? Value(data) : Value()}};
    for (size_t i = 0; i < balances.size(); ++i)
        record.Set(sources[i], balances[i]);
    return record;
}

void Currency::FromObject(const Dictionary &record) {
    for (size_t i = 0; i < balances.size(); ++i)
        balances[i] = Read<int32_t>(record, sources[i]);
    migrated = Read<bool>(record, MIGRATED);
    data = DictionaryIn(record, DATA);
}

// StateWallet

namespace {

class StateCurrency final : public Currency, public Target {
public:
    StateCurrency(Client &client, std::string type, const Dictionary &record)
        : Currency(std::move(type)), client(client) {
        FromObject(record);
        client.OnStateChange.Add(Delegate(this, &StateCurrency::Refresh));
    }

protected:
    void Save() override {
        const Dictionary state = client.State();
        if (!DictionaryIn(state, WALLET))
            state.Set(WALLET, Dictionary());
        // Looks the wallet up again, as it may just have been added. The record has to be in place
        // before Update is called.
        DictionaryIn(state, WALLET).Set(type, ToObject());
        client.Update();
    }

private:
    void Refresh(Client &) {
        const Dictionary wallet = DictionaryIn(client.State(), WALLET);
        // If the state has no record of this type, the currency keeps its present balances.
        if (wallet && wallet.Has(type))
            FromObject(DictionaryIn(wallet, type));
    }

    Client &client;
};

}

StateWallet::StateWallet(Client &client, const Dictionary &defaultWallet) {
    // Earlier calls win: the player's own records, then the default wallet, then empty coins. A
    // player with 50 coins keeps them even if the default is 100.
    AddCurrencies(client, DictionaryIn(client.State(), WALLET));
    AddCurrencies(client, defaultWallet);
    AddCurrencies(client, {{COINS, Dictionary()}});
}

void StateWallet::AddCurrencies(Client &client, const Dictionary &records) {
    if (!records)
        return;
    for (const auto &[type, record] : records) {
        // Indexing adds an empty slot for a new type; a filled slot means that an earlier call
        // supplied the currency.
        std::unique_ptr<Currency> &currency = currencies[std::string(type)];
        if (!currency)
            currency = std::make_unique<StateCurrency>(client, std::string(type), DictionaryIn(records, type));
    }
}

Currency &StateWallet::GetCurrency(std::string_view type) {
    // Uses find because indexing would add an empty entry for an unknown type.
    const auto found = currencies.find(type);
    if (found == currencies.end())
        throw MissingKeyError("The wallet has no currency " + std::string(type));
    return *found->second;
}

}

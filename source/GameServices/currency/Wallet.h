#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <array>
#include <map>
#include <memory>
#include <string>

namespace gs {
class Client;
}

namespace gs::currency {

// Where a unit of a currency came from: carried over from before there was a wallet, earned, or bought.
struct CurrencySource {
    static constexpr std::string_view LEGACY = "legacy";
    static constexpr std::string_view SOFT = "soft";
    static constexpr std::string_view HARD = "hard";
};

// What the player has of one thing, such as coins or a kind of booster. Every change is saved and written to the audit
// log.
class Currency {
public:
    explicit Currency(std::string type) : type(std::move(type)) {}
    virtual ~Currency() = default;

    // Earned or bought units, at least one; anything else is an APIError.
    void Add(int32_t amount, std::string_view source);
    // Takes legacy units first, then bought ones. False, and nothing taken, where there are not enough.
    bool Consume(int32_t amount);
    int32_t Balance() const;
    int32_t Balance(std::string_view source) const { return balances[IndexOf(source)]; }
    // For the game's own notes on this currency. They are saved with its next change.
    Dictionary Data();

protected:
    virtual void Save() = 0;
    // The stored form.
    Dictionary ToObject() const;
    // None means nothing of anything.
    void FromObject(const Dictionary &record);

    const std::string type;

private:
    // In the order in which units are taken.
    static constexpr std::string_view sources[] = {CurrencySource::LEGACY, CurrencySource::HARD, CurrencySource::SOFT};

    size_t IndexOf(std::string_view source) const;

    std::array<int32_t, std::size(sources)> balances{};
    // Whether the legacy units have been carried over.
    bool migrated = false;
    Dictionary data = nullptr;
};

// All that the player owns in countable things.
class Wallet {
public:
    virtual ~Wallet() = default;
    // A type that the wallet doesn't hold is a MissingKeyError. The currency lives as long as the wallet.
    virtual Currency &GetCurrency(std::string_view type) = 0;

    // Reads the currencies anew from where they are kept, if others can change them there.
    virtual void Refresh() {}
    Signal<Wallet> OnRefresh;

protected:
    void RaiseRefresh() { OnRefresh.Raise(); }
};

// Keeps each currency as a record under "wallet" in the player's state.
class StateWallet final : public Wallet {
public:
    // Holds the currencies of the player's state, those of the default wallet that are missing there, and coins.
    StateWallet(Client &client, const Dictionary &defaultWallet);

    Currency &GetCurrency(std::string_view type) override;

private:
    // Those of a type that is there already are left out.
    void AddCurrencies(Client &client, const Dictionary &records);

    std::map<std::string, std::unique_ptr<Currency>, std::less<>> currencies;
};

}

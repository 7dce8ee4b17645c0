#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

namespace gs::currency {

// Where a unit of a currency came from: carried over from before there was a wallet, earned, or bought.
struct CurrencySource {
    static constexpr std::string_view LEGACY = "legacy";
    static constexpr std::string_view SOFT = "soft";
    static constexpr std::string_view HARD = "hard";
};

struct CurrencyType {
    // The currency that every wallet holds.
    static constexpr std::string_view COINS = "coins";
};

// What the player has of one thing, such as coins or a kind of booster. Every change is saved and written to the audit
// log.
class Currency {
public:
    virtual ~Currency() = default;

    // Adds the units that the player had before there was a wallet. Returns false if they were added already, or if the
    // amount is below 1.
    virtual bool Migrate(int32_t amount) = 0;
    // Adds earned or bought units. Throws an APIError for any other source, or for less than one unit.
    virtual void Add(int32_t amount, std::string_view source) = 0;
    // Takes legacy units first, then bought ones, then earned ones. If there are not enough, takes nothing and returns
    // false.
    virtual bool Consume(int32_t amount) = 0;

    virtual int32_t Balance() const = 0;
    virtual int32_t Balance(std::string_view source) const = 0;
    // Any data that the game adds to this currency. It is saved with the currency's next change.
    virtual Dictionary Data() = 0;

    virtual void Save() = 0;
    // Reads the balance again from where it is stored, if others can change it there.
    virtual void Refresh() {}
};

// All that the player owns in countable things. Available once the client has started.
class Wallet {
public:
    virtual ~Wallet() = default;

    // Throws a MissingKeyError if the wallet doesn't hold the type. The currency lives as long as the wallet.
    virtual Currency &GetCurrency(std::string_view type) = 0;

    // Reads the currencies again from where they are stored, if others can change them there.
    virtual void Refresh() {}
    Signal<Wallet> OnRefresh;

protected:
    void RaiseRefresh() { OnRefresh.Raise(); }
};

}

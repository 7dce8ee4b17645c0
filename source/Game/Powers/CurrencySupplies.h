#pragma once

#include "BoardPowers/Supply.h"

namespace gs::currency {
class Currency;
}

// Powers that are paid from the player's wallet.
namespace Tarrowby {

// A supply that holds what the player has of a currency. The name of its key says which currency.
class GSCurrencySupply : public BoardPowers::Supply {
public:
    GSCurrencySupply(const Ref<Norvex::DataId> &key, const Ref<BoardPowers::PowerDefinition> &powerDefinition);

    bool IsUsable() const override { return true; }
    // Adds the amount to the wallet, where it counts as earned.
    void Add(int32_t amount) override;
    // Does nothing if the player has less.
    void Remove(int32_t amount) override;
    int32_t Balance() const override;

private:
    gs::currency::Currency &currency;
};

class BoosterSupply final : public GSCurrencySupply {
public:
    using GSCurrencySupply::GSCurrencySupply;
    // Opens the store for its booster.
    void RequestResupply() override;
};

class GSCurrencySupplyDefinition : public BoardPowers::SupplyDefinition {
public:
    std::unique_ptr<BoardPowers::ISupply> CreateSupply() const override;
    static void Describe(TypeDescription<GSCurrencySupplyDefinition> type);

    Ref<Norvex::DataId> currency;
};

class BoosterSupplyDefinition final : public GSCurrencySupplyDefinition {
public:
    std::unique_ptr<BoardPowers::ISupply> CreateSupply() const override;
    static void Describe(TypeDescription<BoosterSupplyDefinition> type);
};

}

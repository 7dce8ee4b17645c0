/*
 * Lets powers draw on the currencies in the player's wallet. A definition passes its currency id
 * to the supply as the key, and the supply finds the wallet's currency by the name of that key.
 * Adding, removing and reading the balance then go straight to that currency, so the supply keeps
 * no amount of its own.
 */
#include "Game/Powers/CurrencySupplies.h"

#include "Game/Events/StoreEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/currency/Wallet.h"

namespace Tarrowby {

// The currency is looked up once and kept as a reference, so the client service must exist before
// a supply is created.
GSCurrencySupply::GSCurrencySupply(const Ref<Norvex::DataId> &key,
                                   const Ref<BoardPowers::PowerDefinition> &powerDefinition)
    : Supply(key, powerDefinition), currency(Norvex::Services::Client()->Wallet().GetCurrency(key->Name())) {}

void GSCurrencySupply::Add(int32_t amount) { currency.Add(amount, gs::currency::CurrencySource::SOFT); }
void GSCurrencySupply::Remove(int32_t amount) { currency.Consume(amount); }
int32_t GSCurrencySupply::Balance() const { return currency.Balance(); }

void BoosterSupply::RequestResupply() {
    // This just sends the request, with the key's name as the entry point. The balance doesn't
    // change here.
    RequestStoreOpen event;
    event.EntryPoint = Key()->Name();
    Norvex::Services::Event()->Dispatch(event);
}

std::unique_ptr<BoardPowers::ISupply> GSCurrencySupplyDefinition::CreateSupply() const {
    return std::make_unique<GSCurrencySupply>(currency, powerDefinition);
}

std::unique_ptr<BoardPowers::ISupply> BoosterSupplyDefinition::CreateSupply() const {
    return std::make_unique<BoosterSupply>(currency, powerDefinition);
}

void GSCurrencySupplyDefinition::Describe(TypeDescription<GSCurrencySupplyDefinition> type) {
    type.Base<SupplyDefinition>().Fields<&GSCurrencySupplyDefinition::currency>();
}
DESCRIBED_TYPE(GSCurrencySupplyDefinition, "Tarrowby.GSCurrencySupplyDefinition")

void BoosterSupplyDefinition::Describe(TypeDescription<BoosterSupplyDefinition> type) {
    type.Base<GSCurrencySupplyDefinition>();
}
DESCRIBED_TYPE(BoosterSupplyDefinition, "Tarrowby.BoosterSupplyDefinition")

}

/*
 * Mirrors each currency to a record under "wallet" in the player's state. Save pushes the record
 * out, either straight into the state or as an UpdateCurrencyOp, depending on the protocol
 * version. In the other direction, state events make the currencies read their records again
 * through Refresh. The records are shared dictionaries, so a change made through WalletIn reaches
 * the state itself.
 */
#include "GameServices/currency/StateWallet.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "GameServices/StateVersion.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/log/Logger.h"
#include "GameServices/state/StateManager.h"

namespace gs::currency {

// Returns the state's wallet, which is added if there is none.
static Dictionary WalletIn(const Dictionary &state) {
    // Anything under "wallet" that is not a dictionary is replaced too, so callers can use the
    // result without a check.
    if (!DictionaryAt(state, "wallet"))
        state.Set("wallet", Dictionary());
    return DictionaryAt(state, "wallet");
}

StateCurrency::StateCurrency(const environment::Environment &env, state::StateManager &stateManager, std::string type,
                             const Dictionary &initialData)
    : AbstractCurrency(std::move(type)), env(env), stateManager(stateManager),
      version(gs::data::Data::Get<int32_t>(env.StartupInfo(), "version")) {
    const auto refresh = [this](const state::StateEventArgs &) { Refresh(); };
    stateManager.OnChange.Add({this, refresh});
    stateManager.OnRecovered.Add({this, refresh});
    FromObject(initialData);
}

void StateCurrency::Save() {
    // Version 2 edits the state in place and then announces it with Update. Version 1 leaves the
    // edit to UpdateCurrencyOp::Execute, which reads the same "type" and "data" keys that are
    // passed here.
    switch (StateVersion(version)) {
    case StateVersion::v2:
        WalletIn(stateManager.UserState()).Set(type, ToObject());
        return stateManager.Update();
    case StateVersion::v1:
        return stateManager.SyncOp("UpdateCurrencyOp", {{"type", type}, {"data", ToObject()}});
    default:
        throw APIError("Unknown version: {0}", version);
    }
}

void StateCurrency::Refresh() {
    const Dictionary wallet = DictionaryAt(stateManager.UserState(), "wallet");
    // Has is asked first because a key whose value is no dictionary still counts as present: it
    // gives balances of 0, not those of a new player.
    if (wallet && wallet.Has(type))
        return FromObject(DictionaryAt(wallet, type));
    // The player of this state has never had this currency. He gets the balance of a new player, not that of the
    // previous one.
    const Dictionary first = DictionaryAt(DictionaryAt(DictionaryAt(env.StartupInfo(), "state0"), "wallet"), type);
    // FromObject keeps the record's "d" dictionary without copying it. Without the clone, whatever
    // the game puts into Data would end up in the startup info.
    FromObject(first ? gs::data::Data::Clone(first) : nullptr);
}

void StateWallet::AddMissingCurrencies(const Dictionary &state, const Dictionary &records) {
    const Dictionary wallet = WalletIn(state);
    for (const auto &[type, record] : records ? records : Dictionary()) {
        // An existing key is kept whatever its value, even if that is no dictionary.
        if (!wallet.Has(type))
            wallet.Set(type, record);
    }
}

void StateWallet::OnConstructed() {
    stateManager.OnChange.Add({this, [this](const state::StateEventArgs &) { Refresh(); }});
}

void StateWallet::Refresh() {
    const Dictionary table;
    for (const auto &[type, currency] : currencies) {
        currency->Refresh();
        table.Set(type, currency->ToObject());
    }
    // Raised after the loop, so that listeners find the new balances in all currencies.
    RaiseRefresh();
    LoggerFactory::GetLogger<StateWallet>().Info("StateWallet Refresh currencies: {0} state: {1}", table,
                                                 ValueAt(stateManager.UserState(), "wallet"));
}

std::unique_ptr<AbstractCurrency> StateWallet::CreateCurrency(const std::string &type, const Dictionary &initialData) {
    return std::make_unique<StateCurrency>(env, stateManager, type, initialData);
}

void StateWallet::Describe(TypeDescription<StateWallet> type) {
    type.Constructor<const environment::Environment &, state::StateManager &>();
}
DESCRIBED_TYPE(StateWallet, "gs.currency.StateWallet")

void UpdateCurrencyOp::Execute(const Dictionary &state, const Dictionary &params, state::SyncOpServices &) {
    const std::string type = Lenient<std::string>(params, "type").value_or("");
    // A blank type, such as one of spaces, changes nothing and doesn't even create the wallet.
    // Otherwise the type is used as the key untrimmed.
    if (!Trim(type).empty())
        WalletIn(state).Set(type, DictionaryAt(params, "data"));
}

void UpdateCurrencyOp::Describe(TypeDescription<UpdateCurrencyOp> type) { type.Interface<state::SyncOp>(); }
DESCRIBED_TYPE(UpdateCurrencyOp, "gs.currency.UpdateCurrencyOp")

}

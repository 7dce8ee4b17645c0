#include "GameServices/api/ConcreteAPI.h"

#include "Foundation/Describe.h"
#include "GameServices/GS.h"
#include "GameServices/backend/Backend.h"
#include "GameServices/configuration/Configuration.h"
#include "GameServices/configurationv2/ConfigurationV2.h"
#include "GameServices/connection/checker/ConnectionChecker.h"
#include "GameServices/currency/Wallet.h"
#include "GameServices/data/Data.h"
#include "GameServices/di/Injector.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/store/Store.h"

namespace gs::api {

// Raises the client's event whenever the service's event is raised. If the client's event has no arguments, those of
// the service's event are dropped.
template <typename Source, typename... Args>
void ConcreteAPI::Relay(Source &source, const Signal<Client, Args...> &event) {
    if constexpr (sizeof...(Args) == 0)
        source.Add({this, [&event](const auto &...) { Raise(event); }});
    else
        source.Add({this, [&event](Args... args) { Raise(event, args...); }});
}

ConcreteAPI::ConcreteAPI(state::StateManager &stateMgr, configuration::Configuration &config,
                         configurationv2::ConfigurationV2 &, store::Store &store,
                         connection::checker::ConnectionChecker &checker, di::Injector &injector,
                         system::SystemServices &sys, currency::Wallet &wallet, backend::Backend &backend)
    : injector(injector), stateMgr(stateMgr), config(config), sys(sys), store(store), deviceInfo(&sys.DeviceInfo()) {
    Relay(config.OnChange, OnConfigChange);
    Relay(config.OnLabelsChange, OnConfigLabelsChange);
    Relay(config.OnConfigFingerprintChange, OnConfigFingerprintChange);
    Relay(stateMgr.OnChange, OnStateChange);
    Relay(stateMgr.OnVersionChange, OnStateVersionChange);
    Relay(stateMgr.OnRecovered, OnStateRecovered);
    Relay(stateMgr.OnNotRecovered, OnStateNotRecovered);
    Relay(stateMgr.OnRecoverAttemptFailed, OnStateRecoverAttemptFailed);
    Relay(stateMgr.OnStateException, OnStateException);
    Relay(stateMgr.OnSocialConnect, OnSocialConnect);
    Relay(stateMgr.OnSocialDisconnect, OnSocialDisconnect);
    Relay(stateMgr.OnFullUpdateRequested, OnStateFullUpdateRequested);
    Relay(stateMgr.OnStateUpdateFailure, OnStateUpdateFailure);
    Relay(backend.OnClientIdChange, OnClientIdChange);
    Relay(wallet.OnRefresh, OnWalletRefresh);
    Relay(store.OnStorageLow, OnStorageLow);
    Relay(store.OnStorageAvailable, OnStorageAvailable);
    Relay(checker.OnConnectionStatusChange, OnConnectionStatusChange);
    stateMgr.OnChangeInternal.Add({this, [this](const state::StateEventArgs &) { OnStateChangeInternal.Raise(); }});
    stateMgr.OnSRCVInternal.Add({this, [this](const state::StateEventArgs &) { OnSRCVInternal.Raise(); }});
    OnStateChangeInternal.Add(Delegate(this, &ConcreteAPI::FinishReset));
    stateMgr.OnStateUpdateFailure.Add({this, [this](const auto &) { GiveUpReset(); }});
    stateMgr.OnStateException.Add({this, [this](const auto &) { GiveUpReset(); }});
}

void ConcreteAPI::DestructiveResetGame(Callback callback) {
    if (!HasConnectivity())
        return callback(false);
    // Throws if the protocol has no updates, so this comes before the state is emptied.
    Update();
    if (resetCallbacks.empty())
        treeBeforeReset = data::Data::Clone(State());
    resetCallbacks.push_back(std::move(callback));
    State().Clear();
    // The backend must take the empty tree, even if another device has changed the state.
    stateMgr.InsistOnTree();
    Update();
}

// Ends the reset, if one is in progress. By now the backend has the emptied state, since it has answered and no further
// update is due.
void ConcreteAPI::FinishReset() {
    if (resetCallbacks.empty())
        return;
    store.Clear();
    GS::Reset();
    for (const Callback &callback : std::exchange(resetCallbacks, {}))
        callback(true);
}

// The backend has failed. If a reset is in progress, restores the state from before it.
void ConcreteAPI::GiveUpReset() {
    if (resetCallbacks.empty())
        return;
    const Dictionary tree = State();
    tree.Clear();
    data::Data::AddAll(tree, std::exchange(treeBeforeReset, nullptr));
    stateMgr.InsistOnTree(false);
    Update();
    stateMgr.AnnounceChange();
    for (const Callback &callback : std::exchange(resetCallbacks, {}))
        callback(false);
}

void ConcreteAPI::Describe(TypeDescription<ConcreteAPI> type) {
    type.Constructor<state::StateManager &, configuration::Configuration &, configurationv2::ConfigurationV2 &,
                     store::Store &, connection::checker::ConnectionChecker &, di::Injector &, system::SystemServices &,
                     currency::Wallet &, backend::Backend &>();
}
DESCRIBED_TYPE(ConcreteAPI, "gs.api.ConcreteAPI")

}

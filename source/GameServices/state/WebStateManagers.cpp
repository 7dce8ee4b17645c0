/*
 * Connects the two web state managers to the bootstrap, which brings them the player's state. Each
 * offers its current tree in BootstrapRequest and takes over the backend's in OnBootstrap.
 * WebStateManager needs a social id from the startup info before that, and afterwards adds the
 * agent id from the answer to its requests.
 */
#include "GameServices/state/WebStateManagers.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/connection/Connection.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/Environment.h"

namespace gs::state {

using data::Data;

void WebStateManager::OnConstructed() {
    AbstractStateManager::OnConstructed();
    localState.SetSocialId(Lenient<std::string>(environment.StartupInfo(), "socialId"));
    // Without an id the client can't go on, because BootstrapRequest sends it as the player's
    // identity.
    if (!SocialId())
        throw APIError("wrong social id");
    // No separate recovery request is needed, as the bootstrap answer contains the state.
    stateRecoveryCheckCompleted = true;
}

Dictionary WebStateManager::BootstrapRequest() {
    return {{"V", SM_VERSION}, {"s", ToValue(SocialId())}, {"0", localState.State()}};
}

void WebStateManager::OnBootstrap(const Dictionary &answer) {
    agentId = Lenient<std::string>(answer, "a");
    localState.SetStateVersion(Lenient<std::string>(answer, "v"));
    localState.SetState(DictionaryAt(answer, "u"));
    // The base needs a copy of its own: the game changes the local tree in place, and a shared
    // tree would change the base along with it.
    baseState.SetState(Data::Clone(localState.State()));
}

Dictionary WebStateManager::CreateReqParams() {
    const Dictionary params;
    // Before a bootstrap answer with an agent id, requests go without "a".
    if (agentId)
        params.Set("a", *agentId);
    AddUpdateTo(params);
    return params;
}

void WebStateManager::NotifyChange(StateEventArgs args) {
    args.IsSocialConnected = true;
    AbstractStateManager::NotifyChange(std::move(args));
}

void WebStateManager::Describe(TypeDescription<WebStateManager> type) {
    type.Constructor<connection::Connection &, system::SystemServices &, const environment::Environment &,
                     persist::Persistence &>();
}
DESCRIBED_TYPE(WebStateManager, "gs.state.WebStateManager")

void WebLegacyStateManager::OnBootstrap(const Dictionary &answer) {
    // An answer without "v" counts as version 0.
    InternalInit(Data::Opt<int32_t>(answer, "v", 0), Data::Get<Dictionary>(answer, "d"));
}

void WebLegacyStateManager::Describe(TypeDescription<WebLegacyStateManager> type) {
    // The order is that of the constructor inherited from DefaultStateManager, and differs from
    // WebStateManager's.
    type.Constructor<const environment::Environment &, system::SystemServices &, persist::Persistence &,
                     connection::Connection &>();
}
DESCRIBED_TYPE(WebLegacyStateManager, "gs.state.WebLegacyStateManager")

}

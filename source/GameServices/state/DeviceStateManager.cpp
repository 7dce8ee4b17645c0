/*
 * Fills in the steps that the base class leaves open in the exchange with the backend: how a new
 * tree starts, when an update goes out after recovery, what a request contains, and how own
 * changes survive another device's tree. These steps work on the localState, baseState,
 * serverUpdateState and flags of the base class. Migrate stands apart, as it posts directly
 * through the network and leaves the state alone.
 */
#include "GameServices/state/DeviceStateManager.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/connection/Connection.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/net/Network.h"
#include "GameServices/state/StateMerger.h"
#include "Hostside/Web/ServerRoot.h"

namespace gs::state {

using data::Data;
using data::JSON;

// Values under "http" take precedence over the defaults. The game id follows the url directly, so
// a configured url must end with a slash.
static std::string MigrationUrlOf(const Dictionary &descriptor) {
    const Dictionary given = DictionaryAt(descriptor, "http"), http = given ? given : Dictionary();
    if (!http.Has("url"))
        http.Set("url", ServerRoot::Fill("{server}/gs/"));
    if (!http.Has("gameId"))
        http.Set("gameId", ValueAt(descriptor, "gameId"));
    return Format("{0}{1}/migration/social", Data::Get<std::string>(http, "url"),
                  Data::Get<std::string>(http, "gameId"));
}

static MigrationResult MigrationResultOf(const net::NetworkResponse &response) {
    using Code = MigrationResult::Code;
    // Checked first, as a timeout leaves no body to read.
    if (response.Result == net::NetworkResult::Timeout)
        return {true, std::nullopt, Code::Timeout};
    try {
        const Dictionary body = response.GetJSONBody().AsDictionary();
        if (Data::Opt<bool>(body, "s", false)) {
            // An accepted request can still end as NotMigrated, if "migrationResult" is false or
            // missing.
            const auto result = Data::Get<Dictionary>(body, "r");
            return {false, Lenient<std::string>(result, "m"),
                    Data::Opt<bool>(result, "migrationResult", false) ? Code::Migrated : Code::NotMigrated};
        }
        const auto error = Data::Get<Dictionary>(body, "e");
        return {!Data::Opt<bool>(error, "s", false), Lenient<std::string>(error, "m"), Code::RequestFailed};
    } catch (const Error &error) {
        return {true, error.what(), Code::NotMigrated};
    }
}

DeviceStateManager::DeviceStateManager(connection::Connection &conn, system::SystemServices &sys,
                                       const environment::Environment &env, persist::Persistence &pers,
                                       net::Network &network, const StateMerger &merger)
    : AbstractStateManager(conn, sys, env, pers), network(network), merger(merger),
      baseMigrationUrl(MigrationUrlOf(env.StartupInfo())) {}

void DeviceStateManager::OnConstructed() {
    AbstractStateManager::OnConstructed();
    // Without this, a failed request would wait for its retry delay even though the connection is
    // back.
    network.OnConnectionStatusChange.Add({this, [this](const net::Network::ConnectionStatusEventArgs &args) {
                                              if (args.ConnectionAvailable)
                                                  OnConnected();
                                          }});
}

void DeviceStateManager::InitState() {
    AbstractStateManager::InitState();
    // The backend may still have an older tree that this device has lost. Makes the client ask for it before it sends
    // the new one.
    localState.SetStateVersion(std::nullopt);
    stateRecoveryCheckCompleted = false;
    serverUpdateState.BeginAnew();
    // Comes last, so that the stored entry has the missing version and the open check, and a
    // restart asks the backend too.
    PersistenceFlush(false);
}

void DeviceStateManager::ScheduleStateUpdateIfNecessary() {
    const bool isPending = !serverUpdateState.StateDataSending().IsNull();
    // The exchange must stand first. Behind another operand that is true it would be skipped, and
    // the flag would remain set for a later call.
    const bool isDue = std::exchange(updateDuringStateRecovery, false) || isUpdateOwed || isPending;
    // Asks the backend at once, as the player may have gone on with another device.
    if (SocialId())
        SendNow();
    else if (isDue)
        Update();
}

// Changes the social id's mark as well as testing it, so call it only when the update is then
// really sent again.
bool DeviceStateManager::ShouldResendStateUpdate() {
    if (!SocialId() || !localState.Sid().IsDirty())
        return false;
    localState.CleanSocialId();
    return true;
}

void DeviceStateManager::KeepOwnChanges(const Dictionary &own, const Dictionary &former) {
    // The tree in localState is already the other device's. The merger writes into it, as no
    // result is assigned.
    merger.LayOver(localState.State(), own, former);
}

Dictionary DeviceStateManager::CreateReqParams() {
    const Dictionary params;
    AddUpdateTo(params);
    // A version without an update is a valid request, and so is an update without a version, as
    // from a device with a new tree. Only a request with neither is an error.
    if (params.Has("v") || !ValueAt(params, "u").IsNull())
        return params;
    logger.Error("User state error, version and update is null. state={0}... baseState={1}... sendFullUpdate={2}",
                 GetUserStateForLogging(JSON::Stringify(localState.State())),
                 GetUserStateForLogging(JSON::Stringify(baseState.State())), serverUpdateState.SendFullUpdate());
    throw InconsistentStateException();
}

std::string DeviceStateManager::GetUserStateForLogging(std::string_view userState, size_t minRemoveIndex) {
    // A shorter text is returned whole. The limit counts bytes, so it can split a UTF-8 character.
    return std::string(userState.substr(0, minRemoveIndex));
}

void DeviceStateManager::PostponeUpdate() {
    const Value update = serverUpdateState.StateDataSending();
    serverUpdateState.SetStateDataSending(nullptr);
    // A dictionary is a whole tree and a list is a delta, so the next update will be of the same
    // kind as the one withdrawn.
    serverUpdateState.SetSendFullUpdate(update.IsDictionary());
    // An empty delta owes nothing, but doesn't cancel an update that was owed before.
    isUpdateOwed |= !update.IsList() || !update.AsList().IsEmpty();
}

void DeviceStateManager::SetStateToBaseState() {
    // The answer to a request in progress would refer to the tree that is dropped here.
    if (processing)
        throw APIError("state can't be reset to base during a server request");
    timer.Cancel();
    // Without the clone, later changes to the local tree would also change the base, and no
    // difference would be left to send.
    localState.SetState(Data::Clone(baseState.State()));
    serverUpdateState.SetStateDataSending(nullptr);
}

void DeviceStateManager::Migrate(const std::string &socialIdFrom, const std::string &newPlayerIdTo,
                                 MigrationCallback callback, int32_t timeout) {
    const Dictionary body{{"socialIdFrom", socialIdFrom}, {"playerIdTo", newPlayerIdTo}};
    net::NetworkRequest request;
    request.Method = net::NetworkRequestMethod::Post;
    request.Url = baseMigrationUrl;
    // The text is a temporary that ends with this statement, so the request needs its own copy of
    // the bytes.
    request.Body = ByteView(JSON::Stringify(body)).Copy();
    // Zero is passed on as given; only a negative value selects the default.
    request.Timeout = timeout < 0 ? DEFAULT_MIGRATION_TIMEOUT : timeout;
    request.Callback = {this,
                        [callback](const net::NetworkResponse &response) { callback(MigrationResultOf(response)); }};
    network.Load(std::move(request));
}

void DeviceStateManager::Describe(TypeDescription<DeviceStateManager> type) {
    type.Constructor<connection::Connection &, system::SystemServices &, const environment::Environment &,
                     persist::Persistence &, net::Network &, const StateMerger &>();
}
DESCRIBED_TYPE(DeviceStateManager, "gs.state.DeviceStateManager")

}

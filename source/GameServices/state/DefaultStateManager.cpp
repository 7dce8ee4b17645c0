/*
 * Runs named operations on a copy of the player's tree, counts them as versions, and brings the
 * backend up to date with a delta from the tree it last acknowledged. SyncOp and AsyncOp schedule
 * a request; the timer then calls RecoverState or UpdateServer, whose answers arrive in
 * OnRecoveryAnswer and OnServerCallback, and both of these schedule again if something is left to
 * send. The game may go on with SyncOp while an answer is awaited, so an answer acknowledges just
 * the operations counted when its request was made. Between calls, currentVersion - baseVersion
 * must equal syncOpCount.
 */
#include "GameServices/state/DefaultStateManager.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/connection/Connection.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/util/SocialUtils.h"

namespace gs::state {

using data::Data;
using data::JSON;

namespace {

class OpServices : public SyncOpServices {};

// In milliseconds. Also applies when nextAllowedRetry has passed, as the difference to the clock
// is negative then.
constexpr int64_t leastRequestDelay = 5;

}

DefaultStateManager::DefaultStateManager(const environment::Environment &env, system::SystemServices &sys,
                                         persist::Persistence &persistence, connection::Connection &conn)
    : env(env), sys(sys), persistence(persistence), conn(conn), opFactory("syncOp", env), pendingExecution(sys),
      exponentialBackOff(sys) {}

// --- Saving ---

void DefaultStateManager::OnConstructed() {
    opFactory.AddFactory("UpdateCurrencyOp", {{"class", "gs.currency.UpdateCurrencyOp"}});
    opFactory.AddFactory("UpdateQuestsOp", {{"class", "gs.quest.UpdateQuestsOp"}});
    // Shortens later delays only. A wait already noted in nextAllowedRetry still holds.
    sys.OnForeground.Add({this, [this] { exponentialBackOff.Reset(); }});
    handle = persistence.Register(*this);
    // The state is still null if no entry was recovered, or if the entry had no "s". The handle
    // must be set by now, because InitState stores the new tree through it.
    if (!state)
        InitState();
}

// Clones "state0", since a delta from the backend is applied to `state` in place and would
// otherwise change the startup info too. The versions are left alone: on a first start both are 0,
// which matches the operation count of 0.
void DefaultStateManager::InitState() {
    const Dictionary state0 = DictionaryAt(env.StartupInfo(), "state0");
    state = Dictionary{{"u", state0 ? Data::Clone(state0) : Dictionary()}};
    syncOpCount = 0;
    Flush();
}

// Making both versions equal gives up any unsent operations, so baseState has to be null. Doesn't
// store the new tree itself.
void DefaultStateManager::InternalInit(int32_t version, const Dictionary &wrapper) {
    currentVersion = baseVersion = version;
    state = wrapper;
    baseState = nullptr;
    syncOpCount = 0;
    Raise(OnChange, {IsSocialConnected()});
    Raise(OnVersionChange, {IsSocialConnected()});
}

void DefaultStateManager::Recover(const std::string &, uint32_t storedVersion, const Dictionary &blob) {
    // Without "s" the state stays null, and the other fields keep their initial values.
    // OnConstructed then makes a new tree.
    state = DictionaryAt(blob, "s");
    if (!state)
        return;
    if (!DictionaryAt(state, "u"))
        state.Set("u", Dictionary());
    // Entries of version 0 can hold a list of the operations instead of their number, so a list of
    // three counts as 3.
    const Value journal = ValueAt(blob, "oj");
    syncOpCount = storedVersion == 0 && journal.IsList() ? int32_t(journal.AsList().Count())
                                                         : Lenient<int32_t>(blob, "oc").value_or(0);
    baseVersion = Lenient<int32_t>(blob, "bv").value_or(0);
    baseState = DictionaryAt(blob, "bs");
    currentVersion = Lenient<int32_t>(blob, "v").value_or(0);
    stateRecoveryCheckCompleted = Lenient<bool>(blob, "srcv").value_or(false);

    // Gives up the unsent operations if their number doesn't match the versions. The state stays as it is.
    if (currentVersion <= baseVersion || currentVersion - baseVersion != syncOpCount) {
        // With "v" 7, "bv" 5 and "oc" 3, the difference is 2 and not 3, so the base becomes 7 and
        // the count 0. With "oc" 2, everything is kept. Equal versions also come here, which
        // ensures that they have no baseState.
        baseVersion = currentVersion;
        baseState = nullptr;
        syncOpCount = 0;
    }
}

// The request in progress isn't stored. After a restart its operations are still part of "oc" and
// are sent again, but a waiting AsyncOp and its callback are gone.
Dictionary DefaultStateManager::Persist(const std::string &) {
    return {{"bv", baseVersion}, {"bs", baseState},   {"v", currentVersion},
            {"s", state},        {"oc", syncOpCount}, {"srcv", stateRecoveryCheckCompleted}};
}

void DefaultStateManager::Flush() {
    if (IsAlive())
        handle->Persist();
}

// --- Calls by the game ---

void DefaultStateManager::ValidateReentrancy() const {
    // A nested SyncOp would replace `state`, and the outer one would then overwrite that with its
    // own, older copy.
    if (executingSyncOp)
        throw APIError("GS API is not reentrant");
}

// Versions 7 and 5 need a count of 2. A null baseState is allowed with them: UpdateServer then
// sends the whole tree instead of a delta.
void DefaultStateManager::VerifyIntegrity() const {
    const int32_t versionDifference = currentVersion - baseVersion;
    if (versionDifference < 0)
        throw InvalidOperationError("versionDifference < 0");
    if (versionDifference == 0 && baseState)
        throw InvalidOperationError("versionDifference == 0 && baseState != null");
    if (versionDifference != syncOpCount)
        throw InvalidOperationError("versionDifference != syncOpCount");
}

// Returns the tree itself, not a clone. SyncOp puts a new tree in its place, so one fetched before
// an operation doesn't show the changes.
Dictionary DefaultStateManager::State() const {
    ValidateReentrancy();
    return state;
}

Dictionary DefaultStateManager::UserState() const { return DictionaryAt(State(), "u"); }
Dictionary DefaultStateManager::Social() const { return DictionaryAt(State(), "social"); }
bool DefaultStateManager::IsSocialConnected() const { return Lenient<bool>(Social(), "connected").value_or(false); }
OptionalText DefaultStateManager::SocialNetwork() const { return Lenient<std::string>(Social(), "network"); }
OptionalText DefaultStateManager::SocialNetworkId() const { return Lenient<std::string>(Social(), "networkId"); }

// The network's cleaned name and the id follow each other without a separator. If the id is
// missing, the name stands alone.
OptionalText DefaultStateManager::SocialId() const {
    if (!IsSocialConnected() || !SocialNetwork())
        return std::nullopt;
    return util::SocialUtils::CleanNetwork(SocialNetwork()).value_or("") + SocialNetworkId().value_or("");
}

void DefaultStateManager::ForceSetLocalStateSocialId(const OptionalText &) {
    throw NotImplementedError("ForceSetLocalStateSocialId");
}

void DefaultStateManager::Migrate(const std::string &, const std::string &, MigrationCallback, int32_t) {
    throw NotImplementedError("Migrate");
}

void DefaultStateManager::SyncOp(std::string_view name, const Dictionary &data) {
    ValidateReentrancy();
    VerifyIntegrity();
    // The operation gets copies, so that an error halfway leaves the state untouched, and the
    // caller's data can't be changed by it.
    const Dictionary working = Data::Clone(state), params = data ? Data::Clone(data) : Dictionary();
    // Must come before the flag is set: an error thrown here isn't caught, and the flag would stay
    // set and block all later calls.
    const std::shared_ptr<state::SyncOp> op = opFactory.Instantiate(name);
    executingSyncOp = true;
    try {
        OpServices services;
        op->Execute(DictionaryAt(working, "u"), params, services);
        executingSyncOp = false;
    } catch (...) {
        executingSyncOp = false;
        logger.Error("Executing syncOp {0}: p={1}", name, params, std::current_exception());
        throw;
    }

    // Only the first operation after an acknowledgement sets the base. From version 5, two
    // operations lead to 7 while baseState remains tree 5, so one delta covers both. This relies
    // on `state` being replaced, not modified.
    if (currentVersion == baseVersion)
        baseState = state;
    state = working;
    ++syncOpCount;
    ++currentVersion;
    Raise(OnVersionChange, {IsSocialConnected()});
    Flush();
    ScheduleServerRequestIfNecessary();
}

void DefaultStateManager::AsyncOp(std::string_view name, const Dictionary &data, Delegate<void(bool)> callback) {
    ValidateReentrancy();
    VerifyIntegrity();
    if (pendingAsyncOp)
        throw APIError("AsyncOp({0}) called while waiting for previous AsyncOp({1})", name,
                       pendingAsyncOp["an"].AsText());
    // Stays set until a request containing it is answered, so a second AsyncOp before that is an
    // error.
    pendingAsyncOp = Dictionary{{"an", name}};
    if (data)
        pendingAsyncOp.Set("ap", Data::Clone(data));
    pendingAsyncOpCallback = std::move(callback);
    ScheduleServerRequestIfNecessary();
}

// --- The backend ---

bool DefaultStateManager::ScheduleServerRequestIfNecessary() {
    // A device whose base version is 0 sends no update until its recovery check has been answered.
    // While an answer is awaited nothing is scheduled, but its handler calls this again, so
    // changes made meanwhile still go out.
    const bool mustRecover = baseVersion <= 0 && !stateRecoveryCheckCompleted;
    if (waitingForServerResponse || !(mustRecover || currentVersion != baseVersion || pendingAsyncOp))
        return false;
    // If the next retry is allowed at 12000 and the clock shows 10000, this waits 2000
    // milliseconds.
    pendingExecution.Start(
        std::max(nextAllowedRetry - sys.EpochMilliseconds(), leastRequestDelay),
        Delegate(this, mustRecover ? &DefaultStateManager::RecoverState : &DefaultStateManager::UpdateServer));
    return true;
}

void DefaultStateManager::RecoverState() {
    waitingForServerResponse = true;
    conn.Post("srcv", Dictionary(), Delegate(this, &DefaultStateManager::OnRecoveryAnswer));
}

void DefaultStateManager::OnRecoveryAnswer(const Dictionary &envelope) {
    waitingForServerResponse = false;
    // A stored tree is only offered to the listeners of OnRecovered, not taken over here. After a
    // failure the check stays open, and is repeated once the delay has passed.
    if (ValidateServerResponse(envelope, false)) {
        if (const Dictionary stored = DictionaryAt(DictionaryAt(envelope, "params"), "u"); stored && !stored.IsEmpty())
            Raise(OnRecovered, {IsSocialConnected(), stored});
        stateRecoveryCheckCompleted = true;
        Flush();
    }
    ScheduleServerRequestIfNecessary();
    Raise(OnSRCVInternal, {});
}

void DefaultStateManager::UpdateServer() {
    waitingForServerResponse = true;
    const Dictionary params{{"v", baseVersion}};
    // At base version 0 the request includes the tree to which the delta belongs. After two
    // operations, "s" is the tree before the first, "sd" the changes since then and "sn" 2. If the
    // whole tree is sent, it replaces this "s".
    if (baseVersion == 0)
        params.Set("s", baseState ? baseState : state);
    if (syncOpCount > 0) {
        // Notes what this request covers, since syncOpCount may grow before the answer comes.
        serverSyncOpCount = syncOpCount;
        serverSyncOpState = state;
        if (sendFullState || !baseState)
            params.Set("s", state);
        else
            params.Set("sd", Data::GetDelta(baseState, state));
        params.Set("sn", syncOpCount);
        sendFullState = false;
    }
    // An AsyncOp called after this isn't in the request. sentAsyncOp is then null, so the answer
    // neither clears nor reports that operation.
    sentAsyncOp = pendingAsyncOp;
    if (sentAsyncOp)
        Data::AddAll(params, sentAsyncOp);
    conn.Post("stu", Data::Clone(params), Delegate(this, &DefaultStateManager::OnServerCallback));
}

void DefaultStateManager::OnServerCallback(const Dictionary &envelope) {
    waitingForServerResponse = false;
    bool success = false;
    try {
        success = ProcessServerResponse(envelope);
    } catch (...) {
        logger.Error("Exception while handling response {0}: {1}", envelope, ToString(), std::current_exception());
    }
    // The slot is freed before the callback runs, so that the callback can start another AsyncOp.
    // A failed operation is reported with false and not repeated, whereas unacknowledged SyncOps
    // remain counted and are sent again.
    const Dictionary answered = std::exchange(sentAsyncOp, nullptr);
    if (answered)
        pendingAsyncOp = nullptr;
    const bool isScheduled = ScheduleServerRequestIfNecessary();
    if (answered)
        NotifyAsyncOpCallback(answered, success);
    if (!isScheduled)
        Raise(OnChangeInternal, {});
}

bool DefaultStateManager::ValidateServerResponse(const Dictionary &envelope, bool isRefused) {
    const bool success = Lenient<bool>(envelope, "success").value_or(false);
    if (success && !isRefused)
        exponentialBackOff.Reset();
    else
        nextAllowedRetry = sys.EpochMilliseconds() + exponentialBackOff.NextBackOff();
    return success;
}

bool DefaultStateManager::ProcessServerResponse(const Dictionary &envelope) {
    VerifyIntegrity();
    const Dictionary answer = DictionaryAt(envelope, "params");
    // "success" in the envelope tells whether an answer came, this "s" whether the backend
    // accepted the request. A missing "s" counts as a refusal.
    const bool isRefused = !Lenient<bool>(answer, "s").value_or(false);
    if (!ValidateServerResponse(envelope, isRefused))
        return false;
    if (isRefused) {
        logger.Error("Server error p={0}, this={1}", envelope, ToString());
        return false;
    }
    Acknowledge();

    const List delta = sentAsyncOp ? ValueAt(answer, "ad").AsList() : nullptr;
    if (delta) {
        // Tries the delta on a copy first, so that one that does not fit changes nothing.
        Data::ApplyDelta(state, Data::Clone(delta));
        Data::ApplyDeltaInPlace(state, delta);
        // Both versions rise, so their difference still matches syncOpCount: 5 and 6 with one
        // unsent operation become 6 and 7. An empty delta counts as well.
        ++baseVersion;
        ++currentVersion;
    }
    if (Lenient<std::string>(answer, "cmd") == "get") {
        NotifyFullUpdateRequested();
        sendFullState = true;
    }
    Flush();
    if (delta && !delta.IsEmpty())
        Raise(OnChange, {IsSocialConnected(), nullptr, Data::GetKeysFromDeltas(delta)});
    if (delta)
        Raise(OnVersionChange, {IsSocialConnected()});
    return bool(delta);
}

void DefaultStateManager::Acknowledge() {
    const Dictionary sent = std::exchange(serverSyncOpState, nullptr);
    const int32_t count = std::exchange(serverSyncOpCount, 0);
    if (count == 0)
        return;
    // If two of three operations were sent from base 5, the count falls to 1 and the base rises to
    // 7. The tree as sent becomes baseState, so the next delta holds only the third operation.
    syncOpCount -= count;
    baseVersion += count;
    baseState = baseVersion == currentVersion ? nullptr : sent;
}

void DefaultStateManager::NotifyAsyncOpCallback(const Dictionary &op, bool success) {
    const std::string_view name = op["an"].AsText();
    // Taken out before the call, so that an AsyncOp started by the callback can store its own.
    const Delegate<void(bool)> callback = std::exchange(pendingAsyncOpCallback, nullptr);
    try {
        if (success && name == "_sc")
            Raise(OnSocialConnect);
        if (success && name == "_sd")
            Raise(OnSocialDisconnect);
        callback(success);
    } catch (...) {
        logger.Error("AsyncOp callback exception: op={0}", name, std::current_exception());
    }
}

std::string DefaultStateManager::ToString() const {
    return Format("[DefaultStateManager: current=({0},{1}), base=({2},{3}), server=({4},{5}), pendingSyncOps={6}, "
                  "pendingAsyncOp={7}, pendingExecution={8}, waitingForResponse={9}, executingSyncOp={10}",
                  currentVersion, JSON::Stringify(state), baseVersion, JSON::Stringify(baseState),
                  baseVersion + serverSyncOpCount, JSON::Stringify(serverSyncOpState), syncOpCount,
                  JSON::Stringify(pendingAsyncOp), pendingExecution.IsPending(), waitingForServerResponse,
                  executingSyncOp);
}

void DefaultStateManager::Describe(TypeDescription<DefaultStateManager> type) {
    type.Constructor<const environment::Environment &, system::SystemServices &, persist::Persistence &,
                     connection::Connection &>();
}
DESCRIBED_TYPE(DefaultStateManager, "gs.state.DefaultStateManager")

}

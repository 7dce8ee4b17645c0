/*
 * Synchronises the player's state tree with the backend. The game changes the local tree in place
 * and calls Update(); after a delay the difference from the base tree, or the whole tree, is
 * frozen as the pending update and sent. The answer moves the base tree forward, may change both
 * trees and the version, and may lead to another request. One flag, processing, covers both a
 * running update request and the pause after a failed one, and calls that come meanwhile are
 * remembered in isUpdateOwed. A device whose state has no version first asks for a stored state.
 */
#include "GameServices/state/AbstractStateManager.h"

#include "Foundation/Lenient.h"
#include "GameServices/connection/Connection.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/util/SocialUtils.h"

namespace gs::state {

using data::Data;

// Whether the backend has dealt with the request.
static bool IsHandled(const Dictionary &envelope) {
    // A null envelope counts as not handled, which SendRequest() uses to discard an answer. An
    // envelope without "params" can still be a success.
    const Dictionary answer = DictionaryAt(envelope, "params");
    return Lenient<bool>(envelope, "success").value_or(false) && (!answer || (answer.Has("s") && !answer.Has("e")));
}

// Returns the social id at the end of a state's version.
static OptionalText SocialIdIn(const std::string &version) {
    // For example, "7:fb42" gives "fb42", while a version without a colon gives no id at all.
    const size_t colon = version.rfind(':');
    return colon == std::string::npos ? std::nullopt : OptionalText(version.substr(colon + 1));
}

// Whether the backend had received the last update before, and only its answer was lost.
static bool HasArrived(const Dictionary &answer) { return Lenient<bool>(answer, "t").value_or(false); }

// With "s" as "fb2" and "v" as "7:fb1" this is a swap. If either id is missing it is not, so a
// first connection doesn't count.
static bool IsSocialIdSwap(const Dictionary &params) {
    const OptionalText socialId = Lenient<std::string>(params, "s"), version = Lenient<std::string>(params, "v");
    const OptionalText present = version ? SocialIdIn(*version) : std::nullopt;
    return socialId && present && present != socialId;
}

// The options are read once from the startup info, so later changes to it have no effect here.
AbstractStateManager::AbstractStateManager(connection::Connection &conn, system::SystemServices &sys,
                                           const environment::Environment &env, persist::Persistence &pers)
    : environment(env), timer(sys), conn(conn), sys(sys), pers(pers),
      saveOnBackgroundOnly(Data::Opt<bool>(env.StartupInfo(), "sm.saveOnBackgroundOnly", false)),
      commitOnFlush(Data::Opt<bool>(env.StartupInfo(), "sm.commitOnFlush", false)),
      allowSendFullUpdate(Data::Opt<bool>(env.StartupInfo(), "sm.allowSendFullUpdate", true)),
      updateDelay(Data::Opt<int32_t>(env.StartupInfo(), "sm.update", UPDATE_DELAY)), serverErrorRetryTimer(sys),
      exponentialBackOff(sys) {}

// --- Saving ---

void AbstractStateManager::OnConstructed() {
    // Coming to the foreground asks the backend again, while going to the background saves and
    // sends at once.
    sys.OnForeground.Add(Delegate(this, &AbstractStateManager::AskAnew));
    sys.OnBackground.Add(Delegate(this, &AbstractStateManager::OnBackground));
    // Saves what the game has changed in the tree, as it may not have called Update yet.
    sys.OnQuit.Add({this, [this] {
                        localState.MarkDirty();
                        PersistenceFlush(true);
                    }});

    // The three records are registered before this object, because Recover() looks at the local
    // state to decide whether an older entry may still be used.
    localState.Register(pers, LocalState::KEY);
    baseState.Register(pers, BaseState::KEY);
    serverUpdateState.Register(pers, ServerUpdateState::KEY);
    handle = pers.Register(*this);

    // ReturnTo() may not find a tree of that version, which is why the same test is repeated
    // below.
    if (localState.StateVersion() && !baseState.IsTreeOf(*localState.StateVersion()))
        baseState.ReturnTo(*localState.StateVersion());
    // No delta can be made if the base tree is lost, or if a backup or a failed write has left it at another version.
    // The whole tree must be sent then.
    if (localState.StateVersion() && !baseState.IsTreeOf(*localState.StateVersion()))
        serverUpdateState.BeginAnew();
    if (!baseState.State()) {
        baseState.SetState(Dictionary());
        baseState.SetStateVersion("");
    }
    // If an update is still pending, another one must follow, as the tree may have changed since.
    isUpdateOwed = !serverUpdateState.StateDataSending().IsNull();
    // Must follow the setting of the base tree above, since InitState() reads it.
    if (!localState.State())
        InitState();
    // Writes the converted data in the present format at once, even if saving is otherwise left to
    // the background.
    if (isConverted)
        PersistenceFlush(true);
}

void AbstractStateManager::InitState() {
    const Dictionary state0 = DictionaryAt(environment.StartupInfo(), "state0");
    // Begins with the tree that the backend has acknowledged last or, if there is none, with state0.
    const Dictionary first = baseState.State().IsEmpty() ? state0 : baseState.State();
    // The copy keeps the two trees apart. If they shared branches, the game's changes would reach
    // the base tree too and the delta would miss them.
    localState.SetState(first ? Data::Clone(first) : Dictionary());
}

void AbstractStateManager::Recover(const std::string &key, uint32_t storedVersion, const Dictionary &blob) {
    migrating = Lenient<bool>(blob, "mig").value_or(false);
    // In these versions the trees have records of their own, so only the recovery flag is read
    // here. An entry of version 2 always counts as checked.
    if (storedVersion == 2 || storedVersion == 3) {
        stateRecoveryCheckCompleted = storedVersion == 2 || Lenient<bool>(blob, "srcv").value_or(false);
        return;
    }
    isConverted = true;
    // Ignores this entry of an older format if there are records of the present format, which are younger.
    if (localState.State())
        return;
    if (storedVersion == 0)
        RecoverVersion0(blob);
    else if (storedVersion == 1)
        RecoverVersion1(key, blob);
}

void AbstractStateManager::RecoverVersion0(const Dictionary &blob) {
    logger.Error("Recover data from persistent using recover0 (using this method may cause inconsistencies)");
    const Dictionary tree = DictionaryAt(DictionaryAt(blob, "s"), "u");
    const OptionalText networkId = Lenient<std::string>(DictionaryAt(blob, "social"), "networkId");
    localState.SetState(tree ? tree : Dictionary());
    // A network id of "42" becomes the social id "fb42"; without one the state has no social id.
    localState.SetSocialId(networkId ? OptionalText("fb" + *networkId) : std::nullopt);
    // The old format gives no version that a delta could refer to, so the whole tree is sent.
    localState.SetStateVersion(std::nullopt);
    baseState.SetState(DictionaryAt(DictionaryAt(blob, "bs"), "u"));
    serverUpdateState.SetSendFullUpdate(true);
    migrating = true;
}

// Reads version 1, in which one entry had the fields of all three records.
void AbstractStateManager::RecoverVersion1(const std::string &key, const Dictionary &blob) {
    // Each record picks its own fields from the shared entry. Marking it dirty is what makes the
    // flush in OnConstructed() write it.
    for (StateRecord *record : std::initializer_list<StateRecord *>{&localState, &baseState, &serverUpdateState}) {
        record->Recover(key, 0, blob);
        record->MarkDirty();
    }
}

Dictionary AbstractStateManager::Persist(const std::string &) {
    // A state that has a version needs no recovery, so the next start can skip the check even if
    // it was never made.
    return {{"srcv", stateRecoveryCheckCompleted || localState.StateVersion().has_value()}};
}

void AbstractStateManager::PersistenceFlush(bool force) {
    // With saveOnBackgroundOnly, unforced calls write nothing and the records stay dirty until a
    // forced one.
    if (!IsAlive() || (saveOnBackgroundOnly && !force))
        return;
    // The base tree goes before the local state. If saving stops in between, the base can be ahead
    // of the local version, and OnConstructed() then tries to take it back with ReturnTo().
    baseState.FlushIfDirty();
    serverUpdateState.FlushIfDirty();
    localState.FlushIfDirty();
    handle->Persist();
    if (commitOnFlush)
        pers.Commit();
}

// --- Calls by the game ---

Dictionary AbstractStateManager::UserState() const {
    if (!localState.State())
        throw APIError("state object has not been create yet");
    return localState.State();
}

// The game changes the tree from UserState() directly, which nothing here notices, so without
// MarkDirty() the flush could skip the change.
void AbstractStateManager::Update() {
    localState.MarkDirty();
    InternalUpdate();
}

void AbstractStateManager::InsistOnTree(bool insists) {
    localState.SetChosen(insists);
    // A pending update was made before this choice, so its answer must not end the choice in
    // KeepsTree().
    serverUpdateState.SetChosen(false);
}

// Ends the pause after a failed request, as no other request can be sent during it.
void AbstractStateManager::EndWaitAfterFailure() {
    exponentialBackOff.Reset();
    // Without a pending retry timer, processing means that a request is really under way, and it
    // must stay set.
    if (processing && serverErrorRetryTimer.IsPending()) {
        serverErrorRetryTimer.Cancel();
        processing = false;
    }
}

void AbstractStateManager::SendNow() {
    EndWaitAfterFailure();
    localState.MarkDirty();
    // If a request is already running, ScheduleRequest() ignores the call; this flag makes
    // ProcessResponse() send another one.
    isUpdateOwed = true;
    ScheduleRequest(-1);
}

void AbstractStateManager::SetSocialId(const OptionalText &socialId) {
    if (socialId == SocialId())
        return;
    // The device has dropped its id, but the backend still reports a connection, so a new id has
    // to wait for the disconnect. In this branch socialId has a value, since it differs from the
    // missing one.
    if (baseState.ServerIsSocialConnected() && !SocialId())
        throw APIError("Cannot change social id without a successful disconnect from server new={0}", *socialId);
    // A missing id is valid here and means a disconnect.
    if (socialId && !util::SocialUtils::IsValidSocialId(socialId))
        throw APIError("Invalid socialId {0}", *socialId);
    ForceSetLocalStateSocialId(socialId);
    PersistenceFlush(true);
    InternalUpdate();
}

void AbstractStateManager::ForceSetLocalStateSocialId(const OptionalText &socialId) {
    localState.SetSocialId(socialId);
    ForgetAnswers();
}

// RefuseOperation() must not return, as the functions with a result have no return statement after
// it.
OptionalText AbstractStateManager::SocialNetwork() const { RefuseOperation("get SocialNetwork()"); }
OptionalText AbstractStateManager::SocialNetworkId() const { RefuseOperation("get SocialNetworkId()"); }
void AbstractStateManager::SyncOp(std::string_view, const Dictionary &) { RefuseOperation("SyncOp()"); }
void AbstractStateManager::AsyncOp(std::string_view, const Dictionary &, Delegate<void(bool)>) {
    RefuseOperation("AsyncOp()");
}
void AbstractStateManager::Migrate(const std::string &, const std::string &, MigrationCallback, int32_t) {
    RefuseOperation("Migrate()");
}

void AbstractStateManager::OnBackground() {
    // Saves before sending, as the system may end the process in the background.
    PersistenceFlush(true);
    EndWaitAfterFailure();
    ScheduleRequest(-1);
}

void AbstractStateManager::AskAnew() {
    exponentialBackOff.Reset();
    if (!IsSocialConnected())
        return;
    ForgetAnswers();
    EndWaitAfterFailure();
    // If a request is in progress, another one must follow.
    isUpdateOwed |= processing;
    ScheduleRequest(-1);
}

void AbstractStateManager::ForgetAnswers() {
    isInformed = false;
    // If request 5 was the last one sent, only the answer to request 6 or a later one sets
    // isInformed again. An answer to 5 that is still on its way says nothing about the new
    // situation.
    firstToInform = serverUpdateState.RequestCounter() + 1;
}

// Cuts a pause after a failure short; without such a pause there is nothing to speed up.
void AbstractStateManager::OnConnected() {
    if (!serverErrorRetryTimer.IsPending())
        return;
    EndWaitAfterFailure();
    ScheduleServerRequestIfNecessary();
}

// --- Startup and state recovery ---

void AbstractStateManager::OnStartup() {
    // With 0 here, a delayed ScheduleRequest() finds the pending timer due earlier than itself and
    // leaves it alone, so the startup check below still runs.
    requestScheduledAt = 0;
    timer.Start(1, Delegate(this, &AbstractStateManager::ScheduleServerRequestIfNecessary));
}

void AbstractStateManager::ScheduleServerRequestIfNecessary() {
    if (processing || !IsAlive())
        return;
    ResetTimeouts();
    // The recovery check goes first, and an update is considered only if no check was sent.
    if (!ScheduleStateRecoveryIfNecessary())
        ScheduleStateUpdateIfNecessary();
}

bool AbstractStateManager::ScheduleStateRecoveryIfNecessary() {
    if (localState.StateVersion() || stateRecoveryCheckCompleted) {
        NotifyNotRecovered();
        return false;
    }
    conn.Post("srcv", Dictionary(), Delegate(this, &AbstractStateManager::OnRecoveryAnswer));
    return true;
}

void AbstractStateManager::NotifyNotRecovered() {
    // The exchange lets the event be raised once at most, however often the check is passed.
    if (!std::exchange(stateNotRecoveredCheckCompleted, true))
        Raise(OnNotRecovered, {IsSocialConnected()});
}

void AbstractStateManager::OnRecoveryAnswer(const Dictionary &envelope) {
    ResetTimeouts();
    processing = false;
    if (IsHandled(envelope)) {
        if (const Dictionary stored = DictionaryAt(DictionaryAt(envelope, "params"), "u"); stored && !stored.IsEmpty())
            NotifyRecovered({IsSocialConnected(), stored});
        else
            NotifyNotRecovered();
        // Set only after the listeners have run, so an Update() they make for a state without a
        // version is held back by ScheduleRequest() until the check is over.
        stateRecoveryCheckCompleted = true;
        PersistenceFlush(true);
        ScheduleServerRequestIfNecessary();
    } else {
        // The check stays incomplete, so the timer repeats it and updates of a state without a
        // version keep waiting.
        serverErrorRetryTimer.Start(NextRetryDelay(envelope),
                                    Delegate(this, &AbstractStateManager::ScheduleServerRequestIfNecessary));
        Raise(OnRecoverAttemptFailed, {IsSocialConnected()});
    }
    NotifySRCVInternal({baseState.ServerIsSocialConnected()});
}

// --- Sending ---

void AbstractStateManager::InternalUpdate() {
    isUpdateOwed = true;
    ScheduleRequest(updateDelay);
}

void AbstractStateManager::ScheduleRequest(int32_t delay) {
    if (!IsAlive())
        return;
    // Saves first, so that changes are kept even if one of the tests below prevents a request.
    PersistenceFlush(false);
    if (!stateRecoveryCheckCompleted && !localState.StateVersion()) {
        updateDuringStateRecovery = true;
        return logger.Debug("ScheduleRequest({0}): update will be reschedule after SRCV request", delay);
    }
    if (processing)
        return logger.Debug("ScheduleRequest({0}): already processing, ignoring", delay);
    // A negative delay sends within this call, without a timer, and also marks the post as
    // immediate.
    if (delay < 0) {
        logger.Debug("ScheduleRequest({0}): running immediately", delay);
        postImmediately = true;
        timer.Cancel();
        return OnRequestTimer();
    }
    const int64_t now = sys.EpochMilliseconds();
    // Keeps the earlier of two due times. At 1000 with a request due at 1500, a delay of 600
    // changes nothing, while a delay of 300 brings the request forward to 1300.
    if (timer.IsPending() && now + delay >= requestScheduledAt)
        return logger.Debug("ScheduleRequest({0}): already scheduled (due in {1}ms)", delay, requestScheduledAt - now);
    logger.Debug("ScheduleRequest({0}): scheduling", delay);
    requestScheduledAt = now + delay;
    timer.Start(delay, Delegate(this, &AbstractStateManager::OnRequestTimer));
}

void AbstractStateManager::ResetTimeouts() {
    timer.Cancel();
    serverErrorRetryTimer.Cancel();
}

void AbstractStateManager::OnRequestTimer() {
    processing = true;
    try {
        EvaluateStateDataSending();
        SendRequest();
    } catch (const InconsistentStateException &) {
        // Must be cleared before InternalUpdate(), or ScheduleRequest() would ignore the new
        // attempt. That attempt waits for updateDelay, so a repeated failure doesn't recurse.
        processing = false;
        serverUpdateState.BeginAnew();
        ResetTimeouts();
        InternalUpdate();
    } catch (...) {
        // Nothing was sent, so no answer would ever end the wait.
        processing = false;
        throw;
    }
}

void AbstractStateManager::EvaluateStateDataSending() {
    const bool sendFullUpdate = serverUpdateState.SendFullUpdate();
    // An update without an acknowledgement is sent again unchanged, as the backend may already
    // have it. Changes made since then stay owed.
    if (!serverUpdateState.StateDataSending().IsNull())
        return serverUpdateState.SetSendFullUpdate(false);

    if (!sendFullUpdate && !localState.StateVersion())
        logger.Error("EvaluateStateDataSending - Inconsistent state was detected, state will be restored");
    const bool isDelta = !sendFullUpdate && localState.StateVersion();
    // The copy freezes what is sent while the game goes on changing its tree. A delta is a list
    // and a whole tree is a dictionary, which is how AcknowledgeUpdate() tells them apart.
    serverUpdateState.SetStateDataSending(
        Data::Clone(isDelta ? Value(Data::GetDelta(baseState.State(), localState.State())) : localState.State()));
    serverUpdateState.SetSendFullUpdate(false);
    serverUpdateState.SetChosen(localState.IsChosen());
    // Cleared only once the copy is taken; a later Update() sets it again and so leads to a
    // further request.
    isUpdateOwed = false;
    PersistenceFlush(false);
}

void AbstractStateManager::AddUpdateTo(const Dictionary &params) const {
    if (SocialId())
        params.Set("s", *SocialId());
    if (localState.StateVersion())
        params.Set("v", *localState.StateVersion());
    // An empty delta is left out, so the request then carries just the ids and asks whether the
    // backend has something new.
    if (const Value &update = serverUpdateState.StateDataSending(); !update.IsList() || !update.AsList().IsEmpty())
        params.Set("u", update);
}

void AbstractStateManager::SendRequest() {
    const Dictionary params = CreateReqParams();
    if (migrating)
        params.Set("m", 1);
    // The number ties an answer to its request: once request 7 has been made, an answer to 6 no
    // longer matches the counter and is dropped.
    const int32_t counter = serverUpdateState.RequestCounter() + 1;
    serverUpdateState.SetRequestCounter(counter);
    localState.CleanSocialId();
    const auto onAnswer = [this, counter, isSwap = IsSocialIdSwap(params), socialId = SocialId()](Dictionary envelope) {
        // The social id has changed again since, so this answer doesn't count.
        if (isSwap && socialId != SocialId())
            envelope = nullptr;
        if (counter == serverUpdateState.RequestCounter())
            OnUpdateAnswer(envelope, isSwap);
    };
    // The exchange clears the flag, so only this one request is posted as immediate.
    conn.Post(GetProtocolName(), params, {this, onAnswer}, REQ_TIMEOUT, std::exchange(postImmediately, false));
}

// --- Backend answers ---

void AbstractStateManager::OnUpdateAnswer(const Dictionary &envelope, bool isSocialIdSwap) {
    ResetTimeouts();
    const Dictionary answer = DictionaryAt(envelope, "params");
    // The backend has answered with an error. No retry timer is started here, and the pending
    // update is kept for the next request.
    if (answer && answer.Has("e")) {
        processing = false;
        return NotifyStateException(
            {Lenient<int32_t>(answer, "e").value_or(0), Lenient<std::string>(answer, "m").value_or("")});
    }
    if (!IsHandled(envelope)) {
        const auto retry = [this] {
            processing = false;
            ScheduleRequest(updateDelay);
        };
        // Processing stays true during this pause, so other requests are ignored until the timer
        // fires or EndWaitAfterFailure() runs. A back-off of 2000 ms and an updateDelay of 500
        // make 2500 ms in all.
        serverErrorRetryTimer.Start(NextRetryDelay(envelope), {this, retry});
        return NotifyStateUpdateFailure({++consecutiveFailedCalls});
    }
    consecutiveFailedCalls = 0;
    exponentialBackOff.Reset();
    isInformed = serverUpdateState.RequestCounter() >= firstToInform;
    ProcessResponse(answer, isSocialIdSwap);
    if (ShouldResendStateUpdate()) {
        logger.Debug("Resending update");
        InternalUpdate();
    }
}

// Takes the next step of the back-off with each call, so it must be called once per failure.
int32_t AbstractStateManager::NextRetryDelay(const Dictionary &envelope) {
    const int32_t delay = exponentialBackOff.NextBackOff();
    logger.Debug("Error, retry in {0}ms: (1)", delay, Lenient<std::string>(envelope, "error").value_or("undefined"));
    return delay;
}

void AbstractStateManager::ProcessResponse(const Dictionary &answer, bool isSocialIdSwap) {
    processing = false;
    // Reading the version without a test relies on IsOvertaken() being true only if the local
    // state has one.
    const bool isOvertaken = IsOvertaken(answer),
               isFormerKnown = isOvertaken && baseState.IsTreeOf(*localState.StateVersion());
    // An update that has not arrived must not count as acknowledged: its changes are still only on this device.
    if (isFormerKnown && !HasArrived(answer))
        serverUpdateState.SetStateDataSending(nullptr);
    else
        AcknowledgeUpdate();
    // Taken before ApplyUpdate(), which puts new trees in place of both when the answer holds a
    // whole tree. These two still refer to the old ones for KeepOwnChanges().
    const Dictionary own = localState.State(), former = baseState.State();
    if (isFormerKnown)
        baseState.KeepFormer();
    // A refused tree becomes a null update, which changes nothing. Its version is still taken
    // below, so the whole tree sent next refers to the backend's latest version. KeepsTree() must
    // run before that, as it compares with the version known so far.
    const Value update = KeepsTree(answer) ? Value() : ValueAt(answer, "u");
    const bool isChanged = ApplyUpdate(update);
    if (isChanged && isOvertaken)
        KeepOwnChanges(own, isFormerKnown ? former : nullptr);
    const std::vector<std::string> keys = isChanged ? Data::GetKeys(update) : std::vector<std::string>();

    const bool hasVersion = answer && answer.Has("v");
    const bool isNewVersion = hasVersion && TakeVersion(answer);
    // An answer without a version leaves no common ground for a delta, so the whole tree follows
    // if the options allow it.
    if (!hasVersion && allowSendFullUpdate)
        serverUpdateState.SetSendFullUpdate(true);
    // A new version leads to one more request that names it. The chain ends when an answer repeats
    // the known version, no update is owed and no whole tree is wanted.
    const bool isScheduled = isNewVersion || isUpdateOwed || serverUpdateState.SendFullUpdate();
    if (isScheduled)
        InternalUpdate();

    const bool isFlagChanged = TakeSocialFlag(answer, isSocialIdSwap && hasVersion);
    // Saves before the change events below, so their listeners find the trees, the version and the
    // social flag already updated.
    PersistenceFlush(false);
    if (isChanged || isFlagChanged)
        NotifyChange({baseState.ServerIsSocialConnected(), nullptr, keys});
    if (isNewVersion)
        NotifyVersionChange({baseState.ServerIsSocialConnected()});
    if (!isScheduled)
        NotifyChangeInternal({baseState.ServerIsSocialConnected()});
    if (!hasVersion)
        NotifyFullUpdateRequested({baseState.ServerIsSocialConnected()});
}

bool AbstractStateManager::IsOvertaken(const Dictionary &answer) const {
    const OptionalText version = Lenient<std::string>(answer, "v"), &known = localState.StateVersion();
    // With version "7:fb1" known, a whole tree at "9:fb1" has overtaken this device. One at
    // "9:fb2" belongs to another social id and counts only if the last update had arrived.
    return ValueAt(answer, "u").IsDictionary() && version && known &&
           (SocialIdIn(*version) == SocialIdIn(*known) || HasArrived(answer));
}

bool AbstractStateManager::KeepsTree(const Dictionary &answer) {
    const OptionalText version = Lenient<std::string>(answer, "v");
    if (!localState.IsChosen() || !version)
        return false;
    // The player has chosen to keep this device's state, so a newer one from the backend is refused. But a version that
    // is sent again is accepted, or both sides would refuse each other's state for ever.
    const std::string known = localState.StateVersion().value_or("");
    // With "7:fb1" known, a whole tree at "8:fb1" is refused and this device's tree is sent. If
    // "8:fb1" then comes again with a tree, it equals the known version, so it is accepted and the
    // choice ends.
    const bool isWhole = ValueAt(answer, "u").IsDictionary(),
               isNewer = isWhole && *version != known && SocialIdIn(*version) == SocialIdIn(known);
    if (isNewer)
        serverUpdateState.SetSendFullUpdate(true);
    else if (isWhole || serverUpdateState.IsChosen())
        localState.SetChosen(false);
    return isNewer;
}

void AbstractStateManager::AcknowledgeUpdate() {
    const Value sent = serverUpdateState.StateDataSending();
    serverUpdateState.SetStateDataSending(nullptr);
    if (!sent.IsNull())
        baseState.ForgetFormer();
    // A whole tree that was sent becomes the base, while a delta is applied to the base it was
    // made from.
    if (sent.IsDictionary()) {
        baseState.SetState(sent.AsDictionary());
    } else if (sent.IsList() && !sent.AsList().IsEmpty() && Fits(sent, baseState.State())) {
        baseState.SetState(Data::ApplyDeltaInPlace(baseState.State(), sent.AsList()));
    }
}

bool AbstractStateManager::ApplyUpdate(const Value &update) {
    if (update.IsDictionary()) {
        // Ignores an empty tree, which is never a player's state.
        if (update.AsDictionary().IsEmpty())
            return false;
        // The local tree gets a copy and the base keeps the original, so the game's later changes
        // show up as a difference.
        localState.SetState(Data::Clone(update.AsDictionary()));
        baseState.SetState(update.AsDictionary());
        return true;
    }
    if (update.IsNull() || (update.IsList() && update.AsList().IsEmpty()))
        return false;
    // Tests both trees before changing either, so a delta that fits only one of them can't leave
    // them apart.
    if (!Fits(update, localState.State()) || !Fits(update, baseState.State()))
        return false;
    // Changes the trees in place, since the game holds branches of its tree.
    localState.SetState(Data::ApplyDeltaInPlace(localState.State(), Data::Clone(update.AsList())));
    // Each tree gets its own copy of the delta; otherwise they would share the inserted branches.
    baseState.SetState(Data::ApplyDeltaInPlace(baseState.State(), Data::Clone(update.AsList())));
    return true;
}

bool AbstractStateManager::Fits(const Value &delta, const Dictionary &tree) {
    try {
        // A trial run whose result is dropped. It comes before the change in place, which could
        // otherwise stop halfway.
        Data::ApplyDelta(tree, Data::Clone(delta.AsList()));
        return true;
    } catch (const Error &) {
        logger.Warn("A delta does not fit the state, which is sent whole", std::current_exception());
        serverUpdateState.SetSendFullUpdate(true);
        return false;
    }
}

bool AbstractStateManager::TakeVersion(const Dictionary &answer) {
    const OptionalText version = Lenient<std::string>(answer, "v");
    // Tells the caller that nothing is new, which lets the chain of requests end.
    if (version == localState.StateVersion())
        return false;
    if (!version)
        logger.Error("ProcessResponse - Version retrieved from server was null. Request response params: {0}", answer);
    // If "v" can't be read as text, the local state loses its version and the next update is made
    // from the whole tree.
    localState.SetStateVersion(version);
    baseState.SetStateVersion(version.value_or(""));
    // A state with a version needs no recovery, so there is no need to ask the backend for a stored state.
    stateRecoveryCheckCompleted = true;
    return true;
}

bool AbstractStateManager::TakeSocialFlag(const Dictionary &answer, bool isSocialIdSwap) {
    // A missing "sc" counts as not connected.
    const bool isConnected = Lenient<bool>(answer, "sc").value_or(false);
    const bool isChanged = !isSocialIdSwap && isConnected != baseState.ServerIsSocialConnected();
    // A swap from "fb1" to "fb2" can leave the flag true throughout, so both events are raised for
    // it, the disconnect first. The result is false then, as it reports only a change of the flag
    // outside a swap.
    if (isSocialIdSwap || (isChanged && !isConnected))
        NotifySocialDisconnect();
    if (isSocialIdSwap || (isChanged && isConnected))
        NotifySocialConnect();
    baseState.SetServerIsSocialConnected(isConnected);
    return isChanged;
}

}

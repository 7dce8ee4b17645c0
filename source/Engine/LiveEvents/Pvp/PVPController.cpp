/*
 * Keeps the player's competitions in step with the backend and carries each final reward from
 * calculation to acknowledgement. A check fetches the events, then a group per event; a group that
 * arrives for an expired event starts the claim. Calls to the event manager return data at once,
 * which is used provisionally until the answer reaches a callback. The maps hold the latest
 * records, while the sets of event ids record which requests and claims are under way and which
 * events are finished. A claim must enter its set before the calculate and acknowledge steps,
 * since both do nothing without it. Results leave as events on the bus.
 */
#include "Engine/LiveEvents/Pvp/PVPController.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/ChosenServiceInstaller.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Social/SocialConnectTracker.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "GameServices/di/DefaultInjector.h"
#include "GameServices/display/DisplayManager.h"
#include "GameServices/pvp/PVPEventManager.h"
#include "GameServices/state/StateManager.h"

namespace Norvex {

// The default argument is evaluated where Warn is called, so the log names the caller's line and
// not this one.
static void Warn(const std::string &message, CallSite site = std::source_location::current()) {
    Services::GetLogger<PVPController>().Warn({message, site});
}

// Builds a new map and leaves the given one unchanged, so a caller can replace its map in a single
// assignment. An id that isn't in the map gives an equal copy.
template <typename T>
static ConfigMap<T> Without(const ConfigMap<T> &map, const std::string &id) {
    ConfigMap<T> rest;
    for (const auto &[key, entry] : map)
        if (key != id)
            rest[key] = entry;
    return rest;
}

// A response without a readable id gives an empty string instead of an error.
static std::string EventIdIn(const Dictionary &response) {
    return Lenient<std::string>(response, "eventId").value_or("");
}
// The response handlers ask this before they build a record, so an answer without a group is
// logged and dropped early.
static bool HasGroup(const Dictionary &response) { return bool(DictionaryAt(response, "group")); }

// Creates the class that the configuration names, which may be a subclass of Response, and fills
// it from the response. Exceptions pass through to the caller; CachedGroup and TakeProvisional
// catch them.
template <typename Response>
std::shared_ptr<Response> PVPController::Read(const Type &type, const Dictionary &response) {
    const std::shared_ptr<Response> record = type.Create<Response>();
    record->FromObject(response);
    return record;
}

// --- Granted rewards ---

bool GrantedFinalRewards::Has(std::string_view eventId) {
    const Dictionary granted = DictionaryAt(Services::Client()->State(), STATE_KEY);
    // Before the first grant there is no entry under the key, and the answer is false.
    return granted && granted.Has(eventId);
}

void GrantedFinalRewards::Add(std::string_view eventId) {
    const Dictionary state = Services::Client()->State();
    if (!DictionaryAt(state, STATE_KEY))
        state.Set(STATE_KEY, Dictionary());
    // Looks the entry up again, so that the write goes to the dictionary that the state holds,
    // also when it was created just above.
    DictionaryAt(state, STATE_KEY).Set(eventId, true);
    Services::Client()->Update();
}

// With grants for a and b and a list of b and c, only a is forgotten; c isn't added.
void GrantedFinalRewards::KeepOnly(const IPVPController::EventMap &listed) {
    const Dictionary granted = DictionaryAt(Services::Client()->State(), STATE_KEY);
    // The ids are collected first, because removing entries while looping over the same dictionary
    // could break the loop.
    std::vector<std::string> gone;
    if (granted)
        for (const auto &[eventId, isGranted] : granted)
            if (!listed.contains(eventId))
                gone.emplace_back(eventId);
    for (const std::string &eventId : gone)
        granted.Remove(eventId);
    // Without a removal the state hasn't changed, so no update is made.
    if (!gone.empty())
        Services::Client()->Update();
}

// --- The controller ---

PVPController::PVPController(const PVPControllerConfig &config)
    : enabled(config.Enabled), config(config), pvpEventManager(Services::Client()->Pvp()) {
    // A duplicate validator must not keep the controller from being built. The validators
    // registered before the duplicate stay in use.
    try {
        RegisterValidators(config.CheckGroupValidators);
    } catch (...) {
        CaughtExceptionLogger::Error<PVPController>();
    }
    // Puts off the setup until the constructor has returned, since it hands out pointers to this
    // object.
    Services::Async()->OnNextFrame(Delegate(this, &PVPController::Initialized));
    Services::Client()->DisplayManager().OnDisplayChanged.Add(Delegate(this, &PVPController::ForceCheck));
}

// Files each validator under the name of its event type, the key by which IsValidFor looks it up
// with the event's ClassName. A validator without an event type is skipped and judges nothing.
void PVPController::RegisterValidators(const std::vector<Ref<AbstractPVPCheckGroupValidator>> &validators) {
    for (const Ref<AbstractPVPCheckGroupValidator> &validator : validators) {
        const Type *const type = Require(validator, "validator").EventType();
        // emplace keeps the first entry when the name is taken, and the exception then ends the
        // loop.
        if (type && !checkGroupValidators.emplace(type->Name(), validator).second)
            throw ArgumentError("Two validators judge the events of " + type->FullName());
    }
}

void PVPController::Initialized() {
    Services::Blockade()->WhenNotBlocked(
        BlockadeType::AppInitialized,
        {this, [this] {
             // Announces the controller before its own handlers are added, so listeners have both
             // pointers before an app event can start a check through them.
             PVPControllerInitialized initialized;
             initialized.PvpEventManager = &pvpEventManager;
             initialized.PvpController = this;
             Services::Event()->Dispatch(initialized);
             EventService &bus = *Services::Event();
             bus.AddEventHandler<ApplicationPauseEvent>(this, &PVPController::OnApplicationPause);
             bus.AddEventHandler<SocialConnectCompleteEvent>(this, &PVPController::OnSocialConnected);
             bus.AddEventHandler<PVPControllerGetGroup>(this, &PVPController::OnPVPControllerGetGroup);
             // Must be set before the login handler is added. Otherwise the first change from an
             // already known player would look like a first login, and the old data would stay.
             player = Services::Client()->SocialId();
             Services::Client()->OnSocialConnect.Add(Delegate(this, &PVPController::OnSocialIdConfirmed));
         }});
}

void PVPController::OnApplicationPause(ApplicationPauseEvent &event) {
    // The event reports both directions, and only the return to the app matters. Check is used
    // rather than ForceCheck, so quick switches between apps stay within the refresh time.
    if (!event.paused)
        Check();
}

void PVPController::OnSocialConnected(SocialConnectCompleteEvent &event) {
    // A login may change what the backend answers, so the refresh time is ignored here.
    if (event.Success)
        ForceCheck();
}

void PVPController::OnSocialIdConfirmed() {
    // Stores the new id and yields the old one. Going from no id to A, or from A to A, ends below;
    // going from A to B resets the data.
    const gs::OptionalText last = std::exchange(player, Services::Client()->SocialId());
    // At the first login, the data so far belongs to the player who logs in, so it stays.
    if (!last || last == player)
        return;
    // Set before the removals are announced, so that a handler which asks for a check can't start
    // one for the wrong player.
    isChangingPlayer = true;
    // An empty list makes every known event count as removed, and each removal is announced. The
    // groups are cleared only afterwards, so handlers can still read them.
    CheckRemoveEvents({});
    groups = {};
    intermediateRewards = {};
    finalRewards = {};
    // An id left in these sets would make later checks skip that event's group or claim for the
    // new player.
    getGroupCallInProgress.clear();
    claimFinalRewardRequestsInProgress.clear();
    ackedRewardsForFinishedEvents.clear();
    ignoreEvents.clear();
    Services::Async()->StartRoutine(CheckForNewPlayer());
}

// Sends the new player's state to the backend before the check. Until then, the backend answers for the previous
// player.
Routine PVPController::CheckForNewPlayer() {
    co_await NextFrame();
    auto &state = gs::GS::GetInjector()->GetService<gs::state::StateManager>();
    state.SendNow();
    co_await WaitWhile([&state] { return state.IsSending(); });
    // Check returns at once while this flag is set, so it has to be cleared before ForceCheck.
    isChangingPlayer = false;
    ForceCheck();
}

IPVPEvent *PVPController::GetEvent(std::string_view eventId) const {
    // Disabling hides the events but doesn't delete them, so they are visible again once the
    // controller is enabled. The pointer belongs to the map's shared record.
    const auto *event = enabled ? events.Find(eventId) : nullptr;
    return event ? event->get() : nullptr;
}

IPVPGroup *PVPController::GetGroup(std::string_view eventId) const {
    // Follows the same rule as GetEvent: null for an unknown id and while disabled.
    const auto *group = enabled ? groups.Find(eventId) : nullptr;
    return group ? group->get() : nullptr;
}

bool PVPController::MayBeClaimed(std::string_view eventId) const {
    const IPVPEvent *event = GetEvent(eventId);
    // A reward that has come is granted at once, and nothing is left to claim. In standardized events, the player still
    // has to claim it.
    const bool hasCome = event && !event->IsStandardized() && finalRewards.Find(eventId);
    // The acknowledged set covers rewards that the backend knows about, and the granted record
    // covers the time between the grant and the acknowledgement. A disabled controller gives
    // false, since GetEvent then returns null.
    return event && !hasCome && !isNoneListed && !ignoreEvents.contains(eventId) && !AckedFinalRewards(eventId) &&
           !GrantedFinalRewards::Has(eventId);
}

// --- Checking for competitions ---

void PVPController::ForceCheck() {
    // Clears the time limits for the groups as well as for the events. Groups that are already
    // being requested are still skipped in CheckGroups.
    checkGroupTimestamp.clear();
    lastCheck.reset();
    Check();
}

// Returns false for a time in the future, so that checks go on after the clock was put back.
static bool IsRecent(int64_t time, int64_t now, int32_t milliseconds) {
    // With a limit of 60000 and a time of 100000, 159999 is recent, while 160000 and 90000 are
    // not. A limit of 0 makes no time recent.
    return now >= time && now - time < milliseconds;
}

void PVPController::Check() {
    const int64_t now = DateTimeUtil::GetUnixTimeInMilliseconds();
    if (!enabled || isChangingPlayer || (lastCheck && IsRecent(*lastCheck, now, config.RefreshTimeMillis)))
        return;
    // Set before the request, so that a handler calling Check during the immediate answer is
    // stopped by the refresh time. A failed request counts too, and the next try waits as long
    // unless it is forced.
    lastCheck = now;
    try {
        // The returned dictionary is processed right away and gives the game events before the
        // backend responds. The backend's own answer comes later through OnGetEventsAnswer.
        OnGetEventsSuccess(pvpEventManager.getEvents(Delegate(this, &PVPController::OnGetEventsAnswer),
                                                     Delegate(this, &PVPController::OnGetEventsFail)));
    } catch (...) {
        CaughtExceptionLogger::Error<PVPController>();
    }
}

// Forgets the granted rewards of events that the backend no longer lists. This must wait for its answer: the list kept
// on this device may lack an event whose reward was granted on another device.
void PVPController::OnGetEventsAnswer(const Dictionary &answer) {
    // Has to come first, because KeepOnly below compares the grants with the events that this call
    // stores.
    OnGetEventsSuccess(answer);
    const Dictionary listed = DictionaryAt(answer, "events");
    // OnGetEventsSuccess leaves the events as they are when the list is empty, so this flag is
    // what tells MayBeClaimed about it. The granted rewards are kept in that case.
    isNoneListed = !listed || listed.IsEmpty();
    if (!isNoneListed)
        GrantedFinalRewards::KeepOnly(events);
}

void PVPController::OnGetEventsFail(const gs::APIError &error) {
    // The known events and groups stay in use after a failure.
    Warn(Format("PVP.getEvents failed {0}", error.what()));
    Services::Event()->Dispatch(PVPControllerCheckFailed(&error));
}

void PVPController::OnGetEventsSuccess(const Dictionary &response) {
    // An empty list removes no events and reports no completed check.
    if (const Dictionary listed = DictionaryAt(response, "events"); !listed || listed.IsEmpty()) {
        Services::GetLogger<PVPController>().Info("PVP.OnGetEventsSuccess no available events");
        return;
    }
    const auto answer = Read<IPVPEventResponse>(*config.PvpEventResponseType, response);
    // Removals come before additions, and both before the steps that go through the stored events,
    // so expiry and groups are judged on the new list. The completion below means that the group
    // requests were sent, not that they were answered.
    CheckRemoveEvents(answer->Events());
    CheckAddEvents(answer->Events());
    CheckForExpiredEvents();
    CheckGroups();
    Services::Event()->Dispatch<PVPControllerCheckComplete>();
}

// These functions loop over copies, since handlers of their events may start another check.

void PVPController::CheckRemoveEvents(const EventMap &listed) {
    for (const auto &[id, event] : EventMap(events)) {
        if (listed.contains(id))
            continue;
        // The event leaves the map before the announcement, so GetEvent already returns null in
        // handlers. The loop's copy keeps the record alive until they are done.
        events = Without(events, id);
        Services::Event()->Dispatch(PVPEventRemoved(id, event.get()));
    }
}

void PVPController::CheckAddEvents(const EventMap &listed) {
    for (const auto &[id, event] : listed) {
        // Replaces the record of a known event too and announces it again, so handlers of
        // PVPEventAdded must accept the same id repeatedly.
        events[id] = event;
        Services::Event()->Dispatch(PVPEventAdded(id, event.get()));
    }
}

// An event is reported as expired at each check for as long as it is held, not just once. The
// summary is sent even if none has expired.
void PVPController::CheckForExpiredEvents() {
    PVPCheckExpiredEventsComplete complete;
    for (const auto &[id, event] : EventMap(events)) {
        if (!event->IsExpired())
            continue;
        complete.hasExpiredEvents = true;
        Services::Event()->Dispatch(PVPEventExpired(id, event.get()));
    }
    Services::Event()->Dispatch(complete);
}

// --- Groups ---

bool PVPController::IsValidFor(const std::string &eventId, const IPVPEvent &event, bool hasGroup) const {
    // Events of a class without a validator are always accepted.
    const auto validator = checkGroupValidators.find(event.ClassName());
    return validator == checkGroupValidators.end() || validator->second->IsValid(eventId, &event, hasGroup);
}

std::shared_ptr<IPVPGroup> PVPController::CachedGroup(const std::string &eventId) {
    const Dictionary cached = pvpEventManager.getCachedInfo(eventId);
    try {
        return HasGroup(cached) ? Read<IPVPGetGroupResponse>(*config.PvpGetGroupResponseType, cached)->Group()
                                : nullptr;
    } catch (...) {
        CaughtExceptionLogger::Error<PVPController>();
        return nullptr;
    }
}

// Treats data returned at once by getGroup or updateScore like a group answer, so it can store a
// group and even start a claim. OnGetGroupSuccess removes the id from the requests in progress; it
// is put back only if it was there before, since a score update alone must not mark a group as
// requested.
void PVPController::TakeProvisional(const Dictionary &response) {
    const std::string eventId = EventIdIn(response);
    const bool isAsked = getGroupCallInProgress.contains(eventId);
    try {
        OnGetGroupSuccess(response);
    } catch (...) {
        CaughtExceptionLogger::Error<PVPController>();
    }
    // The request stays in progress until the backend answers.
    if (isAsked)
        getGroupCallInProgress.insert(eventId);
}

bool PVPController::TakeCachedGroup(const std::string &eventId, bool &hasGroup) {
    const std::shared_ptr<IPVPGroup> group = CachedGroup(eventId);
    if (!group)
        return true;
    const FinalReward *reward = group->FinalRewards().Find(pvpEventManager.UserId().value_or(""));
    // Has to be read before StoreGroup, which may mark a granted reward as acknowledged in this
    // same group. With ackedAt 0, claimedAt 500 and a recorded grant, the stored group gets 500,
    // yet this stays false, so the group is still requested and the backend gets its
    // acknowledgement.
    const bool isAcked = reward && reward->ackedAt > 0;
    // A group that is already held may be newer than the one on the device, so it isn't replaced.
    if (!groups.contains(eventId))
        StoreGroup(eventId, group);
    if (isAcked)
        ackedRewardsForFinishedEvents.insert(eventId);
    hasGroup = true;
    return !isAcked;
}

void PVPController::CheckGroups() {
    const int64_t now = DateTimeUtil::GetUnixTimeInMilliseconds();
    bool hasAsked = false;
    for (const auto &[id, event] : EventMap(events)) {
        // Validators are found by class name, so an event without one can't be judged.
        if (event->ClassName().empty()) {
            Warn("PVPController.CheckGroups ClassName for PVP Event " + id + " is null or empty.");
            continue;
        }
        // Skips events that are over, and those whose group has been requested: a login may start this check again
        // before the answer comes.
        if (ignoreEvents.contains(id) || AckedFinalRewards(id) || getGroupCallInProgress.contains(id))
            continue;
        bool hasGroup = false;
        // The stored group is used even if the time limit below prevents a new request.
        // Standardized events skip this step, and their validator is told that there is no group.
        if (!event->IsStandardized() && !TakeCachedGroup(id, hasGroup))
            continue;
        const auto last = checkGroupTimestamp.find(id);
        if ((last != checkGroupTimestamp.end() && IsRecent(last->second, now, config.RefreshTimeMillis)) ||
            !IsValidFor(id, *event, hasGroup))
            continue;
        // Must precede the request: TakeProvisional checks this entry to decide whether to restore
        // it, and a check started by a handler would otherwise ask for the same group again.
        getGroupCallInProgress.insert(id);
        TakeProvisional(pvpEventManager.getGroup(
            id, Delegate(this, &PVPController::OnGetGroupSuccess),
            {this, [this, id = id](const gs::APIError &error) { OnGetGroupFail(id, error); }}));
        // Noted when asking, not when answered, so a failed request isn't repeated before the
        // refresh time has passed.
        checkGroupTimestamp[id] = now;
        hasAsked = true;
    }
    // One update for all events, since the client refuses to send many requests at a time.
    if (hasAsked)
        UpdateScore();
}

void PVPController::OnPVPControllerGetGroup(PVPControllerGetGroup &event) {
    // Copied, because the failure callback may run long after the event is gone.
    const std::string id = event.eventId;
    // insert reports false if the id was already there, so a second request isn't sent while one
    // is open. This path ignores the refresh time and the validators, and doesn't use the data
    // returned at once.
    if (id.empty() || !getGroupCallInProgress.insert(id).second)
        return;
    pvpEventManager.getGroup(id, Delegate(this, &PVPController::OnGetGroupSuccess),
                             {this, [this, id](const gs::APIError &error) { OnGetGroupFail(id, error); }});
}

void PVPController::OnGetGroupFail(const std::string &eventId, const gs::APIError &error) {
    getGroupCallInProgress.erase(eventId);
    Warn(Format("PVP.getGroup failed {0}", error.what()));
    // An event that is over is never going to have a new group, so CheckGroups skips it from now
    // on, until another player logs in. After other errors a later check asks again.
    if (dynamic_cast<const gs::pvp::EventOverError *>(&error))
        ignoreEvents.insert(eventId);
    Services::Event()->Dispatch(PVPControllerGetGroupFailed(&error, eventId));
}

void PVPController::OnGetGroupSuccess(const Dictionary &response) {
    const std::string eventId = EventIdIn(response);
    // Done before the answer is examined, so that an unusable answer doesn't block later requests.
    getGroupCallInProgress.erase(eventId);
    if (!HasGroup(response))
        return Warn("PVP.OnGetGroupSuccess while no group node");
    const auto *found = events.Find(eventId);
    if (!found)
        return Warn("PVP.OnGetGroupSuccess while no event instance active - eventId:" + eventId);
    // Holds its own reference, since handlers called during the claim may change the map and leave
    // the found pointer invalid.
    const std::shared_ptr<IPVPEvent> event = *found;
    const auto answer = Read<IPVPGetGroupResponse>(*config.PvpGetGroupResponseType, response);
    // Runs before StoreGroup, which may change ackedAt in the group; the claim has to go by the
    // answer's value.
    CheckClaimFinalReward(eventId, answer->AckedAt());
    StoreGroup(eventId, answer->Group());

    PVPControllerGetGroupComplete complete;
    complete.EventId = eventId;
    complete.PvpEvent = event.get();
    complete.PvpGroup = answer->Group().get();
    Services::Event()->Dispatch(complete);
}

// Stores the group. A final reward that was granted already is marked as acknowledged, so that it isn't claimed again.
void PVPController::StoreGroup(const std::string &eventId, const std::shared_ptr<IPVPGroup> &group) {
    FinalReward *reward = group->FinalRewards().Find(pvpEventManager.UserId().value_or(""));
    // The value must be above 0 to count as acknowledged. A claimedAt of 1700 is taken over as it
    // is, and a claimedAt of 0 becomes 1.
    if (reward && reward->ackedAt == 0 && GrantedFinalRewards::Has(eventId))
        reward->ackedAt = std::max<int64_t>(reward->claimedAt, 1);
    groups[eventId] = group;
}

// --- Scores ---

void PVPController::UpdateScore() {
    if (!enabled)
        return;
    for (const auto &[id, event] : EventMap(events)) {
        // A score is sent only once a group is stored for the event. The data returned at once is
        // handled as a group answer and the backend's reply as a score answer, so listeners may
        // hear of both.
        if (event->ClassName().empty())
            Warn("PVPController.UpdateScore ClassName for PVP Event " + id + " is null or empty.");
        else if (event->IsActive() && groups.contains(id) && !AckedFinalRewards(id) && IsValidFor(id, *event, false))
            TakeProvisional(pvpEventManager.updateScore(id, Delegate(this, &PVPController::OnUpdateScoreSuccess),
                                                        Delegate(this, &PVPController::OnUpdateScoreFail)));
    }
}

void PVPController::OnUpdateScoreFail(const gs::APIError &error) {
    // Nothing is sent again here; the next UpdateScore does that.
    Warn(Format("PVP.updateScore failed {0}", error.what()));
    Services::Event()->Dispatch(PVPControllerUpdateScoreFailed(&error));
}

void PVPController::OnUpdateScoreSuccess(const Dictionary &response) {
    if (!HasGroup(response))
        return Warn("PVP.OnUpdateScoreSuccess while no group node");
    const auto answer = Read<IPVPUpdateScoreResponse>(*config.PvpUpdateScoreResponseType, response);
    // Stored before the rewards are announced, so that their handlers find the new group.
    StoreGroup(answer->EventId(), answer->Group());
    CheckIntermediateRewards(answer->EventId(), answer->Rewards());
    PVPControllerUpdateScoreComplete complete;
    complete.PvpGroup = answer->Group().get();
    Services::Event()->Dispatch(complete);
}

void PVPController::CheckIntermediateRewards(const std::string &eventId,
                                             const std::vector<IntermediateReward> &rewards) {
    // An answer without rewards keeps the earlier ones, while one with rewards replaces them.
    if (rewards.empty())
        return;
    intermediateRewards[eventId] = rewards;
    PVPClaimedIntermediateReward claimed;
    claimed.EventId = eventId;
    claimed.Rewards = rewards;
    Services::Event()->Dispatch(claimed);
}

// --- The final reward ---

void PVPController::CheckClaimFinalReward(const std::string &eventId, int64_t ackedAt) {
    const auto *event = events.Find(eventId);
    if (!event) {
        Warn("PVP.CheckClaimFinalReward while no event instance active - eventId:" + eventId);
        ackedRewardsForFinishedEvents.erase(eventId);
        return;
    }
    // The id stays in the set until the acknowledgement or a failure, so group answers that arrive
    // in between don't start a second claim.
    if (claimFinalRewardRequestsInProgress.contains(eventId))
        return;
    if (ackedAt > 0)
        ackedRewardsForFinishedEvents.insert(eventId);
    if (!(*event)->IsExpired() || AckedFinalRewards(eventId))
        return;
    // Both steps below check this set, so the id has to be in it first.
    claimFinalRewardRequestsInProgress.insert(eventId);
    if (GrantedFinalRewards::Has(eventId))
        return AckFinalReward(eventId);
    Services::Event()->Dispatch<PVPClaimFinalReward>();
    ClaimFinalReward(eventId);
}

void PVPController::ClaimFinalReward(const std::string &eventId) {
    // A call from outside can repeat this step of a claim but can't begin one.
    if (enabled && claimFinalRewardRequestsInProgress.contains(eventId))
        pvpEventManager.calculateReward(eventId, Delegate(this, &PVPController::OnCalculateRewardSuccess),
                                        Delegate(this, &PVPController::OnCalculateRewardFail));
}

void PVPController::AckFinalReward(const std::string &eventId) {
    // If the claim was dropped in the meantime, nothing is sent. The next group answer for the
    // event then finds the recorded grant and comes back here.
    if (enabled && claimFinalRewardRequestsInProgress.contains(eventId))
        pvpEventManager.ackReward(
            eventId, Delegate(this, &PVPController::OnAckRewardSuccess),
            {this, [this, eventId](const gs::APIError &error) { OnAckRewardFail(eventId, error); }});
}

void PVPController::OnCalculateRewardSuccess(const Dictionary &response) {
    if (!HasGroup(response)) {
        Warn("PVP.OnCalculateRewardSuccess while no group node");
        // Drops every claim in progress, not just one. Later group answers start them again.
        return claimFinalRewardRequestsInProgress.clear();
    }
    const auto answer = Read<IPVPClaimRewardResponse>(*config.PvpClaimRewardResponseType, response);
    const std::string eventId = answer->EventId();
    const auto *found = events.Find(eventId);
    if (!found) {
        Warn("PVP.OnCalculateRewardSuccess while no event instance active - eventId:" + eventId);
        return claimFinalRewardRequestsInProgress.clear();
    }
    const bool isStandardized = (*found)->IsStandardized();
    StandardizedPvpFinalCalledClaimSuccessfully called;
    called.EventId = eventId;

    // Either the reward is acknowledged already, or the claim was dropped while the request was
    // under way. The reward isn't announced for granting, but standardized events still learn that
    // the call succeeded.
    if (answer->AckedAt() != 0 || !claimFinalRewardRequestsInProgress.contains(eventId)) {
        if (answer->AckedAt() > 0)
            ackedRewardsForFinishedEvents.insert(eventId);
        claimFinalRewardRequestsInProgress.erase(eventId);
        if (isStandardized)
            Services::Event()->Dispatch(called);
        return;
    }
    StoreGroup(eventId, answer->Group());
    // Stored before anything is announced, so handlers can read the reward from FinalRewards. The
    // claim stays in progress until it is acknowledged or fails.
    finalRewards[eventId] = answer->Reward();
    if (isStandardized)
        return Services::Event()->Dispatch(called);
    PVPClaimedFinalReward claimed;
    claimed.EventId = eventId;
    // Points into the local answer, so handlers must copy whatever they want to keep.
    claimed.Reward = &answer->Reward();
    claimed.AckReward = true;
    Services::Event()->Dispatch(claimed);
}

void PVPController::OnAckRewardSuccess(const Dictionary &response) {
    const std::string eventId = EventIdIn(response);
    claimFinalRewardRequestsInProgress.erase(eventId);
    // Recorded even if the event is no longer known. From here on the event gets no more group
    // requests, score updates or claims.
    ackedRewardsForFinishedEvents.insert(eventId);
    const auto *event = events.Find(eventId);
    if (!event || !(*event)->IsStandardized() || !groups.contains(eventId))
        return;
    // Standardized events take their group afresh from the device once the reward is acknowledged.
    // If none can be read, the present group stays.
    if (const std::shared_ptr<IPVPGroup> group = CachedGroup(eventId))
        StoreGroup(eventId, group);
}

void PVPController::StopClaiming(std::string_view what, const gs::APIError &error) {
    // One failure ends every claim in progress. A later check starts them again, and rewards that
    // were recorded as granted only get acknowledged.
    claimFinalRewardRequestsInProgress.clear();
    Warn(Format("PVP.{0} failed {1}", what, error.what()));
    Services::Event()->Dispatch(PVPClaimedFinalRewardFailed(&error));
}

void PVPController::OnCalculateRewardFail(const gs::APIError &error) { StopClaiming("OnCalculateRewardFail", error); }

void PVPController::OnAckRewardFail(const std::string &eventId, const gs::APIError &error) {
    // Counts as a success: the backend has acknowledged the reward before, but that answer was lost.
    if (dynamic_cast<const gs::pvp::FinalRewardAlreadyAckedError *>(&error))
        return OnAckRewardSuccess({{"eventId", eventId}});
    StopClaiming("OnAckRewardFail", error);
}

// Announces rewards without sending a request or changing the stored rewards and claims. Running
// events that have no reward for this rank are passed over.
void PVPController::TestRewardFlow(int32_t rank) {
    if (!enabled)
        return;
    for (const auto &[id, event] : EventMap(events)) {
        const FinalRewardInfo *won = event->IsActive() ? event->FinalRewardFor(rank) : nullptr;
        if (!won)
            continue;
        FinalReward reward;
        reward.SetRewards(won->Rewards());
        PVPClaimedFinalReward claimed;
        claimed.EventId = id;
        // The reward lives only for this pass of the loop, so handlers must not keep the pointer.
        claimed.Reward = &reward;
        claimed.Testing = true;
        Services::Event()->Dispatch(claimed);
    }
}

// --- Installer ---

class PVPControllerInstaller final : public ChosenServiceInstaller<IPVPController> {
public:
    // A new setting needs a member, an entry in this list and a line in SetConfigurationObject to
    // reach the controller.
    static void Describe(TypeDescription<PVPControllerInstaller> type) {
        using Self = PVPControllerInstaller;
        type.Base<ChosenServiceInstaller<IPVPController>>()
            .Fields<&Self::enabled, &Self::configType, &Self::pvpEventResponseType, &Self::pvpGetGroupResponseType,
                    &Self::pvpUpdateScoreResponseType, &Self::pvpClaimRewardResponseType, &Self::refreshTimeMillis,
                    &Self::checkGroupValidators>();
    }

private:
    void SetConfigurationObject() override {
        // Creates the class named by configType, so a game's subclass of the configuration can
        // carry extra settings. Each Require names the field that it checks.
        const auto config = Require(configType, "configType").Create<PVPControllerConfig>();
        config->Enabled = enabled;
        config->PvpEventResponseType = &Require(pvpEventResponseType, "pvpEventResponseType");
        config->PvpGetGroupResponseType = &Require(pvpGetGroupResponseType, "pvpGetGroupResponseType");
        config->PvpUpdateScoreResponseType = &Require(pvpUpdateScoreResponseType, "pvpUpdateScoreResponseType");
        config->PvpClaimRewardResponseType = &Require(pvpClaimRewardResponseType, "pvpClaimRewardResponseType");
        config->RefreshTimeMillis = refreshTimeMillis;
        config->CheckGroupValidators = checkGroupValidators;
        Services().SetServiceConfigurationObject<IPVPController>(config);
    }

    // The controller stays off unless the installer's settings turn it on.
    bool enabled = false;
    const Type *configType = &Type::Of<PVPControllerConfig>();
    const Type *pvpEventResponseType = &Type::Of<PVPEventResponse>();
    const Type *pvpGetGroupResponseType = &Type::Of<PVPGetGroupResponse>();
    const Type *pvpUpdateScoreResponseType = &Type::Of<PVPUpdateScoreResponse>();
    const Type *pvpClaimRewardResponseType = &Type::Of<PVPClaimRewardResponse>();
    // With 0 there is no limit, and each call of Check on an enabled controller sends a request
    // unless the player is changing.
    int32_t refreshTimeMillis = 0;
    std::vector<Ref<AbstractPVPCheckGroupValidator>> checkGroupValidators;
};
DESCRIBED_TYPE(PVPControllerInstaller, "Norvex.PVPControllerInstaller")
DESCRIBED_TYPE(PVPControllerConfig, "Norvex.PVPControllerConfig")

void AbstractPvpCreateModelValidator::Describe(TypeDescription<AbstractPvpCreateModelValidator> type) {
    type.Base<AssetValidator>();
}
void AbstractPVPCheckGroupValidator::Describe(TypeDescription<AbstractPVPCheckGroupValidator> type) {
    type.Base<AssetValidator>().Field<&AbstractPVPCheckGroupValidator::eventType>("EventType");
}
void PVPController::Describe(TypeDescription<PVPController> type) {
    // The constructor takes the same configuration type that the attribute names and the installer
    // registers, so the three have to change together.
    type.Interface<IPVPController>().Constructor<const PVPControllerConfig &>().Mark(
        ServiceConfigurationAttribute::Of<PVPControllerConfig>());
}
DESCRIBED_TYPE(PVPController, "Norvex.PVPController")

}

/*
 * Sends the player's PVP requests to the server and keeps the event configurations, groups and
 * counted scores between sessions. Most requests return a copy of the stored state at once, while
 * the server's answer passes through a handler that updates that state before the caller's success
 * callback gets the result. Scores are calculated on the device from an expression in the event's
 * configuration and may be signed. The stored groups and scores belong to one player, so requests
 * first check the user id and drop them if it has changed.
 */
#include "GameServices/pvp/AsyncOpPVPEventManager.h"

#include "Foundation/Bytes.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "Foundation/Time.h"
#include "GameServices/backend/Backend.h"
#include "GameServices/configurationv2/ConfigurationV2.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/expr/Parser.h"
#include "GameServices/log/Logger.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/system/SystemServices.h"

namespace gs::pvp {

// The messages, in the order of the codes.
static constexpr const char *PVP_ERROR_MESSAGES[] = {
    "Unknown error occurred",
    "Event is not over",
    "Event is over",
    "Exceeded max group size",
    "Group assignment is over",
    "Invalid event",
    "Max retries reached",
    "Reward was already calculated",
    "Reward time has not been reached",
    "User already in group",
    "User not in a group",
    "Final reward has not been calculated",
    "Final reward has already been acked",
    "User is not qualified for event",
    "Redis failed to perform action",
    "An event threshold was not met before performing action",
    "Event has not started",
    "HMAC mismatch",
    "Empty HMAC is not allowed",
};

// The code is the index into the messages, so both must keep the same order.
PvpError::PvpError(PvpErrorCode code) : APIError(std::string(PVP_ERROR_MESSAGES[size_t(code)])) {}

async::APIErrorPtr PvpError::create(int32_t code) {
    // The two bounds are the first and last codes. A code added at the end needs a new bound here
    // as well as a message above.
    return async::CreateError<PvpError, PvpErrorCode::UNKNOWN, PvpErrorCode::EMPTY_HMAC_NOT_ALLOWED>(code);
}

static Dictionary CopyOrEmpty(const Dictionary &tree) {
    // Dictionaries share their contents when passed around, so callers get a clone that they can
    // change without touching the stored data. A null tree becomes an empty one.
    return tree ? Value(tree).Clone().AsDictionary() : Dictionary();
}

AsyncOpPVPEventManager::AsyncOpPVPEventManager(environment::Environment &env, backend::Backend &backend,
                                               async::AsyncOpManager &manager,
                                               configurationv2::ConfigurationV2 &configuration,
                                               persist::DeviceOnlyPersistence &persistence, system::SystemServices &sys,
                                               state::StateManager &stateMgr, expr::Parser &parser)
    : manager(manager), configuration(configuration), persistence(persistence), scores{backend, stateMgr, sys, parser},
      appSecret(Lenient<std::string>(env.StartupInfo(), "appSecret").value_or("")) {}

void AsyncOpPVPEventManager::OnConstructed() {
    handle = persistence.Register(*this);
    // Comes after the registration, as removing events persists through the handle. It does
    // nothing while the server's time is unknown, hence the second call once that is known.
    RemoveExpiredEvents();
    ServersTime::BecameKnown().Add({this, [this](TimeSpan) { RemoveExpiredEvents(); }});
    // Only marks the configurations as outdated; nothing is fetched until somebody asks for the
    // events.
    configuration.ConfigChanged.Add({this, [this](const auto &) { throttle.configChanged = true; }});
}

// --- Operations ---

OptionalText AsyncOpPVPEventManager::UserId() {
    // This can have side effects: if the player has changed, it clears the stored groups and
    // scores and raises the change signal.
    refreshUserId();
    return userId;
}

Dictionary AsyncOpPVPEventManager::getEvents(Success success, Failure failure) {
    const auto helper = Helper(success, failure);
    if (throttle.IsFresh(scores.time.EpochMilliseconds()))
        helper->CallSuccess({{"events", eventConfigs}});
    helper->CallAsyncOp("pvp.getEvents", Dictionary(), Delegate(this, &AsyncOpPVPEventManager::TakeEvents));
    // Returns the events known so far, or an empty dictionary. Newer ones come through the success
    // callback.
    return {{"events", CopyOrEmpty(eventConfigs)}};
}

Dictionary AsyncOpPVPEventManager::getCachedInfo(std::string_view eventId) {
    // Without this, the group of a previous player could be returned.
    refreshUserId();
    return Snapshot(eventId);
}

Dictionary AsyncOpPVPEventManager::getGroup(std::string_view eventId, Success success, Failure failure) {
    return Send("pvp.getGroup", {{"eventId", eventId}}, success, failure, &AsyncOpPVPEventManager::TakeGroup);
}

Dictionary AsyncOpPVPEventManager::fetchGroupInfo(std::string_view eventId, Success success, Failure failure) {
    // Sends "join" as false, to look up the group without entering one. Its handler therefore
    // accepts an answer without a group and passes it on unchanged, where that of getGroup returns
    // the stored state instead.
    return Send("pvp.getGroup", {{"eventId", eventId}, {"join", false}}, success, failure,
                &AsyncOpPVPEventManager::TakeGroupIfAny);
}

Dictionary AsyncOpPVPEventManager::updateScore(std::string_view eventId, int64_t levelId, Success success,
                                               Failure failure) {
    return Send("pvp.updateScore", getParams(eventId, levelId), success, failure);
}

Dictionary AsyncOpPVPEventManager::claimReward(std::string_view eventId, Success success, Failure failure) {
    return Send("pvp.claimReward", getFinalParams(eventId), success, failure);
}

Dictionary AsyncOpPVPEventManager::calculateReward(std::string_view eventId, Success success, Failure failure) {
    const Dictionary params = getFinalParams(eventId);
    // The same operation as claimReward, but with "ack" set to false; ackReward sends the
    // acknowledgement on its own.
    params.Set("ack", false);
    return Send("pvp.claimReward", params, success, failure);
}

Dictionary AsyncOpPVPEventManager::ackReward(std::string_view eventId, Success success, Failure failure) {
    return Send("pvp.ackReward", {{"eventId", eventId}}, success, failure);
}

void AsyncOpPVPEventManager::migrate(std::string_view fromSocialId, Success success, Failure failure) {
    refreshUserId();
    Helper(success, failure)->CallAsyncOp("pvp.migrate", {{"fromSocialId", fromSocialId}});
}

// --- Requests ---

std::shared_ptr<async::AsyncOpHelper> AsyncOpPVPEventManager::Helper(const Success &success,
                                                                     const Failure &failure) const {
    return std::make_shared<async::AsyncOpHelper>(
        manager, success, failure, [](const async::AsyncOpError &error) { return PvpError::create(error.Code); });
}

Dictionary AsyncOpPVPEventManager::Send(std::string_view name, const Dictionary &params, const Success &success,
                                        const Failure &failure, Handler handler) {
    refreshUserId();
    // Copied into a string of its own, because the handler needs it when the answer arrives, after
    // this call has returned.
    const std::string eventId(params["eventId"].AsText());
    Helper(success, failure)->CallAsyncOp(name, params, {this, [=, this](const Dictionary &answer) {
                                                             return (this->*handler)(eventId, answer);
                                                         }});
    // If the parameters carry a score, AddScore has already written it into the stored group, so
    // this copy shows the new score before the server has answered.
    return Snapshot(eventId);
}

Dictionary AsyncOpPVPEventManager::getParams(std::string_view eventId, int64_t levelId) {
    refreshUserId();
    const Dictionary params{{"eventId", eventId}};
    if (levelId != NO_LEVEL)
        params.Set("levelId", levelId);
    const Dictionary config = DictionaryAt(eventConfigs, eventId);
    const OptionalText expression = Lenient<std::string>(config, "clientExpr");
    // The score is calculated only for an event with an expression and a stored answer. Otherwise
    // the request goes out with just its ids.
    if (!expression || !cachedResponses.Has(eventId))
        return params;
    try {
        // Splitting at the key and joining with the level's number replaces each occurrence of the
        // key. For level 12, an expression "a", key, "b" becomes "a12b". An expression without a
        // result counts as 0.
        const int64_t score = scores.Evaluate(Join(ToText(levelId), Split(*expression, LEVELID_KEY))).value_or(0);
        // Persists only a changed score. A first score of 0 also counts as a change, since no
        // stored score differs from 0, and getFinalParams relies on that entry to know that the
        // event was counted.
        if (Lenient<int64_t>(countedScores, eventId) != score) {
            countedScores.Set(eventId, score);
            handle->Persist();
        }
        AddScore(params, score);
    } catch (const Error &) {
        // An expression that fails doesn't stop the request, which is then sent without a score.
        LoggerFactory::GetLogger<AsyncOpPVPEventManager>().Error("Error calculating clientScore for event {0}", eventId,
                                                                 std::current_exception());
    }
    return params;
}

Dictionary AsyncOpPVPEventManager::getFinalParams(std::string_view eventId) {
    refreshUserId();
    // Without a stored count, there is nothing to repeat, so the score is calculated as for an
    // update, but without a level.
    const std::optional<int64_t> score = Lenient<int64_t>(countedScores, eventId);
    const OptionalText expression = Lenient<std::string>(DictionaryAt(eventConfigs, eventId), "clientExpr");
    // Calculates the score again, with other devices' wins, if its expression contains eventId and so counts this event
    // alone. Any other score may have grown since the event's end, so its last count is sent.
    if (!score || (expression && Contains(*expression, eventId)))
        return getParams(eventId, NO_LEVEL);
    const Dictionary params{{"eventId", eventId}};
    // Even the last count may still be raised here, to the value in the stored group.
    AddScore(params, *score);
    return params;
}

void AsyncOpPVPEventManager::AddScore(const Dictionary &params, int64_t score) {
    const std::string eventId(params["eventId"].AsText());
    if (const Dictionary group = DictionaryAt(DictionaryAt(cachedResponses, eventId), "group"); group && userId) {
        // Another device of the player may have reported a higher score.
        const Dictionary player = DictionaryAt(DictionaryAt(group, "users"), *userId);
        // Takes the higher of both values, so a score never falls. With 40 counted here and 55 in
        // the group, 55 is sent; with 60 counted, 60 is sent and also written into the group.
        score = std::max(score, Lenient<int64_t>(player, "currentVal").value_or(score));
        data::Data::SetPath(group, score, "users", *userId, "currentVal");
    }
    params.Set("clientScore", score);
    // Signs the score only if the event's configuration asks for validation. This must follow the
    // comparison with the group, so that the signature covers the same number as "clientScore".
    if (Lenient<bool>(DictionaryAt(DictionaryAt(eventConfigs, eventId), "hmac"), "validation").value_or(false))
        params.Set("hmac", buildHmacScoreParameter(eventId, score));
}

std::string AsyncOpPVPEventManager::buildHmacScoreParameter(std::string_view eventId, int64_t clientScore) const {
    // The signed text joins secret, event, user and score with dots. For event "e1", user "u7" and
    // score 55 it ends in ".e1.u7.55". Another order or separator would give a different
    // signature.
    return ToHex(
        HmacSha256(Format("{0}.{1}.{2}.{3}", appSecret, eventId, userId.value_or(""), clientScore), appSecret));
}

void AsyncOpPVPEventManager::refreshUserId() {
    userId = scores.UserId();
    // The new id is remembered before the signal is raised, so a listener that calls back into
    // this class finds no further change and doesn't start this again.
    const OptionalText before = std::exchange(lastUserId, userId);
    // The first known id is only adopted and keeps the stored data. Losing a known id counts as a
    // change. The event configurations stay in both cases, as they don't depend on the player.
    if (!before || before == userId)
        return;
    cachedResponses = Dictionary();
    countedScores = Dictionary();
    RaiseUserIdChange();
    // A listener may have ended this object's life during the signal, so the handle is used only
    // if it is still alive.
    if (IsAlive())
        handle->Persist();
}

// --- Answers ---

Dictionary AsyncOpPVPEventManager::TakeEvents(const Dictionary &answer) {
    eventConfigs = answer["events"].AsDictionary();
    // Noted before persisting, as the time of the refresh is stored along with the configurations.
    throttle.Refreshed(scores.time.EpochMilliseconds());
    handle->Persist();
    return answer;
}

Dictionary AsyncOpPVPEventManager::setCachedResponse(std::string_view eventId, const Dictionary &answer) {
    // Keeps only the group and opponents of an answer. They are cloned because AddScore later
    // writes into the stored group, which must not alter the answer that the caller receives. The
    // new entry replaces the old one, so earlier opponents are gone if the answer has none.
    const Dictionary kept{{"group", ValueAt(answer, "group").Clone()}};
    if (answer.Has("opponents"))
        kept.Set("opponents", answer["opponents"].Clone());
    cachedResponses.Set(eventId, kept);
    handle->Persist();
    return answer;
}

Dictionary AsyncOpPVPEventManager::TakeGroup(std::string_view eventId, const Dictionary &answer) {
    // An empty group doesn't overwrite the stored one.
    return answer["group"].AsDictionary().IsEmpty() ? Snapshot(eventId) : setCachedResponse(eventId, answer);
}

Dictionary AsyncOpPVPEventManager::TakeGroupIfAny(std::string_view eventId, const Dictionary &answer) {
    const Dictionary group = DictionaryAt(answer, "group");
    return group && !group.IsEmpty() ? setCachedResponse(eventId, answer) : answer;
}

// --- Stored data ---

Dictionary AsyncOpPVPEventManager::Snapshot(std::string_view eventId) const {
    const Dictionary snapshot = CopyOrEmpty(DictionaryAt(cachedResponses, eventId));
    // Set even if nothing is stored, so the result always names its event.
    snapshot.Set("eventId", eventId);
    return snapshot;
}

// Removes the groups of events that are long over. An event without an end time never is.
void AsyncOpPVPEventManager::RemoveExpiredEvents() {
    if (!ServersTime::IsKnown())
        return;
    const Dictionary kept;
    for (const auto &[eventId, response] : cachedResponses) {
        const Dictionary config = DictionaryAt(eventConfigs, eventId);
        const int64_t expiresAt = Lenient<int64_t>(config, "expiresAt").value_or(0);
        const std::optional<int64_t> endTime = Lenient<int64_t>(config, "endTime");
        // A nonzero "expiresAt" wins. Otherwise the event is kept for a default time after its
        // end: with an end time of 1000, until 1000 plus DEFAULT_EXPIRES_AT_LENGTH. With neither,
        // it doesn't expire.
        const int64_t expiry = expiresAt != 0 ? expiresAt : endTime ? *endTime + DEFAULT_EXPIRES_AT_LENGTH : INT64_MAX;
        // An event that is no longer configured is dropped as well, whatever its times were.
        if (config && expiry >= ServersTime::Now().UnixMilliseconds())
            kept.Set(eventId, response);
    }
    // The kept entries are a subset of the old ones, so equal counts mean that nothing was removed
    // and nothing needs to be persisted.
    if (std::exchange(cachedResponses, kept).Count() == kept.Count())
        return;
    const Dictionary counted;
    // Scores follow their groups: one without a kept group goes too.
    for (const auto &[eventId, score] : countedScores)
        if (kept.Has(eventId))
            counted.Set(eventId, score);
    countedScores = counted;
    handle->Persist();
}

void AsyncOpPVPEventManager::Recover(const std::string &key, uint32_t storedVersion, const Dictionary &blob) {
    eventConfigs = CopyOrEmpty(DictionaryAt(blob, "c"));
    cachedResponses = CopyOrEmpty(DictionaryAt(blob, "e"));
    countedScores = CopyOrEmpty(DictionaryAt(blob, "s"));
    // If no id was stored, this stays empty, and refreshUserId then accepts the next id without
    // clearing the data.
    lastUserId = Lenient<std::string>(blob, "u");
    throttle.lastConfigRefresh = Lenient<int64_t>(blob, "l").value_or(0);
    // In version 1, an event's entry is the group itself. It is wrapped to match what
    // setCachedResponse stores: a group G under "e1" becomes {"group": G}. The entries were cloned
    // above, so the blob stays as it is.
    if (storedVersion == 1)
        for (const auto &[eventId, group] : cachedResponses)
            group = Dictionary{{"group", group}};
}

Dictionary AsyncOpPVPEventManager::Persist(const std::string &key) {
    // The keys must match those in Recover. Empty parts are left out, since Recover reads a
    // missing key as empty or 0.
    const Dictionary blob;
    if (!eventConfigs.IsEmpty())
        blob.Set("c", eventConfigs);
    if (!cachedResponses.IsEmpty())
        blob.Set("e", cachedResponses);
    if (!countedScores.IsEmpty())
        blob.Set("s", countedScores);
    if (lastUserId)
        blob.Set("u", *lastUserId);
    if (throttle.lastConfigRefresh > 0)
        blob.Set("l", throttle.lastConfigRefresh);
    return blob;
}

void AsyncOpPVPEventManager::Describe(TypeDescription<AsyncOpPVPEventManager> type) {
    // Lists the constructor's parameter types in their order, so a change to the constructor has
    // to be repeated here.
    type.Constructor<environment::Environment &, backend::Backend &, async::AsyncOpManager &,
                     configurationv2::ConfigurationV2 &, persist::DeviceOnlyPersistence &, system::SystemServices &,
                     state::StateManager &, expr::Parser &>();
}
DESCRIBED_TYPE(AsyncOpPVPEventManager, "gs.pvp.AsyncOpPVPEventManager")

}

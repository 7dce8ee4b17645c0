/*
 * Applies a player's changes to the shared event object first, then sends them and reconciles the
 * answer with what has happened meanwhile. A typical change passes through ChangeEvent,
 * UpdateEvent and SendChange, which give it a time, a number and in offline mode a stored copy,
 * and then through Send to the request queue. From there it ends in EventSyncedWithServer,
 * EventNotSyncedWithServer or, on a conflict, SendAfterConflict, which merges and sends again.
 * These steps share the map of last changes and lastOfOtherPlayer and compare the request's number
 * with them, so the number has to be taken before the request leaves.
 */
#include "GemSdk/GemService.h"

#include "CommonSdk/Data/Data.h"
#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "GemSdk/Continuation.h"
#include "GemSdk/GemExceptions.h"

namespace Kelvane::GemSdk {

using CommonSdk::LogLevel;

namespace {

CommonSdk::Logger &Log() {
    static CommonSdk::Logger &log = CommonSdk::LoggerManager::GetLogger("Kelvane.GemSdk.GemService");
    return log;
}

// For Solo events the client sets no change times, applies no state rules, awards no progress
// rewards and stores no unsent changes. New rules have to decide about them too.
bool IsSolo(const GemUserEvent &evt) { return evt.Category() == GemEventCategory::Solo; }

// Sets a time later than that of the last change, even if that was in the same millisecond or the clock was set back:
// the time tells which of two copies is the newer one.
void StampChange(GemUserEvent &evt) {
    if (IsSolo(evt))
        return;
    const GemTime now = GemTime::Now();
    // With the last change at 5000 ms, a clock at 4990 gives 5001, and a clock at 6000 gives 6000.
    evt.UpdatedAt = evt.UpdatedAt ? std::max(*now, *evt.UpdatedAt + TimeSpan::FromMilliseconds(1)) : now;
}

}

// The accumulator is built from parts because `given` has been moved from by then. This relies on
// parts being declared before contextAccumulator in the class.
GemService::GemService(GemServiceParts given)
    : parts(std::move(given)),
      contextAccumulator(parts.executor, std::make_shared<CommonSdk::DictionaryAccumulatorValidationLogger>(
                                             "GemService", LogLevel::Warn, &Log())) {
    contextAccumulator.AddProvider(parts.commonContextProvider);
    // These two settings belong to the class GemUserEvent, not to this service, so a second
    // service would replace them for the first.
    GemUserEvent::SetDataSerializer({.omitsNulls = true});
    GemUserEvent::SetStorageDirectory(parts.persistentStoragePath / "gemuserevent");
}

// Gives each request its own copy, since SelectIfUseOneshotUpdate writes confirmedAt into it,
// which must not show up in other requests.
FuturePtr<Dictionary> GemService::Context() {
    return contextAccumulator.AccumulateFuture(true)->Then(
        [](const CommonSdk::ReadOnlyDictionary<> &context) { return context.Copy(); });
}

GemUserEventFuture GemService::LogFuture(LogLevel level, std::exception_ptr failure) {
    Log().Log(level, nullptr, MessageOf(failure));
    return CommonSdk::FailedFuture<GemUserEventPtr>(*parts.executor, std::move(failure));
}

// --- Requests that don't change the player's events ---

FuturePtr<IGemService::UserEvents> GemService::GetUserEvents(const std::string &eventUuid,
                                                             const std::vector<std::string> &userIds) {
    // The lambda holds the queue itself and not the service, so the request can still be made if
    // the service is gone when the context is ready.
    return Context()->Then(
        [=, queue = parts.queue](const Dictionary &) { return queue->GetUserEvents(eventUuid, userIds); });
}

// The caller's context is ignored here and in PutGemUserEvent: what is sent is the context
// accumulated from the providers.
FuturePtr<GemUserEventPvpGroup> GemService::PatchPvpUser(const Dictionary &, const std::string &eventId,
                                                         const std::string &groupId, const std::string &userId,
                                                         const Dictionary &userBody) {
    return Context()->Then([=, queue = parts.queue](const Dictionary &context) {
        return queue->PatchPvpUser(context, eventId, groupId, userId, userBody);
    });
}

FuturePtr<GemUserEventPvpGroup> GemService::AddFakePvpUser(const Dictionary &, const std::string &eventId,
                                                           const std::string &groupId, const Dictionary &userBody) {
    return Context()->Then([=, queue = parts.queue](const Dictionary &context) {
        return queue->AddFakePvpUser(context, eventId, groupId, userBody);
    });
}

GemUserEventFuture GemService::PutGemUserEvent(const Dictionary &, const std::string &userId,
                                               const std::string &eventUuid, const Dictionary &eventBody) {
    return Context()->Then([=, queue = parts.queue](const Dictionary &context) {
        return queue->PutGemUserEvent(context, userId, eventUuid, eventBody);
    });
}

FuturePtr<bool> GemService::DeleteUserEvent(const std::string &eventUuid) {
    return Context()->Then(
        [=, queue = parts.queue](const Dictionary &context) { return queue->DeleteUserEvent(context, eventUuid); });
}

void GemService::AddContextProvider(const CommonSdk::DictionaryAccumulatorProvider &provider) {
    contextAccumulator.AddProvider(provider);
}
void GemService::RemoveContextProvider(const CommonSdk::DictionaryAccumulatorProvider &provider) {
    contextAccumulator.RemoveProvider(provider);
}
void GemService::AddRewardApplier(const std::string &itemId, const GemRewardApplier &applier) {
    parts.rewardClaimProvider->AddRewardApplier(itemId, applier);
}
void GemService::AddRewardApplier(const GemRewardApplier &applier) {
    parts.rewardClaimProvider->AddRewardApplier(applier);
}
void GemService::RemoveRewardApplier(const std::string &itemId) {
    parts.rewardClaimProvider->RemoveRewardApplier(itemId);
}
void GemService::RemoveRewardApplier() { parts.rewardClaimProvider->RemoveRewardApplier(); }
void GemService::AddManualRewardedClassName(const std::string &className) {
    manualRewardedClassNames.insert(className);
}

// --- Sending changes ---

GemService::Number GemService::NoteChange(const GemUserEventPtr &evt) {
    // The numbers run across all events. If event A gets 1, B gets 2 and A gets 3, the answer to
    // request 1 is overtaken, while the answer to request 2 is not. Counting starts at 1, so that
    // 0 can mean "no request" in lastOfOtherPlayer.
    changes[evt->Uuid] = {evt, ++lastNumber};
    return lastNumber;
}

// A request isn't overtaken by its own number, hence the strict comparison. An event without a
// noted change counts as not overtaken.
bool GemService::IsOvertaken(const GemUserEvent &evt, Number sent) const {
    const auto last = changes.find(evt.Uuid);
    return last != changes.end() && last->second.number > sent;
}

GemUserEventPtr GemService::Newest(const GemUserEvent &answer, Number sent) {
    if (!IsOvertaken(answer, sent))
        return nullptr;
    // The index can't add an empty entry here, since IsOvertaken has just found one for this uuid.
    const GemUserEventPtr &changed = changes[answer.Uuid].evt;
    if (answer.Pvp)
        changed->Pvp = answer.Pvp;
    // Only the servers award the rewards of Solo events, so the time of the award is taken from their answer.
    if (IsSolo(*changed) && changed->Rewards && answer.Rewards)
        for (const auto &[id, reward] : *answer.Rewards)
            if (GemUserEventReward *const known = changed->Rewards->Find(id); known && !known->AwardedAt)
                known->AwardedAt = reward.AwardedAt;
    // If the event has begun in the answer but not in `changed`, the answer has the newer state: the client never
    // undoes a start.
    if (changed->State < GemUserEventState::InProgress && answer.State >= GemUserEventState::InProgress) {
        // The state and both times are taken together, so that the end fits the start. A Ready
        // copy with new scores that meets an InProgress answer becomes InProgress and keeps its
        // scores.
        changed->State = answer.State;
        changed->StartedAt = answer.StartedAt;
        changed->EndsAt = answer.EndsAt;
    }
    return changed;
}

GemUserEventFuture GemService::Send(const GemUserEventPtr &evt, Number sent) {
    return Context()
        ->Then(
            WhileAlive(this, [=, this](const Dictionary &context) { return SelectIfUseOneshotUpdate(evt, context); }))
        ->Then(WhileAlive(
            this, [=, this](const GemUserEventPtr &updated) { return EventSyncedWithServer(evt, updated, sent); }))
        ->Recover(WhileAlive(this, [=, this](const std::exception_ptr &failure) -> GemUserEventFuture {
            // Rethrowing is the way to learn the type of the failure. Anything but a conflict
            // leaves this handler again and reaches the Recover of SendChange or Start.
            try {
                std::rethrow_exception(failure);
            } catch (const GemConflictException &conflict) {
                return SendAfterConflict(evt, conflict, sent);
            }
        }));
}

GemUserEventFuture GemService::SendAfterConflict(const GemUserEventPtr &evt, const GemConflictException &conflict,
                                                 Number sent) {
    // A request of the previous player is neither merged nor stored, so that its event doesn't get
    // among those of the present player.
    if (sent <= lastOfOtherPlayer)
        return CommonSdk::CompletedFuture(*parts.executor, evt);
    // The request for the later change will handle the conflict.
    if (IsOvertaken(*evt, sent))
        return CommonSdk::CompletedFuture(*parts.executor, changes[evt->Uuid].evt);
    // The merge needs the copy from which both sides started, to tell what each of them has
    // changed since.
    const GemUserEventPtr confirmed = conflict.lastTaken ? conflict.lastTaken : offlineEvents.LastConfirmed(evt->Uuid);
    const GemUserEventPtr merged = offlineModeConflictResolver->Merge(confirmed, evt, conflict.present);
    // The service's copy is stored first, because UpdateEvent below stores the merged event as a
    // change that is still to be confirmed.
    offlineEvents.WriteEventToLocalStorage(conflict.present->DeepCopy());
    // Overwrites the object, since callers keep their pointers to it and go on changing it.
    *evt = *merged;
    // The merged event may have scores and claims that neither copy had alone, so awards and state
    // are worked out again before it is sent.
    CheckForProgressRewards(*evt);
    ApplyStateRules(*evt);
    // The merged event gets a later time and a number of its own. If the service reports a
    // conflict once more, the new request comes back to this method.
    return UpdateEvent(evt);
}

GemUserEventFuture GemService::UpdateEvent(const GemUserEventPtr &evt, Rollback rollback) {
    StampChange(*evt);
    return SendChange(evt, std::move(rollback));
}

GemUserEventFuture GemService::SendChange(const GemUserEventPtr &evt, Rollback rollback) {
    // Takes the number before the request leaves, so that a change made during the wait gets a
    // higher one and IsOvertaken can see it.
    const Number sent = NoteChange(evt);
    // Stores the change before it is sent, as the program may end before there is an answer.
    if (IsOfflineMode() && !IsSolo(*evt))
        offlineEvents.WriteChange(evt);
    // Send has already turned conflicts into a merge, so this is for the failures that remain.
    // Depending on the mode and the category, they become a stored change or an error.
    return Send(evt, sent)->Recover(WhileAlive(this, [=, this](const std::exception_ptr &failure) {
        return EventNotSyncedWithServer(evt, failure, sent, rollback);
    }));
}

GemUserEventFuture GemService::ChangeEvent(const GemUserEventPtr &evt, Rollback rollback) {
    const GemUserEventFuture answer = UpdateEvent(evt, std::move(rollback));
    // Without a stored copy to fall back on, the caller has to wait for the real outcome.
    if (!IsOfflineMode() || IsSolo(*evt))
        return answer;
    constexpr int64_t patience = 3000;
    const auto outcome = parts.executor->CreateSettableFuture<GemUserEventPtr>();
    // The timer and the answer compete for `outcome`. An answer after one second cancels the
    // timer. With no answer after three seconds the caller gets its own copy, while the request
    // goes on and its handlers still update the map and the storage.
    const FuturePtr<> giveUp = parts.executor->Execute(patience, [=] { outcome->SetValue(evt); });
    answer->Then([=](const GemUserEventPtr &updated) {
        giveUp->Cancel();
        outcome->SetValue(updated);
    });
    answer->Catch([=](const std::exception_ptr &failure) {
        giveUp->Cancel();
        outcome->SetException(failure);
    });
    return outcome;
}

GemUserEventFuture GemService::SelectIfUseOneshotUpdate(const GemUserEventPtr &evt, const Dictionary &context) {
    // The definition is dropped from a clone, because the state and reward rules go on reading
    // evt->Event while the request is under way.
    const GemUserEventPtr sent = evt->Clone();
    sent->Event = nullptr;
    if (const GemTime confirmedAt = offlineEvents.ConfirmedAt(evt->Uuid); IsOfflineMode() && confirmedAt)
        context.Set("confirmedAt", confirmedAt->UnixMilliseconds());
    return IsOfflineMode() ? parts.queue->UpdateUserEventOneshot(context, *sent)
                           : parts.queue->UpdateUserEvent(context, *sent);
}

GemUserEventPtr GemService::EventSyncedWithServer(const GemUserEventPtr &evt, const GemUserEventPtr &updated,
                                                  Number sent) {
    // The answer may lack the definition, which the state and reward rules read without checking,
    // so it is carried over from the sent event.
    if (!updated->Event)
        updated->Event = evt->Event;
    if (const GemUserEventPtr newer = Newest(*updated, sent)) {
        // The answer is older than the device's copy and must not replace the stored change. It is
        // still noted as confirmed, since a later conflict uses the last confirmed copy as the
        // base of its merge.
        if (IsOfflineMode() && sent > lastOfOtherPlayer)
            offlineEvents.NoteConfirmed(*updated);
        return newer;
    }
    evt->Offline = updated->Offline = false;
    // With lastOfOtherPlayer at 7, the answer to request 7 is just returned, while the answer to
    // request 8 also goes into the map and the storage.
    if (sent > lastOfOtherPlayer) {
        // Remembers this copy, since answers to older requests may still come, and are compared with it.
        changes[updated->Uuid].evt = updated;
        if (IsOfflineMode())
            offlineEvents.WriteEventToLocalStorage(updated);
    }
    return updated;
}

GemUserEventPtr GemService::EventNotSyncedWithServer(const GemUserEventPtr &evt, const std::exception_ptr &failure,
                                                     Number sent, const Rollback &rollback) {
    evt->Offline = true;
    if (IsOfflineMode() && !IsSolo(*evt)) {
        if (sent > lastOfOtherPlayer)
            offlineEvents.WriteChange(evt);
        // Returning the event makes the failure a success for the caller. The change is kept on
        // the device, so there is no rollback, and the Offline flag shows that the service hasn't
        // confirmed it.
        return evt;
    }
    // No rollback after a later change, which was made on top of this one and would be lost.
    if (IsOfflineMode() && rollback && !IsOvertaken(*evt, sent))
        rollback();
    std::rethrow_exception(failure);
}

GemUserEventFuture GemService::UpdateUserEvent(const Dictionary &, const GemUserEventPtr &evt) {
    return ChangeEvent(evt);
}

// --- State and reward rules ---

bool GemService::CheckIfCanChangeStateToCompleted(GemUserEvent &evt) const {
    const bool isRunning = evt.State == GemUserEventState::Ready || evt.State == GemUserEventState::InProgress;
    // As long as the servers' time is unknown, nothing is completed. An event whose end is exactly
    // now still runs. A Ready event can end too, without having been started.
    if (IsSolo(evt) || !isRunning || !evt.EndsAt || !ServersTime::IsKnown() || *evt.EndsAt >= ServersTime::Now())
        return false;
    evt.State = GemUserEventState::Completed;
    return true;
}

bool GemService::CheckIfCanChangeStateToRewarded(GemUserEvent &evt) const {
    if (IsSolo(evt))
        return false;
    const Dictionary data = evt.Event->Data ? evt.Event->Data : Dictionary();
    if (manualRewardedClassNames.contains(CommonSdk::Data::Opt<std::string>(data, "className", "")))
        return false;
    const auto isClaimed = [](const auto &reward) { return reward.second.Claimed; };
    // A reward that was never awarded counts as settled but not as claimed. With one reward
    // claimed and another never awarded, a Completed event turns Rewarded, while one in progress
    // stays open, as the second reward can still be won.
    const auto isSettled = [](const auto &reward) { return !reward.second.AwardedAt || reward.second.Claimed; };
    // The flag counts for Offline events alone, and holds back a Completed event but not one in
    // progress whose rewards have all been claimed.
    const bool isBlocked =
        evt.Category() == GemEventCategory::Offline && CommonSdk::Data::Opt<bool>(data, "blockAutoRewarded", false);
    const GemUserEvent::RewardMap none, &rewards = evt.Rewards ? *evt.Rewards : none;
    // With no rewards at all, a Completed event turns Rewarded at once, since all_of is true for
    // an empty range. An event in progress needs at least one reward, or it would end as soon as
    // the rules are applied.
    const bool isOver =
        (evt.State == GemUserEventState::Completed && !isBlocked && std::ranges::all_of(rewards, isSettled)) ||
        (evt.State == GemUserEventState::InProgress && !rewards.empty() && std::ranges::all_of(rewards, isClaimed));
    if (isOver)
        evt.State = GemUserEventState::Rewarded;
    return isOver;
}

bool GemService::ApplyStateRules(GemUserEvent &evt) const {
    const bool isCompleted = CheckIfCanChangeStateToCompleted(evt);
    // The call has to stand before isCompleted: the other way round, an event that was just
    // completed would skip the second check and stay Completed with nothing left to claim.
    return CheckIfCanChangeStateToRewarded(evt) || isCompleted;
}

void GemService::CheckForProgressRewards(GemUserEvent &evt) {
    if (IsSolo(evt) || !evt.Event->Rewards || !evt.Rewards)
        return;
    const auto isReached = [&](const auto &threshold) {
        // A score that the player doesn't have yet counts as not reached, whatever its threshold.
        const int32_t *score = evt.Scores->Find(threshold.first);
        return score && *score >= threshold.second;
    };
    for (const auto &[id, reward] : *evt.Event->Rewards) {
        GemUserEventReward *const mine = evt.Rewards->Find(id);
        // All thresholds must be reached: with 10 and 3 required, scores of 12 and 2 award
        // nothing, and 12 and 3 do. A progress reward without thresholds is awarded at the first
        // check. An award that was made keeps its time, even if the score falls later.
        if (reward.Type == GemEventRewardType::Progress && mine && !mine->AwardedAt &&
            (!reward.AtScores || std::ranges::all_of(*reward.AtScores, isReached)))
            mine->AwardedAt = GemTime::Now();
    }
}

// --- Changes ---

GemUserEventFuture GemService::RefuseTransition(const GemUserEvent &evt, std::string_view rule) {
    // The rule completes the sentence "Can only ...", so callers have to word it to follow on from
    // that.
    return LogFuture(LogLevel::Warn, std::make_exception_ptr(GemStateException(
                                         "Bad GemUserEvent state transition! Can only {0}. Event Id={1}, State={2}",
                                         rule, evt.Id, NameOf(evt.State))));
}

GemUserEventFuture GemService::Start(const GemUserEventPtr &evt) {
    if (evt->State != GemUserEventState::Ready)
        return RefuseTransition(*evt, "start an event that is in Ready state");
    evt->State = GemUserEventState::InProgress;
    // Offline events are started by the device, which sets the times itself. The others take their
    // start from the service's answer.
    if (evt->Category() == GemEventCategory::Offline) {
        evt->StartedAt = GemTime::Now();
        // An end that is already set is kept. Otherwise a start at 12:00 with a duration of 30
        // minutes gives 12:30, and without a duration the event has no end and doesn't complete by
        // time.
        if (!evt->EndsAt && evt->Event->Timing && evt->Event->Timing->Duration)
            evt->EndsAt = *evt->StartedAt + *evt->Event->Timing->Duration;
        return ChangeEvent(evt);
    }
    StampChange(*evt);
    // Bypasses SendChange, which in offline mode would store the start of an event that isn't Solo
    // and report a failure as success. Here a failed start reaches the caller as an error, with
    // the event Ready again.
    return Send(evt, NoteChange(evt))->Recover([evt](const std::exception_ptr &failure) -> GemUserEventPtr {
        evt->Offline = true;
        evt->State = GemUserEventState::Ready;
        std::rethrow_exception(failure);
    });
}

GemUserEventFuture GemService::Complete(const GemUserEventPtr &evt) {
    if (evt->State != GemUserEventState::InProgress)
        return RefuseTransition(*evt, "complete an event that is in progress");
    evt->State = GemUserEventState::Completed;
    if (!IsSolo(*evt))
        evt->CompletedAt = GemTime::Now();
    // If no awarded reward is left to claim, the event goes on to Rewarded at once, and a single
    // request carries both steps.
    ApplyStateRules(*evt);
    return ChangeEvent(evt, [evt] { evt->State = GemUserEventState::InProgress; });
}

GemUserEventFuture GemService::ForceRewarded(const GemUserEventPtr &evt) {
    const GemUserEventState before = evt->State;
    if (before != GemUserEventState::InProgress && before != GemUserEventState::Completed)
        return RefuseTransition(*evt, "force-rewarded an event that is in progress or completed");
    // Rewards that are still unclaimed are lost to the player, since DoClaimReward refuses an
    // event that is Rewarded.
    evt->State = GemUserEventState::Rewarded;
    return ChangeEvent(evt, [evt, before] { evt->State = before; });
}

GemUserEventFuture GemService::ResetWithTree(const GemUserEventPtr &evt, const DataMaker &makeData) {
    if (evt->Category() != GemEventCategory::Offline)
        return CommonSdk::FailedFuture<GemUserEventPtr>(
            *parts.executor, std::make_exception_ptr(Error("Only offline events can be reset")));
    // The scores are set to zero but not removed, since UpdateScores warns about a score that has
    // no entry.
    if (evt->Scores)
        for (auto &[scoreId, score] : *evt->Scores)
            score = 0;
    // Clears the award as well as the claim, so that each reward can be won and claimed again.
    if (evt->Rewards)
        for (auto &[rewardId, reward] : *evt->Rewards)
            reward = {};
    try {
        evt->Data = makeData();
    } catch (...) {
        // If makeData throws, the event is reset all the same, but keeps its old data.
    }
    evt->State = GemUserEventState::InProgress;
    return ChangeEvent(evt, [evt] { evt->State = GemUserEventState::Completed; });
}

GemUserEventFuture GemService::UpdateScore(const GemUserEventPtr &evt, const std::string &scoreId, int32_t value) {
    return UpdateScores(evt, {{scoreId, value}});
}

GemUserEventFuture GemService::UpdateScores(const GemUserEventPtr &evt, const ScoreMap &scores) {
    if (!evt->Scores)
        evt->Scores = std::make_shared<ScoreMap>();
    ScoreMap before;
    for (const auto &[scoreId, value] : scores) {
        if (!evt->Scores->contains(scoreId))
            Log().Warn("Score type {0} is not defined in the Game Event configuration.", scoreId);
        // An undefined score is stored in spite of the warning. Its entry starts at 0, so a
        // rollback sets it to 0 and doesn't remove it.
        int32_t &score = (*evt->Scores)[scoreId];
        before[scoreId] = std::exchange(score, value);
    }
    // Awards come before the state rules: a reward awarded just now and not yet claimed must keep
    // a Completed event from turning Rewarded.
    CheckForProgressRewards(*evt);
    const GemUserEventState stateBefore = evt->State;
    ApplyStateRules(*evt);
    // Award times needn't be undone: EventNotSyncedWithServer runs a rollback just for Solo
    // events, and CheckForProgressRewards awards nothing to those.
    return ChangeEvent(evt, [=] {
        evt->State = stateBefore;
        for (const auto &[scoreId, value] : before)
            (*evt->Scores)[scoreId] = value;
    });
}

GemUserEventFuture GemService::UpdateDataTree(const GemUserEventPtr &evt, const DataMaker &makeData) {
    Dictionary data{nullptr};
    try {
        // This is the caller's code and may throw. The event hasn't been touched by then, and
        // nothing is sent.
        data = makeData();
    } catch (...) {
        return LogFuture(LogLevel::Error, std::current_exception());
    }
    // Compares by content, and equal data is neither stamped nor sent. So makeData has to return a
    // new tree: if it changed evt->Data in place and returned that, the change would look like
    // none.
    if (Value(data) == Value(evt->Data))
        return CommonSdk::CompletedFuture(*parts.executor, evt);
    const Dictionary before = std::exchange(evt->Data, data);
    return ChangeEvent(evt, [evt, before] { evt->Data = before; });
}

// --- Claims ---

std::exception_ptr GemService::DoClaimReward(const GemUserEventPtr &evt, const std::string &rewardId) {
    // A template, so that make_exception_ptr keeps the exact type of the refusal and callers can
    // catch it by that type.
    const auto refuse = [&]<typename Exception>(LogLevel level, Exception refusal) {
        Log().Log(level, nullptr, refusal.Message());
        return std::make_exception_ptr(refusal);
    };
    if (evt->State != GemUserEventState::InProgress && evt->State != GemUserEventState::Completed)
        return refuse(LogLevel::Error, GemStateException("While attempting to claim reward '{0} for event '{1}': event "
                                                         "must be InProgress or Completed to claim rewards.",
                                                         rewardId, evt->Id));
    GemUserEventReward *const mine = evt->Rewards ? evt->Rewards->Find(rewardId) : nullptr;
    const GemEventReward *const defined =
        evt->Event && evt->Event->Rewards ? evt->Event->Rewards->Find(rewardId) : nullptr;
    if (!mine || !defined)
        return refuse(LogLevel::Error,
                      GemNotFoundException("No such reward '{0}' defined for event {1}.", rewardId, evt->Id));
    if (!mine->AwardedAt)
        return refuse(LogLevel::Warn,
                      GemStateException("Reward '{0}' for event {1} has not yet been awarded and can not be claimed!",
                                        rewardId, evt->Id));
    if (mine->Claimed)
        return refuse(LogLevel::Warn,
                      GemStateException("Reward '{0}' for event {1} was already claimed!", rewardId, evt->Id));

    // Marks the reward as claimed before anything is granted, so that code which the grants call can't claim it once
    // more.
    const GemUserEventReward unclaimed = *mine;
    mine->Claimed = true;
    if (!IsSolo(*evt) && defined->Type != GemEventRewardType::Final)
        mine->ClaimedAt = GemTime::Now();
    // Copies the items, since the functions that grant them may change the event.
    const ItemMap items = defined->Items ? *defined->Items : ItemMap();
    // If one item is granted and another fails, the reward stays claimed and the result is
    // success, with the failure just logged. If nothing was granted, the mark is undone through
    // the map and not through `mine`, since an applier may have changed the rewards.
    std::exception_ptr failure;
    bool isAnyGranted = false;
    for (const auto &[itemId, quantity] : items) {
        const GemRewardApplier *const applier = parts.rewardClaimProvider->GetRewardApplier(itemId);
        if (!applier) {
            Log().Warn("No reward claim was defined to handle item type {0}!", itemId);
            // An item that nobody handles is no failure: a reward made up of such items alone
            // still counts as claimed.
            continue;
        }
        try {
            // Calls a copy, since the applier may remove or replace itself in the provider while
            // it runs.
            const GemRewardApplier apply = *applier;
            apply(itemId, quantity, evt, rewardId);
            isAnyGranted = true;
        } catch (...) {
            failure = std::current_exception();
            Log().Error(failure, "Could not grant item {0} of reward {1}", itemId, rewardId);
        }
    }
    // The reward can be claimed again, unless that would grant something twice.
    if (failure && !isAnyGranted) {
        (*evt->Rewards)[rewardId] = unclaimed;
        return failure;
    }
    // Claiming the last open reward can turn the event Rewarded, so later claims on it are refused
    // because of its state.
    ApplyStateRules(*evt);
    return nullptr;
}

GemUserEventFuture GemService::ClaimReward(const GemUserEventPtr &evt, const std::string &rewardId) {
    return ClaimRewards(evt, {rewardId});
}

GemUserEventFuture GemService::ClaimRewards(const GemUserEventPtr &evt, const std::vector<std::string> &rewardIds) {
    // Claims wait for the context although they don't use it: if it can't be had, nothing is
    // granted that couldn't be sent.
    return Context()->Then(WhileAlive(this, [=, this](const Dictionary &) -> GemUserEventFuture {
        // A refused reward doesn't hold back the others.
        std::exception_ptr refusal;
        bool isAnyClaimed = false;
        for (const std::string &rewardId : rewardIds) {
            const std::exception_ptr failure = DoClaimReward(evt, rewardId);
            isAnyClaimed |= !failure;
            if (!refusal)
                refusal = failure;
        }
        if (!isAnyClaimed)
            return CommonSdk::FailedFuture<GemUserEventPtr>(
                *parts.executor, refusal ? refusal : std::make_exception_ptr(ArgumentError("No reward to claim")));
        // One request carries all the claims. It has no rollback, as the granted items can't be
        // taken back.
        const GemUserEventFuture sent = ChangeEvent(evt);
        if (!refusal)
            return sent;
        const auto fail = [refusal](const auto &) -> GemUserEventPtr { std::rethrow_exception(refusal); };
        // If one reward is claimed and another refused, the claim is sent, but the caller gets the
        // first refusal once the request has ended, whether it succeeded or failed.
        return sent->Then(fail)->Recover(fail);
    }));
}

}

/*
 * Fetches a player's events from the service and reconciles each with the copy that the device
 * keeps in offlineEvents. In offline mode those copies also stand in when a fetch fails.
 * GetUserEvents may first send changed copies that the answer lacks, then merges event by event in
 * MergeOnlineAndOfflineEvent, and last clears out old copies. A fetch takes a rising number from
 * lastNumber before it starts, and the number travels with the answer, so that a late one can be
 * told from newer changes and from requests made before RemoveAllOfflineEvents.
 */
#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "GemSdk/Continuation.h"
#include "GemSdk/FinalPlace.h"
#include "GemSdk/GemExceptions.h"
#include "GemSdk/GemService.h"

// Fetching events, and merging the service's copies with those of the device.
namespace Kelvane::GemSdk {

using EventList = IGemService::EventList;

// Returns `failure` itself, or if it combines the failures of several events, the first of these.
static std::exception_ptr Unwrap(const std::exception_ptr &failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const CommonSdk::FutureCollectorException<GemUserEventPtr> &several) {
        return several.Value().exceptions.front();
    } catch (...) {
        return failure;
    }
}

FuturePtr<EventList> GemService::GetUserEvents(const std::vector<GemUserEventState> &wanted) {
    using enum GemUserEventState;
    const std::vector<GemUserEventState> allEventStates{Upcoming,   Ready,     AwaitingGroup,
                                                        InProgress, Completed, Rewarded};
    const std::vector<GemUserEventState> states = wanted.empty() ? allEventStates : wanted;
    // Both InProgress and Completed are needed for a whole list. {Ready, InProgress} gives false,
    // for instance, and then an event's absence from the answer says nothing about its copy:
    // nothing unlisted is sent, and copies are removed by age alone.
    const bool isWhole = std::ranges::count(states, InProgress) > 0 && std::ranges::count(states, Completed) > 0;
    const Number sent = ++lastNumber;
    return Context()
        ->Then(
            [states, queue = parts.queue](const Dictionary &context) { return queue->GetUserEvents(context, states); })
        ->Then(WhileAlive(this,
                          [=, this](const EventList &received) {
                              // Sending comes before the merge, so that the merge sees its
                              // outcome. For a request of the previous player, sent is at most
                              // lastOfOtherPlayer and no copy is sent.
                              return isWhole && sent > lastOfOtherPlayer
                                         ? SendUnlisted(received, states, sent)
                                         : CommonSdk::CompletedFuture(*parts.executor, received);
                          }))
        ->Then(WhileAlive(this,
                          [=, this](const EventList &received) {
                              std::vector<GemUserEventFuture> merged;
                              for (const GemUserEventPtr &online : received) {
                                  // The uuid names the copy's file, so an event whose uuid is
                                  // unfit for that is left out while the rest goes on.
                                  if (OfflineEvents::IsFileName(online->Uuid))
                                      merged.push_back(MergeOnlineAndOfflineEvent(online, sent));
                                  else
                                      CommonSdk::LoggerManager::GetLogger("Kelvane.GemSdk.GemService")
                                          .Warn("Skipped an event with the uuid \"{0}\"", online->Uuid);
                              }
                              return AllOf(*parts.executor, merged);
                          }))
        ->Then(WhileAlive(this,
                          [=, this](const CommonSdk::FutureCollectorValue<GemUserEventPtr> &merged) {
                              if (isWhole)
                                  RemoveInvalidEvents(merged.completed);
                              else
                                  RemoveExpiredOfflineEvents();
                              return merged.completed;
                          }))
        ->Recover(WhileAlive(this, [=, this](const std::exception_ptr &failure) {
            // Takes a failure of any step above, merging included. Without a fitting copy, or
            // outside offline mode, the caller gets the failure and not an empty list, which would
            // look like a player without events.
            const EventList kept = KeptUserEvents(states);
            if (kept.empty())
                std::rethrow_exception(Unwrap(failure));
            return kept;
        }));
}

FuturePtr<EventList> GemService::SendUnlisted(const EventList &listed, const std::vector<GemUserEventState> &states,
                                              Number sent) {
    std::vector<GemUserEventFuture> answers;
    for (const std::string &uuid : offlineEvents.Uuids()) {
        if (!offlineEvents.IsChanged(uuid) || std::ranges::count(listed, uuid, &GemUserEvent::Uuid) > 0)
            continue;
        const GemUserEventPtr evt = offlineEvents.ReadEventFromLocalStorage(uuid);
        if (!evt || IsOvertaken(*evt, sent) || RemoveOfflineEventIfExpired(*evt))
            continue;
        ApplyStateRules(*evt);
        // Recover turns a failed send into the event itself, so that one failure does not fail the
        // whole list. Any failure but the one below leaves the copy in place.
        answers.push_back(
            Send(evt, NoteChange(evt))->Recover(WhileAlive(this, [=, this](const std::exception_ptr &failure) {
                // The event no longer exists, so its copy is removed.
                if (CommonSdk::IsFailureOf<GemNotFoundException>(failure))
                    offlineEvents.Remove(uuid);
                return evt;
            })));
    }
    if (answers.empty())
        return CommonSdk::CompletedFuture(*parts.executor, listed);
    // The first answer was given before these changes were sent, so the list is fetched again,
    // with a new context.
    return AllOf(*parts.executor, answers)
        ->Then(WhileAlive(this, [this](const CommonSdk::FutureCollectorValue<GemUserEventPtr> &) { return Context(); }))
        ->Then(
            [states, queue = parts.queue](const Dictionary &context) { return queue->GetUserEvents(context, states); });
}

GemUserEventFuture GemService::GetUserEvent(const std::string &eventUuid) {
    const Number sent = ++lastNumber;
    return Context()
        ->Then([eventUuid, queue = parts.queue](const Dictionary &context) {
            return queue->GetUserEvent(context, eventUuid);
        })
        ->Then(WhileAlive(this,
                          [=, this](const GemUserEventPtr &online) {
                              if (!OfflineEvents::IsFileName(online->Uuid))
                                  throw GemException("The uuid \"{0}\" cannot be used", online->Uuid);
                              return MergeOnlineAndOfflineEvent(online, sent);
                          }))
        ->Recover(WhileAlive(this, [=, this](const std::exception_ptr &failure) {
            return HandleUnableToGrabEvent(failure, eventUuid);
        }));
}

// The order of the tests decides who wins: a newer version found by Newest, then the cases that
// store nothing, an unchanged copy, a changed copy that is sent as it is, and last a merge. What
// is left ends in Confirm, also when no copy can be read.
GemUserEventFuture GemService::MergeOnlineAndOfflineEvent(const GemUserEventPtr &online, Number sent) {
    const auto done = [this](const GemUserEventPtr &evt) { return CommonSdk::CompletedFuture(*parts.executor, evt); };
    if (const GemUserEventPtr newer = Newest(*online, sent))
        return done(newer);
    if (online->Category() == GemEventCategory::Solo || sent <= lastOfOtherPlayer)
        return done(online);
    if (!IsOfflineMode()) {
        // AwaitsPlace is asked first because ApplyStateRules may change the event. ApplyStateRules
        // stands on the left of || so that it runs in either case.
        const bool awaitsPlace = AwaitsPlace(*online);
        return ApplyStateRules(*online) || awaitsPlace ? UpdateEvent(online) : done(online);
    }

    // Most events have not changed, which can be told without reading the copy.
    if (offlineEvents.IsWritten(online->Uuid, online->ToString()))
        return Confirm(online);
    GemUserEventPtr inHand = offlineEvents.ReadEventFromLocalStorage(online->Uuid);
    if (inHand && *inHand != *online) {
        // The device's copy is sent without merging: the service knows which changes it has accepted already, and
        // whether another device has changed the event since.
        const std::optional<DateTime> changedHere = inHand->UpdatedAt, changedThere = online->UpdatedAt;
        // Times of 10:00 here and 10:05 there send the device's copy. Equal times, or a copy
        // without changes, go on to the resolver; two missing times count as equal.
        if (offlineEvents.IsChanged(online->Uuid) && changedHere != changedThere) {
            ApplyStateRules(*inHand);
            return SendChange(inHand);
        }
        // Taken before Merge, which gets the event by pointer and may change it or return the same
        // object. Comparing with online afterwards could miss a difference.
        const std::string before = online->DeterministicJson();
        inHand = offlineModeConflictResolver->Merge(nullptr, inHand, online);
        if (inHand->DeterministicJson() != before) {
            ApplyStateRules(*inHand);
            return UpdateEvent(inHand);
        }
    }
    return Confirm(online);
}

GemUserEventFuture GemService::Confirm(const GemUserEventPtr &online) {
    online->Offline = false;
    // Stores the service's event before UpdateEvent sends a change. The request then tells on which version the change
    // is based, so that the service adds nothing up twice.
    offlineEvents.WriteEventToLocalStorage(online);
    const bool awaitsPlace = AwaitsPlace(*online);
    return ApplyStateRules(*online) || awaitsPlace ? UpdateEvent(online)
                                                   : CommonSdk::CompletedFuture(*parts.executor, online);
}

// Tells whether the copy was removed. With a timeout of 30 days, an ExpireDuration of 45 days
// keeps it until 45 days after EndsAt, while 10 days or none leave it at 30.
bool GemService::RemoveOfflineEventIfExpired(const GemUserEvent &evt) {
    TimeSpan kept = TimeSpan::FromDays(parts.offlineEventStorageTimeoutDays);
    // Keeps the copy at least until the event's prizes expire, as it may hold a prize that the servers don't know of
    // yet.
    if (evt.Event && evt.Event->Timing)
        kept = std::max(kept, evt.Event->Timing->ExpireDuration.value_or(kept));
    // While the servers' time is unknown, a copy with an end is kept. A copy without EndsAt has no
    // term to wait for and is removed.
    if (evt.EndsAt && (!ServersTime::IsKnown() || ServersTime::Now() <= *evt.EndsAt + kept))
        return false;
    offlineEvents.Remove(std::string(evt.Uuid));
    return true;
}

void GemService::RemoveExpiredOfflineEvents() {
    for (const std::string &uuid : offlineEvents.Uuids())
        if (const GemUserEventPtr evt = offlineEvents.ReadEventFromLocalStorage(uuid))
            RemoveOfflineEventIfExpired(*evt);
}

// Expects the events of a whole list. It matches by the definition's id, which several events may
// share, so a copy with another uuid stays until it expires if its definition is listed. Of the
// others, changed copies stay, as they hold what the service may lack.
void GemService::RemoveInvalidEvents(const EventList &validEvents) {
    std::set<std::string> ids;
    for (const GemUserEventPtr &evt : validEvents)
        ids.insert(evt->Id);
    for (const std::string &uuid : offlineEvents.Uuids()) {
        const GemUserEventPtr evt = offlineEvents.ReadEventFromLocalStorage(uuid);
        if (evt && ids.contains(evt->Id))
            RemoveOfflineEventIfExpired(*evt);
        else if (evt && !offlineEvents.IsChanged(uuid))
            offlineEvents.Remove(uuid);
    }
}

void GemService::RemoveAllOfflineEvents() {
    for (const std::string &uuid : offlineEvents.Uuids())
        offlineEvents.Remove(uuid);
    changes.clear();
    // Marks all numbers given so far as the previous player's. If lastNumber is 7 here, the answer
    // to request 7 is no longer stored, while the next request gets 8 and passes.
    lastOfOtherPlayer = lastNumber;
}

// In offline mode the failure gives way to the copy, or to GemOfflineEventNotFound if there is
// none. The caller's uuid is tested here before it is used to read a file.
GemUserEventPtr GemService::HandleUnableToGrabEvent(const std::exception_ptr &failure, const std::string &eventUuid) {
    if (!IsOfflineMode())
        std::rethrow_exception(failure);
    const GemUserEventPtr evt =
        OfflineEvents::IsFileName(eventUuid) ? offlineEvents.ReadEventFromLocalStorage(eventUuid) : nullptr;
    if (!evt)
        throw GemOfflineEventNotFound("Offline event doesn't exist at {0}",
                                      GemUserEvent::OfflineFilepathBuilder(eventUuid).string());
    evt->Offline = true;
    return evt;
}

EventList GemService::KeptUserEvents(const std::vector<GemUserEventState> &states) {
    EventList events;
    if (!IsOfflineMode())
        return events;
    for (const std::string &uuid : offlineEvents.Uuids()) {
        const GemUserEventPtr evt = offlineEvents.ReadEventFromLocalStorage(uuid);
        if (!evt || RemoveOfflineEventIfExpired(*evt))
            continue;
        evt->Offline = true;
        if (std::ranges::count(states, evt->State) == 0)
            continue;
        if (ApplyStateRules(*evt))
            offlineEvents.WriteChange(evt);
        events.push_back(evt);
    }
    return events;
}

void GemService::OfflineModeConflictResolver(std::shared_ptr<IConflictResolver> resolver) {
    offlineModeConflictResolver = std::move(resolver);
}

}

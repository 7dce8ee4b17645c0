/*
 * Keeps a stored queue of reports and posts the one at its front. AddEventToQueue saves a report
 * and schedules PerformTracking, which starts sending unless that is already under way. The answer
 * reaches OnTracked: an accepted report leaves the queue and the next one follows, while a failure
 * starts a timer that sends the front again. The flag trackingInProgress stays set during that
 * wait, so two attempts never overlap.
 */
#include "GameServices/crm/v3/tracking/PersistenceActionEventTracker.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/analytics/AnalyticsInnerTracker.h"
#include "GameServices/crm/v3/CustomerRelationshipManagerV3.h"

namespace gs::crm::v3::tracking {

using data::Data;

// A report from storage has no handler, so nobody is told of its result.
std::shared_ptr<TrackingEvent> TrackingEvent::FromObj(const Dictionary &persistedData) {
    return Create(data::Data::Get<std::string>(persistedData, "i"), data::Data::Get<std::string>(persistedData, "u"),
                  data::Data::Get<Dictionary>(persistedData, "d"), {});
}

void TrackingEvent::NotifyTrackingResolvedResult(bool succeeded) {
    // The handler is removed before it is called, so a report that fails many times tells its
    // handler only once.
    std::exchange(onTrackingEventResolved, {})(*this, {succeeded});
}

// A buffer size below 1 is raised to 1, so that a new report always fits. Registering comes after
// all other members are set, since it may call Recover, which fills the queue.
PersistenceActionEventTracker::PersistenceActionEventTracker(const environment::Environment &env,
                                                             system::SystemServices &sys, net::Network &net,
                                                             persist::Persistence &persistence,
                                                             CustomerRelationshipManagerV3 &customerRelationshipManager,
                                                             analytics::AnalyticsInnerTracker &analyticsInnerTracker,
                                                             std::string trackingUrl,
                                                             const RequestHeaders &requestHeaders)
    : sys(sys), backOff(sys), network(net), customerRelationshipManager(customerRelationshipManager),
      analyticsInnerTracker(analyticsInnerTracker), trackingUrl(std::move(trackingUrl)),
      maxSize(size_t(std::max(1, Data::OptPath<int32_t>(env.StartupInfo(), DEFAULT_MAX_SIZE, "crm", "v3",
                                                        "eventTracker", "maxBufferSize")))),
      requestHeaders(requestHeaders), retry(sys) {
    handle = persistence.Register(*this);
    PerformTracking();
}

void PersistenceActionEventTracker::AddEventToQueue(std::string_view eventType, const std::string &eventId,
                                                    const Dictionary &trackingData, TrackingEventHandler onResolved) {
    // The address is fixed now and stored with the report. The id "a1" with the type "start" gives
    // the tracking URL followed by "/a1/start".
    const Event event = TrackingEvent::Create(eventId, Format("{0}/{1}/{2}", trackingUrl, eventId, eventType),
                                              trackingData, std::move(onResolved));
    trackingEventQueue.push_back(event);
    Event dropped;
    // A full queue loses its oldest report: with a limit of 50, the 51st pushes out the first.
    // That may be the one being sent.
    if (trackingEventQueue.size() > maxSize) {
        dropped = trackingEventQueue.front();
        trackingEventQueue.erase(trackingEventQueue.begin());
    }
    SaveQueue();
    sys.DelayedExecution(SAVING_TIME, Delegate(this, &PersistenceActionEventTracker::PerformTracking));
    // Handlers run only after the queue has been changed and saved, as they may add reports
    // themselves.
    if (dropped)
        dropped->NotifyTrackingResolvedResult(false);
    // Calls the handler now: the last attempt has failed, and the next one may be minutes away.
    if (retry.IsPending())
        sys.DelayedExecution(0, {this, [event] { event->NotifyTrackingResolvedResult(false); }});
}

std::set<std::string> PersistenceActionEventTracker::UnreportedCompletions() const {
    std::set<std::string> actionIds;
    for (const Event &event : trackingEventQueue) {
        const auto actionId = Lenient<std::string>(event->Data(), "actionId");
        // A report does not store its type, so a completion is known by the end of its address.
        // Those sent to an earlier tracking URL are left out, and so are those whose data has no
        // action id.
        if (actionId && event->Url().starts_with(trackingUrl + "/") && event->Url().ends_with(COMPLETE_EVENT))
            actionIds.insert(*actionId);
    }
    return actionIds;
}

void PersistenceActionEventTracker::PerformTracking() {
    // Nothing is lost by returning here during an attempt, as OnAccepted calls this method again
    // for the reports that wait.
    if (trackingEventQueue.empty() || trackingInProgress)
        return;
    trackingInProgress = true;
    InternalPerformTracking();
}

// The queue must not be empty. This holds after a wait too: until a report is accepted, entries
// leave the queue only when a newer one has been added. The front may then be another report than
// the one that failed.
void PersistenceActionEventTracker::InternalPerformTracking() {
    const Event event = trackingEventQueue.front();
    network.Load(net::NetworkRequest({.url = event->Url(),
                                      .method = net::NetworkRequestMethod::Post,
                                      .headers = requestHeaders.Get(),
                                      .contentType = std::string(net::NetworkRequest::ContentTypeJson),
                                      .timeout = TIMEOUT,
                                      .body = event->Data(),
                                      .callback = {this, [this, event](const net::NetworkResponse &response) {
                                                       // Only the status 200 counts as accepted, and any
                                                       // other leads to another attempt. The callback
                                                       // shares ownership of the report, which may leave
                                                       // the queue before the answer comes.
                                                       OnTracked(event, response.Status == 200, response.GetJSONBody());
                                                   }}}));
}

void PersistenceActionEventTracker::OnTracked(const Event &event, bool succeeded, const Value &body) {
    if (succeeded) {
        // The report is still in the queue during this call, so UnreportedCompletions can still
        // name its action.
        event->NotifyTrackingResolvedResult(true);
        if (IsAlive())
            OnAccepted(event, body);
        return;
    }
    // The timer starts before the handlers are called, so a report that a handler adds finds it
    // pending and is told of the failure as well.
    retry.Start(backOff.NextBackOff(), {this, &PersistenceActionEventTracker::InternalPerformTracking});
    // Tells the handlers of all waiting events that sending has failed, as none is sent before the next attempt.
    const std::vector<Event> waiting = trackingEventQueue;
    // The loop below runs over a copy, because handlers may change the queue. This report is told
    // separately, as it may have been dropped from the queue. If it is still there, its second
    // call finds no handler.
    event->NotifyTrackingResolvedResult(false);
    for (const Event &other : waiting)
        other->NotifyTrackingResolvedResult(false);
}

void PersistenceActionEventTracker::OnAccepted(const Event &event, const Value &body) {
    backOff.Reset();
    // Must be cleared before the call of PerformTracking at the end, which would otherwise return
    // at once.
    trackingInProgress = false;
    // The report may have been dropped from a full queue in the meantime.
    if (!trackingEventQueue.empty() && *trackingEventQueue.front() == *event) {
        trackingEventQueue.erase(trackingEventQueue.begin());
        SaveQueue();
    }
    // The answer can carry news for other services. A missing fingerprint or bundle id is passed
    // over, while the A/B tests are looked for in the whole dictionary.
    if (const Dictionary news = Data::As(body)) {
        if (const auto fingerprint = Lenient<std::string>(news, KEY_FINGERPRINT))
            analyticsInnerTracker.TrackConfigFingerprint(*fingerprint);
        customerRelationshipManager.TrackABTests(news);
        if (const auto bundleId = Lenient<std::string>(news, KEY_BUNDLE_ID))
            customerRelationshipManager.FetchAssets(*bundleId);
    }
    // The next report follows without the delay that new ones get.
    PerformTracking();
}

void PersistenceActionEventTracker::SaveQueue() { handle->Persist(); }

void PersistenceActionEventTracker::Recover(const std::string &, uint32_t, const Dictionary &stored) {
    // Stored reports are appended in their order, so the oldest is still sent first. Without a
    // stored list the queue stays as it is.
    if (const List queue = Data::Opt<List>(stored, "q", nullptr)) {
        for (const Value &event : queue)
            trackingEventQueue.push_back(TrackingEvent::FromObj(Data::As(event)));
    }
    // If the handle is null, the constructor is still running, and sends the reports itself.
    if (handle)
        PerformTracking();
}

Dictionary PersistenceActionEventTracker::Persist(const std::string &) {
    const List queue;
    for (const Event &event : trackingEventQueue)
        queue.Add(event->Persist());
    return {{"q", queue}};
}

void PersistenceActionEventTracker::Describe(TypeDescription<PersistenceActionEventTracker>) {}
DESCRIBED_TYPE(PersistenceActionEventTracker, "gs.crm.v3.tracking.PersistenceActionEventTracker")

}

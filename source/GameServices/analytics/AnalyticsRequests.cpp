/*
 * Moves queued events to the collector and keeps requests stored until an answer settles them.
 * Flush packs the queue into a body, SendTrack numbers, stores and commits it, and SendNext hands
 * it to the network, one request for each timer call. OnReceiveNetworkCallback then removes the
 * entry from serverCallData or marks it STATE_ERROR. Marked entries go out again through
 * CheckPendings, ResendSome and Resend, when another request is made or the connection returns.
 * The request number is the key in serverCallData and links an answer to its entry.
 */
#include "Foundation/Lenient.h"
#include "Foundation/Uri.h"
#include "GameServices/analytics/DefaultAnalytics.h"
#include "GameServices/data/Data.h"
#include "GameServices/net/Network.h"
#include "GameServices/util/PathUtils.h"

// What the tracker posts to the collector, and what it stores until that has arrived.

namespace gs::analytics {

using data::Data;
using data::JSON;

namespace {

constexpr std::string_view urlKey = "url";
constexpr std::string_view bodyKey = "postParams";
constexpr std::string_view queryKey = "getParams";

constexpr std::string_view counterKey = "serverCallsCounter";
constexpr std::string_view requestsKey = "serverCallData";
constexpr std::string_view eventsKey = "eventsTracked";
constexpr std::string_view sessionKey = "lastSession";

// Integer division lets a 204 count as well as a 200. A 302 gives 3, so its request stays stored
// for another try.
bool HasArrived(const net::NetworkResponse &response) {
    return response.Result == net::NetworkResult::Success && response.Status / 100 == 2;
}

// Whether a server has refused the request. A 408 without an answer stands for a missing connection instead.
bool IsRefused(const net::NetworkResponse &response) {
    return response.Status / 100 == 4 && (response.Result == net::NetworkResult::Success || response.Status != 408);
}

}

// --- Batches ---

void DefaultAnalytics::CheckFlush() {
    // With a limit of 20, the twentieth event sets off the flush. Events tracked without
    // checkFlush can take the queue past the limit, hence >= and not ==.
    if (int64_t(eventsTracked.Count()) >= maxEvents)
        Flush();
}

void DefaultAnalytics::Flush() {
    // Events from an earlier run wait for the first session.
    if (startSessionDate && !eventsTracked.IsEmpty())
        InnerTrackEvent();
}

void DefaultAnalytics::InnerTrackEvent() {
    if (eventsTracked.IsEmpty())
        return logger.Error("InnerTrackEvent was called but there are no events");
    const Dictionary body;
    for (const Value &item : eventsTracked) {
        const Dictionary event = item.AsDictionary();
        // The key holds the session's name and a running number: in session 1700000000 the first
        // event of a run becomes events[1700000000][0]. StartSession leaves eventCount alone, so
        // later sessions of the run go on counting.
        body.Set(Format("events[{0}][{1}]", startSessionDate, eventCount++),
                 Dictionary{{"event_cd", event[KeyEventId]}, {"json_val", event[KeyEventData]}});
    }
    // Emptied before SendTrack, whose Save would otherwise store the same events twice, in the
    // queue and in the request.
    eventsTracked.Clear();
    SendTrack(QueueAddress(), body);
}

// --- Sending ---

std::string DefaultAnalytics::QueueAddress() const {
    return util::PathUtils::CombineFilePath(serverUrl->GetURL(), "process_queue.php");
}

Dictionary DefaultAnalytics::CollectorHeader() const {
    // Not stored with the request, so one that is sent again follows the setting of that moment.
    return useVantrelCollector ? Dictionary{{"X-Kelvane-Collector", "vantrel"}} : nullptr;
}

void DefaultAnalytics::SendTrack(const std::string &url, const Dictionary &body) {
    CheckPendings();
    // Stored with the request, so user_dttm stays the time at which the request was made, even if
    // it arrives hours later.
    const Dictionary query{{"application_cd", appId},
                           {"user_dttm", TimeStampText()},
                           {"user_cd", platformHelper->GetRealUserId().value_or("")}};
    if (!ostrel.empty())
        query.Set("ostrel", ostrel);
    // Persist stores the counter, so the next run goes on counting and doesn't overwrite requests
    // that are still stored.
    const uint32_t id = serverCallsCounter++;
    // With a full store the request still goes out, but without an entry: it is tried once, and a
    // failure loses it.
    if (int64_t(serverCallData.Count()) < maxOfflineRequests)
        serverCallData.Set(ToText(id),
                           Dictionary{{urlKey, url}, {bodyKey, body}, {queryKey, query}, {STATE, STATE_PENDING}});
    // Saves before the request is sent. After a kill, the same request goes out again, and the collector recognises it;
    // its events would otherwise be sent twice under different numbers.
    Save();
    persistence.Commit();
    leaving.push_back({id, url, query, body});
    if (!nextLeaving.IsPending())
        nextLeaving.Start(0, Delegate(this, &DefaultAnalytics::SendNext));
}

void DefaultAnalytics::SendNext() {
    const Leaving next = std::move(leaving.front());
    leaving.pop_front();
    if (!leaving.empty())
        nextLeaving.Start(0, Delegate(this, &DefaultAnalytics::SendNext));
    try {
        SendToServer(next.id, next.url, next.query, next.body);
    } catch (...) {
        // Drops the request, as it would fail each time. The error has been logged.
        serverCallData.Remove(ToText(next.id));
        Save();
    }
}

void DefaultAnalytics::SendAllNow() {
    while (!leaving.empty())
        SendNext();
    // SendNext starts the timer while requests remain, and takes the front of the queue without a
    // check. A call left over from the loop would find the queue empty.
    nextLeaving.Cancel();
}

void DefaultAnalytics::SendToServer(uint32_t id, const std::string &url, const Dictionary &query,
                                    const Dictionary &body) {
    // Takes the path of a failed answer, so the stored request is marked STATE_ERROR and waits for
    // CheckPendings.
    if (!CanSend()) {
        net::NetworkResponse response;
        response.Result = net::NetworkResult::Unknown;
        return OnReceiveNetworkCallback(response, id);
    }
    if (!body) {
        logger.Error("Can't send analytics request with null data. {0}, {1}", id, query);
        serverCallData.Remove(ToText(id));
        return Save();
    }
    try {
        // Captures the number and not the entry, which may be gone by the time the answer comes.
        const auto answer = [this, id](const net::NetworkResponse &response) {
            OnReceiveNetworkCallback(response, id);
        };
        network.Load(net::NetworkRequest({.url = AnalyticsServerUrl::Resolve(url),
                                          .method = net::NetworkRequestMethod::Post,
                                          .queryParams = query,
                                          .headers = CollectorHeader(),
                                          .contentType = std::string(net::NetworkRequest::ContentTypeWWWForm),
                                          .timeout = timeOut,
                                          .body = body,
                                          .callback = {this, answer},
                                          .compressBody = compressRequests}));
    } catch (...) {
        logger.Error("Something went wrong while trying to send data to server. Exception: {0}, Params - url: {1}, "
                     "query: {2}, data: {3}",
                     std::current_exception(), url, query, body);
        // Passed on because SendNext and ResendSome remove the entry of a request that throws.
        throw;
    }
}

void DefaultAnalytics::OnReceiveNetworkCallback(const net::NetworkResponse &response, uint32_t id) {
    const std::string key = ToText(id);
    const Dictionary request = DictionaryAt(serverCallData, key);
    if (IsRefused(response))
        logger.Error("Analytics bad request (status code:{0}): {1}", response.Status, JSON::Stringify(request));
    // There is no entry if the store was full when the request was made, or if it has been removed
    // since.
    if (!request)
        return;
    // No need to save: the next start treats every stored request as failed.
    if (!HasArrived(response) && !IsRefused(response))
        return request.Set(STATE, STATE_ERROR);
    // Reached by arrived and by refused requests, such as a 200 or a 400. A 503 has returned above
    // and is kept.
    serverCallData.Remove(key);
    Save();
}

// --- Sending again ---

void DefaultAnalytics::CheckPendings() {
    // Built afresh, so a list that is half worked through gets no duplicates. It holds keys and
    // not entries, since sending may change serverCallData.
    resending.clear();
    for (const auto &[key, request] : serverCallData) {
        if (Lenient<std::string>(request.AsDictionary(), STATE) == STATE_ERROR)
            resending.emplace_back(key);
    }
    // A call that is already scheduled will pick up the new list by itself.
    if (!nextResending.IsPending())
        ResendSome();
}

void DefaultAnalytics::ResendSome() {
    // Without a connection no request would arrive.
    if (resending.empty() || !CanSend())
        return;
    // Sending all requests at once would hold up the frame.
    constexpr size_t atOnce = 3;
    // Of 7 marked requests, 3 go now, 3 with the next timer call and 1 with the one after.
    for (size_t i = 0; i < atOnce && !resending.empty(); ++i) {
        const std::string key = resending.front();
        resending.pop_front();
        const Dictionary request = DictionaryAt(serverCallData, key);
        if (!request)
            continue;
        try {
            Resend(key, request);
        } catch (...) {
            // Drops the request, as it would fail each time. The error has been logged.
            serverCallData.Remove(key);
            Save();
        }
    }
    if (!resending.empty())
        nextResending.Start(0, Delegate(this, &DefaultAnalytics::ResendSome));
}

void DefaultAnalytics::Resend(const std::string &key, const Dictionary &request) {
    // Marked before sending, so that a CheckPendings during the wait for the answer doesn't send
    // the request a second time.
    request.Set(STATE, STATE_PENDING);
    const std::optional<uint32_t> id = TryParse<uint32_t>(key);
    const Dictionary body = DictionaryAt(request, bodyKey);
    const std::string url = serverUrl->ConvertUrlToCurrentProtocol(Lenient<std::string>(request, urlKey).value_or(""));
    // The key must be the number's own text. If "007" were taken as 7, the answer would look for
    // "7" and the entry would stay.
    if (!id || ToText(*id) != key)
        logger.Error("\"{0}\" can not be parsed to uint", key);
    else if (!body || body.IsEmpty())
        logger.Warn("Wrong data, postParams not available. {0}", JSON::Stringify(request));
    else if (!Uri::TryParse(AnalyticsServerUrl::Resolve(url)))
        logger.Error("Discarding wrong data because UriFormatException");
    else
        return SendToServer(*id, url, DictionaryAt(request, queryKey), body);
    serverCallData.Remove(key);
    Save();
}

void DefaultAnalytics::ConnectionStatusChanged(bool isAvailable) {
    try {
        connectionAvailable = isAvailable;
        if (isAvailable)
            CheckPendings();
    } catch (...) {
        logger.Error("Error during DefaultAnalytics.connectionStatusChanged", std::current_exception());
    }
}

// --- Storing ---

void DefaultAnalytics::Save() {
    if (IsAlive())
        handle->Persist();
}

Dictionary DefaultAnalytics::Persist(const std::string &) {
    return {{counterKey, serverCallsCounter},
            {requestsKey, serverCallData},
            {eventsKey, eventsTracked},
            {sessionKey, lastSession}};
}

bool DefaultAnalytics::IsSound(const Dictionary &data) const {
    // The events and the last session may be missing, since Recover then falls back to an empty
    // queue and to 0.
    return Lenient<uint32_t>(data, counterKey) && DictionaryAt(data, requestsKey);
}

void DefaultAnalytics::Recover(const std::string &, uint32_t, const Dictionary &data) {
    const auto counter = Data::Get<uint32_t>(data, counterKey);
    const auto stored = Data::Get<Dictionary>(data, requestsKey);
    const Dictionary requests;
    for (const auto &[key, value] : stored ? stored : Dictionary()) {
        if (!value.IsDictionary()) {
            logger.Warn("A stored request is unreadable: {0}", key);
            continue;
        }
        // A request that was under way when the app ended may never have arrived.
        value.AsDictionary().Set(STATE, STATE_ERROR);
        requests.Set(key, value);
    }

    const Value events = ValueAt(data, eventsKey);
    const List queue;
    for (const Value &event : events.IsList() ? events.AsList() : List()) {
        const Dictionary entry = Data::As(event);
        // FindQueued and InnerTrackEvent read both fields without a check, so an entry that lacks
        // either is left out here.
        if (ValueAt(entry, KeyEventId).IsText() && DictionaryAt(entry, KeyEventData))
            queue.Add(event);
        else
            logger.Warn("A stored event is unreadable");
    }
    // Assigned after everything has been read, so an exception above leaves the fields as they
    // were.
    serverCallsCounter = counter;
    serverCallData = requests;
    eventsTracked = queue;
    lastSession = Lenient<int64_t>(data, sessionKey).value_or(0);
}

}

/*
 * Builds and sends the HTTP requests for user events and turns the answers into results or
 * exceptions. Requests that go out directly pass through Send, which asks for the player's id
 * where needed, and SendAtOnce, which judges the status and unpacks the body. UpdateUserEvent
 * instead parks its PATCH in pendingRequests, where a newer one for the same address replaces it,
 * until TryPatch sends them all. Fetching events calls TryPatch first, so that waiting changes
 * leave before the read. Continuations that use the queue are guarded by WhileAlive or a Ref, as
 * it may be gone by then.
 */
#include "GemSdk/GemUserEventRequestQueue.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "GemSdk/Continuation.h"
#include "GemSdk/GemExceptions.h"
#include "SocialFrameSdk/ServiceAddress.h"

namespace Kelvane::GemSdk {

namespace {

using CommonSdk::HttpResponsePtr;
using Verbs = CommonSdk::HttpRequestBuilder<>;

CommonSdk::Logger &LogOfQueue() {
    static CommonSdk::Logger &log = CommonSdk::LoggerManager::GetLogger("Kelvane.GemSdk.GemUserEventRequestQueue");
    return log;
}

// The types of the answers, and the results that callers get from them. Lists of events may have null entries.

struct GemUserEventPostResponse {
    std::vector<Shared<GemUserEvent>> Events;

    IGemService::EventList Take() const {
        IGemService::EventList events;
        // Drops null entries, so that callers can use the events of the list without a test.
        std::ranges::copy_if(Events, std::back_inserter(events), [](const auto &evt) { return evt != nullptr; });
        return events;
    }
    static void Describe(TypeDescription<GemUserEventPostResponse> type) {
        type.Field<&GemUserEventPostResponse::Events>("userEvents");
    }
};

struct GemUserEventsGetResponse {
    std::map<std::string, Shared<GemUserEvent>> UserEvents;

    IGemService::UserEvents Take() const { return {UserEvents.begin(), UserEvents.end()}; }
    static void Describe(TypeDescription<GemUserEventsGetResponse> type) {
        type.Field<&GemUserEventsGetResponse::UserEvents>("userEvents");
    }
};

// Makes a missing event a failure, so that callers do not get a null event as a result.
GemUserEventPtr Present(const GemUserEventPtr &evt) {
    if (!evt)
        throw GemException("The answer has no user event");
    return evt;
}

struct GemUserEventPatchResponse {
    Shared<GemUserEvent> Event;

    GemUserEventPtr Take() const { return Present(Event); }
    static void Describe(TypeDescription<GemUserEventPatchResponse> type) {
        type.Field<&GemUserEventPatchResponse::Event>("userEvent");
    }
};
using GemUserEventGetResponse = GemUserEventPatchResponse;

struct GemUserEventConflictResponse {
    Shared<GemUserEvent> Event;
    Shared<GemUserEvent> LastTaken;

    static void Describe(TypeDescription<GemUserEventConflictResponse> type) {
        type.Field<&GemUserEventConflictResponse::Event>("userEvent")
            .Field<&GemUserEventConflictResponse::LastTaken>("lastTaken");
    }
};

struct GemUserEventDeleteResponse {
    bool Success = false;

    bool Take() const { return Success; }
    static void Describe(TypeDescription<GemUserEventDeleteResponse> type) {
        type.Field<&GemUserEventDeleteResponse::Success>("success");
    }
};

// Returns the result that an answer holds. An answer without an envelope is the result itself.
GemUserEventPvpGroup Take(const GemUserEventPvpGroup &group) { return group; }
// For their exact types, this overload and the one above win over the template below, which would
// look for a member Take.
GemUserEventPtr Take(const Shared<GemUserEvent> &evt) { return Present(evt); }
auto Take(const auto &envelope) { return envelope.Take(); }

}

bool PatchSerializeContractResolver(const Field &field) {
    // Goes by the name alone, at whatever depth the field sits: of a reward's fields, claimed and
    // awardedAt pass but claimedAt does not. As pvp itself is not kept, the scores and data inside
    // it are not reached.
    static constexpr std::string_view Keepers[] = {"data",    "state",     "scores",    "rewards",
                                                   "claimed", "awardedAt", "startedAt", "endsAt"};
    return std::ranges::count(Keepers, field.name) > 0;
}

GemUserEventRequestQueue::GemUserEventRequestQueue(Uri endpoint, PlayerIdFunc userIdFunc,
                                                   std::shared_ptr<CommonSdk::IExecutor> executor,
                                                   std::shared_ptr<CommonSdk::JsonHttpService> http,
                                                   int32_t sendLatency, int32_t timeoutMs)
    : endpoint(std::move(endpoint)), userIdFunc(std::move(userIdFunc)), executor(std::move(executor)),
      http(std::move(http)), sendLatency(sendLatency), timeoutMs(timeoutMs) {}

GemUserEventRequestQueue::Request GemUserEventRequestQueue::Build(Verb verb, const Path &path, const Query &query,
                                                                  const std::string &body,
                                                                  const Headers &headers) const {
    Verbs builder = verb(SocialFrameSdk::AddressBelow(endpoint, path, query));
    for (const auto &[name, value] : JsonHeaders)
        builder.Header(name, value);
    for (const auto &[name, value] : headers)
        builder.Header(name, value);
    builder.Timeout(timeoutMs);
    // An empty string means a request without a body, as for GET and DELETE. The bytes are copied
    // because the request outlives this reference.
    if (!body.empty())
        builder.Body(ByteView(body).Copy());
    return builder.Build();
}

// A 404 or 409 becomes an exception of its own if wording says so, since callers react to these:
// SendUnlisted, for example, removes a copy on GemNotFoundException. Any other status than 200
// fails, also 201 or 204, with the answer's text in the message.
template <typename Envelope>
auto GemUserEventRequestQueue::SendAtOnce(Wording wording, const Request &request) {
    const auto answer = http->Request(request)->Then([wording, request](const HttpResponsePtr<> &response) {
        const std::string &uri = request->Uri().AbsoluteUri();
        if (response->StatusCode() == 404 && wording.knowsNotFound) {
            LogOfQueue().Debug("{0} request for {1} was not found!", wording.verb, uri);
            throw GemNotFoundException("GemUserEvent not found at uri {0}", uri);
        }
        const std::string_view body = response->Body() ? ByteView(*response->Body()).Text() : std::string_view();
        if (response->StatusCode() == 409 && wording.knowsConflicts) {
            // If the answer holds no event, Present throws a GemException instead, so a
            // GemConflictException made here has the service's event. LastTaken may be null.
            const auto conflict = CommonSdk::FromJson<GemUserEventConflictResponse>(body);
            throw GemConflictException(Present(conflict.Event), conflict.LastTaken);
        }
        if (response->StatusCode() != 200)
            throw GemException("{0} request for {1} returned HTTP response {2}: {3}", wording.verb, uri,
                               response->StatusCode(), body);
        return response;
    });
    return CommonSdk::Detail::Deserialize<Envelope>(answer, {}, CommonSdk::Detail::JsonReading::Service)
        ->Then([](const HttpResponsePtr<Envelope> &response) { return Take(*response->Body()); });
}

template <typename Envelope, typename MakeRequest>
auto GemUserEventRequestQueue::Send(Wording wording, MakeRequest makeRequest) {
    // Both branches start from a completed future, so that makeRequest runs in a continuation,
    // where what it throws ends in the returned future. The lambda's form picks the branch: one
    // without a parameter has its address complete and needs no player id.
    if constexpr (std::invocable<MakeRequest &>)
        return CompletedFuture(*executor, true)->Then(WhileAlive(this, [=, this](bool) {
            return SendAtOnce<Envelope>(wording, makeRequest());
        }));
    else
        return CompletedFuture(*executor, true)
            ->Then(WhileAlive(this, [this](bool) { return userIdFunc(); }))
            ->Then(WhileAlive(this, [=, this](const std::string &playerId) {
                return SendAtOnce<Envelope>(wording, makeRequest(playerId));
            }));
}

GemUserEventFuture GemUserEventRequestQueue::GetUserEvent(const Dictionary &, const std::string &eventUuid) {
    // Runs during the call, while the GET is built in a later continuation, so a waiting PATCH is
    // handed over first.
    TryPatch();
    return Send<GemUserEventGetResponse>({"GET"}, [=, this](const std::string &playerId) {
        // includeConfig asks for the event's definition. Without one, Category() gives Solo and
        // GemService would not merge the event with the device's copy.
        const Request request =
            Build(Verbs::Get, {"devices", playerId, "userEvents", eventUuid}, {{"includeConfig", "true"}}, "");
        LogOfQueue().Debug("Queuing GET for URI {0}", request->Uri().AbsoluteUri());
        return request;
    });
}

FuturePtr<bool> GemUserEventRequestQueue::DeleteUserEvent(const Dictionary &, const std::string &eventUuid) {
    return Send<GemUserEventDeleteResponse>({"DELETE", false}, [=, this](const std::string &playerId) {
        const Request request = Build(Verbs::Delete, {"admin", "devices", playerId, "userEvents", eventUuid}, {}, "");
        LogOfQueue().Debug("Queuing DELETE for URI {0}", request->Uri().AbsoluteUri());
        return request;
    });
}

FuturePtr<IGemService::EventList> GemUserEventRequestQueue::GetUserEvents(const Dictionary &context,
                                                                          const States &states) {
    TryPatch();
    return Send<GemUserEventPostResponse>({"POST", false}, [=, this](const std::string &playerId) {
        // The key repeats for each state: Ready and InProgress give includeConfig=true,
        // state=Ready and state=InProgress.
        Query query{{"includeConfig", "true"}};
        for (const GemUserEventState state : states)
            query.emplace_back("state", NameOf(state));
        const std::string contextJson = Json::Stringify(context);
        const Request request =
            Build(Verbs::Post, {"devices", playerId, "userEvents"}, query, R"({ "context": )" + contextJson + " }");
        LogOfQueue().Debug("Queuing POST for URI {0} with context: {1}", request->Uri().AbsoluteUri(), contextJson);
        return request;
    });
}

FuturePtr<IGemService::UserEvents> GemUserEventRequestQueue::GetUserEvents(const std::string &eventUuid,
                                                                           const std::vector<std::string> &userIds) {
    TryPatch();
    // The ids come from the caller, so the lambda takes no parameter and userIdFunc is not asked.
    return Send<GemUserEventsGetResponse>({"GET", false}, [=, this] {
        return Build(Verbs::Post, {"userEvents", eventUuid}, {},
                     R"({ "userIds": )" + CommonSdk::ToJson(userIds) + " }");
    });
}

GemUserEventRequestQueue::Request GemUserEventRequestQueue::BuildPatch(const std::string &playerId,
                                                                       const std::string &eventUuid,
                                                                       const std::string &body,
                                                                       const Headers &headers) const {
    return Build(Verbs::Patch, {"devices", playerId, "userEvents", eventUuid}, {{"includeConfig", "true"}}, body,
                 headers);
}

GemUserEventFuture GemUserEventRequestQueue::UpdateUserEvent(const Dictionary &, const GemUserEvent &evt) {
    // Written to text during the call, as evt is a reference that may change or end before the
    // player's id is there. The request therefore holds the state of this moment.
    const std::string body = CommonSdk::ToJson(evt, CommonSdk::AdvancedFormatting::None, SerializerSettings);
    return CompletedFuture(*executor, true)
        ->Then(WhileAlive(this, [this](bool) { return userIdFunc(); }))
        ->Then(WhileAlive(this, [=, this, uuid = evt.Uuid](const std::string &playerId) {
            const Request request = BuildPatch(playerId, uuid, body);
            LogOfQueue().Debug("Executing PATCH for URI {0} with body: {1}", request->Uri().AbsoluteUri(), body);
            return Enqueue(request);
        }));
}

// The first waiting request sets the timer and later ones don't extend it, so a steady stream of
// changes still gets sent. Patches to addresses A, B and A leave two requests: the second body for
// A takes the first one's place, and both callers of A share one future, which gets the answer to
// the newer.
GemUserEventFuture GemUserEventRequestQueue::Enqueue(const Request &request) {
    if (!sendFuture)
        sendFuture = executor->Execute(sendLatency, [self = Ref(this)] {
            if (self)
                self->TryPatch();
        });
    for (PendingRequest &pending : pendingRequests)
        if (pending.request->Uri() == request->Uri()) {
            // The older body is dropped, not merged. A body must therefore hold all that is to be
            // kept, and UpdateUserEvent writes it from the event and not as a difference.
            pending.request = request;
            return pending.future;
        }
    return pendingRequests.emplace_back(request, executor->CreateSettableFuture<GemUserEventPtr>()).future;
}

void GemUserEventRequestQueue::TryPatch() {
    // Clearing sendFuture lets the next Enqueue set a new timer. Cancel spares a second run when a
    // read comes before the timer.
    if (const FuturePtr<> scheduled = std::exchange(sendFuture, nullptr))
        scheduled->Cancel();
    // The list is emptied before anything is sent, so a request that is enqueued meanwhile goes
    // into a new list and not into the one being walked.
    for (const auto &[request, future] : std::exchange(pendingRequests, {})) {
        const GemUserEventFuture answer = SendAtOnce<GemUserEventPatchResponse>({"PATCH"}, request);
        // Both continuations are attached to answer itself, so the future that Enqueue gave out
        // gets either the event or the error.
        answer->Then([future](const GemUserEventPtr &evt) { future->SetValue(evt); });
        answer->Catch([future](const std::exception_ptr &error) { future->SetException(error); });
    }
}

GemUserEventFuture GemUserEventRequestQueue::UpdateUserEventOneshot(const Dictionary &context,
                                                                    const GemUserEvent &evt) {
    Headers headers;
    const Value *const device = context.Find("ostrel"), *const confirmedAt = context.Find("confirmedAt");
    // The two headers belong together: with one value missing or null, neither is sent.
    if (device && confirmedAt && !device->IsNull() && !confirmedAt->IsNull())
        headers = Headers{{"X-Client-Id", Convert<std::string>(*device)},
                          {"X-Confirmed-At", Convert<std::string>(*confirmedAt)}};
    // Bypasses pendingRequests and so does not wait for the timer. The body is the whole event as
    // ToString writes it, and a 409 reaches the caller as a GemConflictException.
    return Send<GemUserEventPatchResponse>(
        {.verb = "PATCH", .knowsConflicts = true},
        [=, this, uuid = evt.Uuid, body = evt.ToString()](const std::string &playerId) {
            return BuildPatch(playerId, uuid, body, headers);
        });
}

FuturePtr<GemUserEventPvpGroup> GemUserEventRequestQueue::PatchPvpUser(const Dictionary &, const std::string &eventId,
                                                                       const std::string &groupId,
                                                                       const std::string &userId,
                                                                       const Dictionary &userBody) {
    // The answer is the group itself, without an envelope, which the first Take overload handles.
    // All ids are given, so no player id is asked for.
    return Send<GemUserEventPvpGroup>({"PATCH"}, [=, this] {
        return Build(Verbs::Patch, {"admin", "events", eventId, "groups", groupId, "users", userId}, {},
                     Json::Stringify(userBody));
    });
}

FuturePtr<GemUserEventPvpGroup> GemUserEventRequestQueue::AddFakePvpUser(const Dictionary &, const std::string &eventId,
                                                                         const std::string &groupId,
                                                                         const Dictionary &userBody) {
    return Send<GemUserEventPvpGroup>({"POST"}, [=, this] {
        return Build(Verbs::Post, {"admin", "events", eventId, "groups", groupId, "addFakeUser"}, {},
                     Json::Stringify(userBody));
    });
}

GemUserEventFuture GemUserEventRequestQueue::PutGemUserEvent(const Dictionary &, const std::string &userId,
                                                             const std::string &eventUuid,
                                                             const Dictionary &eventBody) {
    // Here the answer is the bare event, and Present turns a JSON null into a failure.
    return Send<Shared<GemUserEvent>>({"PUT"}, [=, this] {
        return Build(Verbs::Put, {"admin", "devices", userId, "userEvents", eventUuid}, {}, Json::Stringify(eventBody));
    });
}

}

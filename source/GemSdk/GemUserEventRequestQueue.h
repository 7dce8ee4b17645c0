#pragma once

#include "CommonSdk/Executor/Executor.h"
#include "CommonSdk/Http/JsonHttpService.h"
#include "GemSdk/GemExceptions.h"
#include "GemSdk/IGemService.h"

namespace Kelvane::GemSdk {

// Another device of the player has changed the event since this one last got it from the service. The service has
// accepted nothing.
class GemConflictException : public GemException {
public:
    GemConflictException(GemUserEventPtr present, GemUserEventPtr lastTaken)
        : GemException("Another device has changed the event {0}", present->Id), present(std::move(present)),
          lastTaken(std::move(lastTaken)) {}

    GemUserEventPtr present;
    // The event as the service last accepted it from this device, if the device never got the answer; otherwise null.
    GemUserEventPtr lastTaken;
};

// The requests to the live-event service. Any status but 200 fails with a GemException, such as a GemNotFoundException.
// Other failures are those of HTTP.
class IRequestQueue {
public:
    using EventList = IGemService::EventList;
    using UserEvents = IGemService::UserEvents;
    using States = std::vector<GemUserEventState>;

    virtual ~IRequestQueue() = default;

    virtual GemUserEventFuture GetUserEvent(const Dictionary &context, const std::string &eventUuid) = 0;
    virtual FuturePtr<bool> DeleteUserEvent(const Dictionary &context, const std::string &eventUuid) = 0;
    // Returns the player's events in these states. Sends all of `context`; the other functions send two of its entries
    // at most.
    virtual FuturePtr<EventList> GetUserEvents(const Dictionary &context, const States &states) = 0;
    virtual FuturePtr<UserEvents> GetUserEvents(const std::string &eventUuid,
                                                const std::vector<std::string> &userIds) = 0;
    // Waits for further changes of the same event, and sends the newest.
    virtual GemUserEventFuture UpdateUserEvent(const Dictionary &context, const GemUserEvent &evt) = 0;
    // Fails with a GemConflictException if another device has changed the event. This is checked only if the context
    // has "ostrel", this device's id, and "confirmedAt", the last UpdatedAt from the service in milliseconds.
    virtual GemUserEventFuture UpdateUserEventOneshot(const Dictionary &context, const GemUserEvent &evt) = 0;
    virtual FuturePtr<GemUserEventPvpGroup> PatchPvpUser(const Dictionary &context, const std::string &eventId,
                                                         const std::string &groupId, const std::string &userId,
                                                         const Dictionary &userBody) = 0;
    virtual FuturePtr<GemUserEventPvpGroup> AddFakePvpUser(const Dictionary &context, const std::string &eventId,
                                                           const std::string &groupId, const Dictionary &userBody) = 0;
    virtual GemUserEventFuture PutGemUserEvent(const Dictionary &context, const std::string &userId,
                                               const std::string &eventUuid, const Dictionary &eventBody) = 0;
};

// Whether a queued change sends this field. It sends only those that the client may change.
bool PatchSerializeContractResolver(const Field &field);

class GemUserEventRequestQueue final : public IRequestQueue, public Target {
public:
    using PlayerIdFunc = std::function<FuturePtr<std::string>()>;

    static constexpr std::pair<std::string_view, std::string_view> JsonHeaders[] = {
        {"Content-Type", "application/json"}, {"Accept", "application/json"}};
    static constexpr CommonSdk::JsonSettings SerializerSettings{
        .namesEnums = true, .omitsNulls = true, .contractResolver = &PatchSerializeContractResolver};

    // Both times are in milliseconds; the latency counts from the first change.
    GemUserEventRequestQueue(Uri endpoint, PlayerIdFunc userIdFunc, std::shared_ptr<CommonSdk::IExecutor> executor,
                             std::shared_ptr<CommonSdk::JsonHttpService> http, int32_t sendLatency, int32_t timeoutMs);

    GemUserEventFuture GetUserEvent(const Dictionary &context, const std::string &eventUuid) override;
    FuturePtr<bool> DeleteUserEvent(const Dictionary &context, const std::string &eventUuid) override;
    FuturePtr<EventList> GetUserEvents(const Dictionary &context, const States &states) override;
    FuturePtr<UserEvents> GetUserEvents(const std::string &eventUuid, const std::vector<std::string> &userIds) override;
    GemUserEventFuture UpdateUserEvent(const Dictionary &context, const GemUserEvent &evt) override;
    GemUserEventFuture UpdateUserEventOneshot(const Dictionary &context, const GemUserEvent &evt) override;
    FuturePtr<GemUserEventPvpGroup> PatchPvpUser(const Dictionary &context, const std::string &eventId,
                                                 const std::string &groupId, const std::string &userId,
                                                 const Dictionary &userBody) override;
    FuturePtr<GemUserEventPvpGroup> AddFakePvpUser(const Dictionary &context, const std::string &eventId,
                                                   const std::string &groupId, const Dictionary &userBody) override;
    GemUserEventFuture PutGemUserEvent(const Dictionary &context, const std::string &userId,
                                       const std::string &eventUuid, const Dictionary &eventBody) override;

private:
    using Request = CommonSdk::HttpRequestPtr<>;
    using Verb = CommonSdk::HttpRequestBuilder<> (*)(CommonSdk::HttpRequestBuilder<>::Address);
    using Path = std::vector<std::optional<std::string>>;
    using Query = std::vector<std::pair<std::string_view, std::optional<std::string>>>;
    using Headers = std::vector<std::pair<std::string_view, std::string>>;

    // The name of an operation in errors, and the meaning of HTTP statuses: with knowsNotFound, 404 means that the
    // event isn't there, and with knowsConflicts, 409 that another device has changed it.
    struct Wording {
        std::string_view verb;
        bool knowsNotFound = true;
        bool knowsConflicts = false;
    };
    struct PendingRequest {
        GemUserEventRequestQueue::Request request;
        CommonSdk::SettableFuturePtr<GemUserEventPtr> future;
    };

    Request Build(Verb verb, const Path &path, const Query &query, const std::string &body,
                  const Headers &headers = {}) const;
    // Sends the request that makeRequest returns. If makeRequest has a parameter, it gets the player's id. The answer
    // is read as an Envelope.
    template <typename Envelope, typename MakeRequest>
    auto Send(Wording wording, MakeRequest makeRequest);
    template <typename Envelope>
    auto SendAtOnce(Wording wording, const Request &request);
    Request BuildPatch(const std::string &playerId, const std::string &eventUuid, const std::string &body,
                       const Headers &headers = {}) const;
    GemUserEventFuture Enqueue(const Request &request);
    // Sends the queued changes now.
    void TryPatch();

    const Uri endpoint;
    const PlayerIdFunc userIdFunc;
    const std::shared_ptr<CommonSdk::IExecutor> executor;
    const std::shared_ptr<CommonSdk::JsonHttpService> http;
    const int32_t sendLatency;
    const int32_t timeoutMs;
    // At most one for each URL, in the order in which they came.
    std::vector<PendingRequest> pendingRequests;
    // The timer that will call TryPatch.
    FuturePtr<> sendFuture;
};

}

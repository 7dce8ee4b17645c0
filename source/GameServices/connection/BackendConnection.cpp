/*
 * Holds posted requests in a map until they are answered, timed out or cancelled, and sends them
 * when the worker asks for work. Post stores a request and notifies the worker; DoWork then either
 * connects or passes the pending requests to the backend by rising id. Answers, time-outs and
 * cancellations take the request out through Release, so the first of them wins and the later ones
 * find nothing. After a disconnect, whatever is still queued becomes pending and is sent again.
 */
#include "GameServices/connection/BackendConnection.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/net/NetworkResponse.h"
#include "GameServices/net/NetworkUtils.h"
#include "GameServices/system/SystemServices.h"

namespace gs::connection {

namespace {

// In milliseconds; the log text in Connect() names the same time as 5s and must be changed with
// it.
constexpr int32_t reconnectDelay = 5000;

net::NetworkResult NetworkResultOf(const Dictionary &answer) {
    return Lenient<net::NetworkResult>(answer, "_networkResult").value_or(net::NetworkResult::Unknown);
}

// The presence of "_error" alone decides between success and failure, whatever its value. An
// answer {"a": 1} has none of the special keys, so it gives the whole dictionary as "params", with
// the result Unknown, the status -1 and success true.
Dictionary EnvelopeOf(const Dictionary &answer) {
    const Value result = NetworkResultOf(answer);
    const int32_t status = Lenient<int32_t>(answer, "_statusCode").value_or(-1);
    if (!answer.Has("_error"))
        return {{"params", answer}, {"networkResult", result}, {"statusCode", status}, {"success", true}};
    return {{"error", net::NetworkUtils::TextOf(answer["_error"])},
            {"networkResult", result},
            {"statusCode", status},
            {"networkMessage", ToValue(Lenient<std::string>(answer, "_networkMessage"))},
            {"success", false}};
}

}

BackendConnection::BackendConnection(system::SystemServices &sys, backend::Backend &backend, oob::OOBManager &oob,
                                     worker::Worker &worker, checker::ConnectionChecker &connectionChecker)
    : sys(sys), backend(backend), oob(oob), worker(worker), connectionChecker(connectionChecker) {
    backend.SetDelegate(this);
    worker.SetDelegate(this);
}

uint32_t BackendConnection::Post(std::string_view name, const Dictionary &params, ConnectionCallback callback,
                                 int32_t timeout, bool immediate, bool deferOOB) {
    oob.ProcessRequest(params);
    const uint32_t id = requestCounter++;
    queue[id] = {.RequestId = id,
                 .Name = std::string(name),
                 .Params = params,
                 .Callback = std::move(callback),
                 .Timeout = timeout,
                 .DeferOOB = deferOOB};
    // The request must be in the queue by now, as an immediate notification may send it before
    // Post returns. Its callback may then run before the caller knows the id.
    worker.Notify(immediate);
    return id;
}

void BackendConnection::Cancel(uint32_t requestId) {
    if (!Release(requestId))
        throw MissingKeyError(Format("No request {0} is under way", requestId));
    // Also reached for a request that is still pending and was never handed to the backend.
    backend.CancelRequest(requestId);
}

std::optional<Request> BackendConnection::Release(uint32_t requestId) {
    auto node = queue.extract(requestId);
    if (!node)
        return std::nullopt;
    // The member is emptied before the call, so the timer is stopped once at most.
    std::exchange(node.mapped().CancelTimer, nullptr)();
    return std::move(node.mapped());
}

bool BackendConnection::HasWork(worker::Worker &) {
    // Requests that were sent and wait for their answer don't count as work.
    return IsAlive() && std::ranges::any_of(queue, [](const auto &entry) { return entry.second.Pending; });
}

// Does one thing per step: without a connection it only starts connecting, and the sending is left
// to a later step, which the callbacks of Connect() bring about.
void BackendConnection::DoWork(worker::Worker &) {
    if (!backend.IsConnected())
        return Connect();
    try {
        SendPending();
    } catch (...) {
        // A transport may answer at once, and the callback may throw. The queue must go on even then.
        worker.Resume(0);
        throw;
    }
    if (worker.Waiting())
        worker.Resume(0);
}

void BackendConnection::Connect() {
    const auto success = [this] {
        logger.Debug("connectCallback(): q={0}", queue.size());
        worker.Resume(0);
    };
    // The requests stay pending in the queue, so the next attempt finds them unchanged.
    const auto error = [this](const std::string &message) {
        logger.Debug("connectErrorCallback({0}), retrying in 5s", message);
        worker.Resume(reconnectDelay);
    };
    backend.Connect({this, success}, {this, error});
}

void BackendConnection::SendPending() {
    logger.Debug("sendPending(): q={0}", queue.size());
    // Sending may end requests and post new ones, which wait for the next step.
    const uint32_t end = requestCounter;
    // With the ids 3 and 4 queued, `end` is 5. If the callback of 3 posts a request, it gets the
    // id 5 and isn't sent in this round.
    for (auto next = queue.begin(); IsAlive() && next != queue.end() && next->first < end;) {
        const uint32_t id = next->first;
        if (next->second.Pending)
            Send(next->second);
        // Searches by the id again instead of advancing the iterator, because Send may have
        // removed this entry or others from the map.
        next = queue.upper_bound(id);
    }
}

void BackendConnection::Send(Request &request) {
    logger.Debug("RequestSend: q={0} r={1}", queue.size(), request);
    // Cleared before the backend is called, so that a disconnect during the call can set it again
    // without being overwritten.
    request.Pending = false;
    // Stops the timer of an earlier sending.
    std::exchange(request.CancelTimer, nullptr)();
    // The time starts with the sending, not with the posting, and starts anew if the request is
    // sent again. The timer keeps the id and not the reference, as the request may be gone when it
    // fires.
    if (request.Timeout > 0)
        request.CancelTimer =
            sys.DelayedExecution(request.Timeout, {this, [this, id = request.RequestId] { OnTimeout(id); }});
    // Hands over a copy, since an answer within this call would destroy the queued request.
    backend.SendRequest(Request(request));
}

// The backend isn't told about the time-out. An answer that comes later finds no request in
// OnResponse and is ignored.
void BackendConnection::OnTimeout(uint32_t requestId) {
    if (const std::optional<Request> request = Release(requestId)) {
        logger.Debug("requestTimeout(): q={0} r={1}", queue.size(), *request);
        request->Callback({{"timeout", true}});
    }
}

void BackendConnection::OnResponse(uint32_t requestId, const Dictionary &answer) {
    const size_t queued = queue.size();
    // Taken out before anything else is called, so the time-out can't fire any more, and a
    // callback that cancels this id gets the MissingKeyError.
    const std::optional<Request> request = Release(requestId);
    if (!request)
        return logger.Debug("onResponse(): q={0} i={1} r=gone, ignoring...", queued, requestId);
    logger.Debug("onResponse(): q={0} i={1} r={2} p={3}", queued, requestId, *request, answer);

    // Each of the following calls may end the client, so IsAlive is checked again.
    if (IsAlive() && !request->DeferOOB)
        oob.ProcessResponse(answer);
    if (IsAlive() && NetworkResultOf(answer) == net::NetworkResult::ConnectFailure)
        connectionChecker.NotifyStatusChange(false, false);
    if (IsAlive())
        request->Callback(EnvelopeOf(answer));
    if (IsAlive() && request->DeferOOB)
        oob.ProcessResponse(answer);
}

void BackendConnection::OnDisconnect() {
    logger.Debug("onDisconnect(): c={0} q={1} reconnecting...", backend.IsConnected(), queue.size());
    // This includes requests already sent but not answered; they go out again under the same id.
    // Their timers keep running until Send replaces them, so they can still time out while there
    // is no connection.
    for (auto &[id, request] : queue)
        request.Pending = true;
    worker.Restart();
}

void BackendConnection::Describe(TypeDescription<BackendConnection> type) {
    type.Constructor<system::SystemServices &, backend::Backend &, oob::OOBManager &, worker::Worker &,
                     checker::ConnectionChecker &>();
}
DESCRIBED_TYPE(BackendConnection, "gs.connection.BackendConnection")

}

/*
 * Sends web requests by blocking a thread until the answer is there. For Load that is the thread
 * on which Send is called. Each Get or Post gets an entry in `running` with its own thread, which
 * at its end has the timers run Complete; that removes the entry and calls back. The mutex guards
 * the list, which is used both by the threads that send and by the one that completes.
 */
#include "GameServices/net/DefaultNetwork.h"

#include "Foundation/Describe.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/net/DownloadHandlerStream.h"
#include "GameServices/net/HttpDate.h"
#include "GameServices/net/NetworkUtils.h"
#include "GameServices/system/SystemServices.h"

namespace gs::net {

static void SetPlainHeaders(WebRequest &request, const Dictionary &headers) {
    // Headers with these names are dropped without a message, in whatever case they are written.
    static const std::set<std::string_view, LessIgnoringCase> reserved{"Date", "Host", "Range", "Proxy-Connection",
                                                                       "Content-Length"};
    request.SetHeader("User-Agent", "gs.net.DefaultNetwork/1.0");
    for (const auto &[name, value] : headers) {
        const std::string text = NetworkUtils::TextOf(value);
        // The date is parsed and written anew in UTC, so it goes out in one format however the
        // caller wrote it.
        if (EqualsIgnoringCase(name, "If-Modified-Since"))
            request.SetHeader(name, ToText(HttpDate::Parse(text).ToUtc(), "R"));
        else if (!reserved.contains(name))
            request.SetHeader(name, text);
    }
}

DefaultNetwork::DefaultNetwork(system::SystemServices &system,
                               connection::checker::ConnectionChecker &connectionChecker,
                               const environment::Environment &env)
    : AbstractNetwork(system, env, connectionChecker, Type::Of<DefaultNetwork>()) {}

void DefaultNetwork::Cancel(uint32_t requestId) {
    logger.Debug("Cancel() requestId={0}", requestId);
    AbstractNetwork::Cancel(requestId);
}

void DefaultNetwork::Send(const NetworkRequest &request) {
    WebRequest web(std::string(VerbOf(request.Method)), request.BuildUrl());
    web.SetCookies(request.HttpStateContainer);
    web.SetUsesContinue(request.UseHttpContinue);
    SetPlainHeaders(web, request.Headers);
    if (request.Method == NetworkRequestMethod::Post)
        web.SetBody(request.Body);
    web.SendAndWait(TimeSpan::FromMilliseconds(request.Timeout));

    NetworkResponse response = ResponseOf(web);
    // Just connection errors keep the body from the stream. The body of an answer with an error
    // status is written to it too, so the caller must look at the result.
    if (request.DownloadStream && !web.IsConnectionError()) {
        DownloadHandlerStream handler(request.DownloadStream);
        // After a refused piece the content is not completed, and the failure replaces the result
        // below.
        if (handler.ReceiveData(std::exchange(response.Body, {})))
            handler.CompleteContent();
        if (handler.Failure()) {
            response.Result = NetworkResult::Unknown;
            response.ErrorMessage = MessageOf(handler.Failure());
        }
    }
    request.Callback(response);
}

NetworkResponse DefaultNetwork::ResponseOf(const WebRequest &request) const {
    NetworkResponse response;
    if (!request.IsConnectionError())
        TakeAnswer(response, request);
    // The order matters: a time-out is reported as such even if it also counts as a connection
    // error. A connection that broke after headers had arrived gives Unknown, one without headers
    // ConnectFailure.
    if (request.Failure() == WebFailure::Timeout)
        response.Result = NetworkResult::Timeout;
    else if (request.IsConnectionError() && !request.ResponseHeaders().empty())
        response.Result = NetworkResult::Unknown;
    else if (request.IsConnectionError() || request.IsHttpError())
        response.Result = NetworkResult::ConnectFailure;
    if (response.Result != NetworkResult::Success)
        response.ErrorMessage = request.Error();
    return response;
}

void DefaultNetwork::Send(const SimpleCall &call) {
    // Held until the thread is stored in its entry, so that Complete, which takes the same lock,
    // can't erase the entry before.
    const std::lock_guard lock(mutex);
    // Iterators of a std::list stay valid while other entries come and go, so Complete can use
    // this one later.
    const Running::iterator own = running.insert(running.end(), {call});
    const Action complete(this, [this, own] { Complete(own); });
    // A plain pointer suffices for the request: erasing an entry joins the thread before the
    // entry's call is destroyed, as members are destroyed in reverse order.
    own->thread = std::jthread([this, request = call.request.get(), complete](std::stop_token stop) {
        request->SendAndWait(TimeSpan::FromSeconds(100), stop);
        system.DelayedExecution(1, complete);
    });
}

void DefaultNetwork::Complete(Running::iterator ended) {
    std::unique_lock lock(mutex);
    // Moved out first, because the callback and the request are needed after the entry is gone.
    const SimpleCall call = std::move(ended->call);
    running.erase(ended);
    // The callback may start another Get or Post, whose Send locks this mutex, so calling it under
    // the lock would deadlock.
    lock.unlock();

    if (const std::string error = call.request->Error(); !error.empty())
        call.callback(NetworkCallbackStatus::Error, {{"id", call.id}, {"error", error}});
    else
        call.callback(NetworkCallbackStatus::Success,
                      {{"id", call.id}, {"result", ByteView(call.request->Body()).Text()}});
}

void DefaultNetwork::OnDispose() {
    const std::lock_guard lock(mutex);
    // Destroying each std::jthread requests its stop and waits for it to end, so this blocks until
    // the threads are done.
    running.clear();
}

void DefaultNetwork::Describe(TypeDescription<DefaultNetwork> type) {
    type.Constructor<system::SystemServices &, connection::checker::ConnectionChecker &,
                     const environment::Environment &>();
}
DESCRIBED_TYPE(DefaultNetwork, "gs.net.DefaultNetwork")

}

/*
 * Sends requests through a component in the scene, which waits for them and reports a result. The
 * component is created with the first request and serves all later ones until OnDispose cancels
 * them and destroys it. Both versions of Send give it a web request and a delegate. For Load, the
 * delegate builds a NetworkResponse and settles the download stream first; for Get and Post,
 * ProcessResult turns the result into a status and a dictionary.
 */
#include "GameServices/net/HostsideNetwork.h"

#include "Foundation/Describe.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/net/DownloadHandlerStream.h"
#include "GameServices/net/HostsideNetworkComponent.h"
#include "GameServices/net/NetworkUtils.h"
#include "GameServices/system/SystemServices.h"
#include "Hostside/Scene/SceneObject.h"

namespace gs::net {

static std::shared_ptr<DownloadHandlerStream> HandlerFor(const NetworkRequest &request) {
    // Without a stream there is no handler, and the body is read from the web request itself.
    if (!request.DownloadStream)
        return nullptr;
    if (request.StreamUseAsync)
        return std::make_shared<DownloadHandlerAsyncStream>(request.DownloadStream);
    return std::make_shared<DownloadHandlerStream>(request.DownloadStream);
}

HostsideNetwork::HostsideNetwork(system::SystemServices &system, const environment::Environment &env,
                                 connection::checker::ConnectionChecker &connectionChecker)
    : AbstractNetwork(system, env, connectionChecker, Type::Of<HostsideNetwork>()) {}

HostsideNetworkComponent &HostsideNetwork::Component() {
    if (!component) {
        SceneObject *host = SceneObject::New(*env.Qualify("gsHostsideNetwork"));
        // Requests in progress depend on the component, so its host must not go away with the
        // scene in which it was made.
        host->SurviveSceneLoads();
        component = host->AddComponent<HostsideNetworkComponent>();
        component->Network = this;
    }
    return *component;
}

void HostsideNetwork::OnDispose() {
    if (!component)
        return;
    // Requests are cancelled while the component still exists. It points back to this object, so
    // it must not be left behind.
    component->CancelAll();
    DestroyImmediate(component->Host());
}

void HostsideNetwork::Cancel(uint32_t requestId) {
    // The base class forgets a request that still waits for the probe; the component handles one
    // already sent. Checking the field instead of calling Component() avoids creating a scene
    // object just to cancel.
    AbstractNetwork::Cancel(requestId);
    if (component)
        component->CancelRequest(requestId);
}

void HostsideNetwork::Post(std::string_view id, std::string_view url, const Dictionary &query, const Bytes &postData,
                           float timeout, NetworkCallback callback, const Dictionary &headers) {
    // An empty body turns the call into a GET. Form data doesn't come through here, since the base
    // class calls its own version directly.
    if (!postData.empty())
        return AbstractNetwork::Post(id, url, query, postData, timeout, std::move(callback), headers);
    logger.Warn("Post() post data is empty or null. Calling Get() method");
    Get(id, url, query, timeout, std::move(callback));
}

std::shared_ptr<WebRequest> HostsideNetwork::CreateRequest(const NetworkRequest &request) {
    const auto web = std::make_shared<WebRequest>(std::string(VerbOf(request.Method)), request.BuildUrl());
    web->SetUsesContinue(request.UseHttpContinue);
    web->SetBody(request.Body);
    for (const auto &[name, value] : request.Headers)
        web->SetHeader(name, NetworkUtils::TextOf(value));
    return web;
}

void HostsideNetwork::Send(const NetworkRequest &request) {
    const std::shared_ptr<WebRequest> web = CreateRequest(request);
    const std::shared_ptr<DownloadHandlerStream> handler = HandlerFor(request);
    if (handler) {
        web->SetDownloadHandler(handler);
        // The limit is set just for downloads into a stream: 512 << 20 is 536,870,912 bytes.
        web->SetSizeLimit(DownloadHandlerStream::MaxLength);
    }
    // The closure shares ownership of the web request and the handler, so both last until the
    // answer. Id and callback are copied, as the reference to the request may not last that long.
    const auto answer = [this, web, handler, id = request.RequestId,
                         callback = request.Callback](NetworkResult result) {
        logger.Debug("Load callback: id={0} result={1}", id, result);
        NetworkResponse response = CreateNetworkResponse(result, *web, id);
        // An async write reports its error just when it is waited for, so this must precede the
        // check for a failure. It also ensures that nothing writes to the stream any more when the
        // callback gets it.
        if (handler)
            handler->FinishWriting();
        // If the stream has refused the data, that is neither a failure of the connection nor a success, so the result
        // is Unknown.
        if (handler && handler->Failure()) {
            response.Result = NetworkResult::Unknown;
            response.ErrorMessage = MessageOf(handler->Failure());
        }
        callback(response);
    };
    // Milliseconds become seconds. The cast keeps the fraction: 1500 gives 1.5.
    Component().WaitForRequest(web, float(request.Timeout) / 1000, {this, answer}, request.RequestId);
}

NetworkResponse HostsideNetwork::CreateNetworkResponse(NetworkResult result, const WebRequest &request,
                                                       uint32_t id) const {
    NetworkResponse response(id);
    response.Result = result;
    // The status is copied for each result, but headers and body just for a success.
    response.Status = request.ResponseCode();
    logger.Debug("hostsideRequest.isDone: {0}", request.IsOver());
    if (result == NetworkResult::Success)
        TakeAnswer(response, request);
    else if (!request.Error().empty())
        response.ErrorMessage = request.Error();
    return response;
}

// Unlike for Load, no request id is passed. The delegate's copy of the call keeps the web request
// alive.
void HostsideNetwork::Send(const SimpleCall &call) {
    Component().WaitForRequest(call.request, call.timeout,
                               {this, [call](NetworkResult result) { ProcessResult(call, result); }});
}

void HostsideNetwork::ProcessResult(const SimpleCall &call, NetworkResult result) {
    const WebRequest &request = *call.request;
    if (result != NetworkResult::Success) {
        // A time-out has its own text, whatever the request reports. Otherwise the request's error
        // is used, or a general text if it is empty.
        const std::string error = result == NetworkResult::Timeout ? "Timeout error."
                                  : request.Error().empty()        ? "Request error."
                                                                   : request.Error();
        return call.callback(NetworkCallbackStatus::Error, {{"id", call.id}, {"error", error}});
    }
    // Success here means that an answer came, whatever its status. For example, 204 / 100 is 2 and
    // gives Success, 403 gives BadRequest, and 404 or 500 gives Error. In each case the body goes
    // along as "result", so an error status has no "error" entry.
    const int64_t code = request.ResponseCode();
    const NetworkCallbackStatus status = code == 400 || code == 403 ? NetworkCallbackStatus::BadRequest
                                         : code / 100 == 2          ? NetworkCallbackStatus::Success
                                                                    : NetworkCallbackStatus::Error;
    // The entry "server" is present even without such a header, but then holds an empty Value.
    const auto server = request.ResponseHeaders().find("Server");
    call.callback(status, {{"id", call.id},
                           {"result", ByteView(request.Body()).Text()},
                           {"responseCode", code},
                           {"server", server == request.ResponseHeaders().end() ? Value() : server->second}});
}

void HostsideNetwork::Describe(TypeDescription<HostsideNetwork> type) {
    // The types follow the order of this constructor's parameters, which differs from that of
    // DefaultNetwork.
    type.Constructor<system::SystemServices &, const environment::Environment &,
                     connection::checker::ConnectionChecker &>();
}
DESCRIBED_TYPE(HostsideNetwork, "gs.net.HostsideNetwork")

}

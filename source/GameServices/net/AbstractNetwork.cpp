/*
 * Decides whether a request may go out now, must wait for a probe of the connection, or fails.
 * Load, Get and Post wrap their request in a closure and give it to CheckConnectivity, which runs
 * it at once or lets the checker run it. The closure then calls the derived class's Send or
 * answers with an error. Load also notes its id in awaitingProbe, and the closure stays silent if
 * Cancel has removed that id meanwhile. Once an answer is there, derived classes fill their
 * response with TakeAnswer.
 */
#include "GameServices/net/AbstractNetwork.h"

#include "Foundation/Lenient.h"
#include "GameServices/data/Data.h"
#include "GameServices/dlc/DownloadFolder.h"
#include "GameServices/net/NetworkUtils.h"
#include "GameServices/system/DeviceInfo.h"
#include "GameServices/system/SystemServices.h"
#include "Hostside/Web/WebRequest.h"

namespace gs::net {

static constexpr std::string_view noConnectivity = "No connectivity.";

AbstractNetwork::AbstractNetwork(system::SystemServices &system, const environment::Environment &env,
                                 connection::checker::ConnectionChecker &connectionChecker, const Type &ownClass)
    : system(system), env(env), logger(LoggerFactory::GetLogger(ownClass)), connectionChecker(connectionChecker) {}

void AbstractNetwork::OnConstructed() {
    if (IsAlwaysConnected())
        return;
    // Subscribed before the ping below, so that a change found by the first probe is not missed.
    connectionChecker.OnConnectionStatusChange.Add(
        {this, [this](const ConnectionStatusEventArgs &args) { RaiseStatusChange(args); }});
    connectionChecker.Ping(*this, nullptr);
}

// Where this is true, requests go out without a probe, and OnConstructed doesn't subscribe to
// status changes.
bool AbstractNetwork::IsAlwaysConnected() const {
    const system::DeviceInfo &device = system.DeviceInfo();
    return device.Platform() == system::Platform::Web || device.DeviceModel() == "jenkins";
}

void AbstractNetwork::CheckConnectivity(bool ignoreConnectivity, const Delegate<void(bool)> &proceed) {
    // Once the service has ended, `proceed` is not called at all, not even with false, so the
    // request's callback stays silent.
    if (!IsAlive())
        return;
    if (ignoreConnectivity || IsAlwaysConnected() || connectionChecker.HasConnectivity())
        proceed(true);
    else
        connectionChecker.Ping(*this, proceed);
}

void AbstractNetwork::Load(NetworkRequest request) {
    logger.Debug("Load() id={0} url={1} q={2}", request.RequestId, request.BuildUrl(), request.Query);
    if (dlc::DownloadFolder::IsFileAddress(request.Url))
        return ReadDownloadedFile(request);
    // Read before the request is moved into the closure, because the call at the end still needs
    // it.
    const bool ignoreConnectivity = request.IgnoreConnectivity;
    // Must come before CheckConnectivity, which may run the closure at once. The set can hold an
    // id twice: with two loads of id 7, each closure takes out one 7, while Cancel(7) erases both.
    awaitingProbe.insert(request.RequestId);
    auto proceed = [this, request = std::move(request)](bool isConnected) {
        // The extraction stands first so that the entry goes away in each case. A request with
        // noRequestId continues even if its entry is gone, so it can't be cancelled this way.
        if (!awaitingProbe.extract(request.RequestId) && request.RequestId != noRequestId)
            return;
        if (isConnected)
            return Send(request);
        NetworkResponse response;
        response.Result = NetworkResult::ConnectFailure;
        response.ErrorMessage = noConnectivity;
        // Set here, not received: no server has been asked.
        response.Status = 408;
        request.Callback(response);
    };
    CheckConnectivity(ignoreConnectivity, {this, std::move(proceed)});
}

void AbstractNetwork::ReadDownloadedFile(const NetworkRequest &request) {
    // Holds a copy of the request, since the reference may be gone when the timer runs this.
    const auto read = [this, request] {
        NetworkResponse response(request.RequestId);
        if (!awaitingProbe.extract(request.RequestId) && request.RequestId != noRequestId)
            return;
        try {
            response.Body = dlc::DownloadFolder::Read(request.Url);
            response.Status = 200;
        } catch (const Error &error) {
            response.Result = NetworkResult::Unknown;
            response.ErrorMessage = error.Message();
        }
        // The exchange empties the body, so the content reaches the caller either through the
        // stream or in the response, not in both.
        if (request.DownloadStream)
            request.DownloadStream->Write(std::exchange(response.Body, {}));
        request.Callback(response);
    };
    // Entered before the read is scheduled, so that a Cancel in between finds the id and the
    // callback is not made.
    awaitingProbe.insert(request.RequestId);
    system.DelayedExecution(0, {this, read});
}

void AbstractNetwork::Get(std::string_view id, std::string_view url, const Dictionary &query, float timeout,
                          NetworkCallback callback, bool ignoreConnectivity) {
    logger.Debug("Get() id={0} url={1} q={2}", id, url, query);
    const auto request = std::make_shared<WebRequest>("GET", NetworkUtils::GenerateUrlWithQuery(url, query));
    SendWhenConnected({std::string(id), request, timeout, std::move(callback)}, ignoreConnectivity);
}

void AbstractNetwork::Post(std::string_view id, std::string_view url, const Dictionary &query,
                           const Dictionary &postData, float timeout, NetworkCallback callback) {
    if (!postData)
        return logger.Error("Post data cannot be null. {0}, {1}, {2}", id, url, query);
    // The qualified name bypasses virtual dispatch: a derived class's override of the byte version
    // is not reached from here. Form data that is empty but not null therefore still goes out as a
    // POST.
    AbstractNetwork::Post(id, url, query, ByteView(NetworkUtils::ToWWWForm(postData)).Copy(), timeout,
                          std::move(callback), {{"Content-Type", NetworkRequest::ContentTypeWWWForm}});
}

void AbstractNetwork::Post(std::string_view id, std::string_view url, const Dictionary &query, const Bytes &postData,
                           float timeout, NetworkCallback callback, const Dictionary &headers) {
    // Logs just the size of the body, not its content.
    logger.Debug("Post() id={0} url={1} q={2} d={3}", id, url, query, Format("{0} bytes", postData.size()));
    const auto request = std::make_shared<WebRequest>("POST", NetworkUtils::GenerateUrlWithQuery(url, query));
    request->SetBody(postData);
    // The headers are null by default, and an empty dictionary then takes their place in the loop.
    for (const auto &[name, value] : headers ? headers : Dictionary())
        request->SetHeader(name, NetworkUtils::TextOf(value));
    SendWhenConnected({std::string(id), request, timeout, std::move(callback)}, false);
}

// These calls have a text id and no entry in awaitingProbe, so Cancel doesn't stop them while they
// wait.
void AbstractNetwork::SendWhenConnected(SimpleCall call, bool ignoreConnectivity) {
    auto proceed = [this, call = std::move(call)](bool isConnected) {
        if (isConnected)
            Send(call);
        else
            call.callback(NetworkCallbackStatus::Error, {{"id", call.id}, {"error", noConnectivity}});
    };
    CheckConnectivity(ignoreConnectivity, {this, std::move(proceed)});
}

void AbstractNetwork::TakeAnswer(NetworkResponse &response, const WebRequest &request) const {
    response.Status = request.ResponseCode();
    response.Body = request.Body();
    // Names are stored in lower case so that the echoed headers below hit the same keys. If the
    // server sends "ETag: a" and the body has "_h" with "ETag": "b", both go to "etag", and "b"
    // remains.
    const Dictionary headers;
    for (const auto &[name, value] : request.ResponseHeaders())
        headers.Set(ToLower(name), value);
    response.SetHeaders(headers);
    logger.Debug("GetResponseHeaders: {0}", headers);

    const Dictionary echoed = EchoedHeaders(response);
    logger.Debug("_h headers: {0}", echoed);
    if (!echoed)
        return;
    for (const auto &[name, value] : echoed)
        response.Headers().Set(ToLower(name), NetworkUtils::TextOf(value));
    logger.Debug("merged headers: {0}", response.Headers());
}

Dictionary AbstractNetwork::EchoedHeaders(const NetworkResponse &response) const {
    // Most answers have no "_h", and need not be parsed.
    const std::string_view text = ByteView(response.Body).Text();
    // A cheap test of the text, which must begin with the brace itself: a body with a space before
    // it counts as having no echoed headers.
    if (!text.starts_with('{') || !Contains(text, "\"_h\""))
        return nullptr;
    try {
        return DictionaryAt(data::JSON::Parse<Dictionary>(text), "_h");
    } catch (const Error &) {
        // A body that can't be parsed is no failure of the request: the real headers stay as they
        // are. For status 202 it isn't even logged.
        if (response.Status != 202)
            logger.Debug("{0}", std::current_exception());
        return nullptr;
    }
}

}

/*
 * Turns requests into signed HTTP posts and hands their answers, or a dictionary with "_error", to
 * the delegate. The constructor completes the configuration, then OnConstructed recovers the saved
 * client id and builds the credential headers, both of which must be done before the first
 * request. SendRequest picks the headers by `authenticated` and the client id. OnCompleted updates
 * these two from the response, so one response decides how later requests identify themselves. A
 * refused client id leads from OnCompleted back to SendRequest.
 */
#include "GameServices/backend/HttpBackend.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/connection/Request.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/oob/SimpleOOBManager.h"
#include "GameServices/security/Authentication.h"
#include "GameServices/servertime/DefaultServerTime.h"
#include "GameServices/system/DeviceInfo.h"
#include "GameServices/system/SystemServices.h"
#include "Hostside/Web/LongestAnswer.h"
#include "Hostside/Web/ServerRoot.h"
#include "Hostside/Web/WebRequest.h"

namespace gs::backend {

namespace {

OptionalText TextAt(const Dictionary &dictionary, std::string_view key) {
    return Lenient<std::string>(dictionary, key);
}

// Whether the id can stand in a header. The id is saved and sent with every request, so an unusable one would cut this
// device off for good.
bool IsUsableClientId(const OptionalText &id) {
    // Allows 1 to 256 printable ASCII characters. A line break, for instance, would end the header
    // early.
    return id && !id->empty() && id->size() <= 256 &&
           std::ranges::all_of(*id, [](char c) { return c >= ' ' && c <= '~'; });
}

// Removes the server's time from an answer that came too late: the device may have slept in between.
void ForgetOldTime(const Dictionary &answer) {
    // The dictionary found here is part of the answer itself, so the removal changes what is
    // delivered. The other payloads stay.
    if (const Dictionary payloads = DictionaryAt(answer, oob::SimpleOOBManager::OOB_KEY))
        payloads.Remove(servertime::DefaultServerTime::OOB_TIMESTAMP_KEY);
}

}

HttpBackend::HttpBackend(const environment::Environment &env, system::SystemServices &sys, net::Network &network,
                         persist::Persistence &persistence, security::Authentication &authentication)
    : sys(sys), network(network), persistence(persistence), authentication(authentication) {
    CompleteConfig(env.StartupInfo());
    // In a browser the pointer stays null, since browsers keep cookies themselves.
    if (sys.DeviceInfo().Platform() != system::Platform::Web)
        httpStateContainer = std::make_shared<CookieJar>();
}

// Fills in the defaults in startupInfo itself, as other services read them there.
void HttpBackend::CompleteConfig(const Dictionary &startupInfo) {
    if (!DictionaryAt(startupInfo, "http"))
        startupInfo.Set("http", Dictionary());
    config = startupInfo["http"].AsDictionary();
    const Dictionary defaults{{"url", ServerRoot::Fill("{server}/gs/")},
                              {"gameId", ValueAt(startupInfo, "gameId")},
                              {"deviceId", ToValue(sys.DeviceInfo().DeviceIdentifier())}};
    for (const auto &[key, value] : defaults) {
        if (!TextAt(config, key))
            config.Set(key, value);
    }
    // No slash is added after the URL, so a configured one must end with its own: "U/" and "g1"
    // give "U/g1/", and the request "aOp" goes to "U/g1/aOp".
    config.Set("baseUrl", Format("{0}{1}/", TextAt(config, "url"), TextAt(config, "gameId")));
}

void HttpBackend::OnConstructed() {
    // Registering has to come first, as it recovers the saved client id, which goes into the
    // headers and the identifier below.
    handle = persistence.Register(*this);
    const std::pair<std::string_view, OptionalText> credentials[] = {{"X-GS-User", TextAt(config, "user")},
                                                                     {"X-GS-Password", TextAt(config, "password")},
                                                                     {"X-GS-Last-ClientId", clientId},
                                                                     {"X-GS-DeviceId", TextAt(config, "deviceId")}};
    for (const auto &[name, value] : credentials) {
        if (value && !value->empty())
            authHeaders.Set(name, *value);
    }
    authentication.UpdateIdentifier(clientId ? clientId : sys.DeviceInfo().DeviceIdentifier());
}

void HttpBackend::Recover(const std::string &, uint32_t, const Dictionary &data) {
    const OptionalText stored = TextAt(data, "c");
    SetClientId(IsUsableClientId(stored) ? stored : std::nullopt);
}

void HttpBackend::SetClientId(const OptionalText &id) {
    clientId = id;
    authentication.UpdateIdentifier(id);
    // Listeners run after the current call has finished: OnCompleted, for one, first goes on to
    // save the id.
    sys.DelayedExecution(0, {this, [this] { RaiseClientIdChange(); }});
}

void HttpBackend::Connect(Action success, Foundation::Delegate<void(const std::string &)>) {
    sys.DelayedExecution(0, std::move(success));
}

void HttpBackend::SendRequest(const connection::Request &request) {
    logger.Debug("sendRequest({0})", request);
    const int32_t timeout = request.Timeout > 0 ? request.Timeout : LongestAnswerMilliseconds;
    // Measured on the monotonic clock, which isn't moved when the device's time is changed.
    const TimeSpan latest = Clock::Current().Monotonic() + TimeSpan::FromMilliseconds(timeout);
    const auto answer = [this, request, latest](const net::NetworkResponse &response) {
        OnCompleted(request, response, latest);
    };
    // The request id stays the same when a refused request is sent again, so CancelRequest can
    // still name it.
    net::NetworkRequest http({
        .url = *TextAt(config, "baseUrl") + request.Name,
        .method = net::NetworkRequestMethod::Post,
        .headers = authenticated && clientId ? Dictionary{{"X-GS-ClientId", *clientId}} : authHeaders,
        .timeout = timeout,
        .requestId = request.RequestId,
        .callback = {this, answer},
    });
    http.SetJSONBody(request.Params);
    http.HttpStateContainer = httpStateContainer;
    // Signing comes last, as SignRequest is handed the complete request with its URL, headers and
    // body.
    for (const auto &[name, value] : authentication.SignRequest(http))
        http.Headers.Set(name, value);
    network.Load(std::move(http));
}

void HttpBackend::OnCompleted(const connection::Request &request, const net::NetworkResponse &response,
                              TimeSpan latest) {
    const auto deliver = [&](const Dictionary &answer) {
        if (Delegate())
            Delegate()->OnResponse(request.RequestId, answer);
    };
    // A 403 means that the backend has refused the client id. Then the request is sent again below, even if the
    // transport reports a failure.
    const bool isRefused = response.Status == 403 && authenticated;
    if (response.Result != net::NetworkResult::Success && !isRefused)
        return deliver(TransportFailure(response));
    logger.Debug("responseReceived: {0} {1} bytes ({2})", response.Status, response.Body.size(),
                 response.ContentType());
    logger.Debug("responseHeaders: {0}", response.Headers());

    // The id is also taken from a 403 or another error status, so this has to come before the
    // checks of the status. An unchanged id is skipped, which spares a save and a signal.
    if (const OptionalText given = response.Header("x-gs-clientid"); IsUsableClientId(given) && given != clientId) {
        SetClientId(given);
        handle->Persist();
    }
    if (isRefused) {
        // Clearing the flag first makes the repeated request carry the credentials. If that one
        // gets a 403 while the flag is still false, it isn't treated as refused again but ends as
        // a server failure, so the two methods don't call each other for ever.
        authenticated = false;
        return SendRequest(request);
    }
    if (response.Status != 200)
        return deliver(ServerFailure(response));
    // A success without a known client id leaves the flag false, since the next request would have
    // nothing but the credentials to send.
    authenticated |= clientId.has_value();
    const Dictionary answer = AnswerIn(response);
    if (Clock::Current().Monotonic() > latest)
        ForgetOldTime(answer);
    deliver(answer);
}

Dictionary HttpBackend::TransportFailure(const net::NetworkResponse &response) const {
    const std::string error = Format("Connection error: {0} - {1}", NameOf(response.Result), response.ErrorMessage);
    logger.Debug(error);
    return {{"_networkResult", response.Result},
            {"_statusCode", response.Status},
            {"_networkMessage", ToValue(response.ErrorMessage)},
            {"_error", error}};
}

Dictionary HttpBackend::ServerFailure(const net::NetworkResponse &response) const {
    const std::string error = Format("Server error: {0} - {1}", response.Status, response.GetStringBody());
    logger.Debug(error);
    return {{"_networkResult", response.Result}, {"_statusCode", response.Status}, {"_error", error}};
}

Dictionary HttpBackend::AnswerIn(const net::NetworkResponse &response) const {
    Value body = response.GetJSONBody();
    if (!body.IsDictionary()) {
        // The text is cut as UTF-32, so that the 150 characters can't end inside a multi-byte one.
        logger.Debug("Server error: wrong response after HTTP Status 200. Partial response: {0}",
                     ToUtf8(ToUtf32(response.GetStringBody()).substr(0, 150)));
        // Valid JSON such as a list is replaced too, because the entries set below need a
        // dictionary.
        body = Dictionary{{"_error", "Bad response from server"}};
    }
    const Dictionary answer = body.AsDictionary();
    answer.Set("_networkResult", response.Result);
    answer.Set("_statusCode", response.Status);
    return answer;
}

void HttpBackend::Describe(TypeDescription<HttpBackend> type) {
    type.Constructor<const environment::Environment &, system::SystemServices &, net::Network &, persist::Persistence &,
                     security::Authentication &>();
}
DESCRIBED_TYPE(HttpBackend, "gs.backend.HttpBackend")

void NullBackend::Describe(TypeDescription<NullBackend>) {}
DESCRIBED_TYPE(NullBackend, "gs.backend.NullBackend")

}

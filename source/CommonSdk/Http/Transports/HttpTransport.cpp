#include "CommonSdk/Http/Transports/HttpTransport.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Logging/Logger.h"
#include "CommonSdk/Platform/NetworkState.h"
#include "Hostside/Web/WebRequest.h"

namespace Kelvane::CommonSdk {

HttpFuture<> HttpTransport::RefuseOffline(const HttpRequest<> &request) const {
    if (networkState->Online() || request.IgnoreNetworkState())
        return nullptr;
    return FailedFuture<HttpResponsePtr<>>(*executor, std::make_exception_ptr(HttpServiceOfflineException()));
}

std::shared_ptr<WebRequest> HttpTransport::MakeWebRequest(const HttpRequest<> &request, const HttpBodyPtr<> &body) {
    const auto webRequest = std::make_shared<WebRequest>(NameOf(request.Method()), request.Uri().AbsoluteUri());
    for (const auto &[name, value] : request.Headers())
        webRequest->SetHeader(name, value);
    if (body)
        webRequest->SetBody(*body);
    return webRequest;
}

HttpResponsePtr<> HttpTransport::MakeResponse(const HttpRequestPtr<> &request, const WebRequest &answered,
                                              bool keepsBody) {
    auto builder = HttpResponseBuilder<>::Create(request);
    builder.StatusCode(answered.ResponseCode());
    for (const auto &[name, value] : answered.ResponseHeaders()) {
        if (!name.empty())
            builder.AddHeader(name, value);
    }
    if (keepsBody)
        builder.Body(answered.Body());
    return builder.Build();
}

void HttpTransport::TraceRequest(Logger &log, const HttpRequest<> &request) {
    if (!request.LoggingDisabled())
        log.Trace([&] { return "Request: " + request.ToString(); });
}

void HttpTransport::TraceResponse(Logger &log, const HttpResponse<> &response) {
    if (!response.Request()->LoggingDisabled())
        log.Trace([&] { return "Response: " + response.ToString(); });
}

}

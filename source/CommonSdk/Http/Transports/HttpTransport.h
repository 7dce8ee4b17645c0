#pragma once

#include "CommonSdk/Http/HttpService.h"

namespace Hostside {
class WebRequest;
}

namespace Kelvane::CommonSdk {

class INetworkState;
class Logger;

// The base class of the services that really send requests. A request continues when its transport is destroyed. Only
// ResetProcessState ends it early, and then its future stays pending.
class HttpTransport : public ObsoleteHttpService {
public:
    HttpTransport(std::shared_ptr<IExecutor> executor, std::shared_ptr<IHttpGlobals> globals,
                  std::shared_ptr<INetworkState> networkState)
        : executor(std::move(executor)), globals(std::move(globals)), networkState(std::move(networkState)) {}

protected:
    // Returns a failed future while the network counts as offline, otherwise null.
    HttpFuture<> RefuseOffline(const HttpRequest<> &request) const;
    // The body may be null.
    static std::shared_ptr<Hostside::WebRequest> MakeWebRequest(const HttpRequest<> &request,
                                                                const HttpBodyPtr<> &body);
    static HttpResponsePtr<> MakeResponse(const HttpRequestPtr<> &request, const Hostside::WebRequest &answered,
                                          bool keepsBody);
    // Log "Request: …" and "Response: …". A message that can't be written as text is still sent or delivered.
    static void TraceRequest(Logger &log, const HttpRequest<> &request);
    static void TraceResponse(Logger &log, const HttpResponse<> &response);

    const std::shared_ptr<IExecutor> executor;
    const std::shared_ptr<IHttpGlobals> globals;
    const std::shared_ptr<INetworkState> networkState;
};

}

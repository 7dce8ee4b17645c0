#pragma once

#include "CommonSdk/Http/HttpService.h"

namespace Hostside {
class WebRequest;
}

namespace Kelvane::CommonSdk {

class INetworkState;
class Logger;

// What the services that really send have in common. A request goes on when its transport is dropped; only the end of
// the process state ends it, and then its future stays pending.
class HttpTransport : public ObsoleteHttpService {
public:
    HttpTransport(std::shared_ptr<IExecutor> executor, std::shared_ptr<IHttpGlobals> globals,
                  std::shared_ptr<INetworkState> networkState)
        : executor(std::move(executor)), globals(std::move(globals)), networkState(std::move(networkState)) {}

protected:
    // A failed future while the network counts as offline, else none.
    HttpFuture<> RefuseOffline(const HttpRequest<> &request) const;
    // The body may be none.
    static std::shared_ptr<Hostside::WebRequest> MakeWebRequest(const HttpRequest<> &request,
                                                                const HttpBodyPtr<> &body);
    static HttpResponsePtr<> MakeResponse(const HttpRequestPtr<> &request, const Hostside::WebRequest &answered,
                                          bool keepsBody);
    // "Request: …" and "Response: …". A message that has no text form is sent and delivered all the same.
    static void TraceRequest(Logger &log, const HttpRequest<> &request);
    static void TraceResponse(Logger &log, const HttpResponse<> &response);

    const std::shared_ptr<IExecutor> executor;
    const std::shared_ptr<IHttpGlobals> globals;
    const std::shared_ptr<INetworkState> networkState;
};

}

#pragma once

#include "CommonSdk/Http/HttpService.h"

namespace Kelvane::CommonSdk {

class IBackOff;
class ITimeFunctions;

// Spares a server that says it is overloaded: such a response, and every request until the back-off is over, fails with
// an HttpServiceOfflineException. Any other response ends the back-off.
class BackOffHttpService : public ObsoleteHttpService {
public:
    // `responseCodes` are the codes that mean overload. If none are given, only 503 does.
    BackOffHttpService(std::shared_ptr<IHttpService> service, std::shared_ptr<IExecutor> executor,
                       std::shared_ptr<const ITimeFunctions> timeFunctions, std::shared_ptr<IBackOff> backoff,
                       std::vector<int32_t> responseCodes = {});

    HttpFuture<> Request(const HttpRequestPtr<> &request) override;

private:
    // Shared with the requests in flight.
    struct State;

    const std::shared_ptr<IHttpService> service;
    const std::shared_ptr<IExecutor> executor;
    const std::shared_ptr<State> state;
};

}

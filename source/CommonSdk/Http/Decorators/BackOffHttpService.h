#pragma once

#include "CommonSdk/Http/HttpService.h"

namespace Kelvane::CommonSdk {

class IBackOff;
class ITimeFunctions;

// Leaves a server alone that says it is overloaded: such an answer, and every request until the back-off is over, fails
// with an HttpServiceOfflineException. Any other answer ends the back-off.
class BackOffHttpService : public ObsoleteHttpService {
public:
    // Without response codes, 503 is the one that counts.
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

#include "CommonSdk/Http/Decorators/BackOffHttpService.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Utils/BackOff.h"
#include "CommonSdk/Utils/TimeFunctions.h"

#include <algorithm>

namespace Kelvane::CommonSdk {

struct BackOffHttpService::State {
    std::shared_ptr<const ITimeFunctions> timeFunctions;
    std::shared_ptr<IBackOff> backoff;
    std::vector<int32_t> responseCodes;
    // The time until which requests are refused, in milliseconds; 0 without a back-off.
    uint64_t backoffTime = 0;

    void Check(int32_t statusCode) {
        if (std::ranges::find(responseCodes, statusCode) != responseCodes.end()) {
            backoffTime = timeFunctions->CurrentTimeMillisUnsigned() + backoff->NextBackOff();
            throw HttpServiceOfflineException();
        }
        if (std::exchange(backoffTime, 0) != 0)
            backoff->Reset();
    }
};

BackOffHttpService::BackOffHttpService(std::shared_ptr<IHttpService> service, std::shared_ptr<IExecutor> executor,
                                       std::shared_ptr<const ITimeFunctions> timeFunctions,
                                       std::shared_ptr<IBackOff> backoff, std::vector<int32_t> responseCodes)
    : service(std::move(service)), executor(std::move(executor)),
      state(std::make_shared<State>(State{std::move(timeFunctions), std::move(backoff), std::move(responseCodes)})) {
    if (state->responseCodes.empty())
        state->responseCodes = {503};
}

HttpFuture<> BackOffHttpService::Request(const HttpRequestPtr<> &request) {
    if (state->timeFunctions->CurrentTimeMillisUnsigned() < state->backoffTime)
        return FailedFuture<HttpResponsePtr<>>(*executor, std::make_exception_ptr(HttpServiceOfflineException()));
    return service->Request(request)->Then([state = state](const HttpResponsePtr<> &response) {
        state->Check(response->StatusCode());
        return response;
    });
}

}

#pragma once

#include "CommonSdk/Http/HttpService.h"
#include "CommonSdk/Utils/TimeFunctions.h"

namespace Kelvane::GemSdk {

// Signs each request: method, path, time and body, with a key that the service has too.
class HmacHttpService final : public CommonSdk::ObsoleteHttpService {
public:
    HmacHttpService(std::shared_ptr<CommonSdk::IHttpService> service,
                    std::shared_ptr<const CommonSdk::ITimeFunctions> timeFunctions, Bytes hmacKey)
        : service(std::move(service)), timeFunctions(std::move(timeFunctions)), hmacKey(std::move(hmacKey)) {}

    CommonSdk::HttpFuture<> Request(const CommonSdk::HttpRequestPtr<> &request) override;

private:
    const std::shared_ptr<CommonSdk::IHttpService> service;
    const std::shared_ptr<const CommonSdk::ITimeFunctions> timeFunctions;
    const Bytes hmacKey;
};

}

/*
 * Sends a long link to the service with a POST to "shorten" and passes on just the link from the
 * answer. The Describe functions tie the fields of both messages to their keys.
 */
#include "WendalShortUrlSdk/WendalShortUrl.h"

#include "CommonSdk/Utils/BuildInfo.h"
#include "Foundation/Describe.h"

namespace Kelvane::WendalShortUrlSdk {

static const CommonSdk::RegisteredBuildInfo<KelvaneBuildInfo> buildInfo;

void ShortenUrlRequest::Describe(TypeDescription<ShortenUrlRequest> type) {
    type.Field<&ShortenUrlRequest::Url>("url");
}

void ShortenUrlResponse::Describe(TypeDescription<ShortenUrlResponse> type) {
    type.Field<&ShortenUrlResponse::Result>("result");
}

std::shared_ptr<IWendalShortUrl> WendalShortUrlInjector::CreateService() {
    return std::make_shared<WendalShortUrl>(Parts());
}

WendalShortUrl::WendalShortUrl(SocialFrameSdk::ClientParts parts)
    : SocialClient(std::move(parts), "Kelvane.WendalShortUrlSdk.WendalShortUrl") {}

FuturePtr<std::string> WendalShortUrl::Shorten(const ShortenUrlRequest &request) {
    // Holds its own copy of the request, since the caller's object may be gone by the time the
    // request is built.
    const auto post = [request, this] {
        return CommonSdk::HttpRequestBuilder<ShortenUrlRequest>::Post(Address({"shorten"})).Body(request).Build();
    };
    return Call<ShortenUrlResponse, GenericException>(post)->Then(
        [](const ShortenUrlResponse &response) { return response.Result; });
}

}

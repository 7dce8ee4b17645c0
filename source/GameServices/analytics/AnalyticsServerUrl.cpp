/*
 * Normalises the collector's address: a given protocol is dropped and HTTPS put in front, except
 * before "{server}", which Resolve fills in later.
 */
#include "GameServices/analytics/AnalyticsServerUrl.h"

#include "Foundation/Text.h"
#include "Hostside/Web/ServerRoot.h"

namespace gs::analytics {

static std::string WithoutProtocol(std::string_view address) {
    return Replace(Replace(address, AnalyticsServerUrl::HttpsProtocolPrefix, ""),
                   AnalyticsServerUrl::HttpProtocolPrefix, "");
}

AnalyticsServerUrl::AnalyticsServerUrl(system::Platform, std::string_view address, int32_t) { ChangeUrl(address); }

void AnalyticsServerUrl::ChangeUrl(std::string_view address) {
    partialUrl = WithoutProtocol(address);
    url = ConvertUrlToCurrentProtocol(partialUrl);
}

void AnalyticsServerUrl::ResetRequestProtocol() {
    requestProtocol = HttpsProtocolPrefix;
    ChangeUrl(std::string(url));
}

std::string AnalyticsServerUrl::ConvertUrlToCurrentProtocol(std::string_view address) const {
    const std::string plain = WithoutProtocol(address);
    return plain.starts_with("{server}") ? plain : requestProtocol + plain;
}

std::string AnalyticsServerUrl::Resolve(std::string_view address) { return ServerRoot::Fill(address); }

}

#pragma once

#include "GameServices/system/DeviceInfo.h"

namespace gs::analytics {

// Where analytics are sent. Every address is spoken to over HTTPS, whatever it says. Only one that begins with
// "{server}", the game's own servers, keeps their protocol: it stays as it is until a request leaves, since these
// servers may have moved by then.
class AnalyticsServerUrl {
public:
    static constexpr std::string_view HttpProtocolPrefix = "http://";
    static constexpr std::string_view HttpsProtocolPrefix = "https://";

    // Neither the platform nor the number of failures matters any more.
    AnalyticsServerUrl(system::Platform platform, std::string_view address, int32_t failuresBeforeFallback = 0);

    void ChangeUrl(std::string_view address);
    const std::string &GetURL() const { return url; }
    void ResetRequestProtocol();
    std::string ConvertUrlToCurrentProtocol(std::string_view address) const;
    void RegisterFailure() {}
    void RegisterSuccess() {}

    // As a request takes it.
    static std::string Resolve(std::string_view address);

private:
    std::string requestProtocol{HttpsProtocolPrefix};
    std::string partialUrl;
    std::string url;
};

}

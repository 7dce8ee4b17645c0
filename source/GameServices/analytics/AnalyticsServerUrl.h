#pragma once

#include "GameServices/system/DeviceInfo.h"

namespace gs::analytics {

// The URL of the analytics server: with HTTPS, unless it begins with "{server}". This placeholder stands for the
// address of the game's own servers, protocol included. It is filled in when a request is sent, since the servers may
// have moved by then.
class AnalyticsServerUrl {
public:
    static constexpr std::string_view HttpProtocolPrefix = "http://";
    static constexpr std::string_view HttpsProtocolPrefix = "https://";

    // The platform and the number of failures are ignored.
    AnalyticsServerUrl(system::Platform platform, std::string_view address, int32_t failuresBeforeFallback = 0);

    void ChangeUrl(std::string_view address);
    const std::string &GetURL() const { return url; }
    void ResetRequestProtocol();
    std::string ConvertUrlToCurrentProtocol(std::string_view address) const;
    void RegisterFailure() {}
    void RegisterSuccess() {}

    // Replaces "{server}" by the address of the game's own servers, for a request.
    static std::string Resolve(std::string_view address);

private:
    std::string requestProtocol{HttpsProtocolPrefix};
    std::string partialUrl;
    std::string url;
};

}

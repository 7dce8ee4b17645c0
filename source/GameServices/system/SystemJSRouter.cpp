#include "GameServices/system/SystemJSRouter.h"

#include "Foundation/Describe.h"
#include "GameServices/services/ClientInformation.h"

namespace gs::system {

void SystemJSRouter::OnReceiveUserAgent(const std::string &userAgent) {
    // Browsers also give the names of those with which they are compatible, so the last of these names that is found
    // counts.
    constexpr std::pair<std::string_view, std::string_view> browsers[] = {
        {"Safari", "Safari"}, {"Firefox", "Firefox"}, {"Chrome", "Chrome"}, {"MSIE", "Internet Explorer"},
        {"Opera", "Opera"},   {"OPR", "Opera"},       {"Edg", "Edge"},      {"Edge", "Edge"},
    };
    std::string_view name;
    std::string version;
    for (const auto &[token, browser] : browsers) {
        if (const size_t at = userAgent.find(token); at != std::string::npos) {
            name = browser;
            version = userAgent.substr(std::min(at + token.size() + 1, userAgent.size()), 4);
        }
    }
    Require(Info).SetIdentifier("browserVersion", version);
    Info->SetIdentifier("browserName", std::string(name));
}

void SystemJSRouter::OnReceivePlatform(const std::string &platform) {
    Require(Info).SetIdentifier("platformName", platform);
}

void SystemJSRouter::OnReceiveSource(const std::string &source) { Require(Info).SetIdentifier("source", source); }

void SystemJSRouter::Describe(TypeDescription<SystemJSRouter> type) {
    type.Base<Component>()
        .Methods<&SystemJSRouter::OnReceiveUserAgent, &SystemJSRouter::OnReceivePlatform,
                 &SystemJSRouter::OnReceiveSource>();
}
DESCRIBED_TYPE(SystemJSRouter, "gs.system.SystemJSRouter")

}

#include "SocialFrameSdk/SocialClient.h"

#include "CommonSdk/Http/UriBuilderExtensions.h"
#include "CommonSdk/Logging/LoggerManager.h"

namespace Kelvane::SocialFrameSdk {

SocialClient::SocialClient(ClientParts clientParts, std::string_view logCategory)
    : parts(std::move(clientParts)), http(parts.authService->HttpService(), parts.serializerSettings),
      log(CommonSdk::LoggerManager::GetLogger(logCategory)) {}

FuturePtr<std::string> SocialClient::PlayerId() const {
    return parts.authService->Authenticated()->Then(
        [](const AuthSdk::PlayerInfoPtr &player) { return player->PlayerId(); });
}

Uri SocialClient::AddressBelow(const Uri &endpoint, const std::vector<std::optional<std::string>> &pathParts) {
    for (const std::optional<std::string> &part : pathParts)
        if (part == "." || part == "..")
            throw ArgumentError("A step of a path must not be \".\" or \"..\"");
    UriBuilder address(endpoint);
    return CommonSdk::AddPathParts(address, pathParts).Uri();
}

void SocialClient::LogFailure(const std::exception_ptr &error, const std::string &message) {
    const bool isToBeExpected = CommonSdk::IsFailureOf<CommonSdk::HttpServiceTimeoutException>(error) ||
                                CommonSdk::IsFailureOf<CommonSdk::HttpServiceUnauthorizedException>(error);
    log.Log(isToBeExpected ? CommonSdk::LogLevel::Warn : CommonSdk::LogLevel::Error, error, message);
}

}

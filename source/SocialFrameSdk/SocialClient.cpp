#include "SocialFrameSdk/SocialClient.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "SocialFrameSdk/ServiceAddress.h"

namespace Kelvane::SocialFrameSdk {

SocialClient::SocialClient(ClientParts clientParts, std::string_view logCategory)
    : parts(std::move(clientParts)), http(parts.authService->HttpService(), parts.serializerSettings),
      log(CommonSdk::LoggerManager::GetLogger(logCategory)) {}

FuturePtr<std::string> SocialClient::PlayerId() const {
    return parts.authService->Authenticated()->Then(
        [](const AuthSdk::PlayerInfoPtr &player) { return player->PlayerId(); });
}

Uri SocialClient::AddressBelow(const Uri &endpoint, const std::vector<std::optional<std::string>> &pathParts) {
    return SocialFrameSdk::AddressBelow(endpoint, pathParts);
}

void SocialClient::LogFailure(const std::exception_ptr &error, const std::string &message) {
    const bool isToBeExpected = CommonSdk::IsFailureOf<CommonSdk::HttpServiceTimeoutException>(error) ||
                                CommonSdk::IsFailureOf<CommonSdk::HttpServiceUnauthorizedException>(error);
    log.Log(isToBeExpected ? CommonSdk::LogLevel::Warn : CommonSdk::LogLevel::Error, error, message);
}

}

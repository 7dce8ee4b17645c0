#include "AuthSdk/Credentials.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Json.h"

namespace Kelvane::AuthSdk {

std::string_view AccountTypeExtension::Path(AccountType type) {
    using namespace Providers;
    static constexpr const Provider *BY_TYPE[] = {&Providers::Guest, &FacebookClassic, &Apple,        &GooglePlay,
                                                  &Cognito,          &PlayFab,         &GoogleSignIn, &AppleGameCenter};
    if (size_t(type) >= std::size(BY_TYPE))
        throw ArgumentError("Unknown account type");
    return BY_TYPE[size_t(type)]->path;
}

std::optional<std::string> ProviderRecord::IdentityProvider() const {
    return provider.name ? std::optional<std::string>(provider.name) : std::nullopt;
}

std::vector<std::string> ProviderRecord::Path() const {
    std::vector<std::string> parts{std::string(provider.path)};
    if (!provider.subPath.empty())
        parts.emplace_back(provider.subPath);
    return parts;
}

std::string ProviderRecord::ToString() const { return Json::Stringify(members); }

std::optional<bool> AuthCredentials::Force() const {
    const Value *force = members.Find("force");
    return force ? std::optional(Convert<bool>(*force)) : std::nullopt;
}

bool GoogleSignInCredentials::Validate() const {
    const std::string token = Member("idToken");
    try {
        return !token.empty() && JwtPayload(token).Expiration() > DateTime::UtcNow();
    } catch (const Error &error) {
        CommonSdk::LoggerManager::GetLogger("Kelvane.AuthSdk.GoogleSignInCredentials")
            .Error("Error validating google token: {0}", error.what());
        return false;
    }
}

AppleGameCenterCredentials::AppleGameCenterCredentials(std::string_view gamePlayerId, std::string_view publicKeyUrl,
                                                       std::string_view signature, std::string_view salt,
                                                       uint64_t timestamp, std::string_view teamPlayerId,
                                                       std::string_view bundleIdentifier)
    : AuthCredentials(Providers::AppleGameCenter, {{"playerId", gamePlayerId},
                                                   {"publicKeyUrl", publicKeyUrl},
                                                   {"signature", signature},
                                                   {"salt", salt},
                                                   {"timestamp", timestamp},
                                                   {"teamPlayerId", teamPlayerId},
                                                   {"bundleIdentifier", bundleIdentifier}}) {}

}

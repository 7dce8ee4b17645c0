/*
 * Links the account to Google Play at the launch without asking the player, within limits kept in
 * the preferences. TrySocialLogin checks IsActive, counts an attempt, signs in silently and then
 * has AuthInitializer link the account with the platform's token. Two counters and the mark of an
 * undone link outlast a restart and decide whether IsActive allows another try.
 */
#include "Game/Accounts/SignIn/AuthDeviceSocialLoginHelper.h"

#include "Game/Accounts/CrossPlayManager.h"
#include "Game/Accounts/PlayerInfoHelper.h"
#include "Game/Accounts/SignIn/AuthInitializer.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/Preferences.h"

namespace Tarrowby {

using Norvex::ServiceRef;

namespace {

constexpr std::string_view autoLoginAttempts = "AutoLogin_Attempts";
constexpr std::string_view autoLoginFailures = "AutoLogin_Failures";
constexpr std::string_view autoLoginUnlinked = "AutoLogin_Unlinked";

int32_t AutoLoginCount(std::string_view key) { return Preferences::Current().GetInt(key); }

void SetAutoLoginCount(std::string_view key, int32_t count) {
    Preferences::Current().SetInt(key, count);
    // A failed write is only logged, so that it can't break off the sign-in before its callback.
    try {
        Preferences::Current().Flush();
    } catch (const FileError &) {
        Norvex::CaughtExceptionLogger::Warning<AuthDeviceSocialLoginHelper>();
    }
}

// Without access there is no token to link with, so this reports false at once. Otherwise
// LinkAutomatically reports the outcome.
void LinkPlatformPlayer(const Delegate<void(bool)> &onComplete) {
    Norvex::CrossPlay::RequestServerSideAccess("", [onComplete](const Norvex::ServerSideAccessResponse &access) {
        if (!access.Result)
            return onComplete(false);
        ServiceRef<AuthInitializer>()->LinkAutomatically(
            std::make_shared<Kelvane::AuthSdk::GooglePlayCredentials>(access.Token), onComplete);
    });
}

}

// Both limits are exclusive: with autoLoginMaxAttempts at 3, the counts 0, 1 and 2 allow a try and
// 3 ends them. A limit of 0 turns the login off, as does a missing configuration.
bool AuthDeviceSocialLoginHelper::IsActive() const {
    const auto *config = Norvex::Services::Config()->Get<WendalSmallFeatureConfig>();
    return config && config->enableCrossPlay && config->enableAutoLoginCrossPlay && !Unlinked() &&
           AutoLoginCount(autoLoginAttempts) < config->autoLoginMaxAttempts &&
           AutoLoginCount(autoLoginFailures) < config->autoCrossPlayLoginFailures &&
           !PlayerInfoHelper::HasConnectedWith(Kelvane::AuthSdk::AccountType::GooglePlay);
}

// Signs in, then links the account. Only a failed sign-in counts as a failure; a failed link is tried again while
// attempts are left.
void AuthDeviceSocialLoginHelper::TrySocialLogin(Action onComplete) {
    if (!IsActive())
        return onComplete();
    // Counted and saved before the sign-in starts, so that an attempt which the game doesn't
    // survive still uses up one.
    SetAutoLoginCount(autoLoginAttempts, AutoLoginCount(autoLoginAttempts) + 1);
    ServiceRef<CrossPlayManager>()->AuthenticateSilently([onComplete](bool isSignedIn) {
        // The link's result is dropped, as the caller only needs to know that the step is over.
        if (isSignedIn)
            return LinkPlatformPlayer([onComplete](bool) { onComplete(); });
        // A failed sign-in thus raises both counters. With limits of 5 attempts and 2 failures,
        // two failed sign-ins end the tries, while failed links may use all five.
        SetAutoLoginCount(autoLoginFailures, AutoLoginCount(autoLoginFailures) + 1);
        onComplete();
    });
}

void AuthDeviceSocialLoginHelper::TryAuthenticateCrossPlay() { ServiceRef<CrossPlayManager>()->AuthenticateSilently(); }

bool AuthDeviceSocialLoginHelper::Unlinked() const { return AutoLoginCount(autoLoginUnlinked) != 0; }

void AuthDeviceSocialLoginHelper::SetUnlinked(bool isUnlinked) { SetAutoLoginCount(autoLoginUnlinked, isUnlinked); }

// The failures must be cleared too, or IsActive would stay false once they had reached their
// limit.
void AuthDeviceSocialLoginHelper::ResetAttemptsCounter() {
    for (const std::string_view key : {autoLoginAttempts, autoLoginFailures, autoLoginUnlinked})
        SetAutoLoginCount(key, 0);
}

void AuthDeviceSocialLoginHelper::Describe(TypeDescription<AuthDeviceSocialLoginHelper> type) {
    type.Interface<IAuthDeviceSocialLoginHelper>();
}
DESCRIBED_TYPE(AuthDeviceSocialLoginHelper, "Tarrowby.AuthDeviceSocialLoginHelper")

}

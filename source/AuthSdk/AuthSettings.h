#pragma once

#include "CommonSdk/Settings/Prefs.h"
#include "CommonSdk/Settings/ServiceSettings.h"
#include "CommonSdk/Utils/JsonConverters.h"

namespace Kelvane::AuthSdk {

struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.AuthSdk";
    static constexpr std::string_view Version = "4.14.0";
    static constexpr int64_t BuildTime = 1798243200000;
};

using Duration = CommonSdk::Converted<CommonSdk::TimeSpanConverter>;

// The defaults of the settings, from content/kv-settings/auth.json.
class AuthPrefs : public CommonSdk::AbstractPrefs<AuthPrefs> {
public:
    static constexpr std::string_view PrefsKey = "auth";
    // The most ids that the service accepts in one request.
    static constexpr int32_t MostIdsInLookup = 25;

    static void Describe(TypeDescription<AuthPrefs> type);

    Duration RetryDelay = TimeSpan::FromSeconds(1);
    // Includes the first attempt.
    int32_t MaxAttempts = 5;
    // How long before its end a token is refreshed.
    Duration TokenRefreshOffset = TimeSpan::FromMinutes(3);
    Duration Timeout = TimeSpan::FromSeconds(1);
    // If true, requests wait for the first login instead of failing.
    bool HttpServiceQueue = false;
    int32_t QueryPartitionSize = MostIdsInLookup;
    int32_t QueryParallelRequests = 2;
    // Has no effect: unlike the other fields, it isn't used as the default in AuthSettings.
    bool UseGsClientId = false;

protected:
    bool Validate() override;
};

class AuthSettings : public CommonSdk::ServiceSettings {
public:
    AuthSettings() : ServiceSettings("auth", "v1") {}

    // The endpoint under the name that older callers use.
    Uri Endpoint() const { return ServiceEndpoint(); }
    void SetEndpoint(const Uri &uri) { SetServiceEndpoint(uri); }

    static void Describe(TypeDescription<AuthSettings> type);

    // Whether a guest's id is that of the game-services client. If not, it is a random one that is kept in a file.
    bool UseGsClientId = false;
    // In Base64. It signs the ids of the device, and is left out when the settings are written.
    std::string SharedSecret;
    Duration RetryDelay = AuthPrefs::Instance().RetryDelay;
    Duration TokenRefreshOffset = AuthPrefs::Instance().TokenRefreshOffset;
    int32_t MaxAttempts = AuthPrefs::Instance().MaxAttempts;
    Duration Timeout = AuthPrefs::Instance().Timeout;
    bool HttpServiceQueue = AuthPrefs::Instance().HttpServiceQueue;
    int32_t QueryPartitionSize = AuthPrefs::Instance().QueryPartitionSize;
    int32_t QueryParallelRequests = AuthPrefs::Instance().QueryParallelRequests;
};

class AuthSettingsBuilder : public CommonSdk::ServiceSettingsBuilder<AuthSettingsBuilder, AuthSettings> {
public:
    static AuthSettingsBuilder Create(std::string sharedSecret) {
        return AuthSettingsBuilder().With(&AuthSettings::SharedSecret, std::move(sharedSecret));
    }

    AuthSettingsBuilder &UseGsClientId(bool use) { return With(&AuthSettings::UseGsClientId, use); }
    AuthSettingsBuilder &RetryDelay(TimeSpan delay) { return With(&AuthSettings::RetryDelay, delay); }
    AuthSettingsBuilder &MaxAttempts(int32_t count) { return With(&AuthSettings::MaxAttempts, count); }
    AuthSettingsBuilder &Timeout(TimeSpan timeout) { return With(&AuthSettings::Timeout, timeout); }
    AuthSettingsBuilder &HttpServiceQueue(bool queues) { return With(&AuthSettings::HttpServiceQueue, queues); }
    AuthSettingsBuilder &TokenRefreshOffset(TimeSpan offset) { return With(&AuthSettings::TokenRefreshOffset, offset); }
    AuthSettingsBuilder &QueryPartitionSize(int32_t size) { return With(&AuthSettings::QueryPartitionSize, size); }
    AuthSettingsBuilder &QueryParallelRequests(int32_t count) {
        return With(&AuthSettings::QueryParallelRequests, count);
    }

private:
    AuthSettingsBuilder() : ServiceSettingsBuilder(std::make_shared<AuthSettings>()) {}

    template <typename T>
    AuthSettingsBuilder &With(T AuthSettings::*member, std::type_identity_t<T> value) {
        Settings().*member = std::move(value);
        return *this;
    }
};

}

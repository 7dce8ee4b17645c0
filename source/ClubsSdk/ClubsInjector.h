#pragma once

#include "ClubsSdk/IClubsService.h"
#include "ClubsSdk/UserCache.h"
#include "SocialFrameSdk/SocialInjector.h"

// How the clubs client is set up.
namespace Kelvane::ClubsSdk {

struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.ClubsSdk";
    static constexpr std::string_view Version = "2.14.0";
    static constexpr int64_t BuildTime = 1774637068974;
};

struct ClubsSettings : SocialFrameSdk::SocialSettings {
    ClubsSettings() : SocialSettings("clubs", "v1") {}
    Uri ChatEndpoint() const { return GenerateServiceUrl("clubs-chat", "v1"); }

    // Whether the player's club user is kept on the device.
    bool UserCache = false;
};

class ClubsSettingsBuilder : public CommonSdk::ServiceSettingsBuilder<ClubsSettingsBuilder, ClubsSettings> {
public:
    static ClubsSettingsBuilder Create() { return {}; }
    ClubsSettingsBuilder &UserCache(bool isKept) {
        Settings().UserCache = isKept;
        return *this;
    }

private:
    ClubsSettingsBuilder() : ServiceSettingsBuilder(std::make_shared<ClubsSettings>()) {}
};

class ClubsInjector : public SocialFrameSdk::SocialInjector<IClubsService, ClubsSettings> {
public:
    using Pointer = std::shared_ptr<CommonSdk::IServiceInjector<IClubsService>>;

    explicit ClubsInjector(std::shared_ptr<ClubsSettings> settings);
    // Returns the injector of the scope, or of the current scope. Without settings it must exist already.
    static Pointer Create(const std::shared_ptr<ClubsSettings> &settings, const CommonSdk::ScopePtr &scope = nullptr);
    static Pointer Create(const CommonSdk::ScopePtr &scope = nullptr) { return Create(nullptr, scope); }

    // The analytics reporter and the user cache can be replaced until the client is created.
    CommonSdk::Holder<IAnalyticsReporter> AnalyticsReporter;
    CommonSdk::Holder<IUserCache> UserCache;

protected:
    std::shared_ptr<IClubsService> CreateService() override;
    virtual std::shared_ptr<IAnalyticsReporter> CreateAnalyticsReporter();
    virtual std::shared_ptr<IUserCache> CreateUserCache();
};

}

#pragma once

#include "AuthSdk/AuthService.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "SocialFrameSdk/SocialClient.h"

// How the client of a social service is set up and found:
//
//     struct WendalShortUrlSettings : SocialSettings {
//         WendalShortUrlSettings() : SocialSettings("shorturl", "") {}
//     };
//     using WendalShortUrlSettingsBuilder = SocialSettingsBuilder<WendalShortUrlSettings>;
//
//     class WendalShortUrlInjector final : public SocialInjector<IWendalShortUrl, WendalShortUrlSettings> {
//         using SocialInjector::SocialInjector;
//         std::shared_ptr<IWendalShortUrl> CreateService() override {
//             return std::make_shared<WendalShortUrl>(Parts());
//         }
//     };
namespace Kelvane::SocialFrameSdk {

// The settings of a social service's client, with the address of the service.
class SocialSettings : public CommonSdk::ServiceSettings {
public:
    Uri Endpoint() const { return ServiceEndpoint(); }

protected:
    using ServiceSettings::ServiceSettings;
};

// A builder without options. Build returns default settings.
template <typename Settings>
class SocialSettingsBuilder {
public:
    static SocialSettingsBuilder Create() { return {}; }
    std::shared_ptr<Settings> Build() const { return settings; }

private:
    std::shared_ptr<Settings> settings = std::make_shared<Settings>();
};

template <typename ClientInterface, typename ClientSettings>
class SocialInjector : public CommonSdk::ConfigurableServiceInjector<ClientInterface, ClientSettings> {
public:
    using Interface = ClientInterface;
    using Settings = ClientSettings;

    explicit SocialInjector(std::shared_ptr<Settings> settings)
        : CommonSdk::ConfigurableServiceInjector<Interface, Settings>(std::move(settings)) {
        AuthService = [this] { return CreateAuthService(); };
        this->service = [this] { return CreateService(); };
    }

    // These two can be replaced until the client is created.
    CommonSdk::Holder<AuthSdk::IAuthService> AuthService;
    CommonSdk::JsonSettings SerializerSettings;

protected:
    virtual std::shared_ptr<Interface> CreateService() = 0;
    virtual std::shared_ptr<AuthSdk::IAuthService> CreateAuthService() { return AuthSdk::AuthService::Service(); }

    ClientParts Parts() const {
        return {this->ServiceSettings()->ServiceEndpoint(), this->Executor().Value(), AuthService.Value(),
                SerializerSettings};
    }
    // The folder in which the client library of this name keeps its files.
    std::filesystem::path FolderOf(std::string_view library) const {
        return std::filesystem::path(this->CommonSettings()->applicationDataPath) / library;
    }
};

// Gives a client its static Init and Service.
template <typename Injector>
struct EntryPoints {
    using Interface = typename Injector::Interface;
    using Settings = typename Injector::Settings;
    using Found = CommonSdk::IServiceInjector<Interface>;

    // Only the first call in a scope has an effect.
    static void Init(const std::shared_ptr<Settings> &settings = std::make_shared<Settings>()) {
        CommonSdk::ScopedService::InitService<Interface>(
            [&](const CommonSdk::ScopePtr &scope) { CreateInjector(settings, scope); });
    }
    // Throws an InvalidOperationError before Init.
    static std::shared_ptr<Interface> Service() { return CommonSdk::ScopedService::GetService<Interface>(); }

    // Returns the injector of the scope; null stands for the current scope. Without settings, the injector must exist
    // already.
    static std::shared_ptr<Found> CreateInjector(const std::shared_ptr<Settings> &settings,
                                                 const CommonSdk::ScopePtr &scope = nullptr) {
        if (!settings)
            return CommonSdk::InjectorScope::GetInjector<Found>(scope);
        return CommonSdk::InjectorScope::GetInjector<Found>(scope,
                                                            [&] { return std::make_shared<Injector>(settings); });
    }
};

}

#pragma once

#include "CommonSdk/Settings/CommonSettings.h"

namespace Kelvane::CommonSdk {

// The base class of a client library's settings. The service's address is "ROOT/<service id>/<path>", with ROOT from
// the common settings. Without a root, the host depends on the service, game and environment. ToString also shows the
// fields that a derived class describes.
class ServiceSettings : public IServiceSettings {
public:
    using CommonSettingsPtr = std::shared_ptr<const CommonSdk::CommonSettings>;

    // For libraries that determine their endpoint themselves.
    ServiceSettings() = default;
    ServiceSettings(std::string serviceId, std::string servicePath)
        : serviceId(std::move(serviceId)), servicePath(std::move(servicePath)) {}
    static void Describe(TypeDescription<ServiceSettings> type);

    // Null until the library's injector has started.
    const CommonSettingsPtr &CommonSettings() const { return commonSettings; }
    const CommonSettingsPtr &CommonConfig() const { return commonSettings; }
    void SetCommonSettings(CommonSettingsPtr settings) { commonSettings = std::move(settings); }

    // Returns the address that was set, else the one made from service id and path. Without either it throws an
    // ArgumentError.
    virtual Uri ServiceEndpoint() const;
    virtual void SetServiceEndpoint(const Uri &uri) { endpoint = uri; }

    // All environments except production use the staging services.
    Uri GenerateServiceUrl(std::string_view id, std::string_view path) const;
    static Uri GenerateServiceUrl(std::string_view id, std::string_view path, RuntimeEnvironment env,
                                  std::string_view gsGameId, const Uri &root = DefaultRoot());
    static Uri GenerateServiceUrl(std::string_view id, std::string_view path, std::string_view envStr,
                                  std::string_view gsGameId, const Uri &root = DefaultRoot());

    virtual std::string ToString() const;

private:
    static Uri DefaultRoot();

    std::string serviceId;
    std::string servicePath;
    mutable Uri endpoint;
    CommonSettingsPtr commonSettings;
};
// The old name, for older callers.
using ServiceConfig = ServiceSettings;

// The base class for the builder B of a library's settings S.
template <typename B, typename S>
class ServiceSettingsBuilder {
public:
    B &Endpoint(const Uri &endpoint) {
        settings->SetServiceEndpoint(endpoint);
        return static_cast<B &>(*this);
    }
    B &Endpoint(std::string_view endpoint) { return Endpoint(Uri(endpoint)); }
    std::shared_ptr<S> Build() const { return settings; }

protected:
    explicit ServiceSettingsBuilder(std::shared_ptr<S> settings) : settings(std::move(settings)) {}
    S &Settings() const { return *settings; }

private:
    std::shared_ptr<S> settings;
};

}

#pragma once

#include "CommonSdk/Injection/ServiceInjector.h"
#include "TavroSdk/ITavroService.h"
#include "TavroSdk/TavroSettings.h"

// How the administration client is set up and found.
namespace Kelvane::TavroSdk {

struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.TavroSdk";
    static constexpr std::string_view Version = "1.1.0-SNAPSHOT";
    static constexpr int64_t BuildTime = 1635985286397;
};

// Makes a client whose requests bypass the cache of the common library.
class ServiceInjector : public CommonSdk::ConfigurableServiceInjector<ITavroService, TavroSettings> {
public:
    using Found = CommonSdk::IServiceInjector<ITavroService>;

    explicit ServiceInjector(std::shared_ptr<TavroSettings> settings);

    // Returns the injector of the current CommonSdk::Scope. If there is none yet, makes it with these settings.
    static std::shared_ptr<Found> Create(const std::shared_ptr<TavroSettings> &settings);

protected:
    virtual std::shared_ptr<ITavroService> CreateService();
};

// Keeps one client for the whole program.
class HostsideTavroService {
public:
    // Only the first call has an effect. Without settings, uses the defaults.
    static void Init(const std::shared_ptr<TavroSettings> &settings = nullptr);
    // Throws an ArgumentError before Init.
    static std::shared_ptr<ITavroService> Service();
};

}

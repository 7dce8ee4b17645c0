#pragma once

#include "CommonSdk/Injection/ServiceInjector.h"
#include "OstrelSdk/OstrelStores.h"

// The Ostrel is the identifier of a device: made once, and found again at every start, also after a new installation.
namespace Kelvane::OstrelSdk {

struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.OstrelSdk";
    static constexpr std::string_view Version = "2.17.1";
    static constexpr int64_t BuildTime = 1740069556670;
};

class IOstrelService {
public:
    virtual ~IOstrelService() = default;
    // Null only on a platform that can't make an identifier.
    virtual Identifier GetOstrel() = 0;
    // Returns the identifier for requests: the Ostrel, though a player who is a child may have a restricted one
    // instead.
    virtual Identifier GetIdentifier() = 0;
    virtual Identifier GenerateNewOstrelForTestingOnly() = 0;
};

class IOstrelCoppa {
public:
    virtual ~IOstrelCoppa() = default;
    virtual Identifier RestrictedDeviceId() const = 0;
};

class NullOstrelCoppa final : public IOstrelCoppa {
public:
    Identifier RestrictedDeviceId() const override { return {}; }
};

// Looks for the identifier in memory, in the app's own copy and on the phone, in this order. Errors of the phone are
// thrown.
class OstrelService : public IOstrelService {
public:
    static void Init();
    // Can be called without Init.
    static std::shared_ptr<IOstrelService> Service();

    OstrelService(std::shared_ptr<IOstrelNative> ostrelNativeImpl, std::shared_ptr<IOstrelCoppa> coppa,
                  std::shared_ptr<IOstrelLocalPersister> persister)
        : ostrelNativeImpl(std::move(ostrelNativeImpl)), coppa(std::move(coppa)), persister(std::move(persister)) {}

    Identifier GetOstrel() override;
    Identifier GetIdentifier() override;
    Identifier GenerateNewOstrelForTestingOnly() override;

private:
    void Generate();

    const std::shared_ptr<IOstrelNative> ostrelNativeImpl;
    const std::shared_ptr<IOstrelCoppa> coppa;
    const std::shared_ptr<IOstrelLocalPersister> persister;
    Identifier ostrel;
};
using HostsideOstrelService = OstrelService;

class OstrelInjector final : public CommonSdk::ServiceInjector<IOstrelService> {
public:
    // Returns the injector of the scope, or of the current scope.
    static std::shared_ptr<CommonSdk::IServiceInjector<IOstrelService>>
    Create(const CommonSdk::ScopePtr &scope = nullptr);

    OstrelInjector();

    CommonSdk::Holder<IOstrelNative> OstrelImpl;
    CommonSdk::Holder<IOstrelLocalPersister> OstrelLocalPersistence;
    CommonSdk::Holder<IOstrelCoppa> OstrelCoppa;

private:
    void PostInit() override;
};
using HostsideOstrelInjector = OstrelInjector;

// The former name of OstrelService, for older callers.
struct OstrelManager {
    static std::shared_ptr<IOstrelService> Service() { return OstrelService::Service(); }
    static Identifier GetOSTREL() { return Service()->GetOstrel(); }
};

}

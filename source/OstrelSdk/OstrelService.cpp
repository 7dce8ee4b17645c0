#include "OstrelSdk/OstrelService.h"

#include "CommonSdk/Injection/CommonContext.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "CommonSdk/Utils/BuildInfo.h"

namespace Kelvane::OstrelSdk {

static const CommonSdk::RegisteredBuildInfo<KelvaneBuildInfo> buildInfo;

void OstrelService::Init() {
    CommonSdk::ScopedService::InitService<IOstrelService>(
        [](const CommonSdk::ScopePtr &scope) { OstrelInjector::Create(scope); });
}

std::shared_ptr<IOstrelService> OstrelService::Service() {
    Init();
    return CommonSdk::ScopedService::GetService<IOstrelService>();
}

Identifier OstrelService::GetOstrel() {
    static CommonSdk::Logger &log = CommonSdk::LoggerManager::GetLogger("Kelvane.OstrelSdk.OstrelService");
    if (ostrel && !ostrel->empty()) {
        log.Trace("Using in-memory OSTREL");
        return ostrel;
    }
    if ((ostrel = persister->Get())) {
        log.Debug("Using locally persisted OSTREL");
        return ostrel;
    }
    try {
        ostrel = ostrelNativeImpl->GetOstrel();
        const bool isKnown = ostrel && !ostrel->empty();
        log.Debug(isKnown ? "Using natively retrieved OSTREL" : "No OSTREL found, generating new OSTREL");
        if (!isKnown)
            Generate();
    } catch (...) {
        persister->Put(ostrel);
        throw;
    }
    persister->Put(ostrel);
    return ostrel;
}

Identifier OstrelService::GetIdentifier() {
    const Identifier restricted = coppa->RestrictedDeviceId();
    return restricted ? restricted : GetOstrel();
}

Identifier OstrelService::GenerateNewOstrelForTestingOnly() {
    persister->Delete();
    ostrelNativeImpl->DeleteOstrel();
    Generate();
    persister->Put(ostrel);
    return ostrel;
}

void OstrelService::Generate() {
    ostrel = ostrelNativeImpl->GenerateOstrel();
    ostrelNativeImpl->PutOstrel(ostrel);
}

std::shared_ptr<CommonSdk::IServiceInjector<IOstrelService>> OstrelInjector::Create(const CommonSdk::ScopePtr &scope) {
    return CommonSdk::InjectorScope::GetInjector<IServiceInjector<IOstrelService>>(
        scope, [] { return std::make_shared<OstrelInjector>(); });
}

OstrelInjector::OstrelInjector() {
    OstrelImpl = [] { return std::make_shared<OstrelAndroid>(); };
    OstrelCoppa = [] { return std::make_shared<NullOstrelCoppa>(); };
    OstrelLocalPersistence = [this] {
        const std::filesystem::path data = CommonSettings()->applicationDataPath;
        return std::make_shared<LegacyLocalOstrelPersister>(data / KelvaneBuildInfo::Name / "ostrel",
                                                            std::make_shared<StoredPrefsOstrelPersister>());
    };
    service = [this] {
        return std::make_shared<HostsideOstrelService>(OstrelImpl.Value(), OstrelCoppa.Value(),
                                                       OstrelLocalPersistence.Value());
    };
}

void OstrelInjector::PostInit() {
    const Identifier identifier = service->GetIdentifier();
    CommonContext()->AddProvider(CommonSdk::CommonContextKey::Ostrel, identifier ? Value(*identifier) : Value());
}

}

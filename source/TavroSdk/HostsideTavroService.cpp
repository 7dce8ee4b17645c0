#include "TavroSdk/HostsideTavroService.h"

#include "CommonSdk/Utils/BuildInfo.h"
#include "Foundation/ProcessState.h"
#include "TavroSdk/TavroService.h"

namespace Kelvane::TavroSdk {

static const CommonSdk::RegisteredBuildInfo<KelvaneBuildInfo> tavroBuildInfo;
static constinit ProcessWide<std::shared_ptr<ServiceInjector::Found>> hostedInjector;

ServiceInjector::ServiceInjector(std::shared_ptr<TavroSettings> settings)
    : ConfigurableServiceInjector(std::move(settings)) {
    service = [this] { return CreateService(); };
}

std::shared_ptr<ServiceInjector::Found> ServiceInjector::Create(const std::shared_ptr<TavroSettings> &settings) {
    return CommonSdk::InjectorScope::GetInjector<Found>(nullptr,
                                                        [&] { return std::make_shared<ServiceInjector>(settings); });
}

std::shared_ptr<ITavroService> ServiceInjector::CreateService() {
    return std::make_shared<TavroService>(ServiceSettings().Value(), RawHttpService().Value());
}

void HostsideTavroService::Init(const std::shared_ptr<TavroSettings> &settings) {
    if (!hostedInjector.Get())
        hostedInjector.Get() = ServiceInjector::Create(settings ? settings : TavroSettingsBuilder::Create().Build());
}

std::shared_ptr<ITavroService> HostsideTavroService::Service() {
    if (!hostedInjector.Get())
        throw ArgumentError("TavroService.Init() has not yet been called!");
    return hostedInjector.Get()->Service().Value();
}

}

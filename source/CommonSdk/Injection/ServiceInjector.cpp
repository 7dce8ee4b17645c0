#include "CommonSdk/Injection/ServiceInjector.h"

#include "CommonSdk/Logging/LoggerManager.h"

namespace Kelvane::CommonSdk {

AbstractInjector::InjectorList Detail::WithCommon(AbstractInjector::InjectorList injectors,
                                                  const std::shared_ptr<ICommonInjector> &common) {
    injectors.push_back(common ? common : CommonInjector::Create());
    return injectors;
}

void Detail::WarnOfMissingSettings(const Type &injector) {
    LoggerManager::GetLogger("Kelvane.CommonSdk.ConfigurableServiceInjector")
        .Warn("ConfigurableServiceInjector " + injector.FullName() + " does not define ServiceSettings!");
}

}

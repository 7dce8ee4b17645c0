#include "GameServices/system/InternalOstrelHelper.h"

#include "GameServices/log/Logger.h"
#include "GameServices/system/SystemAdapter.h"
#include "OstrelSdk/OstrelService.h"

namespace gs::system {

static bool IsOstrelClientStarted() {
    using namespace Kelvane;
    try {
        return bool(CommonSdk::InjectorScope::GetInjector<CommonSdk::IServiceInjector<OstrelSdk::IOstrelService>>());
    } catch (const InvalidOperationError &) {
        return false;
    }
}

InternalOstrelHelper::InternalOstrelHelper(const SystemAdapter &adapter) {
    if (!adapter.IsMobilePlatform() || !IsOstrelClientStarted())
        return;
    const log::DefaultLogger logger = LoggerFactory::GetLogger<InternalOstrelHelper>();
    try {
        ostrel = Kelvane::OstrelSdk::OstrelService::Service()->GetIdentifier();
        logger.Debug("OSTREL successfully obtained: {0}", ostrel.value_or(""));
    } catch (const std::exception &error) {
        logger.Error("OSTREL couldn't be obtained. OstrelManager plugin is missing. {0}", std::string(error.what()));
    }
}

}

/*
 * Connects the store kit to a configuration and a log in one of two ways. GSProvider passes
 * requests on to the game-services client and its loggers, while CommonLoggerGSProvider only
 * writes to the loggers of CommonSdk. InitGSProvider chooses between them, and its callers see
 * just the IGSProvider interface.
 */
#include "StorekitSdk/GSProvider.h"

#include "CommonSdk/Data/Data.h"
#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "GameServices/log/Logger.h"

namespace Kelvane::StorekitSdk {

void GSProvider::AddConfigListener(const ConfigHandler &handler) {
    // Removing the handler first keeps it registered once, so that a change doesn't call it twice.
    provider.RemoveConfigListener(handler);
    provider.AddConfigListener(handler);
}

bool GSProvider::GetReceiptValidationFlag() const {
    const Dictionary config = GetConfig();
    // The null test comes first so that Opt never gets a null configuration. Without a
    // configuration, or without the key, the flag is true.
    return !config || CommonSdk::Data::Opt<bool>(config, "storekit.validateReceipt", true);
}

void GSProvider::LogDebug(std::string_view message, const Type &category) const {
    gs::LoggerFactory::GetLogger(category).Debug(message);
}
void GSProvider::LogInfo(std::string_view message, const Type &category) const {
    gs::LoggerFactory::GetLogger(category).Info(message);
}
void GSProvider::LogWarning(std::string_view message, const Type &category) const {
    gs::LoggerFactory::GetLogger(category).Warn(message);
}
void GSProvider::LogError(std::string_view message, const Type &category) const {
    gs::LoggerFactory::GetLogger(category).Error(message);
}

void CommonLoggerGSProvider::LogDebug(std::string_view message, const Type &category) const {
    CommonSdk::LoggerManager::GetLogger(category.FullName()).Debug(message);
}
void CommonLoggerGSProvider::LogInfo(std::string_view message, const Type &category) const {
    CommonSdk::LoggerManager::GetLogger(category.FullName()).Info(message);
}
void CommonLoggerGSProvider::LogWarning(std::string_view message, const Type &category) const {
    CommonSdk::LoggerManager::GetLogger(category.FullName()).Warn(message);
}
void CommonLoggerGSProvider::LogError(std::string_view message, const Type &category) const {
    CommonSdk::LoggerManager::GetLogger(category.FullName()).Error(message);
}

std::shared_ptr<IGSProvider> GSProviderResolver::InitGSProvider() {
    // An unset switch counts as off. With the common log, the configuration is null and the
    // receipt flag stays true, as inherited from NullGSProvider.
    if (CommonSdk::HostCommonService::LogServiceEnabled().value_or(false))
        return std::make_shared<CommonLoggerGSProvider>();
    return std::make_shared<GSProvider>();
}

}

/*
 * Routes log records according to the state of the common library's log service.
 * CommonServiceLogManager lets records through only while that state is true, and CommonLogWriter
 * forwards the library's records only while it is false. A state that is neither keeps both
 * silent, apart from the warning at construction.
 */
#include "GameServices/log/CommonLogging.h"

#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "GameServices/debug/Debug.h"
#include "GameServices/log/Logger.h"

namespace gs::log {

using Kelvane::CommonSdk::HostCommonService;

CommonServiceLogManager::CommonServiceLogManager(debug::Debug *debug) : TraceLogManager(debug) {
    // Emit is called directly because IsLogEnabled returns false in exactly this situation.
    if (HostCommonService::LogServiceEnabled() != true)
        Emit(DateTime::Now(), LogLevel::Warn, "CommonServiceLogManager",
             "Common logging is disabled, please follow this instructions: source/CommonSdk/README.md", {}, nullptr);
}

bool CommonServiceLogManager::IsLogEnabled(std::string_view name, LogLevel level) {
    return HostCommonService::LogServiceEnabled() == true && TraceLogManager::IsLogEnabled(name, level);
}

void CommonServiceLogManager::Describe(TypeDescription<CommonServiceLogManager> type) {
    type.Base<TraceLogManager>().Constructor<debug::Debug *>();
}
DESCRIBED_TYPE(CommonServiceLogManager, "gs.log.CommonServiceLogManager")

void CommonLogWriter::WriteFormatted(Kelvane::CommonSdk::LogLevel level, const std::string &category,
                                     const std::string &line, const std::exception_ptr &) {
    using Common = Kelvane::CommonSdk::LogLevel;
    if (HostCommonService::LogServiceEnabled() != false)
        return;
    const DefaultLogger logger(category);
    // A level other than these four is dropped without a message.
    if (level == Common::Debug)
        logger.Debug(line);
    else if (level == Common::Info)
        logger.Info(line);
    else if (level == Common::Warn)
        logger.Warn(line);
    else if (level == Common::Error)
        logger.Error(line);
}

void CommonLoggerBridge::Connect() {
    Kelvane::CommonSdk::LoggerManager::Instance().AddWriter("CommonLogWriter", std::make_shared<CommonLogWriter>());
}

}

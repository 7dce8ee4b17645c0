#include "Engine/Services/Configuration/LoggingConfig.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Services/Services.h"

namespace Norvex {

void LoggingConfig::FromObject(const Value &value) {
    if (!value.IsDictionary())
        return;
    LoggingService *const service = Services::Container().ResolveOpt<LoggingService>();
    for (const auto &[category, number] : value.AsDictionary()) {
        const auto level = LogLevel(ConfigReader::To<int32_t>(number));
        Overrides[std::string(category)] = level;
        Kelvane::CommonSdk::LoggerManager::Instance().AddCategory(category, level);
        if (service)
            service->SetLevel(category, level);
    }
}

void LoggingConfig::Describe(TypeDescription<LoggingConfig> type) { type.Mark(ConfigRootAttribute{"logging"}); }
DESCRIBED_TYPE(LoggingConfig, "Norvex.LoggingConfig")
DESCRIBED_TYPE(LoggingConfigHandler, "Norvex.LoggingConfigHandler")

}

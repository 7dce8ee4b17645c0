/*
 * Reads the lowest level for each log category from the "logging" root and applies the levels. The
 * handler's base class must fill the data first; the handler then goes through the same dictionary
 * and hands each level to the logger manager and, if there is one, to the logging service.
 */
#include "Engine/Services/Configuration/LoggingConfig.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Services/Services.h"

namespace Norvex {

void LoggingConfig::FromObject(const Value &value) {
    if (value.IsDictionary())
        for (const auto &[category, number] : value.AsDictionary())
            Overrides[std::string(category)] = LogLevel(ConfigReader::To<int32_t>(number));
}

void LoggingConfigHandler::UpdateRoot(const Dictionary &config) {
    ConfigRootHandler::UpdateRoot(config);
    const Value *const root = config.Find(RootKey());
    if (!root || !root->IsDictionary())
        return;
    LoggingService *const service = Services::Container().ResolveOpt<LoggingService>();
    for (const auto &[category, number] : root->AsDictionary()) {
        // at() throws if the category is missing, so this relies on the base call above having
        // read the same root into Overrides.
        const LoggingConfig::LogLevel level = Data()->Overrides.at(std::string(category));
        Kelvane::CommonSdk::LoggerManager::Instance().AddCategory(category, level);
        if (service)
            service->SetLevel(category, level);
    }
}

void LoggingConfig::Describe(TypeDescription<LoggingConfig> type) { type.Mark(ConfigRootAttribute{"logging"}); }
DESCRIBED_TYPE(LoggingConfig, "Norvex.LoggingConfig")
void LoggingConfigHandler::Describe(TypeDescription<LoggingConfigHandler> type) {
    type.Base<ConfigRootHandler<LoggingConfig>>();
}
DESCRIBED_TYPE(LoggingConfigHandler, "Norvex.LoggingConfigHandler")

}

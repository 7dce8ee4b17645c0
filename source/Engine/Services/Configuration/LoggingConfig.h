#pragma once

#include "CommonSdk/Logging/LogInfo.h"
#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Norvex {

// The lowest level that is written in each category of the log. A category that the configuration no longer names keeps
// its last level.
class LoggingConfig : public AbstractConfigRoot {
public:
    using LogLevel = Kelvane::CommonSdk::LogLevel;

    std::map<std::string, LogLevel> Overrides;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<LoggingConfig> type);
};

class LoggingConfigHandler final : public ConfigRootHandler<LoggingConfig> {
public:
    // Reads the new levels, and applies them to the loggers.
    void UpdateRoot(const Dictionary &config) override;
    static void Describe(TypeDescription<LoggingConfigHandler> type);
};

}

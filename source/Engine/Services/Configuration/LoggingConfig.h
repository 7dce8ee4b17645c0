#pragma once

#include "CommonSdk/Logging/LogInfo.h"
#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Norvex {

// From which level on each category of the log is written. A category that the configuration no longer names keeps its
// last level.
class LoggingConfig : public AbstractConfigRoot {
public:
    using LogLevel = Kelvane::CommonSdk::LogLevel;

    std::map<std::string, LogLevel> Overrides;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<LoggingConfig> type);
};

class LoggingConfigHandler final : public ConfigRootHandler<LoggingConfig> {
public:
    // Sets the levels.
    void UpdateRoot(const Dictionary &config) override;
    static void Describe(TypeDescription<LoggingConfigHandler> type);
};

}

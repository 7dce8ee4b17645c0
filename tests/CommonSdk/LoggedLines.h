#pragma once

#include "CommonSdk/Logging/LoggerManager.h"

namespace Kelvane::CommonSdk {

// Replaces all log writers, and keeps the logged records as "Level: text". Warnings and errors are always included.
class LoggedLines {
public:
    LoggedLines() {
        LoggerManager::Instance().ClearWriters();
        LoggerManager::Instance().AddWriter(writer);
        LoggerManager::Instance().SetDefaultLogLevel(LogLevel::Warn, writer->Id());
    }
    std::vector<std::string> Take() { return std::exchange(writer->lines, {}); }

private:
    struct Writer : ILogWriter {
        std::string_view Id() const override { return "test"; }
        Action Write(const LogInfo &record) override {
            lines.push_back(NameOf(record.level) + ": " + record.MessageText());
            return {};
        }
        std::vector<std::string> lines;
    };

    std::shared_ptr<Writer> writer = std::make_shared<Writer>();
};

}

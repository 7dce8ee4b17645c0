#pragma once

#include "CommonSdk/Logging/LoggerManager.h"

namespace Kelvane::CommonSdk {

// Takes the place of all log writers, and keeps what is logged as "Level: text".
class LoggedLines {
public:
    LoggedLines() {
        LoggerManager::Instance().ClearWriters();
        LoggerManager::Instance().AddWriter("test", writer);
    }
    std::vector<std::string> Take() { return std::exchange(writer->lines, {}); }

private:
    struct Writer : ILogWriter {
        Action Write(const LogInfo &record) override {
            lines.push_back(NameOf(record.level) + ": " + record.MessageText());
            return {};
        }
        std::vector<std::string> lines;
    };

    std::shared_ptr<Writer> writer = std::make_shared<Writer>();
};

}

#pragma once

#include "GameServices/log/LogManager.h"

#include <vector>

namespace gs {

// Records the warnings and errors that the client's services log while this object exists.
class RecordedLog {
public:
    RecordedLog() { log::LogManager::SetCurrent(recorder); }
    ~RecordedLog() { log::LogManager::SetCurrent(nullptr); }

    // The lines since the last call.
    std::vector<std::string> Take() { return std::exchange(recorder->lines, {}); }

private:
    struct Recorder : log::LogManager {
        bool IsLogEnabled(std::string_view, log::LogLevel level) override { return level >= log::LogLevel::Warn; }
        void Log(log::LogLevel level, std::string_view name, std::string_view format, log::LogArguments args) override {
            if (IsLogEnabled(name, level))
                lines.push_back(log::SafeFormat(format, args));
        }
        std::vector<std::string> lines;
    };

    const std::shared_ptr<Recorder> recorder = std::make_shared<Recorder>();
};

}

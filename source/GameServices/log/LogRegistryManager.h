#pragma once

#include "GameServices/log/LogManager.h"

#include <deque>
#include <map>
#include <set>

namespace gs::system {
class SystemServices;
}

namespace gs::log {

// Notices a log call that writes the same record again and again. Once it counts as spam, it does so for good.
class LogRegistryManager {
public:
    enum class LogStatus : int32_t { Normal, FirstSpam, Spam };

    // This many records within this many milliseconds are spam.
    static constexpr int32_t LOG_SPAM_QTY = 5;
    static constexpr int64_t LOG_REGISTRY_TIME = 10000;

    explicit LogRegistryManager(const system::SystemServices &sys) : sys(sys) {}

    // Ten hexadecimal digits that are the same for all records of one log call.
    static std::string GetLogHash(LogLevel level, std::string_view name, std::string_view format);
    LogStatus RegisterLog(LogLevel level, std::string_view name, std::string_view format);

private:
    struct Sighting {
        std::string hash;
        int64_t time;
    };

    const system::SystemServices &sys;
    std::map<std::string, std::deque<Sighting>> logRegistry;
    std::set<std::string> spamLogs;
};

}

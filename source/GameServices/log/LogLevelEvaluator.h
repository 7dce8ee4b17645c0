#pragma once

#include "Foundation/Random.h"
#include "GameServices/log/LogManager.h"

#include <map>
#include <mutex>

namespace gs::log {

// Knows the minimum level of each logger, and which records are only sampled. Any thread may ask.
class LogLevelEvaluator {
public:
    // By the beginning of a name, up to a dot; the longest counts. ".default" is for all others, else it is Error.
    using Levels = std::map<std::string, LogLevel, std::less<>>;

    static constexpr std::string_view DefaultKey = ".default";

    LogLevelEvaluator();

    void SetConfiguration(Levels levels);
    // By name and then by the hash of a record, the share of such records to keep. May be none.
    void SetFilter(const Dictionary &sharesByName);

    bool IsLogEnabled(std::string_view name, LogLevel level) const;
    // Drawn anew at every call.
    bool IsLogFiltered(std::string_view name, std::string_view logHash) const;

    static LogLevel CalcMinLevel(std::string_view name, const Levels &configuration);

private:
    mutable std::mutex mutex;
    mutable RandomGenerator random;
    Levels configuration;
    std::map<std::pair<std::string, std::string>, double> filter;
};

}

#pragma once

#include "Foundation/Random.h"
#include "GameServices/log/LogManager.h"

#include <map>
#include <mutex>

namespace gs::log {

// Knows the minimum level of each logger, and which records are only sampled. Any thread may ask.
class LogLevelEvaluator {
public:
    // Maps prefixes of loggers' names, which end before a dot, to minimum levels. The longest prefix counts. All other
    // loggers have the level of ".default", or Error if that is missing.
    using Levels = std::map<std::string, LogLevel, std::less<>>;

    static constexpr std::string_view DefaultKey = ".default";

    LogLevelEvaluator();

    void SetConfiguration(Levels levels);
    // Sets what share of each log call's records is kept, from 0 to 1, as sharesByName[logger][hash of the call]. Null
    // keeps all records.
    void SetFilter(const Dictionary &sharesByName);

    bool IsLogEnabled(std::string_view name, LogLevel level) const;
    // Whether to leave the record out. Decides at random at every call, by the share of records to keep.
    bool IsLogFiltered(std::string_view name, std::string_view logHash) const;

    static LogLevel CalcMinLevel(std::string_view name, const Levels &configuration);

private:
    mutable std::mutex mutex;
    mutable RandomGenerator random;
    Levels configuration;
    std::map<std::pair<std::string, std::string>, double> filter;
};

}

/*
 * Answers whether a logger may write at a level and whether a single record is dropped by
 * sampling. Both setters replace the earlier settings as a whole. One mutex guards the levels, the
 * shares and the random generator, which changes even in the const IsLogFiltered.
 */
#include "GameServices/log/LogLevelEvaluator.h"

#include "Foundation/Conversion.h"

#include <random>

namespace gs::log {

LogLevelEvaluator::LogLevelEvaluator() : random(int32_t(std::random_device()())) {}

void LogLevelEvaluator::SetConfiguration(Levels levels) {
    const std::lock_guard lock(mutex);
    configuration = std::move(levels);
}

void LogLevelEvaluator::SetFilter(const Dictionary &sharesByName) {
    const std::lock_guard lock(mutex);
    filter.clear();
    for (const auto &[name, shares] : sharesByName ? sharesByName : Dictionary()) {
        for (const auto &[hash, value] : shares.IsDictionary() ? shares.AsDictionary() : Dictionary()) {
            // Shares that do not convert to a number are skipped, so those calls keep all their
            // records.
            if (const std::optional<double> share = TryConvert<double>(value))
                filter.emplace(std::pair(name, hash), *share);
        }
    }
}

bool LogLevelEvaluator::IsLogEnabled(std::string_view name, LogLevel level) const {
    const std::lock_guard lock(mutex);
    return level >= CalcMinLevel(name, configuration);
}

bool LogLevelEvaluator::IsLogFiltered(std::string_view name, std::string_view logHash) const {
    const std::lock_guard lock(mutex);
    const auto share = filter.find({std::string(name), std::string(logHash)});
    // With a share of 0.25, a draw of 0.6 leaves the record out and a draw of 0.1 keeps it.
    return share != filter.end() && share->second <= random.NextFloat();
}

// For "gs.store.FileStore" this looks up the full name, then "gs.store", then "gs", and last the
// default key.
LogLevel LogLevelEvaluator::CalcMinLevel(std::string_view name, const Levels &configuration) {
    while (true) {
        if (const auto entry = configuration.find(name); entry != configuration.end())
            return entry->second;
        const size_t dot = name.rfind('.');
        if (dot == name.npos)
            break;
        name = name.substr(0, dot);
    }
    const auto others = configuration.find(DefaultKey);
    return others == configuration.end() ? LogLevel::Error : others->second;
}

}

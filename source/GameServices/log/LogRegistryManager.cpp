/*
 * Spots log calls that repeat too often, by a hash of level, logger name and unformatted text.
 * Records of one call thus count together whatever their arguments are.
 */
#include "GameServices/log/LogRegistryManager.h"

#include "CommonSdk/Utils/StringUtils.h"
#include "GameServices/system/SystemServices.h"

#include <algorithm>

namespace gs::log {

std::string LogRegistryManager::GetLogHash(LogLevel level, std::string_view name, std::string_view format) {
    return Kelvane::CommonSdk::StringUtils::MD5(Format("{0}-{1}-{2}", NameOf(level), name, format)).substr(0, 10);
}

LogRegistryManager::LogStatus LogRegistryManager::RegisterLog(LogLevel level, std::string_view name,
                                                              std::string_view format) {
    if (sys.IsTesting())
        return LogStatus::Normal;
    const std::string hash = GetLogHash(level, name, format);
    if (spamLogs.contains(hash))
        return LogStatus::Spam;

    const int64_t now = sys.EpochMilliseconds();
    std::deque<Sighting> &recent = logRegistry[std::string(name)];
    // Sightings at 0, 2000, 4000, 6000 and 8000 make the fifth FirstSpam. Had the fifth come at
    // 10001, the one at 0 would be dropped and the count of 4 would be Normal.
    std::erase_if(recent, [now](const Sighting &sighting) { return sighting.time < now - LOG_REGISTRY_TIME; });
    recent.push_back({hash, now});
    if (std::ranges::count(recent, hash, &Sighting::hash) < LOG_SPAM_QTY)
        return LogStatus::Normal;
    // From now on the check above returns early, so FirstSpam is reported once per hash.
    spamLogs.insert(hash);
    return LogStatus::FirstSpam;
}

}

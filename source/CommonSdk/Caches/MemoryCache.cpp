/*
 * Writes the debug messages for pruning in MemoryCache, with one logger for all its template
 * instances.
 */
#include "CommonSdk/Caches/MemoryCache.h"

#include "CommonSdk/Logging/LoggerManager.h"

namespace Kelvane::CommonSdk {

void Detail::LogMemoryCachePrune(std::string_view format, size_t entries) {
    static Logger &log = LoggerManager::GetLogger("Kelvane.CommonSdk.Collections.MemoryCache");
    log.Debug(format, entries);
}

}

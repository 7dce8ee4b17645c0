#include "CommonSdk/Logging/DiskFailure.h"

#include <unistd.h>

namespace Kelvane::CommonSdk {

LogLevel LevelOfDiskFailure(const std::filesystem::path &place) {
    std::error_code ignored;
    std::filesystem::path existing = absolute(place, ignored);
    while (existing.has_relative_path() && !exists(existing, ignored))
        existing = existing.parent_path();
    const bool takesNothing = euidaccess(existing.c_str(), W_OK) != 0 || space(existing, ignored).available == 0;
    return takesNothing ? LogLevel::Info : LogLevel::Error;
}

}

#pragma once

#include "CommonSdk/Logging/LogInfo.h"

#include <filesystem>

namespace Kelvane::CommonSdk {

// The level at which to log that something dispensable could not be kept at this place. It is an error, unless the disk
// is full or read-only: the game's store tells the player of that, and once is enough.
LogLevel LevelOfDiskFailure(const std::filesystem::path &place);

}

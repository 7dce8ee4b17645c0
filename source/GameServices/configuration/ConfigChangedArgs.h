#pragma once

#include <string>
#include <vector>

namespace gs::configuration {

enum class ConfigChangeType { DELTA, FULL_SYNC, OVERLAY };

// How the live configuration has changed.
struct ConfigChangedArgs {
    ConfigChangeType Type = ConfigChangeType::DELTA;
    // The changed keys, as dotted paths. Without any, everything may have changed.
    std::vector<std::string> KeysModified;
};

}

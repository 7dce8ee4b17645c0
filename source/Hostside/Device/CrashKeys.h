#pragma once

#include <string_view>

namespace Hostside {

// Facts about the moment in which something failed: the level, the state of the game, the build. Every exception in the
// log is followed by a line with all of them. They may be set from any thread.
class CrashKeys {
public:
    // An empty value removes the key.
    static void Set(std::string_view key, std::string_view value);
};

}

using namespace Hostside;

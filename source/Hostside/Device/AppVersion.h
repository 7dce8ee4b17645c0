#pragma once

#include <string>
#include <string_view>

namespace Hostside {

// This program's version, as its store shows it: "1.0".
class AppVersion {
public:
    static const std::string &Current();
    // Sets another version, for tests and for other programs. Call it before the version is first used.
    static void Set(std::string version);
    // Compares the numbers: 2.9.5 is older than 2.10.
    static bool IsOlder(std::string_view version, std::string_view other);
};

}

using namespace Hostside;

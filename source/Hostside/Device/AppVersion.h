#pragma once

#include <string>
#include <string_view>

namespace Hostside {

// Which version of the program this is, as its store shows it: "1.0".
class AppVersion {
public:
    static const std::string &Current();
    // For tests, and for a program that is built with a version of its own. Call it before anything asks.
    static void Set(std::string version);
    // By their numbers: 2.9.5 is older than 2.10.
    static bool IsOlder(std::string_view version, std::string_view other);
};

}

using namespace Hostside;

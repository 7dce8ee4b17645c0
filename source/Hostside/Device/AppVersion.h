#pragma once

#include <string>

namespace Hostside {

// Which version of the program this is, as its store shows it: "1.0".
class AppVersion {
public:
    static const std::string &Current();
    // For tests, and for a program that is built with a version of its own. Call it before anything asks.
    static void Set(std::string version);
};

}

using namespace Hostside;

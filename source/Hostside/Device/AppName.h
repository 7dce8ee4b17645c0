#pragma once

#include <string>

namespace Hostside {

// What this program is called, as its store shows it. Sibling games may be built from the same sources.
class AppName {
public:
    static const std::string &Current();
    // For tests, and for a program with a name of its own. Call it before anything asks.
    static void Set(std::string name);
};

}

using namespace Hostside;

#pragma once

#include <string>

namespace Hostside {

// This program's name, as its store shows it. Sibling games may be built from the same sources.
class AppName {
public:
    static const std::string &Current();
    // Sets another name, for tests and for other programs. Call it before the name is first used.
    static void Set(std::string name);
};

}

using namespace Hostside;

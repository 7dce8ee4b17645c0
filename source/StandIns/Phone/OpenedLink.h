#pragma once

#include <string>

namespace StandIns {

// Links that the phone's owner taps outside of the game. They open it, or come to it while it runs. A short one is
// followed first.
struct OpenedLink {
    static void Open(const std::string &link);
};

}

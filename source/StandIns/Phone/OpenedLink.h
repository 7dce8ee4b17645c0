#pragma once

#include <string>

namespace StandIns {

// Links that the phone's owner taps outside of the game. They open the game, or come to it while it runs. A short link
// is followed first.
struct OpenedLink {
    static void Open(const std::string &link);
};

}

#pragma once

#include <string>

namespace StandIns {

// The post in the social network through which the phone's owner came to the game.
struct ReferringPost {
    static ReferringPost &Current();

    // Where it leads; empty for one who found the game by himself.
    std::string link;
};

}

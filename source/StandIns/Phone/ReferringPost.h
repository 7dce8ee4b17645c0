#pragma once

#include <string>

namespace StandIns {

// The post in the social network through which the phone's owner came to the game.
struct ReferringPost {
    static ReferringPost &Current();

    // Where the post leads; empty for somebody who found the game by himself.
    std::string link;
};

}

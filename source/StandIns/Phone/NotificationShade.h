#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Time.h"
#include "Foundation/Value.h"

#include <cstdint>
#include <string>
#include <vector>

namespace StandIns {

// What the phone shows of apps that are closed, or in the background. It keeps the permission, the channels, the badge
// and the notifications in a file of its own. What has come meanwhile it lists when the player returns; a tap on one
// opens the app with it.
struct NotificationShade {
    static NotificationShade &Current();

    // Whether the owner is asked for the permission, until he has allowed it or refused it twice. Without it every
    // request is refused unasked. Tests and tours that want the sheet set this.
    bool asksOwner = false;

    struct Entry {
        int32_t id = 0;
        std::string title;
        std::string message;
        // In UTC.
        DateTime due;
        std::string channelId;
    };
    // Those that are still to come, the earliest first.
    static std::vector<Entry> Pending();
    static int32_t Badge();

    // One from a server, with what it is to bring to the game. False where the owner allows none.
    static bool Receive(const std::string &title, const std::string &message, const Dictionary &userInfo);

    // Before the game starts: lists what has come since it was closed, and calls back when the player opens it.
    static void Greet(const Action &onOpened);
};

}

#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Time.h"
#include "Foundation/Value.h"

#include <cstdint>
#include <string>
#include <vector>

namespace StandIns {

// The phone's notifications, kept in a file of their own with the permission, the channels and the badge. When the
// player returns, the phone lists those that have come since he left; a tap on one opens the app with it.
struct NotificationShade {
    static NotificationShade &Current();

    // Whether a request for the permission asks the owner in a dialog. If false, it is refused without asking, unless
    // he has allowed it before. Tests and tours that want the dialog set this.
    bool asksOwner = false;

    struct Entry {
        int32_t id = 0;
        std::string title;
        std::string message;
        // In UTC.
        DateTime due;
        std::string channelId;
    };
    // The notifications that are still to come, the earliest first.
    static std::vector<Entry> Pending();
    static int32_t Badge();

    // A notification from a server, with data for the game. False if the owner allows none.
    static bool Receive(const std::string &title, const std::string &message, const Dictionary &userInfo);

    // Called before the game starts: lists the notifications that have come since it was closed, and calls back when
    // the player opens the game.
    static void Greet(const Action &onOpened);
};

}

#pragma once

#include "Foundation/Signal.h"

#include <string>

namespace Tarrowby {

// Makes a friend of the one whose link the player has opened.
struct DeepLinkFriendHelper {
    // The link has opened the game; it has brought the player to install it.
    static constexpr std::string_view CHANNEL = "deeplink";
    static constexpr std::string_view INSTALL_CHANNEL = "deeplink_install";

    // After the callback comes AcceptedDeepLinkFriendship. Nothing happens for a link that is no invitation, for one of
    // the player's own or of a friend's, or after a failure. Only one invitation counts as the cause of the install.
    static void TryAddFriendFromDeeplink(std::string_view url, std::string_view channel, Action successCallback = {});
};

}

#pragma once

#include "Foundation/Signal.h"

#include <string>

namespace Tarrowby {

// Befriends the player with the sender of an invitation link that he has opened.
struct DeepLinkFriendHelper {
    // How the link was used: it has opened the game, or has brought the player to install it.
    static constexpr std::string_view CHANNEL = "deeplink";
    static constexpr std::string_view INSTALL_CHANNEL = "deeplink_install";

    // Accepts the link's invitation, unless it is from the player himself or a friend. INSTALL_CHANNEL is used only
    // once for each player: his later invitations get CHANNEL instead.
    static void TryAddFriendFromDeeplink(std::string_view url, std::string_view channel, Action successCallback = {});
};

}

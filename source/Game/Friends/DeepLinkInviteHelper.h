#pragma once

#include "Foundation/Signal.h"

#include <optional>
#include <string>

namespace Tarrowby {

// The link with which the player invites others. DeepLinkFriendHelper is its other end.
struct DeepLinkInviteHelper {
    // The parameter that names the player.
    static constexpr std::string_view INVITER_KEY = "invid";

    // A new one each time; none while the profile has no id.
    static std::optional<std::string> GetInviteURL();
    // Opens the phone's sheet with it: shortened if the configuration asks for that and it works. Without a link
    // nobody is called back.
    static void ShareInvite(Delegate<void(bool isShared)> callback = {});
};

}

#pragma once

#include "Foundation/Signal.h"

#include <optional>
#include <string>

namespace Tarrowby {

// Makes the link with which the player invites others. DeepLinkFriendHelper accepts it on their devices.
struct DeepLinkInviteHelper {
    // The parameter that names the player.
    static constexpr std::string_view INVITER_KEY = "invid";

    // Makes a new link each time; returns nullopt while the profile has no id.
    static std::optional<std::string> GetInviteURL();
    // Opens the phone's share dialog with a new link, shortened if the configuration asks for that and it works.
    // Without a link, callback is not called.
    static void ShareInvite(Delegate<void(bool isShared)> callback = {});
};

}

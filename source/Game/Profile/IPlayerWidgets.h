#pragma once

#include <string>
#include <string_view>

namespace Tarrowby {

// A component that shows who a player is: his picture, its frame, his name, or all of these.
class IPlayerWidget {
public:
    virtual ~IPlayerWidget() = default;

    // Shows the player of this device, with his profile as it is now.
    virtual void SetupWithLocalPlayer() = 0;
    // Shows the player with this id. The widget fetches the profile itself.
    virtual void SetupWithPlayerId(const std::string &playerId) = 0;
    // Shows the look for an unknown player.
    virtual void SetupWithEmptyPlayer() = 0;
    // For somebody without a profile: shows the look for an unknown player, with the text as his name.
    virtual void SetupWithText(std::string_view) { SetupWithEmptyPlayer(); }
    virtual void SetVisible(bool isVisible) = 0;
    // After this call, nothing that is still being loaded will be shown.
    virtual void CleanupListeners() = 0;
};

}

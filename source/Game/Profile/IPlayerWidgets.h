#pragma once

#include <string>
#include <string_view>

namespace Tarrowby {

// A component that shows who a player is: his picture, its frame, his name, or all of these.
class IPlayerWidget {
public:
    virtual ~IPlayerWidget() = default;

    // With the profile as it is now.
    virtual void SetupWithLocalPlayer() = 0;
    // It fetches the profile itself.
    virtual void SetupWithPlayerId(const std::string &playerId) = 0;
    // To the look of nobody.
    virtual void SetupWithEmptyPlayer() = 0;
    // Somebody without a profile: nobody's look, and the text as his name.
    virtual void SetupWithText(std::string_view) { SetupWithEmptyPlayer(); }
    virtual void SetVisible(bool isVisible) = 0;
    // Nothing that is still on its way will be shown.
    virtual void CleanupListeners() = 0;
};

}

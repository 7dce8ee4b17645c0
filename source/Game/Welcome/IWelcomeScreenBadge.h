#pragma once

namespace Tarrowby {

class RegisteredUIComponent;

// The badge on the map that opens the welcome screen.
class IWelcomeScreenBadge {
public:
    virtual ~IWelcomeScreenBadge() = default;
    // Whether the player is far enough for the welcome screen, and there is something to show.
    virtual bool HasActiveEvents() const = 0;
    // Whether the configuration hides the badge.
    virtual bool IsDisabled() const = 0;
    // The component by which other features find the badge.
    virtual Tarrowby::RegisteredUIComponent *RegisteredUIComponent() const = 0;
};

}

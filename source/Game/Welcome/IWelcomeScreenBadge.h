#pragma once

namespace Tarrowby {

class RegisteredUIComponent;

// The badge on the map that opens the welcome screen.
class IWelcomeScreenBadge {
public:
    virtual ~IWelcomeScreenBadge() = default;
    // There is something to tell the player, who has come far enough for it.
    virtual bool HasActiveEvents() const = 0;
    // The configuration hides it.
    virtual bool IsDisabled() const = 0;
    // By which other features find the badge.
    virtual Tarrowby::RegisteredUIComponent *RegisteredUIComponent() const = 0;
};

}

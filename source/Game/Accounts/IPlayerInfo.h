#pragma once

#include <string>

namespace Tarrowby {

// The sign-ins that are linked to the player's account.
class IPlayerInfo {
public:
    virtual ~IPlayerInfo() = default;
    // Empty before the very first login.
    virtual std::string PlayerId() const = 0;
    virtual bool HasConnectedWithFacebook() const = 0;
    virtual bool HasConnectedWithAnyProvider() const = 0;
};

}

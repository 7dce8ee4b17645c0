#pragma once

#include <string>

namespace Tarrowby {

// The sign-ins that are linked to the player's account.
class IPlayerInfo {
public:
    virtual ~IPlayerInfo() = default;
    // That of the account.
    virtual std::string PlayerId() const = 0;
    virtual bool HasConnectedWithFacebook() const = 0;
    virtual bool HasConnectedWithAnyProvider() const = 0;
};

class IFacebookProfileService {
public:
    virtual ~IFacebookProfileService() = default;
    virtual bool FriendsLoaded() const = 0;
    virtual std::string UserFullName() const = 0;
};

}

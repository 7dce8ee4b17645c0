#pragma once

namespace Tarrowby {

// The sign-ins that are linked to the player's account.
class IPlayerInfo {
public:
    virtual ~IPlayerInfo() = default;
    virtual bool HasConnectedWithFacebook() const = 0;
    virtual bool HasConnectedWithAnyProvider() const = 0;
};

class IFacebookProfileService {
public:
    virtual ~IFacebookProfileService() = default;
    virtual bool FriendsLoaded() const = 0;
};

}

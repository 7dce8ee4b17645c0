#pragma once

#include "Foundation/Asset.h"

namespace Tarrowby {

// The pictures that a player can choose for the profile.
class IPlayerIconService {
public:
    virtual ~IPlayerIconService() = default;
    // The picture with this id. If there is none, returns the fallback picture, or an empty reference if allowFallback
    // is false.
    virtual WeakReference GetSpriteReference(std::string_view id, bool allowFallback) const = 0;
};

class IPlayerAvatarService : public IPlayerIconService {
public:
    // Gives the avatar to the player. False if he owned it already, or if it doesn't exist. The caller has to call
    // User::ApplyChanges() afterwards.
    virtual bool UnlockAvatar(const std::string &id) = 0;
};

class IPlayerFrameService : public IPlayerIconService {
public:
    virtual bool UnlockFrame(const std::string &id) = 0;
};

}

#pragma once

#include "Foundation/Asset.h"

namespace Tarrowby {

// The pictures that a player can choose for the profile.
class IPlayerIconService {
public:
    virtual ~IPlayerIconService() = default;
    // For an unknown id, and for one whose picture is missing, that of the fallback, or else empty.
    virtual WeakReference GetSpriteReference(std::string_view id, bool allowFallback) const = 0;
};

class IPlayerAvatarService : public IPlayerIconService {
public:
    // The player owns it from now on. False where he did before, or where there is none. Whoever grants it has the
    // state committed.
    virtual bool UnlockAvatar(const std::string &id) = 0;
};

class IPlayerFrameService : public IPlayerIconService {
public:
    virtual bool UnlockFrame(const std::string &id) = 0;
};

}

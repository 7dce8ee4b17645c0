#pragma once

#include "Foundation/Asset.h"

namespace Tarrowby {

// The pictures that a player can choose for the profile.
class IPlayerIconService {
public:
    virtual ~IPlayerIconService() = default;
    // For an unknown id that of the default one, or else empty.
    virtual WeakReference GetSpriteReference(std::string_view id, bool useDefault) const = 0;
};

class IPlayerAvatarService : public IPlayerIconService {};
class IPlayerFrameService : public IPlayerIconService {};

}

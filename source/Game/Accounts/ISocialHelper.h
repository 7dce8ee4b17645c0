#pragma once

#include "WendalPlayerProfileSdk/Player.h"

namespace Tarrowby {

// The player's friends, for those who show them.
class ISocialHelper {
public:
    virtual ~ISocialHelper() = default;
    // All but those whom an invitation still hides, or a missing link with the social network.
    virtual std::vector<Kelvane::WendalPlayerProfileSdk::PlayerPtr> GetVisibleFriends() const = 0;
    // What it means that there are none. FriendsListUpdated tells that this may have changed.
    enum class NoFriends { HasNone, Loading, Failed };
    virtual NoFriends WhyNone() const = 0;
};

}

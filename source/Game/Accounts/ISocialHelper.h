#pragma once

#include "WendalPlayerProfileSdk/Player.h"

namespace Tarrowby {

// The player's friends, for the screens that show them.
class ISocialHelper {
public:
    virtual ~ISocialHelper() = default;
    // All friends but the hidden ones. An unfinished invitation hides a friend, and so may a missing link to a social
    // network.
    virtual std::vector<Kelvane::WendalPlayerProfileSdk::PlayerPtr> GetVisibleFriends() const = 0;
    // Why there are no visible friends. FriendsListUpdated tells that this may have changed.
    enum class NoFriends { HasNone, Loading, Failed };
    virtual NoFriends WhyNone() const = 0;
};

}

#pragma once

#include "WendalPlayerProfileSdk/Player.h"

namespace Tarrowby {

// The player's friends, for the screens that show them.
class ISocialHelper {
public:
    virtual ~ISocialHelper() = default;
    // All friends, except for those hidden by an unfinished invitation, or because no social network is linked.
    virtual std::vector<Kelvane::WendalPlayerProfileSdk::PlayerPtr> GetVisibleFriends() const = 0;
    // Why there are no visible friends. FriendsListUpdated tells that this may have changed.
    enum class NoFriends { HasNone, Loading, Failed };
    virtual NoFriends WhyNone() const = 0;
};

}

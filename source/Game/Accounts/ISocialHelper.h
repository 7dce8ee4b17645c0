#pragma once

#include "Game/Accounts/IGameUser.h"

#include <memory>
#include <vector>

namespace Tarrowby {

struct FriendProfile {
    std::string Id;
    std::string DisplayName;
    // The one that he has come to.
    int32_t Level = 0;
};

// The player and his friends, for those who show them.
class ISocialHelper {
public:
    virtual ~ISocialHelper() = default;

    virtual std::shared_ptr<const IGameUser> LocalGameUser() const = 0;
    virtual std::vector<std::shared_ptr<const IGameUser>> GameFriends() const = 0;
    // All but those that an invitation still hides.
    virtual std::vector<FriendProfile> GetVisibleFriends() const = 0;
};

}

#pragma once

#include "Foundation/Target.h"
#include "Foundation/Types.h"

#include <string>

namespace Tarrowby {

// A friend who came by no invitation came from the social network. With "hideUnattributedFriends", such friends are
// hidden while that is not linked.
class FriendAttributionChecker final : public Target {
public:
    FriendAttributionChecker();
    static void Describe(TypeDescription<FriendAttributionChecker> type);

    bool ShouldHideFriend(const std::string &playerId) const;

private:
    void OnLinksChanged();
};

}

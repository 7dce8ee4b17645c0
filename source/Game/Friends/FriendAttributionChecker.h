#pragma once

#include "Foundation/Target.h"
#include "Foundation/Types.h"

#include <string>

namespace Tarrowby {

// With the setting "hideUnattributedFriends", a player whose account isn't linked to the social network sees only
// friends whom he has invited, or who have invited him.
class FriendAttributionChecker final : public Target {
public:
    FriendAttributionChecker();
    static void Describe(TypeDescription<FriendAttributionChecker> type);

    bool ShouldHideFriend(const std::string &playerId) const;

private:
    void OnLinksChanged();
};

}

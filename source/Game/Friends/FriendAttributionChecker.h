#pragma once

#include "Foundation/Target.h"
#include "Foundation/Types.h"

#include <string>

namespace Tarrowby {

// Hides friends from the social network while the player's account there is not linked. A friend who didn't come by an
// invitation counts as one from the social network. Needs the setting "hideUnattributedFriends".
class FriendAttributionChecker final : public Target {
public:
    FriendAttributionChecker();
    static void Describe(TypeDescription<FriendAttributionChecker> type);

    bool ShouldHideFriend(const std::string &playerId) const;

private:
    void OnLinksChanged();
};

}

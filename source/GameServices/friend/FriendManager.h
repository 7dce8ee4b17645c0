#pragma once

#include "Foundation/Types.h"
#include "GameServices/async/AsyncOpHelper.h"

namespace gs::friends {

// The player's friends, and those whom he has blocked. Both lists are fetched once, and can be changed only after that.
// The success callbacks get the manager's own list, by player id, under "friends" or "blocked".
//
// Registered as "gs.friend.FriendManager". The namespace can't be called that, since `friend` is a keyword.
class FriendManager {
public:
    virtual ~FriendManager() = default;

    virtual void getPlayers(async::Success success, async::Failure failure) = 0;
    virtual void getBlockedPlayers(async::Success success, async::Failure failure) = 0;
    virtual void update(const Dictionary &ids, async::Success success, async::Failure failure) = 0;
    virtual void remove(const List &ids, async::Success success, async::Failure failure) = 0;
    virtual void block(const Dictionary &ids, async::Success success, async::Failure failure) = 0;
    virtual void unblock(const List &ids, async::Success success, async::Failure failure) = 0;

    static void Describe(TypeDescription<FriendManager> type);
};

}

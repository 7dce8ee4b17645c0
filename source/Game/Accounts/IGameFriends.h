#pragma once

#include "Foundation/Value.h"
#include "Game/Accounts/IGameUser.h"

#include <map>
#include <string>
#include <vector>

namespace Tarrowby {

// The friends from the social network who play the game too, by their ids there. GameFriendsHandlerProcessed tells of
// changes.
class IGameFriends {
public:
    virtual ~IGameFriends() = default;

    // The player himself, with an empty id while he is not logged in to the network.
    virtual GameUserPtr LocalGameUser() const = 0;
    virtual const std::map<std::string, GameUserPtr> &Friends() const = 0;
    // The friends' scores by level, then by the friend's id.
    virtual const std::map<int32_t, std::map<std::string, int32_t>> &ScoresByLevel() const = 0;
    // The friends' scores in quests, by the friends' ids. Each dictionary maps quest ids to {"data": {"scores": {LEVEL:
    // SCORE}}}.
    virtual const std::map<std::string, Dictionary> &FriendQuests() const = 0;
    // The friends who have come to exactly this level.
    virtual std::vector<const IGameUser *> UnlockedByLevel(int32_t level) const = 0;

    // Updates the friends from the network, with the progress that the backend has sent for each id. A friend without
    // new progress keeps the old one.
    virtual void Populate(const Dictionary &progressById) = 0;
};

}

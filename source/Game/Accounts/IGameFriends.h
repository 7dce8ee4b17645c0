#pragma once

#include "Foundation/Value.h"
#include "Game/Accounts/IGameUser.h"

#include <map>
#include <string>
#include <vector>

namespace Tarrowby {

// The friends from the social network who play the game too, by the ids that they have there.
// GameFriendsHandlerProcessed tells of news.
class IGameFriends {
public:
    virtual ~IGameFriends() = default;

    // Its id is empty while the player is not logged in to the network.
    virtual GameUserPtr LocalGameUser() const = 0;
    virtual const std::map<std::string, GameUserPtr> &Friends() const = 0;
    // By level, then by the friend's id.
    virtual const std::map<int32_t, std::map<std::string, int32_t>> &ScoresByLevel() const = 0;
    // By the friend's id, his records of quests by theirs: {"data": {"scores": {LEVEL: SCORE}}}.
    virtual const std::map<std::string, Dictionary> &FriendQuests() const = 0;
    // Those who have come to just this level.
    virtual std::vector<const IGameUser *> UnlockedByLevel(int32_t level) const = 0;

    // Takes the network's friends anew, with what the backend has told of each id. Of a friend of whom it has told
    // nothing this time, what was known stays.
    virtual void Populate(const Dictionary &progressById) = 0;
};

}

#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Tarrowby {

class IGameUser;

// The friends who play the game too.
class IGameFriends {
public:
    virtual ~IGameFriends() = default;
    virtual std::shared_ptr<const IGameUser> LocalGameUser() const = 0;
    // By their ids.
    virtual const std::map<std::string, std::shared_ptr<const IGameUser>> &Friends() const = 0;
    // By level, then by the friend's id.
    virtual const std::map<int32_t, std::map<std::string, int32_t>> &ScoresByLevel() const = 0;
    // Those who have come to just this level.
    virtual std::vector<const IGameUser *> UnlockedByLevel(int32_t level) const = 0;
};

}

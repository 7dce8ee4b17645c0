#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace Tarrowby {

// The friends who play the game too.
class IGameFriends {
public:
    virtual ~IGameFriends() = default;
    // By level, then by the friend's id.
    virtual const std::map<int32_t, std::map<std::string, int32_t>> &ScoresByLevel() const = 0;
};

}

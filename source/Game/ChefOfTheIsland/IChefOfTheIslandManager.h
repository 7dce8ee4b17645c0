#pragma once

#include <cstdint>

namespace Tarrowby {

// Who has the best score of an island.
class IChefOfTheIslandManager {
public:
    virtual ~IChefOfTheIslandManager() = default;
    virtual int32_t StartingEpisode() const = 0;
    // Each returns true only once for the same occasion.
    virtual bool CanShowReachedFirst() = 0;
    virtual bool CanShowPassedAFriend() = 0;
};

}

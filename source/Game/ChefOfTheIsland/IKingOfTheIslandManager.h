#pragma once

#include "Game/Accounts/IGameUser.h"
#include "Game/ChefOfTheIsland/IChefOfTheIslandManager.h"
#include "Game/Map/Island/IslandDictionary.h"

namespace Tarrowby {

// Somebody's scores on all levels of an island.
struct IslandScore {
    GameUserPtr user;
    int32_t score = 0;
};

// The same service, for the screens that show these players.
class IKingOfTheIslandManager : public IChefOfTheIslandManager {
public:
    // Of the game's own bakers, the friends and the player, the best first. Islands before the starting one have none.
    virtual std::vector<IslandScore> GetTopPlayersOfTheIsland(int32_t episode) const = 0;
    // Where an island has no ranking, the first of the game's own bakers.
    virtual IslandScore GetKingOfTheIsland(int32_t episode) const = 0;
    virtual const IGameUser *LocalPlayer() const = 0;
    // Among his friends, from 0. The largest number where the level has no ranking.
    virtual int32_t LocalPlayerLevelRank(int32_t level) const = 0;

    // The island that the popups show; without one they show that of the map.
    virtual const std::optional<IslandDictionary::IslandHeader> &TargetIslandHeader() const = 0;
    virtual void SetTargetIslandHeader(std::optional<IslandDictionary::IslandHeader> header) = 0;
};

}

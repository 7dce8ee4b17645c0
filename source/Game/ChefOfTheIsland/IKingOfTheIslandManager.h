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

// The same service as IChefOfTheIslandManager, for the screens that show the players.
class IKingOfTheIslandManager : public IChefOfTheIslandManager {
public:
    // The best of the game's own bakers, the friends and the player, by score. The player is always among them, if need
    // be as the last. Empty for the first islands, which have no ranking.
    virtual std::vector<IslandScore> GetTopPlayersOfTheIsland(int32_t episode) const = 0;
    // The best player of the island. If it has no ranking, the first of the game's own bakers.
    virtual IslandScore GetKingOfTheIsland(int32_t episode) const = 0;
    virtual const IGameUser *LocalPlayer() const = 0;
    // The player's rank among his friends, from 0. The largest number if the level has no ranking.
    virtual int32_t LocalPlayerLevelRank(int32_t level) const = 0;

    // The island that the popups show; without one they show that of the map.
    virtual const std::optional<IslandDictionary::IslandHeader> &TargetIslandHeader() const = 0;
    virtual void SetTargetIslandHeader(std::optional<IslandDictionary::IslandHeader> header) = 0;
};

}

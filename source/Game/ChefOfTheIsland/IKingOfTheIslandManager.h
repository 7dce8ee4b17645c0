#pragma once

#include "Game/ChefOfTheIsland/IChefOfTheIslandManager.h"
#include "Game/Map/Island/IslandDictionary.h"

namespace Tarrowby {

class IGameUser;

// The same service, for the screens that show these players.
class IKingOfTheIslandManager : public IChefOfTheIslandManager {
public:
    // Where an island has no ranking, one of the game's own bakers.
    virtual const IGameUser &GetKingOfTheIsland(int32_t episode) const = 0;
    // May be none.
    virtual const IGameUser *LocalPlayer() const = 0;
    // The island that the popups show.
    virtual void SetTargetIslandHeader(const IslandDictionary::IslandHeader &header) = 0;
};

}

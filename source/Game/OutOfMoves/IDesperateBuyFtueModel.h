#pragma once

#include "Game/Achievements/IAchievementModel.h"

#include "Engine/Rewards/RewardSource.h"

namespace Tarrowby {

// Wins over a player who never buys moves: once they are free, and a gift follows.
class IDesperateBuyFtueModel : public virtual IAchievementModel {
public:
    // None where the game has no such model.
    static IDesperateBuyFtueModel *Find();

    virtual bool FreeMovesAvailable() const = 0;
    // Whether the free moves can be turned down.
    virtual bool CloseButtonEnabled() const = 0;

    virtual bool RewardAvailable() const = 0;
    // A gift that is granted under its source has been given.
    virtual std::optional<Norvex::RewardModel> Reward() const = 0;
};

}

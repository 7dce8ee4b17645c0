#pragma once

#include "Game/Achievements/IAchievementModel.h"

namespace Tarrowby {

class ILeaguesModel : public virtual IAchievementModel {
public:
    // A season has begun that the player has not seen yet.
    virtual bool CheckForNewSeason() = 0;
};

}

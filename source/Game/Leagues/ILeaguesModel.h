#pragma once

#include "Game/Achievements/IAchievementModel.h"

namespace Tarrowby {

// What others may know of the league of the player's team. The guide's example teams are LeaguesSwitches.
class ILeaguesModel : public virtual IAchievementModel {
public:
    // A season has begun that the player has not seen yet.
    virtual bool CheckForNewSeason() = 0;
    // Forgets what is stored of the leagues, as after a team is lost.
    virtual void ClearStates() = 0;
};

}

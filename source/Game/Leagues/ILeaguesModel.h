#pragma once

#include "Game/Achievements/IAchievementModel.h"

namespace Tarrowby {

// What other features may ask about the league of the player's team.
class ILeaguesModel : public virtual IAchievementModel {
public:
    // Whether a season has begun that the player has not seen yet.
    virtual bool CheckForNewSeason() = 0;
    // Whether the player has come far enough for the leagues.
    virtual bool CanEnter() const = 0;
    // Whether to show a red dot.
    bool HasNews() { return CanEnter() && CheckForNewSeason(); }
    // Forgets what is stored of the leagues, as when the player is no longer in his team.
    virtual void ClearStates() = 0;
    // Replaces the real teams while the guide explains the standings.
    virtual void ShowExampleTeams(bool show) = 0;
};

}

#pragma once

#include "Game/Achievements/IAchievementModel.h"

namespace Tarrowby {

// The side world for players who have won every level.
class IRainbowRunManager {
public:
    virtual ~IRainbowRunManager() = default;
    virtual bool IsActive() const = 0;
    // The player is on the way back to the main map.
    virtual bool TransitionToDefault() const = 0;
    // The main map has got an island that the player has not seen.
    virtual bool UnlockedNewIsland() const = 0;
    // The last level has just been won.
    virtual bool TransitionToRainbowRun() const = 0;
    // Prepares the way back where the main map has got new levels.
    virtual void CheckForEndState() = 0;
};

class IRainbowRunTrackerModel : public virtual IAchievementModel {
public:
    virtual bool ConfigIsActive() const = 0;
    virtual int32_t CurrentScore() const = 0;
    virtual int32_t CurrentHighScore() const = 0;
    // The first run sets none.
    bool NewHighScore() const { return CurrentHighScore() > 0 && CurrentScore() > CurrentHighScore(); }
    // The score goes into the records, and the next run begins at 0.
    virtual void OnEnd() = 0;
};

}

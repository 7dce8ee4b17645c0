#pragma once

#include "Game/Achievements/IAchievementModel.h"

namespace Tarrowby {

// Counts the wins of a rainbow run, and keeps the records. It is only active while the player is there.
class IRainbowRunTrackerModel : public virtual IAchievementModel {
public:
    // Whether there is such a run just now.
    static bool IsAnyActive() {
        const auto *const tracker = FindFirstAchievement<IRainbowRunTrackerModel>();
        return tracker && tracker->IsActive();
    }
    // Wherever the player is.
    virtual bool ConfigIsActive() const = 0;

    virtual int32_t CurrentScore() const = 0;
    virtual void SetCurrentScore(int32_t value) = 0;
    // Of the last weeks, or of all time.
    virtual int32_t CurrentHighScore() const = 0;
    virtual void SetAllTimeHighScore(int32_t value) = 0;
    // Sets the first of the weeks' records, if there is any.
    virtual void CSForceWeeklyHighScore(int32_t value) = 0;
    // The first run sets none.
    bool NewHighScore() const { return CurrentHighScore() > 0 && CurrentScore() > CurrentHighScore(); }

    // So many weeks back a record counts; 0 means for good.
    virtual int32_t WeeksForHighScore() const = 0;
    // How many percent below the record the player is reminded of it.
    virtual int32_t NotifThreshold() const = 0;

    // The score goes into the records, and the next run begins at 0.
    virtual void OnEnd() = 0;
};

}

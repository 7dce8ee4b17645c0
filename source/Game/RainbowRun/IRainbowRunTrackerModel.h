#pragma once

#include "Game/Achievements/IAchievementModel.h"

namespace Tarrowby {

// Counts the wins of a rainbow run, and keeps the records. Only active while the player is in the rainbow run.
class IRainbowRunTrackerModel : public virtual IAchievementModel {
public:
    static bool IsAnyActive() {
        const auto *const tracker = FindFirstAchievement<IRainbowRunTrackerModel>();
        return tracker && tracker->IsActive();
    }
    // Whether the tracker is enabled and hasn't ended. Unlike IsActive, this can be true outside the rainbow run.
    virtual bool ConfigIsActive() const = 0;

    virtual int32_t CurrentScore() const = 0;
    virtual void SetCurrentScore(int32_t value) = 0;
    // The record of the last WeeksForHighScore() weeks, or of all time if that is 0.
    virtual int32_t CurrentHighScore() const = 0;
    virtual void SetAllTimeHighScore(int32_t value) = 0;
    // Sets the newest of the weekly records, if there is any.
    virtual void CSForceWeeklyHighScore(int32_t value) = 0;
    // False in the first run, which has no record yet.
    bool NewHighScore() const { return CurrentHighScore() > 0 && CurrentScore() > CurrentHighScore(); }

    // The number of weeks for which a record counts; 0 means for good.
    virtual int32_t WeeksForHighScore() const = 0;
    // By how many percent the player may be below the record to be reminded of it.
    virtual int32_t NotifThreshold() const = 0;

    // Enters the score into the records. The next run begins at 0.
    virtual void OnEnd() = 0;
};

}

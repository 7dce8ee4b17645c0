/*
 * Provides a run tracker whose readings are declared as facts for a test to set; the setters and
 * OnEnd do nothing, so calling them changes none of the readings.
 */
#pragma once

#include "Game/Achievements/AchievementOfFacts.h"

#include "Game/RainbowRun/IRainbowRunTrackerModel.h"

namespace Tarrowby {

struct FakeRunTracker : virtual AchievementOfFacts, IRainbowRunTrackerModel {
    void SetCurrentScore(int32_t) override {}
    void SetAllTimeHighScore(int32_t) override {}
    void CSForceWeeklyHighScore(int32_t) override {}
    void OnEnd() override {}
    FACT(bool, ConfigIsActive)
    FACT(int32_t, CurrentScore)
    FACT(int32_t, CurrentHighScore)
    FACT(int32_t, WeeksForHighScore)
    FACT(int32_t, NotifThreshold)
};

}

/*
 * Decides by yes-or-no rules when the rainbow run's badge, tracker and popups and a welcome
 * feature apply. The rules keep no state of their own: they ask the run's manager, the tracker or
 * the user at the moment of the check. Both popup rules need TransitionToDefault and split on
 * HasRainbowRunRecord.
 */
#include "Game/Achievements/AchievementValidators.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/Player/User.h"
#include "Game/RainbowRun/IRainbowRunManager.h"
#include "Game/RainbowRun/IRainbowRunTrackerModel.h"

namespace Tarrowby {

using namespace Norvex;

static bool IsRainbowRunActive() {
    const auto run = FindService<IRainbowRunManager>();
    return run && run->IsActive();
}

// A score that equals the old high score is no record: 500 against 500 gives false, 501 gives
// true. Without a tracker there is no record either.
static bool HasRainbowRunRecord() {
    const auto tracker = FindFirstAchievement<IRainbowRunTrackerModel>();
    return tracker && tracker->ConfigIsActive() && tracker->CurrentScore() > tracker->CurrentHighScore();
}

RULE_VALIDATOR(RainbowChallengePVPBadgeValidator, EventModelRule, ) { return IsRainbowRunActive(); }

RULE_VALIDATOR(RainbowRunTrackerValidator, AchievementModelRule, IRainbowRunTrackerModel &tracker) {
    return tracker.ConfigIsActive() && IsRainbowRunActive();
}

// True on the way back to the main map if the player has set no record. After a record, the popup of
// RainbowRunTrackerSequencedPopupValidator is shown instead.
RULE_VALIDATOR(RainbowRunOutroSequencedPopupValidator, ServiceRule, IRainbowRunManager &run) {
    return run.TransitionToDefault() && !HasRainbowRunRecord();
}

RULE_VALIDATOR(RainbowRunTrackerSequencedPopupValidator, ServiceRule, IRainbowRunManager &run) {
    return run.TransitionToDefault() && HasRainbowRunRecord();
}

RULE_VALIDATOR(WelcomeFeaturedRainbowRunValidator, ServiceRule, User &user) { return user.IsEOC(); }

}

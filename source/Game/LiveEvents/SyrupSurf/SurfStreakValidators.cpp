/*
 * Decides whether the streak's banners may appear on the cards around a level. Both rules need a
 * streak that this level puts at stake; one also asks that the event's content is on the device,
 * the other that the active streak has a tier other than 0.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/SyrupSurf/ISurfStreakQuestModel.h"
#include "Game/Player/ILevelProgression.h"

namespace Tarrowby {

using namespace Norvex;

// Whether losing this level would end the streak, and the event has no popup of its own to say so.
static bool IsSurfStreakAtStake(const ISurfStreakQuestModel &streak) {
    // Without a progression service the streak counts nowhere, so both rules refuse.
    const auto progression = FindService<ILevelProgressionManager>();
    const bool countsHere =
        progression && (progression->Type() == WorldType::DEFAULT || progression->Type() == WorldType::RAINBOW_RUN);
    return countsHere && IsExactly(streak, "SurfStreakQuestModel") && !streak.EventProgressUIFlowsEnabled() &&
           streak.CanLoseProgress();
}

RULE_VALIDATOR(SurfStreakBannersInLevelPopupsEnabledValidator, EventModelRule, ISurfStreakQuestModel &streak) {
    return streak.FeatureServiceReady() && IsSurfStreakAtStake(streak);
}

RULE_VALIDATOR(SurfStreakDesperateBuyBannerEnabledValidator, EventModelRule, ISurfStreakQuestModel &streak) {
    const auto active = FindFirstActiveQuest<ISurfStreakQuestModel>();
    return active && active->CurrentTier() != 0 && IsSurfStreakAtStake(streak);
}

}

/*
 * Holds two rules for rankings: one passes while a forced claim is active, the other decides
 * whether the multiplier banner may show.
 */
#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/Leaderboards/ILeaderboardModels.h"
#include "Game/Player/ILevelProgression.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(LeaderboardEventGemPvpMainSequencedPopupValidator, ValidatedEventRule,
               ILeaderboardEventGemPvpModel &model) {
    return model.IsForceClaimActive();
}

// True if losing this level would cost the player his multiplier.
RULE_VALIDATOR(DesperateBuyPopupsLeaderboardMultiplierBannerValidator, EventModelRule,
               ILeaderboardMultiplierGemPvpModel &model) {
    const auto level = FindService<ILevelDataPayload>();
    const auto progression = FindService<ILevelProgressionManager>();
    // The contest must be in progress with time left, and the level must be the newest one
    // unlocked, outside side content. A replayed older level fails the test.
    if (model.GemUserEvent()->State != GemUserEventState::InProgress || model.TimeLeft() <= 0)
        return false;
    if (!level || level->CurrentLevel() != level->UnlockedLevel() || !progression || progression->IsSideContentActive())
        return false;
    // A missing coordinator or one of another kind gives null, and so no banner.
    const auto streak =
        dynamic_cast<MultiplierWinStreakProgressCoordinator *>(model.TryGetLeaderboardProgressCoordinatorComponent());
    return streak && streak->IsValidInDesperateBuyPopupsBanner();
}

}

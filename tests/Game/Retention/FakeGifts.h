/*
 * Stands in for both gift models at once, with answers that a test sets by name as facts. One
 * object can thus be provided for validators and popups of either kind.
 */
#pragma once

#include "Game/Achievements/AchievementOfFacts.h"
#include "Game/EventKit/EventOfFacts.h"

#include "Game/Retention/IRetentionModels.h"

#include "Engine/Rewards/RewardSetData.h"

namespace Tarrowby {

// Both kinds of gifts for a player who returns.
struct FakeGifts : virtual AchievementOfFacts, ILapsedUserAchievementModel, ILapsedPlayerV2AchievementModel {
    std::optional<int32_t> TryGetBonusMoves(int32_t, int32_t) const override { return Facts::Of("BonusMoves"); }
    std::optional<Grant> TryGrantReward(RewardContainerProvider *) override {
        // The fact decides between no gift and an empty reward set. The grant points to this
        // object's own source, so the fake must outlive each grant it hands out.
        if (!Facts::Of("TryGrantReward"))
            return std::nullopt;
        return Grant{&source, std::make_shared<Norvex::RewardSetData>()};
    }
    FACT(bool, RewardEarnedToday)
    FACT(bool, IsTimeValid)
    FACT(bool, SuppressPopup)
    FACT(bool, SuppressBadge)
    FACT(int64_t, EventTimeLeft)
    QUESTION(ShouldShowTimeInvalidPopup)
    FACT(bool, ReadyForReward)
    FACT(int64_t, TimeUntilNextGiftSeconds)
    FACT(int64_t, TimeUntilNextSequenceEligibleSeconds)

    FakeRewardSource source;
};

}

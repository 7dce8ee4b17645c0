/*
 * Converts one reward of an event into a tier's targets, items and overflow setting.
 */
#include "Game/EventKit/Gem/GemEventSequentialRewards.h"

#include "Foundation/Lenient.h"

namespace Tarrowby {

RewardTierConfig CollectionEventRewardTierAdapter::ToRewardTierConfig(const Kelvane::GemSdk::GemEventReward &reward,
                                                                      std::string_view scoreName,
                                                                      int32_t previousTargetScore) {
    // Null if the reward has no targets at all, or none under this name.
    const int32_t *target = reward.AtScores ? reward.AtScores->Find(scoreName) : nullptr;
    if (!target)
        throw MissingKeyError("A reward of the event has no target for the score " + std::string(scoreName));
    // With a target of 250 and a previous one of 100, the tier itself spans 150 points. Absent
    // items become an empty map.
    return {.TargetScoreRaw = *target,
            .TargetScoreInTier = *target - previousTargetScore,
            .ItemAmountByItemId = reward.Items ? *reward.Items : Kelvane::GemSdk::ItemMap(),
            .AllowScoreOverflow = Lenient<bool>(reward.Data, "allowScoreOverflow").value_or(false)};
}

}

#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "GemSdk/GemUserEvent.h"

namespace Tarrowby {

// Tells which model class the designers have set for a user event.
struct GemUserEventExtensions {
    static constexpr std::string_view ClassName = "className";

    static std::optional<std::string> GetClassName(const Kelvane::GemSdk::GemUserEvent &event);
};

// Functions for the rewards of a user event. A reward is awarded when it is won, and then available until it is
// claimed.
struct GemUtil {
    using GemUserEvent = Kelvane::GemSdk::GemUserEvent;
    using RewardMap = Kelvane::GemSdk::GemEvent::RewardMap;

    // True also for an event without rewards.
    static bool AllRewardsAwarded(const GemUserEvent &event);
    // Whether no reward is waiting to be claimed. More rewards may still be won.
    static bool AllRewardsClaimed(const GemUserEvent &event);
    static bool AreRewardsClaimed(const GemUserEvent &event, std::string_view rewardId);
    // The event may be null.
    static std::vector<std::string> GetAvailableRewardIds(const GemUserEvent *event);
    // Whether the player has points in the event, or a reward.
    static bool HasWon(const GemUserEvent &event);

    // Makes a reward in the form that an event's definition has. It is won when the score of type scoreType reaches the
    // goal.
    static Dictionary BuildGemUserEventRewardEntry(const Norvex::RewardModels &rewards, std::string_view rewardType,
                                                   std::string_view targetType, std::string_view scoreType,
                                                   int32_t goal);
    // Compares only the items of the rewards. False also if both are null.
    static bool AreGemEventRewardsEqual(const RewardMap *a, const RewardMap *b);
};

}

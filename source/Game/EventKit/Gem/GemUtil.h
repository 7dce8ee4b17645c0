#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "GemSdk/GemUserEvent.h"

namespace Tarrowby {

// The class of model that its designers want for a user event.
struct GemUserEventExtensions {
    static constexpr std::string_view ClassName = "className";

    static std::optional<std::string> GetClassName(const Kelvane::GemSdk::GemUserEvent &event);
};

// The rewards of a user event: they are awarded once they are won, and available until they are claimed.
struct GemUtil {
    using GemUserEvent = Kelvane::GemSdk::GemUserEvent;
    using RewardMap = Kelvane::GemSdk::GemEvent::RewardMap;

    // Also for an event without any.
    static bool AllRewardsAwarded(const GemUserEvent &event);
    // None is available. Others may still be won.
    static bool AllRewardsClaimed(const GemUserEvent &event);
    static bool AreRewardsClaimed(const GemUserEvent &event, std::string_view rewardId);
    // The event may be none.
    static std::vector<std::string> GetAvailableRewardIds(const GemUserEvent *event);
    // The player has points in it, or a reward.
    static bool HasWon(const GemUserEvent &event);

    // A reward as an event's definition has it, won at one score.
    static Dictionary BuildGemUserEventRewardEntry(const Norvex::RewardModels &rewards, std::string_view rewardType,
                                                   std::string_view targetType, std::string_view scoreType,
                                                   int32_t goal);
    // By the items alone. False also where both are none.
    static bool AreGemEventRewardsEqual(const RewardMap *a, const RewardMap *b);
};

}

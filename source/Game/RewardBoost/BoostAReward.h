#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace Tarrowby {

// Shows that a booster has brought a reward: a token flies from the booster's button to the event's display.
class BoostARewardCommand : public MatchGame::Command {
public:
    std::string boosterName;
    // "BoostACoin", "BoostATicket" or "BoostAMove".
    std::string timeboxEventType;
    // The player's balance of coins or tickets before and after the reward. Both are 0 for moves.
    int32_t startValue = 0;
    int32_t endValue = 0;
    int32_t amount = 0;

    BoostARewardCommand &Set(const std::string &booster, const std::string &eventType, int32_t start, int32_t end,
                             int32_t granted, uint32_t milliseconds);
};

struct BoostARewardSettings : MatchGame::MechanicSettings {
    std::string booster;
    static void Describe(TypeDescription<BoostARewardSettings> type);
};

// Grants the boost event's reward for the use of a booster. This mechanic must be in a BoosterUsedLogic, which applies
// it once after each use. Grants nothing in a look-ahead.
class BoostAReward final : public MatchGame::MechanicOf<BoostARewardSettings> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(MatchGame::Queue &queue) override;
};

}

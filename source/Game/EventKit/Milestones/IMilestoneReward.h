#pragma once

#include <cstdint>

// Interfaces through which a bar of milestones reads an event and its milestones.
namespace Tarrowby {

class IMilestoneRewardCurrencyTracker {
public:
    virtual ~IMilestoneRewardCurrencyTracker() = default;
    // The tickets that the player has earned in this event.
    virtual int32_t MilestoneRewardCurrency() const = 0;
};

// A quest that pays once the player has enough tickets. It must also be an IRewardSource.
class IMilestoneRewardRewardQuest {
public:
    virtual ~IMilestoneRewardRewardQuest() = default;
    virtual int32_t CurrencyThreshold() const = 0;
};

}

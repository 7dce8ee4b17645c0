#pragma once

#include <cstdint>
#include <string>

// Interfaces for what the popups of races show besides the ranking.
namespace Tarrowby {

class PVPOfferData;

// The data for the animation that shows what the last win has earned.
class IPVPCrownAnim {
public:
    virtual ~IPVPCrownAnim() = default;
    // The crown's type or the name of its texture, depending on the event. Empty if there was no crown.
    virtual std::string LastCrownReceived() const = 0;
    virtual int32_t LastTrophiesReceived() const = 0;
    virtual int32_t EventProgress() const = 0;
    virtual int32_t LastEventProgress() const = 0;
    // Null while there is no offer for the player.
    virtual const PVPOfferData *CurrentOffer() const = 0;
    virtual bool IsFinishedPersonalGoals() const = 0;
};

// The goals that the player reaches by himself. Each goal pays a chest. Their numbers begin with 0.
class IPVPPersonalGoal {
public:
    virtual ~IPVPPersonalGoal() = default;
    virtual int32_t LastEventProgress() const = 0;
    virtual int32_t EventProgressTotal() const = 0;
    virtual std::string PersonalGoalsCrownType() const = 0;
    // The next goal for a player with so many crowns; the last one when all are reached.
    virtual int32_t GetPersonalRewardsMilestone(int32_t crowns) const = 0;
    virtual std::string GetChestTypeForMilestone(int32_t milestone) const = 0;
    virtual bool FinishedPersonalGoals(int32_t crowns) const = 0;
};

}

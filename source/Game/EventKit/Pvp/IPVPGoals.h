#pragma once

#include <cstdint>
#include <string>

// What the popups of races show beside the ranking.
namespace Tarrowby {

class PVPOfferData;

// What the last win has earned.
class IPVPCrownAnim {
public:
    virtual ~IPVPCrownAnim() = default;
    // A kind of crown, or the name of a picture. Empty for nothing.
    virtual std::string LastCrownReceived() const = 0;
    virtual int32_t LastTrophiesReceived() const = 0;
    virtual int32_t EventProgress() const = 0;
    virtual int32_t LastEventProgress() const = 0;
    // Or none.
    virtual const PVPOfferData *CurrentOffer() const = 0;
    virtual bool IsFinishedPersonalGoals() const = 0;
};

// Goals that the player reaches by himself. Each pays a chest. They count from 0.
class IPVPPersonalGoal {
public:
    virtual ~IPVPPersonalGoal() = default;
    virtual int32_t LastEventProgress() const = 0;
    virtual int32_t EventProgressTotal() const = 0;
    virtual std::string PersonalGoalsCrownType() const = 0;
    // The one that is next at so many crowns; the last one when all are reached.
    virtual int32_t GetPersonalRewardsMilestone(int32_t crowns) const = 0;
    virtual std::string GetChestTypeForMilestone(int32_t milestone) const = 0;
    virtual bool FinishedPersonalGoals(int32_t crowns) const = 0;
};

}

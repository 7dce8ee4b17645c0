#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Hostside {
class Image;
}

namespace Tarrowby {

// The race for crowns. Each win earns trophies: the fewer attempts it took, the more.
class ICrownRacePVPModel : public virtual Norvex::IEventModel {
public:
    virtual int32_t EventProgress() const = 0;
    virtual int32_t EventProgressTotal() const = 0;
    // From 1.
    virtual int32_t CurrentAttempt() const = 0;
    // The number of trophies for a win at this attempt. Also sets crownType: "gold", "silver", "bronze" or "copper".
    virtual int32_t GetNumTrophiesForAttempt(int32_t attempt, std::string &crownType) const = 0;
    virtual bool CanLoseProgress() const = 0;
    // The crown that the last win has earned, or empty.
    virtual std::string LastCrownReceived() const { return {}; }
};

// A component that has the pictures of the crowns, and of the chests that the player gets for his personal goals.
class ICrownRacePVPImageDataStateBinder {
public:
    virtual ~ICrownRacePVPImageDataStateBinder() = default;
    virtual void SetCrownImage(Hostside::Image *image, std::string_view type) const = 0;
    virtual void SetChestImage(Hostside::Image *image, std::string_view type) const = 0;
};

}

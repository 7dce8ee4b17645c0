#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Hostside {
class Image;
}

namespace Tarrowby {

// The race for crowns: each win earns trophies, and the more, the fewer attempts it took.
class ICrownRacePVPModel : public virtual Norvex::IEventModel {
public:
    virtual int32_t EventProgress() const = 0;
    virtual int32_t EventProgressTotal() const = 0;
    // From 1.
    virtual int32_t CurrentAttempt() const = 0;
    // Also gives the kind of their crown.
    virtual int32_t GetNumTrophiesForAttempt(int32_t attempt, int32_t &crownType) const = 0;
    virtual bool CanLoseProgress() const = 0;
    // Which crown the last win has earned: "gold", "silver", "bronze" or "copper". Empty before one.
    virtual std::string LastCrownReceived() const { return {}; }
};

// A component that knows the pictures of the crowns.
class ICrownRacePVPImageDataStateBinder {
public:
    virtual ~ICrownRacePVPImageDataStateBinder() = default;
    virtual void SetCrownImage(Hostside::Image &image, int32_t crownType) = 0;
};

}

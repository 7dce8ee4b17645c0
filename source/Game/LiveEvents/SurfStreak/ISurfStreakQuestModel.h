#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class ISurfStreakQuestModel : public virtual Norvex::IEventModel {
public:
    // Its content is on the device.
    virtual bool FeatureServiceReady() const = 0;
    virtual bool EventProgressUIFlowsEnabled() const = 0;
    virtual bool CanLoseProgress() const = 0;
    virtual int32_t CurrentTier() const = 0;
    // Its boosters come without the show.
    virtual bool SkipSlider() const = 0;
};

}

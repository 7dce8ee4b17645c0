#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// The Syrup Surf: each tier of a winning streak brings boosters into the next level.
class ISurfStreakQuestModel : public virtual Norvex::IEventModel {
public:
    // Whether the event's content is on the device.
    virtual bool FeatureServiceReady() const = 0;
    virtual bool EventProgressUIFlowsEnabled() const = 0;
    virtual bool CanLoseProgress() const = 0;
    virtual int32_t CurrentTier() const = 0;
    virtual List Tiers() const { return {}; }
    // The tier and its boosters, as they were when the level began.
    virtual int32_t PureSnapshotTier() const { return 0; }
    virtual List GetSnapshotBoosters() const { return {}; }
    // Whether the boosters are placed on the board at once, without the animation that shows them first.
    virtual bool SkipSlider() const = 0;
};

}

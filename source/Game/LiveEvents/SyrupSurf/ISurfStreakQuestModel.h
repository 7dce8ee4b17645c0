#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// The Syrup Surf: wins in a row bring boosters into the next level, a shell for each tier.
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
    // Whether the boosters are placed on the board without showing their slider first.
    virtual bool SkipSlider() const = 0;
};

}

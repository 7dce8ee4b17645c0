#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// The Syrup Surf: wins in a row bring boosters into the next level, a shell for each tier.
class ISurfStreakQuestModel : public virtual Norvex::IEventModel {
public:
    // Its content is on the device.
    virtual bool FeatureServiceReady() const = 0;
    virtual bool EventProgressUIFlowsEnabled() const = 0;
    virtual bool CanLoseProgress() const = 0;
    virtual int32_t CurrentTier() const = 0;
    virtual List Tiers() const { return {}; }
    // As it was when the level began: the tier, and its boosters.
    virtual int32_t PureSnapshotTier() const { return 0; }
    virtual List GetSnapshotBoosters() const { return {}; }
    // Its boosters come without the show.
    virtual bool SkipSlider() const = 0;
};

}

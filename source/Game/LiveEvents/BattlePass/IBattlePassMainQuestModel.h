#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// The component that lets a quest's popup come only so many times.
class IQuestFtue {
public:
    virtual ~IQuestFtue() = default;
    // With counting, a yes counts as one of them.
    virtual bool ShouldShow(bool isCounted) = 0;
};

class IBattlePassMainQuestModel : public virtual Norvex::IQuestModel {
public:
    // Its content is on the device.
    virtual bool FeatureServiceReady() const = 0;
    virtual int32_t SafeProgress() const = 0;
    // One that is not empty.
    virtual bool HasQuestConfig() const = 0;
    virtual bool ShouldShowPremiumPurchasePopup() = 0;
};

}

#pragma once

#include "Engine/LiveEvents/IEventModel.h"

// What the animation of the seasonal rewards' popup works on.
namespace Tarrowby {

class ISeasonalRewardsMainQuestModel : public virtual Norvex::IQuestModel {};

// The row of tiers at the top.
class ISeasonalRewardsTopContainer {
public:
    virtual ~ISeasonalRewardsTopContainer() = default;

    // The pip is to fly to the tier that has just been reached.
    virtual void SetPipTarget() = 0;

    bool animatingUnlockTier = false;
};

class ISeasonalRewardsPanel {
public:
    virtual ~ISeasonalRewardsPanel() = default;

    // Sets its rewards up, now or when it is next shown.
    virtual void EnterTab(const std::string &parameter) = 0;

    bool setMarkerOnPreviousTier = false;
};

}

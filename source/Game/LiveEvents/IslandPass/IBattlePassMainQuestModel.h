#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class IBattlePassMainQuestModel : public virtual Norvex::IQuestModel {
public:
    // True once the pass's content is on the device.
    virtual bool FeatureServiceReady() const = 0;
    virtual int32_t SafeProgress() const = 0;
    // The number of tokens that the last win has brought, until they have been shown; then the number that a win would
    // bring.
    virtual int32_t BadgeTokenCount() const { return 0; }
    // True if the configuration isn't empty.
    virtual bool HasQuestConfig() const = 0;
    virtual bool ShouldShowPremiumPurchasePopup() = 0;
    // True if the pass has a reward track.
    virtual bool IsQuestValid() const { return false; }
    // True once all tiers have been reached.
    virtual bool IsCompleted() const { return false; }
    virtual bool PassUnlocked() const { return false; }
    virtual bool HasUnclaimedReward() const { return false; }
};

}

#pragma once

#include "Game/LiveEvents/IEventTraits.h"

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

class IHintWordsQuestModel : public virtual Norvex::IEventModel,
                             public virtual Norvex::IPlayerFacingStateProvider,
                             public virtual IProgressEvent {
public:
    // Its content is on the device.
    virtual bool FeatureServiceReady() const { return true; }
    virtual bool IsTaskTerminated() const = 0;
    // The guesses that the present attempt at the level would earn.
    virtual int32_t CurrentAttemptGuessAmount() const { return 0; }
    virtual bool OnlyProgressOnFirstWin() const = 0;
    virtual bool CanActivateBonus() const = 0;
    virtual bool BonusAvailable() const = 0;
    virtual bool BonusActivated() const = 0;
    virtual int64_t BonusTimeLeftSeconds() const { return 0; }
    virtual int64_t BonusDurationSeconds() const { return 0; }
    virtual bool BonusAppliesToCurrentLevel(bool isDuringAttempt) const = 0;
    // The out-of-moves popup may tell of it.
    virtual bool BonusDBBannerEnabled() const = 0;
    virtual bool HasLastChance() const = 0;
};

}

#pragma once

#include "Game/LiveEvents/IEventTraits.h"

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

class IHintWordsQuestModel : public virtual Norvex::IEventModel,
                             public virtual Norvex::IPlayerFacingStateProvider,
                             public virtual IProgressEvent {
public:
    virtual bool IsTaskTerminated() const = 0;
    virtual bool OnlyProgressOnFirstWin() const = 0;
    virtual bool CanActivateBonus() const = 0;
    virtual bool BonusAvailable() const = 0;
    virtual bool BonusActivated() const = 0;
    virtual bool BonusAppliesToCurrentLevel(bool isDuringAttempt) const = 0;
    // The out-of-moves popup may tell of it.
    virtual bool BonusDBBannerEnabled() const = 0;
    virtual bool HasLastChance() const = 0;
};

}

#pragma once

#include "Game/LiveEvents/IEventTraits.h"

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

class IBingoChallengeQuestModel : public virtual Norvex::IEventModel, public ICanShowProgress {};

class IBingoV2GemModel : public virtual Norvex::IEventModel, public virtual Norvex::IPlayerFacingStateProvider {
public:
    virtual bool EndAutoPopDisabled() const = 0;
    virtual bool HasInteractions() const = 0;
    virtual int32_t CoinPayout() const = 0;
};

}

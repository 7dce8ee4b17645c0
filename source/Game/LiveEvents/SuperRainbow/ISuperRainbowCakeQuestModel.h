#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class ISuperRainbowCakeQuestModel : public virtual Norvex::IEventModel {
public:
    // It has no end.
    virtual bool IsEvergreen() const { return false; }
    virtual bool FreeCakeEnabled() const { return false; }
    virtual bool IsPortalOpen() const { return false; }
    // The wins that open it.
    virtual int32_t CurrentWins() const { return 0; }
    virtual int32_t RequiredWins() const { return 0; }
    // In the world that the player is in.
    virtual bool IsPortalActive() const = 0;
    virtual bool IsPortalActiveWorldAgnostic() const = 0;
    // A present of the administrators: from now on the player has the wins that the portal asks for.
    virtual void OnInboxMessageGrantPortalOpen() {}
    virtual bool WillLoseProgressOnLoss() const = 0;
    virtual bool CanShowFtueOnPreLevelPopup() = 0;
    virtual bool CanShowPortalCloseOnMapEntry() = 0;
    virtual bool CanShowUnlockOnMapEntry() = 0;
    // Tells analytics, once, that its time is over.
    virtual void TryTrackExpiration() = 0;
};

}

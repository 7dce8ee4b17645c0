#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class ISuperRainbowCakeQuestModel : public virtual Norvex::IEventModel {
public:
    // Whether the event has no end.
    virtual bool IsEvergreen() const { return false; }
    virtual bool FreeCakeEnabled() const { return false; }
    virtual bool IsPortalOpen() const { return false; }
    // The wins so far, and those that open the portal.
    virtual int32_t CurrentWins() const { return 0; }
    virtual int32_t RequiredWins() const { return 0; }
    // Whether the portal is active in the world that the player is in.
    virtual bool IsPortalActive() const = 0;
    virtual bool IsPortalActiveWorldAgnostic() const = 0;
    // Called when administrators open the portal by a message in the player's inbox. Gives him the required wins.
    virtual void OnInboxMessageGrantPortalOpen() {}
    virtual bool WillLoseProgressOnLoss() const = 0;
    virtual bool CanShowFtueOnPreLevelPopup() = 0;
    virtual bool CanShowPortalCloseOnMapEntry() = 0;
    virtual bool CanShowUnlockOnMapEntry() = 0;
    // Reports to analytics that the event's time is over, but only once.
    virtual void TryTrackExpiration() = 0;
};

}

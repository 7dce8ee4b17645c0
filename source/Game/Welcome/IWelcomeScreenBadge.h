#pragma once

#include "Game/Map/Badges/IMapBadge.h"

namespace Tarrowby {

// The badge that opens the welcome screen.
class IWelcomeScreenBadge : public virtual IWendalMapBadge {
public:
    // There is something to tell the player, who has come far enough for it.
    virtual bool HasActiveEvents() const = 0;
    // The configuration hides it.
    virtual bool IsDisabled() const = 0;
};

}

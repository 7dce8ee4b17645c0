#pragma once

#include "Game/Map/Badges/IMapBadge.h"

namespace Tarrowby {

// The badge that opens the welcome screen.
class IWelcomeScreenBadge : public IWendalMapBadge {
public:
    // The configuration hides it.
    virtual bool IsDisabled() const = 0;
};

}

#pragma once

#include "Engine/Utilities/ComponentHolder.h"
#include "Foundation/Signal.h"

namespace Tarrowby {

// A portal's event, as the portal's behaviour controllers see it.
class IPortalInfoProvider : public virtual Norvex::IComponentHolder {
public:
    virtual bool IsPortalOpen() const = 0;
    // Whether the event also runs while the player is in a side world.
    virtual bool AllowInSideContent() const = 0;

    Signal<IPortalInfoProvider> PortalStateChanged;

protected:
    void RaisePortalStateChanged() { PortalStateChanged.Raise(); }
};

}

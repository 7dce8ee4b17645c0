#pragma once

#include "Engine/Utilities/ComponentHolder.h"
#include "Foundation/Signal.h"

namespace Tarrowby {

// What the class behind a portal may know of the event.
class IPortalInfoProvider : public virtual Norvex::IComponentHolder {
public:
    virtual bool IsPortalOpen() const = 0;
    // It also runs while the player is in a side world.
    virtual bool AllowInSideContent() const = 0;

    Signal<IPortalInfoProvider> PortalStateChanged;

protected:
    void RaisePortalStateChanged() { PortalStateChanged.Raise(); }
};

}

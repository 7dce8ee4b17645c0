#pragma once

#include "Foundation/Signal.h"

namespace Tarrowby {

// The map's badge of what is free for a while. It is an IWendalMapBadge too.
class IUnlimitedBoostersBadge {
public:
    virtual ~IUnlimitedBoostersBadge() = default;
    // By the configuration.
    virtual bool IsDisabled() const = 0;
    virtual bool HasActiveBoosters() const = 0;
    Signal<IUnlimitedBoostersBadge, bool> OnHasActiveBoostersChanged;

protected:
    void RaiseHasActiveBoostersChanged(bool has) { OnHasActiveBoostersChanged.Raise(has); }
};

}

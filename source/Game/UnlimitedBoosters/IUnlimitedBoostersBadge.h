#pragma once

#include "Foundation/Signal.h"

namespace Tarrowby {

// The map's badge for timed rewards, such as boosters that are free for a while. It also is an IWendalMapBadge.
class IUnlimitedBoostersBadge {
public:
    virtual ~IUnlimitedBoostersBadge() = default;
    // Whether the configuration disables the badge.
    virtual bool IsDisabled() const = 0;
    virtual bool HasActiveBoosters() const = 0;
    Signal<IUnlimitedBoostersBadge, bool> OnHasActiveBoostersChanged;

protected:
    void RaiseHasActiveBoostersChanged(bool has) { OnHasActiveBoostersChanged.Raise(has); }
};

}

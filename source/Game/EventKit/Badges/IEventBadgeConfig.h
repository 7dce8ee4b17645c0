#pragma once

#include "Foundation/Asset.h"

namespace Tarrowby {

// A component of an event or achievement: its badge on the map. If the component is also a validator of events, it
// decides when the badge may show.
class IEventBadgeConfig {
public:
    virtual ~IEventBadgeConfig() = default;
    virtual const WeakReference &BadgeTemplate() const = 0;
    // The key of the badge's placement in the configuration.
    virtual const std::string &BadgeCategory() const = 0;
};

}

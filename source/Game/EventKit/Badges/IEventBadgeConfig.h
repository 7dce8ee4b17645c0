#pragma once

#include "Foundation/Asset.h"

namespace Tarrowby {

// A component of an event or achievement: its badge on the map. One that is also a validator of events says when the
// badge may show.
class IEventBadgeConfig {
public:
    virtual ~IEventBadgeConfig() = default;
    virtual const WeakReference &BadgeTemplate() const = 0;
    // By this name the configuration places the badge.
    virtual const std::string &BadgeCategory() const = 0;
};

}

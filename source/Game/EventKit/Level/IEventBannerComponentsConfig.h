#pragma once

#include "Foundation/Asset.h"

namespace Tarrowby {

enum class ParentPopupContext : int32_t { PrePostLevelPopups, DesperateBuyPopups };

// A component of an event's model: the banners that the event has for the cards around a level.
class IEventBannerComponentsConfig {
public:
    virtual ~IEventBannerComponentsConfig() = default;
    // The banner's template; empty if there is none for these cards now.
    virtual WeakReference GetBannerWeakRefForContext(ParentPopupContext context) const = 0;
};

}

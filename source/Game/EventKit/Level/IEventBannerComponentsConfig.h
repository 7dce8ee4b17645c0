#pragma once

#include "Foundation/Asset.h"

namespace Tarrowby {

enum class ParentPopupContext : int32_t { PrePostLevelPopups, DesperateBuyPopups };

// A component of an event's model: banners for the popups before and after a level, and for the offer of more moves.
class IEventBannerComponentsConfig {
public:
    virtual ~IEventBannerComponentsConfig() = default;
    // Returns the template of the banner for these popups; empty if the event has none now.
    virtual WeakReference GetBannerWeakRefForContext(ParentPopupContext context) const = 0;
};

}

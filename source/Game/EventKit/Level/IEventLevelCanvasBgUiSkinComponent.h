#pragma once

#include "Foundation/Asset.h"

#include <optional>

namespace Tarrowby {

// A component of an event that gives the level's screen a background of its own.
class IEventLevelCanvasBgUiSkinComponent {
public:
    virtual ~IEventLevelCanvasBgUiSkinComponent() = default;
    // The background's template; nullopt while the event doesn't want it.
    virtual std::optional<WeakReference> TryGetLevelCanvasBgSceneObjectWeakRef() const = 0;
};

}

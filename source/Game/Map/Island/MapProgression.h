#pragma once

#include <cstdint>

namespace Norvex {
class IComponentHolder;
class View;
}

// How live events mark their next rewards on the map.
namespace Tarrowby {

// Implemented by the model of an event that marks its next reward on the map.
class IOnMapProgression {
public:
    virtual ~IOnMapProgression() = default;
    virtual bool CanShowForLevel(int32_t level, bool isLevelingUp) const = 0;
    // Whether MapView is put on every level button that CanShowForLevel accepts, not just on the first.
    virtual bool ShowAllIcons() const = 0;
    // The template of the view that is put on a level's button. May be null.
    virtual Norvex::View *MapView() const = 0;
};

// Implemented by views that are put on a level's button.
class IMapProgressView {
public:
    virtual ~IMapProgressView() = default;
    virtual void Initialize(int32_t level, Norvex::IComponentHolder &model) = 0;
    // Called when the player has come one level further.
    virtual void PlayProgressionEffects() = 0;
};

}

#pragma once

#include <cstdint>

namespace Norvex {
class IComponentHolder;
class View;
}

// How a live event shows on the map where its next reward waits.
namespace Tarrowby {

// Implemented by the model of an event that marks its next reward on the map.
class IOnMapProgression {
public:
    virtual ~IOnMapProgression() = default;
    virtual bool CanShowForLevel(int32_t level, bool isLevelingUp) const = 0;
    // Whether the icon is shown on every button that fits, not just on the first.
    virtual bool ShowAllIcons() const = 0;
    // The template of the view that is put on the button. May be null.
    virtual Norvex::View *MapView() const = 0;
};

// Implemented by the view that stands on the button.
class IMapProgressView {
public:
    virtual ~IMapProgressView() = default;
    virtual void Initialize(int32_t level, Norvex::IComponentHolder &model) = 0;
    // Called when the player has come one level further.
    virtual void PlayProgressionEffects() = 0;
};

}

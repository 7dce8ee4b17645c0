#pragma once

#include <cstdint>

namespace Norvex {
class IComponentHolder;
class View;
}

// How a live event shows on the map where its next reward waits.
namespace Tarrowby {

// For its model.
class IOnMapProgression {
public:
    virtual ~IOnMapProgression() = default;
    virtual bool CanShowForLevel(int32_t level, bool isLevelingUp) const = 0;
    // On every button that fits, not just on the first.
    virtual bool ShowAllIcons() const = 0;
    // The template of what stands on the button. It may be none.
    virtual Norvex::View *MapView() const = 0;
};

// For the view that stands on the button.
class IMapProgressView {
public:
    virtual ~IMapProgressView() = default;
    virtual void Initialize(int32_t level, Norvex::IComponentHolder &model) = 0;
    // The player has come one level further.
    virtual void PlayProgressionEffects() = 0;
};

}

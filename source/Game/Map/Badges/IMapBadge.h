#pragma once

#include "Game/Map/BadgeConfigs.h"

#include "Foundation/Signal.h"

namespace Hostside {
class Transform;
}

// The badges in the two columns of the map.
namespace Tarrowby {

class IMapBadge {
public:
    virtual ~IMapBadge() = default;
    virtual void Activate() = 0;
    virtual void Deactivate() = 0;
    virtual Hostside::Transform *Transform() const = 0;
};

class IWendalMapBadge : public IMapBadge {
public:
    virtual void BindPlacement(const BadgePlacement &placement) = 0;
};

// A badge that gets an id from the manager: that of its model, or the name of a badge without one.
class IBadgeWithId {
public:
    virtual ~IBadgeWithId() = default;
    virtual void SetId(const std::string &id) = 0;
};

// A badge that has something to show when the map comes into view.
class IBadgeAnimation {
public:
    virtual ~IBadgeAnimation() = default;
    virtual bool ValidateCanAnimate() const = 0;
    // In seconds.
    virtual float GetAnimationTime() const = 0;
    virtual void PlayMapAnimations() = 0;
};

// A badge from which notices slide out, each with an id.
class IBadgeWithSlider {
public:
    virtual ~IBadgeWithSlider() = default;
    // In the order in which they play.
    virtual std::vector<std::string> SliderIds() const = 0;
    // Whether the notice has something to say now.
    virtual bool IsSliderPlayable(std::string_view sliderId) const = 0;
    // Calls back when the notice is out, or with false where it can't be shown.
    virtual void PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) = 0;
    virtual void PlaySlideIn(Action onComplete) = 0;
    // Called when nobody waits for the notice any more.
    virtual void CleanupSlider() = 0;
    // For errors in the log.
    virtual std::string DebugInfoString() const = 0;

    // The last notice since the map came to rest; empty if there was none.
    const std::string &LastSliderIdPlayedInMapReady() const { return lastSliderIdPlayedInMapReady; }
    void SetLastSliderIdPlayedInMapReady(std::string sliderId) { lastSliderIdPlayedInMapReady = std::move(sliderId); }

private:
    std::string lastSliderIdPlayedInMapReady;
};

}

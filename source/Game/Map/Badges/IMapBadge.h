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

// A badge that gets an id from the BadgeManager: the id of its model, or its own name if it has no model.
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
    // The ids of the badge's notices, in the order in which they slide out.
    virtual std::vector<std::string> SliderIds() const = 0;
    // Whether the notice with this id has something to say now.
    virtual bool IsSliderPlayable(std::string_view sliderId) const = 0;
    // Slides the notice out of the badge into view, then calls onComplete: with false if it couldn't be shown.
    virtual void PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) = 0;
    virtual void PlaySlideIn(Action onComplete) = 0;
    // Forgets the callbacks of PlaySlideOut and PlaySlideIn.
    virtual void CleanupSlider() = 0;
    // For errors in the log.
    virtual std::string DebugInfoString() const = 0;

    // The id of the notice that slid out last; empty if none has since the map was refreshed.
    const std::string &LastSliderIdPlayedInMapReady() const { return lastSliderIdPlayedInMapReady; }
    void SetLastSliderIdPlayedInMapReady(std::string sliderId) { lastSliderIdPlayedInMapReady = std::move(sliderId); }

private:
    std::string lastSliderIdPlayedInMapReady;
};

}

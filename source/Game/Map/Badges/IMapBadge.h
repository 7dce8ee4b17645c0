#pragma once

#include "Game/Map/BadgeConfigs.h"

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

// The manager tells it the id of its model, or the name of a badge without one.
class IBadgeWithId {
public:
    virtual ~IBadgeWithId() = default;
    virtual void SetId(const std::string &id) = 0;
};

// One that has something to show when the map comes into view.
class IBadgeAnimation {
public:
    virtual ~IBadgeAnimation() = default;
    virtual bool ValidateCanAnimate() const = 0;
    // In seconds.
    virtual float GetAnimationTime() const = 0;
    virtual void PlayMapAnimations() = 0;
};

// One from which notices slide out.
class IBadgeWithSlider {
public:
    virtual ~IBadgeWithSlider() = default;
    // The last one since the map came to rest; empty without one.
    virtual std::string LastSliderIdPlayedInMapReady() const = 0;
};

// A component beside the map's home page, which fills the columns.
class IBadgeManager {
public:
    virtual ~IBadgeManager() = default;
    // Answers the seconds that the longest one takes.
    virtual float PlayMapAnimations() = 0;
};

}

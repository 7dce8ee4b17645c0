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

// A component beside the map's home page, which fills the columns.
class IBadgeManager {
public:
    virtual ~IBadgeManager() = default;
    // Answers the seconds that the longest one takes.
    virtual float PlayMapAnimations() = 0;
};

}

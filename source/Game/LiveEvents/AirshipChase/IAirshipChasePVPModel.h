#pragma once

#include "Game/LiveEvents/AirshipChase/IAirshipChase.h"

namespace Hostside {
class Sprite;
}

namespace Tarrowby {

// The race of the airships as a competition.
class IAirshipChasePVPModel : public virtual IAirshipChase {};

// Its component with the pictures of the present run, once they have been loaded.
class IAirshipChaseAssets {
public:
    virtual ~IAirshipChaseAssets() = default;
    virtual Hostside::Sprite *LoadedWelcomeBannerBackgroundSprite() const = 0;
    virtual Hostside::Sprite *LoadedWelcomeBannerCarouselBackgroundSprite() const = 0;
};

}

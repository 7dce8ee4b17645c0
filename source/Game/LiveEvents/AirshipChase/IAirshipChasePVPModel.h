#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Hostside {
class Sprite;
}

namespace Tarrowby {

// By day the first win of each level counts, by night every win.
enum class AirshipChaseRunType : int32_t { Day, Night };

// The race of the airships as a competition.
class IAirshipChasePVPModel : public virtual Norvex::IEventModel {
public:
    virtual AirshipChaseRunType RunType() const = 0;
};

// Its component with the pictures of the present run, once they have been loaded.
class IAirshipChaseAssets {
public:
    virtual ~IAirshipChaseAssets() = default;
    virtual Hostside::Sprite *LoadedWelcomeBannerBackgroundSprite() const = 0;
    virtual Hostside::Sprite *LoadedWelcomeBannerCarouselBackgroundSprite() const = 0;
};

}

#pragma once

#include "Hostside/Drawing/Sprite.h"

#include <memory>

namespace Norvex {

// How a set of rewards is presented. Without pictures the screen takes its own chest.
struct RewardSetData {
    virtual ~RewardSetData() = default;

    Ref<Sprite> containerClosedSprite;
    Ref<Sprite> containerOpenSprite;
};

// For the configurations of popups that present one.
class IRewardSetDataPopupConfig {
public:
    virtual ~IRewardSetDataPopupConfig() = default;
    virtual std::shared_ptr<Norvex::RewardSetData> RewardSetData() const = 0;
    virtual void SetRewardSetData(std::shared_ptr<Norvex::RewardSetData> data) = 0;
};

}

#pragma once

namespace Tarrowby {

// What the animation of the piggy bank's popup sets off.
class IPiggyBankPopup {
public:
    virtual ~IPiggyBankPopup() = default;

    virtual void Update1stDiscountPercentage() = 0;
    virtual void OnPriceBannerAnimationComplete() = 0;
};

}

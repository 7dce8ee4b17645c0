#pragma once

namespace Tarrowby {

// The slot for banners on the out-of-moves popup, as the events that fill it see it.
class IDesperateBuyPopupsBannerManager {
public:
    virtual ~IDesperateBuyPopupsBannerManager() = default;
    // The popup makes its offer, also for the first time. It neither asks whether the player is sure nor tells what he
    // would lose.
    virtual bool IsOffering() const = 0;
};

}

#pragma once

#include "Game/Store/IStoreContext.h"

#include <optional>

namespace Norvex {
struct PopupConfig;
}

namespace Tarrowby {

// Offers bundles of coins to a player who is short of them.
class IOutOfCoinsService {
public:
    struct Occasion {
        // Where the coins ran out, such as "desperateBuy".
        std::string Context;
        std::shared_ptr<IStoreContext> StoreContext;
        Action PurchaseAndRewardsSuccess;
        Action PopupExit;
        // Whether the popup opens by itself.
        bool ForcedPopup = false;
        bool WillAnimate = false;
    };

    virtual ~IOutOfCoinsService() = default;
    virtual bool IsEnabled() const = 0;
    // The popup with its three bundles, or null if they can't be put together.
    virtual std::shared_ptr<Norvex::PopupConfig> TryCreateOffer(const Occasion &occasion) = 0;
    // Whether the offer is to open by itself, and after how long.
    virtual bool TryForceSurfaceOutOfCoinsPopupInContext(std::string_view context, bool canPlayVideoAd,
                                                         int32_t &delayMs) = 0;
};

// What PaymentLinkToggle, the switch between ways to pay, needs of the popup with the bundles.
class IOutOfCoinsPopup {
public:
    virtual ~IOutOfCoinsPopup() = default;
    // Updates how many coins each bundle gives, which depends on the chosen way to pay.
    virtual void RefreshDisplayedOffers() = 0;
};

}

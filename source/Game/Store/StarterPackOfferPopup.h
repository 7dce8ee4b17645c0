#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/Store/Products/OfferBundles.h"
#include "Game/UI/BasePopup.h"

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

struct StarterPackOfferPopupConfig : PlainEventPopupConfig<CanvasViewType::STARTER_PACK_OFFER> {
    // Where the offer is made, as OfferConstants::Locations names it.
    std::string Location() const { return overrideLocation.empty() ? "postGame" : overrideLocation; }
    static void Describe(TypeDescription<StarterPackOfferPopupConfig> type);

    std::string overrideLocation;
};

// Sells the starter pack, until it is bought and its rewards have been shown, or its time runs out.
class StarterPackOfferPopup final : public BasePopup<StarterPackOfferPopupConfig>, public IPopUpDataSource {
public:
    static constexpr std::string_view LIMITED_TIME_KEY = "all_limited_time_mark";

    void Close() override;

    // The popup's name for analytics, which includes the offer.
    std::string GetPopupCd(std::string_view key) const override;
    std::string GetPopupCdDisplayed(std::string_view key) const override { return GetPopupCd(key); }

    static void Describe(TypeDescription<StarterPackOfferPopup> type);

protected:
    bool Setup() override;
    void OnPopupClosedEvent(Norvex::PopupClosedEvent &event) override;

private:
    void OnStarterPackPurchased() { starterPackPurchased = true; }

    Ref<ProductBundleLargeStarterPackOffer> productBundleLargeStarterPackOffer;
    Ref<Label> limitedTmp;
    // The productLayoutId of the shown offer, for analytics.
    std::string layoutId;
    bool starterPackPurchased = false;
    Norvex::BusHandlers handlers;
};

}

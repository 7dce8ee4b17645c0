/*
 * Fills the popup with the current starter pack and takes it down when the offer has expired or
 * the bought rewards have been shown. Setup finds the offer, binds the product's view and starts
 * to listen, and Close undoes those steps. A purchase only sets a flag, because the popup has to
 * wait for the reward popup to close.
 */
#include "Game/Store/StarterPackOfferPopup.h"

#include "Game/Configuration/Economy/OffersConfig.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Store/Offers/Offers.h"
#include "Game/Store/StoreContent.h"
#include "Game/Store/StoreContext.h"

#include "Engine/Rewards/UnifiedRewardPopupConfig.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

bool StarterPackOfferPopup::Setup() {
    const ServiceRef<IOffersManager> offers;
    const auto *offer =
        offers ? dynamic_cast<StarterPackOffer *>(offers->TryGetOffer(OfferType::STARTER_PACK_OFFER)) : nullptr;
    const OfferRequirements *requirements = offer ? offer->GetCurrentStarterPackReqs() : nullptr;
    // Covers a missing service, no offer, an offer of another class and one without requirements.
    // Nothing has been bound yet, so there is nothing to undo.
    if (!requirements)
        return false;
    const auto visit = std::make_shared<StoreContext>();
    visit->SetEntryPoint(Config().Location());
    ProductContentContext context;
    context.StoreContext = visit;
    // Makes a layout object of its own, which the context can share, instead of pointing into the
    // offer's requirements.
    context.ProductLayout = std::make_shared<OffersProductLayout>(requirements->offersProductLayout);
    layoutId = context.ProductLayout->productLayoutId;

    ProductBundleLargeStarterPackOffer &product = *productBundleLargeStarterPackOffer;
    product.StarterPackOfferExpiredAction.Add(Delegate(this, &StarterPackOfferPopup::Close));
    product.Setup(context);
    product.ValidateAndBind();
    limitedTmp->SetText(Services::Translation()->Translate(LIMITED_TIME_KEY));
    // Clears the flag of an earlier showing, which would otherwise let the next closing reward
    // popup close this one.
    starterPackPurchased = false;
    handlers.Add<StarterPackPurchasedEvent>(this, &StarterPackOfferPopup::OnStarterPackPurchased);
    return true;
}

void StarterPackOfferPopup::OnPopupClosedEvent(PopupClosedEvent &event) {
    // Both conditions matter: a reward popup that closes before any purchase has nothing to do
    // with this offer.
    if (starterPackPurchased && dynamic_cast<UnifiedRewardPopupConfig *>(event.PopupConfig.get()))
        Close();
    else
        BasePopup::OnPopupClosedEvent(event);
}

void StarterPackOfferPopup::Close() {
    BasePopup::Close();
    productBundleLargeStarterPackOffer->Unbind();
    // Must name the same object and method as the Add in Setup to match it.
    productBundleLargeStarterPackOffer->StarterPackOfferExpiredAction.Remove(
        Delegate(this, &StarterPackOfferPopup::Close));
    handlers.Remove();
    StopAllRoutines();
}

std::string StarterPackOfferPopup::GetPopupCd(std::string_view) const {
    if (!IsOpen() || layoutId.empty())
        return "StarterPackOfferPopup";
    // With layout id "pack_a" and no overrideLocation this gives
    // "StarterPackOfferPopup_pack_a_postGame".
    return Format("StarterPackOfferPopup_{0}_{1}", layoutId, Config().Location());
}

void StarterPackOfferPopupConfig::Describe(TypeDescription<StarterPackOfferPopupConfig> type) {
    type.Base<EventPopupConfig>().Fields<&StarterPackOfferPopupConfig::overrideLocation>();
}
void StarterPackOfferPopup::Describe(TypeDescription<StarterPackOfferPopup> type) {
    type.Base<BasePopup>()
        .Fields<&StarterPackOfferPopup::productBundleLargeStarterPackOffer, &StarterPackOfferPopup::limitedTmp>();
}
DESCRIBED_EVENT_POPUP(StarterPackOfferPopupConfig)
DESCRIBED_TYPE(StarterPackOfferPopup, "Tarrowby.StarterPackOfferPopup")

}

/*
 * Shows the offer that is configured for the pre-level location and dresses it for the difficulty
 * of the level. Setup hands the product layout to the offer widget and refuses if there is none;
 * BindComponents then changes the pictures and title of the same widget.
 */
#include "Game/Store/PreLevelOfferPopup.h"

#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Configuration/Economy/OffersConfig.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Store/IStoreFeatures.h"
#include "Game/Store/StoreContent.h"
#include "Game/Store/StoreContext.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Material.h"
#include "Hostside/Drawing/Sprite.h"

namespace Tarrowby {

// A missing offers manager and a location without an offer are treated alike: both return false
// before the widget is touched.
bool PreLevelOfferPopup::Setup() {
    const Norvex::ServiceRef<IOffersManager> offers;
    const OfferRequirements *requirements =
        offers ? offers->TryGetOfferReqsForLocation(OfferConstants::Locations::PRE_LEVEL_OFFER_POPUP) : nullptr;
    if (!requirements)
        return false;
    ProductContentContext context;
    context.StoreContext = std::make_shared<StoreContext>();
    // A copy of the layout, so the widget doesn't depend on how long the requirements live in the
    // configuration.
    context.ProductLayout = std::make_shared<OffersProductLayout>(requirements->offersProductLayout);
    offer->Setup(context);
    return true;
}

void PreLevelOfferPopup::BindComponents() {
    BasePopup::BindComponents();
    ApplyOfferUIChanges(bundleArt);
}

void PreLevelOfferPopup::ApplyOfferUIChanges(const BundleArt &art) {
    const Norvex::ServiceRef<ILevelDataPayload> level;
    // Without a level definition the difficulty counts as 0, and DifficultyIndicator isn't asked.
    const int32_t difficulty = level->GetLevelDefinition() ? level->DifficultyIndicator() : 0;
    // Only 1 and 2 have art of their own. At any other value nothing is called, and the offer
    // keeps the look it already has.
    if (difficulty == 1) {
        offer->UpdateUI(art.hardbackground.Get(), art.hardImage.Get(), art.hardTitleBG.Get());
        offer->UpdateTitleText(difficulty, art.hardTitleTextMaterial.Get());
    } else if (difficulty == 2) {
        offer->UpdateUI(art.extremebackground.Get(), art.extremeImage.Get(), art.extremeTitleBG.Get());
        offer->UpdateTitleText(difficulty, art.extremeTitleTextMaterial.Get());
    }
}

void PreLevelOfferPopup::BundleArt::Describe(TypeDescription<BundleArt> type) {
    type.Fields<&BundleArt::hardImage, &BundleArt::hardbackground, &BundleArt::hardTitleBG, &BundleArt::extremeImage,
                &BundleArt::extremebackground, &BundleArt::extremeTitleBG, &BundleArt::hardTitleTextMaterial,
                &BundleArt::extremeTitleTextMaterial>();
}
void PreLevelOfferPopup::Describe(TypeDescription<PreLevelOfferPopup> type) {
    type.Base<BasePopup>().Fields<&PreLevelOfferPopup::offer, &PreLevelOfferPopup::bundleArt>();
}
DESCRIBED_TYPE(PreLevelOfferPopupConfig, "Tarrowby.PreLevelOfferPopupConfig")
DESCRIBED_TYPE(PreLevelOfferPopup, "Tarrowby.PreLevelOfferPopup")

}

/*
 * Declares a popup around a single offer widget, which Setup fills with a product and
 * BindComponents dresses for the level.
 */
#pragma once

#include "Game/Store/Products/ProductBundles.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/PopupConfigs.h"

namespace Tarrowby {

using PreLevelOfferPopupConfig = PlainPopupConfig<CanvasViewType::PRE_LEVEL_OFFER>;

// Offers a bundle before a hard level, with pictures for its difficulty. Doesn't open without an offer.
class PreLevelOfferPopup final : public BasePopup<PreLevelOfferPopupConfig> {
public:
    // The hard pictures are used at difficulty 1 and the extreme ones at 2.
    struct BundleArt {
        static void Describe(TypeDescription<BundleArt> type);

        Ref<Hostside::Sprite> hardImage, hardbackground, hardTitleBG;
        Ref<Hostside::Sprite> extremeImage, extremebackground, extremeTitleBG;
        Ref<Hostside::Material> hardTitleTextMaterial, extremeTitleTextMaterial;
    };

    void BindComponents() override;

    static void Describe(TypeDescription<PreLevelOfferPopup> type);

protected:
    // Returns false if no offer is configured for the pre-level location.
    bool Setup() override;

private:
    void ApplyOfferUIChanges(const BundleArt &art);

    Ref<ProductBundleOffer> offer;
    BundleArt bundleArt;
};

}

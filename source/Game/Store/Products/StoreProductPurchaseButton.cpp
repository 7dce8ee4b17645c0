/*
 * Shows an item's price on a button and passes the button to the purchase service when it is used
 * to buy. Setup only stores the item, so UpdateView must follow before the new price appears; it
 * picks the coin or the money layout by the item's class. The colours, the text material and the
 * loading icon are set separately and don't depend on the item.
 */
#include "Game/Store/Products/StoreProductPurchaseButton.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/UI/Sprites/ISpriteService.h"
#include "Game/UI/Sprites/ImageExtensions.h"
#include "Game/UI/Text/PriceText.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::ServiceRef;

// A cast of a null item gives null, so without an item both branches are skipped and the old price
// stays.
void StoreProductPurchaseButton::UpdateView() {
    if (const auto *soft = dynamic_cast<const SoftStoreItem *>(productData.get()))
        BindAsSoftStoreItem(*soft);
    else if (const auto *hard = dynamic_cast<const HardStoreItem *>(productData.get()))
        BindAsHardStoreItem(*hard);
}

void StoreProductPurchaseButton::BindAsSoftStoreItem(const SoftStoreItem &soft) const {
    if (soft.Currency == Store::Currencies::COINS) {
        if (currencyImage)
            currencyImage->Host()->SetActive(true);
        // A cost of 50 becomes "50" beside the coin image, or the coin's sprite tag followed by 50
        // when there is no such image.
        priceText->SetText((currencyImage ? "" : " <sprite name=\"coin\">") + ToText(soft.Cost));
    }
    ShowButtonSprite();
}

void StoreProductPurchaseButton::BindAsHardStoreItem(const HardStoreItem &hard) const {
    // The button may have shown a coin item before, so the coin has to be hidden again.
    if (currencyImage)
        currencyImage->Host()->SetActive(false);
    PriceText::Show(*priceText, hard);
    ShowButtonSprite();
}

void StoreProductPurchaseButton::ShowButtonSprite() const {
    if (buttonImage)
        ImageExtensions::SafeSetSpriteFuture(
            buttonImage.Get(), ServiceRef<ISpriteService>()->TryLoadSprite(std::string(BUYBUTTON_GREEN), true));
}

// Takes the first gradient among the children as the base and the second as the frame, so their
// order in the hierarchy matters. The search is repeated on later calls only while none has been
// found.
void StoreProductPurchaseButton::FindGradients() {
    if (buttonBaseGradient || buttonFrameGradient)
        return;
    const auto gradients = GetComponentsInChildren<TwoColorGradient>(true);
    if (!gradients.empty())
        buttonBaseGradient = gradients[0];
    if (gradients.size() > 1)
        buttonFrameGradient = gradients[1];
}

void StoreProductPurchaseButton::SetButtonColor(const Color &top, const Color &bottom) {
    FindGradients();
    if (buttonBaseGradient)
        buttonBaseGradient->SetColors(top, bottom);
    // The frame gets the two colours the other way round: with light over dark on the base, it
    // runs dark over light.
    if (buttonFrameGradient)
        buttonFrameGradient->SetColors(bottom, top);
}

void StoreProductPurchaseButton::SetPriceTextMaterial(Material *material, bool useIt) {
    // A null material changes nothing even if useIt is false, so restoring the text's own material
    // also takes a non-null argument.
    if (!priceText || !material)
        return;
    // Saved once, before the first replacement; read later, it could be the replacement itself.
    if (!defaultPriceTextMaterial)
        defaultPriceTextMaterial = priceText->SharedMaterial();
    priceText->SetSharedMaterial(useIt ? material : defaultPriceTextMaterial->Get());
}

void StoreProductPurchaseButton::SetLoadingIconVisible(bool visible) const {
    if (loadingIcon)
        loadingIcon->SetActive(visible);
    if (priceText)
        priceText->Host()->SetActive(!visible);
}

void StoreProductPurchaseButton::PurchaseRewards() { ServiceRef<IPurchaseService>()->Purchase(*this); }

void StoreProductPurchaseButton::Describe(TypeDescription<StoreProductPurchaseButton> type) {
    using Self = StoreProductPurchaseButton;
    type.Base<Component>()
        .Fields<&Self::priceText, &Self::buttonImage, &Self::currencyImage, &Self::backgroundButton, &Self::buyButton,
                &Self::loadingIcon, &Self::placement>()
        .Methods<&Self::PurchaseRewards>();
}
void ScalingBuyButton::Describe(TypeDescription<ScalingBuyButton> type) { type.Base<StoreProductPurchaseButton>(); }
DESCRIBED_TYPE(StoreProductPurchaseButton, "Tarrowby.StoreProductPurchaseButton")
DESCRIBED_TYPE(ScalingBuyButton, "Tarrowby.ScalingBuyButton")

}

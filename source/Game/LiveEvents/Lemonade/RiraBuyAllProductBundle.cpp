/*
 * Sells all drinks with one purchase and shows what that saves. Bind prepares a new purchase
 * context, lets the quest model fill it in, and hides the whole object without an offer, or just
 * the button if the offer is turned off. ShowPrice compares the item's price with the sum of the
 * single prices, and runs again when the store's prices are updated. A press calls Buy of the base
 * class, whose result comes back through OnPurchaseAttempt.
 */
#include "Game/LiveEvents/Lemonade/RiraBuyAllProductBundle.h"

#include "Game/Events/CatalogueEvents.h"
#include "Game/UI/Text/PriceText.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

void RiraBuyAllProductBundle::Bind() {
    // Made before the offer is looked up, so that an earlier context, and the handlers of a
    // purchase begun with it, are dropped even if there is no offer now.
    RiraPurchaseContext &context = NewPurchaseContext("all");
    RiraQuestModel *sale = QuestModel();
    const std::optional<RiraConfigBuyAllOffer> offer = sale ? sale->TryGetBuyAllOffer() : std::nullopt;
    if (!offer) {
        Services::GetLogger<RiraBuyAllProductBundle>().Error(
            "Failed to retrieve buy-all offer from Rira Sale Quest Model");
        return Host()->SetActive(false);
    }
    Host()->SetActive(true);
    buttonController->Host()->SetActive(offer->enabled);
    if (!offer->enabled)
        return;
    // Item() can only be asked once the model has filled in the context. If it is null, the button
    // stays visible but can't be pressed.
    const bool isSold = sale->TrySetBuyAllPurchaseContext(&context) && Item();
    if (isSold) {
        ShowPrice();
        buttonController->ShowLoadingIcon(false);
        prices.Add<HardStoreItemPricesUpdatedEvent>(this, &RiraBuyAllProductBundle::ShowPrice);
    } else {
        Services::GetLogger<RiraBuyAllProductBundle>().Info(
            "No purchasable item found for Rira buy-all offer with SKU {0}", offer->sku);
    }
    buttonController->SetInteractable(isSold);
}

void RiraBuyAllProductBundle::ShowPrice() {
    const std::optional<RiraConfigBuyAllOffer> offer = QuestModel() ? QuestModel()->TryGetBuyAllOffer() : std::nullopt;
    if (!offer || !Item())
        return;
    // If the single prices add up to 10 and all drinks together cost 6, percentageOff is (10 - 6)
    // / 10 * 100 = 40. lround gives the nearest whole percent, where the cast alone would cut off
    // the fraction.
    const auto fullPrice = float(QuestModel()->GetSumBuyOneOffers());
    const float salePrice = PriceText::AmountOf(*Item());
    // The discount is 0 while the prices aren't known.
    const int32_t percentageOff = fullPrice > 0 ? int32_t(std::lround((fullPrice - salePrice) / fullPrice * 100)) : 0;
    buttonController->Setup({.sku = offer->sku,
                             .originalPrice = fullPrice,
                             .discountPrice = Item()->price,
                             .valueMultiplier = offer->valueMultiplierBadgeValue,
                             .percentageOff = percentageOff,
                             .showPercentageOffBadge = offer->showPercentageOffBadge && fullPrice > 0,
                             .showValueMultiplierBadge = offer->showValueMultiplierBadge,
                             .showPriceSlash = offer->showSlash,
                             .showDiscountPriceTag = offer->showDiscountPrice});
}

void RiraBuyAllProductBundle::OnPurchaseButtonPressed() {
    if (!Item())
        return;
    // Shown before Buy, so that an answer arriving during that call can still hide it in
    // OnPurchaseAttempt.
    buttonController->ShowLoadingIcon(true);
    Buy();
}

void RiraBuyAllProductBundle::OnPurchaseAttempt(bool success) {
    // Pending and failed payments come here too, with success false, so the icon goes away in
    // these cases as well.
    PurchaseCompleteCallback(success);
    buttonController->ShowLoadingIcon(false);
}

void RiraBuyAllProductBundle::Describe(TypeDescription<RiraBuyAllProductBundle> type) {
    type.Base<RiraProductBundle>()
        .Fields<&RiraBuyAllProductBundle::buttonController>()
        .Methods<&RiraBuyAllProductBundle::OnPurchaseButtonPressed>();
}
DESCRIBED_TYPE(RiraBuyAllProductBundle, "Tarrowby.RiraBuyAllProductBundle")

}

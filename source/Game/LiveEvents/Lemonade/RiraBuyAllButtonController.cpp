/*
 * Fills and locks the buy-all button of the sale. Setup looks up the store item, then writes the
 * prices and badges from the data it is given. ShowLoadingIcon swaps the label for the loading
 * icon and back. The remaining helpers turn an amount into a price text for the player's locale,
 * with a fixed culture to fall back on.
 */
#include "Game/LiveEvents/Lemonade/RiraBuyAllButtonController.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/UI/Text/NumberTexts.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/TranslationService.h"
#include "Foundation/Culture.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

void RiraBuyAllButtonController::Setup(const RiraBuyAllButtonData &data) const {
    std::shared_ptr<HardStoreItem> item;
    // An unknown SKU leaves the button as it was, since without the item there is no price to
    // show.
    if (!ServiceRef<IStoreItemProvider>()->TryGetItem(data.sku, item))
        return;
    buyAllText->SetText(Services::Translation()->Translate("tb_rira_buy_all"));
    // Each flag switches one part by itself. The texts are written even for hidden badges: a
    // multiplier of 3 gives "3X", and 20 percent off gives "20%".
    priceSlashObject->SetActive(data.showPriceSlash);
    valueBadgeObj->SetActive(data.showValueMultiplierBadge);
    valueText->SetText(Format("{0}X", data.valueMultiplier));
    percentageOffBadgeObj->SetActive(data.showPercentageOffBadge);
    percentageOffText->SetText(Format("{0}%", data.percentageOff));
    discountPriceTagObj->SetActive(data.showDiscountPriceTag);
    newPriceTagText->SetText(item->StorekitPrice);
    originalPriceTextObj->SetText(StorekitUtil::WriteLike(item->StorekitPrice, data.originalPrice));
}

void RiraBuyAllButtonController::ShowLoadingIcon(bool isShown) const {
    buyAllText->Host()->SetActive(!isShown);
    loadingIcon->SetActive(isShown);
    // The button is turned off in both ways while loading, so that it takes no second tap.
    buyButton->SetEnabled(!isShown);
    buyButton->SetInteractable(!isShown);
}

std::string RiraBuyAllButtonController::LocaleCurrencyFormatter(double amount) {
    return CurrencyText(amount, GetCurrentCultureInfo());
}

std::string RiraBuyAllButtonController::GetCurrentCultureInfo() {
    const ServiceRef<TranslationService> texts;
    // The translation service may be absent, so it is tested before use. Its locale counts only if
    // IsKnownCulture accepts the rewritten name; otherwise cultureName is used.
    const std::string culture = texts ? LocaleFormatter(texts->CurrentLocale()) : "";
    return IsKnownCulture(culture) ? culture : std::string(cultureName);
}

std::string RiraBuyAllButtonController::LocaleFormatter(std::string_view locale) {
    // For example, "pt_BR" becomes "pt-br", and it is this form that IsKnownCulture gets to check.
    return ToLower(Replace(locale, "_", "-"));
}

void RiraBuyAllButtonController::Describe(TypeDescription<RiraBuyAllButtonController> type) {
    using Self = RiraBuyAllButtonController;
    type.Base<Component>()
        .Fields<&Self::buyButton, &Self::buyAllText, &Self::originalPriceTextObj, &Self::priceSlashObject,
                &Self::discountPriceTagObj, &Self::newPriceTagText, &Self::valueBadgeObj, &Self::valueText,
                &Self::percentageOffBadgeObj, &Self::percentageOffText, &Self::loadingIcon>();
}
DESCRIBED_TYPE(RiraBuyAllButtonController, "Tarrowby.RiraBuyAllButtonController")

}

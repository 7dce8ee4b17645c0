/*
 * Runs the popup as a single decision: a button's action or the cancellation, whichever comes
 * first. Both ways out go through choiceMade, which Setup() clears for each showing. The texts and
 * prices come from the config.
 */
#include "Game/Store/WebPayments/PaymentLinkFirstPurchasePopup.h"

#include "Game/Events/PurchaseEvents.h"
#include "Game/UI/Text/PriceText.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Store/StoreItem.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

bool PaymentLinkFirstPurchasePopup::Setup() {
    choiceMade = false;
    Norvex::Services::Event()->AddEventHandler<UnawaitedItemGranted>(this, &PaymentLinkFirstPurchasePopup::OnPaidLate);
    const int32_t extra = Config().ExtraCoinAmount;
    const auto translation = Norvex::Services::Translation();
    const std::pair<Ref<Label>, std::string> texts[] = {
        {bannerTopText, extra > 0 ? translation->Translate("appcharge_web_pay_popup_banner_top", extra)
                                  : translation->Translate("store_pay_choice_same_price")},
        {extraCoinsPercentageText, ToText(extra)}};
    for (const auto &[label, text] : texts) {
        if (label)
            label->SetText(text);
    }
    // Both labels get the same price, as only the coins differ between the two ways to pay.
    for (const Ref<Label> &label : {paymentLinkPriceText, storePurchasePriceText}) {
        if (label)
            PriceText::Show(*label, Config().OfferSku, Config().OfferPrice);
    }
    if (extraCoins)
        extraCoins->SetActive(extra > 0);
    return true;
}

void PaymentLinkFirstPurchasePopup::CompleteChoice(Action action) {
    // Marks the choice before the action runs. Close() then finds it made and doesn't cancel, even
    // if the action itself closes the popup.
    if (std::exchange(choiceMade, true))
        return;
    action();
    Close();
}

void PaymentLinkFirstPurchasePopup::Close() {
    // Runs a copy of the action, which stays alive even if the config is cleared meanwhile. A
    // second call skips this step.
    if (!std::exchange(choiceMade, true))
        Action(Config().OnCancel)();
    BasePopup::Close();
}

void PaymentLinkFirstPurchasePopup::OnPaidLate(UnawaitedItemGranted &event) {
    // If no choice was made yet, Close() also runs OnCancel, which drops the pending purchase.
    if (IsOpen() && event.Item->ProductId == Config().ProductId)
        Close();
}

void PaymentLinkFirstPurchasePopup::Describe(TypeDescription<PaymentLinkFirstPurchasePopup> type) {
    using Self = PaymentLinkFirstPurchasePopup;
    type.Base<BasePopup>()
        .Fields<&Self::bannerTopText, &Self::extraCoins, &Self::extraCoinsPercentageText, &Self::paymentLinkPriceText,
                &Self::storePurchasePriceText>()
        .Methods<&Self::OnUsePaymentLink, &Self::OnUseStorePurchase>();
}
DESCRIBED_TYPE(PaymentLinkFirstPurchasePopup, "Tarrowby.PaymentLinkFirstPurchasePopup")

}

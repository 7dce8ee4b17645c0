#pragma once

#include "Game/Store/WebPayments/IPaymentLinksService.h"
#include "Game/UI/BasePopup.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

struct UnawaitedItemGranted;

// Asks once in a session how the player wants to pay. Closing it cancels the purchase. Also closes when an earlier
// payment for the same product arrives.
class PaymentLinkFirstPurchasePopup final : public BasePopup<PaymentLinkFirstPurchasePopupConfig> {
public:
    // Called by the buttons.
    void OnUsePaymentLink() { CompleteChoice(Config().OnUsePaymentLink); }
    void OnUseStorePurchase() { CompleteChoice(Config().OnUseStorePurchase); }
    void Affirmative() override { OnUsePaymentLink(); }
    void Close() override;

    static void Describe(TypeDescription<PaymentLinkFirstPurchasePopup> type);

protected:
    bool Setup() override;

private:
    // Only the first choice counts.
    void CompleteChoice(Action action);
    void OnPaidLate(UnawaitedItemGranted &event);

    // Any of these labels and objects may be null.
    Ref<Label> bannerTopText;
    // Shown if paying on the web brings more coins.
    Ref<SceneObject> extraCoins;
    Ref<Label> extraCoinsPercentageText;
    Ref<Label> paymentLinkPriceText;
    Ref<Label> storePurchasePriceText;

    bool choiceMade = false;
};

}

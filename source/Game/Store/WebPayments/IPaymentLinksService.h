#pragma once

#include "Game/UI/CanvasViewType.h"

#include "Engine/UI/Screens/Popup.h"

namespace Tarrowby {

class IPurchaseContextWithItem;

// Sells items for money through a checkout on the web, with some coins on top, for players who want that.
class IPaymentLinksService {
public:
    virtual ~IPaymentLinksService() = default;
    // Whether the player has chosen to pay on the web; false if that isn't offered.
    virtual bool UsePaymentLinks() const = 0;
    virtual void SetUsePaymentLinks(bool value) = 0;
    virtual bool IsCurrentlyPurchasing() const = 0;
    // Whether the player was asked, since the start of the app, how he wants to pay.
    virtual bool FirstPurchasePromptShownThisSession() const = 0;
    virtual void SetFirstPurchasePromptShownThisSession(bool value) = 0;
    virtual void CreateSessionForPurchase(IPurchaseContextWithItem &context) = 0;
    // Grants purchases that were paid but never consumed.
    virtual void CheckUnConsumedPurchases() = 0;
};

// The popup that asks the player how he wants to pay, at the first purchase of a session.
struct PaymentLinkFirstPurchasePopupConfig : Norvex::PopupConfig {
    PaymentLinkFirstPurchasePopupConfig() { type = CanvasViewType::PAYMENT_LINK_FIRST_PURCHASE; }
    // Clears all fields below.
    void Cleanup() override;
    static void Describe(TypeDescription<PaymentLinkFirstPurchasePopupConfig> type);

    Action OnUsePaymentLink;
    Action OnUseStorePurchase;
    Action OnCancel;
    // The product's ids in the catalogue and in the phone's store, and its price there.
    std::string ProductId;
    std::string OfferSku;
    std::string OfferPrice;
    int32_t ExtraCoinAmount = 0;
};

}

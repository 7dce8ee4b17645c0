#pragma once

#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/VillageFair/PrizeShopPopupConfigs.h"
#include "Game/LiveEvents/VillageFair/PrizeShopQuestModel.h"

namespace Hostside {
class Animator;
class Label;
}

namespace Tarrowby {

class PrizeShopSpeechBubble;
class PrizeShopTicket;
class PrizeShopTicketAnimation;

// A shelf of prizes, and the tickets that buy them. Three screens can lie over it: the free tickets, one prize, and how
// it works.
class PrizeShopPopup final : public BaseAutoRotatingEventPopup<PrizeShopPopupConfig> {
public:
    int32_t SelectedPrizeIndex = 0;

    void OnShowComplete() override;
    void OnHideComplete() override;

    const std::string &GetTitleKey() const { return titleTextKey; }
    void SetTitleText(const std::string &key);
    // Updates the number of tickets in the header. With 'animate' it counts up to the new number.
    void UpdateTickets(bool animate);

    void ShowBuyPrizeScreen(int32_t prizeIndex);
    void ShowInfoScreen() { ShowOverlayView(infoView.Get()); }
    // If 'view' is null, only covers the shop, without a screen over it.
    void ShowOverlayView(CanvasView *view);
    void HideCurrentOverlayView();

    void OnPurchaseClicked();
    void OnPurchase();

    static void Describe(TypeDescription<PrizeShopPopup> type);

protected:
    void Initialize() override;

private:
    void OnSecond();
    void OnRestock();
    void ShowTicketsAndEnd() const;
    void OfferFreeTickets();
    void ShowHosts(bool isShown) const;
    void Leave();

    Ref<CanvasView> buyPrizeView, freeTicketView, infoView;
    Ref<PrizeShopSpeechBubble> portraitSpeechBubble;
    Ref<PrizeShopTicketAnimation> ticketAnimation;
    std::string purchaseTextKey;
    Ref<SceneObject> overlayParent;
    Ref<PrizeShopTicket> headerTicket;
    std::string closingDateTextKey;
    Ref<Label> closingDateText;
    std::string restockTextKey;
    Ref<Label> landscapeRestockTimer, portraitRestockTimer;
    // The animated shopkeeper.
    Ref<Animator> portraitHost, landscapeHost;
    Ref<Label> titleText;
    std::string titleTextKey = "ondrellas_prize_shop";

    Ref<PrizeShopQuestModel> shop;
    Ref<CanvasView> currentOverlay;
};

}

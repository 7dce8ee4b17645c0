/*
 * Drives the popup of the prize shop from a PrizeShopQuestModel: the tickets in the header, the
 * closing date, the restock timer, and the screens that lie over the shelf. Initialize takes the
 * model and subscribes to the second ticker and to OnPrizeRestock; Leave undoes both and also runs
 * first in Initialize, while shop still points to the former model. Once the popup is shown,
 * OnShowComplete offers the free tickets, counts up new ones, or just sets the number.
 * overlayParent covers the shop and currentOverlay holds the view on it, which is null while only
 * the ticket animation runs.
 */
#include "Game/LiveEvents/VillageFair/PrizeShopPopup.h"

#include "Game/LiveEvents/VillageFair/PrizeShopParts.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/TimeLeft.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// --- Opening and closing ---

void PrizeShopPopup::Initialize() {
    // Closes a screen that may still lie over the shop, since the popup is reused.
    Leave();
    // Null if the model is missing or of another type. The other methods test shop for this case,
    // and nothing is subscribed then.
    shop = dynamic_cast<PrizeShopQuestModel *>(Model());
    if (!shop)
        return;
    SetTitleText(titleTextKey);
    ShowTicketsAndEnd();
    SecondTicker::Follow({this, &PrizeShopPopup::OnSecond});
    shop->OnPrizeRestock.Add({this, &PrizeShopPopup::OnRestock});
    // Fills the timer and sets the visibility of the closing date now, not at the next tick.
    OnSecond();
}

void PrizeShopPopup::OnShowComplete() {
    AutoRotatingPopup::OnShowComplete();
    if (!shop || currentOverlay)
        return;
    if (!shop->GrantedFreeTickets())
        return OfferFreeTickets();
    // Nothing to count up, for instance with 12 tickets last seen and 12 or fewer owned now.
    if (shop->LastSeenTickets() >= shop->TicketQuantity())
        return UpdateTickets(false);
    // Covers the shop while the tickets fly. The end of the animation calls
    // HideCurrentOverlayView, which uncovers it.
    ShowOverlayView(nullptr);
    ticketAnimation->PlayGetTicketAnimation({this, &PrizeShopPopup::HideCurrentOverlayView});
    UpdateTickets(true);
}

// Uses the last seen number, not the present one, so that OnShowComplete can count up from it.
void PrizeShopPopup::ShowTicketsAndEnd() const {
    headerTicket->SetAmount(shop->LastSeenTickets());
    // For a fair without an end this date has no meaning; OnSecond hides its label.
    const DateTime end = shop->GetEndDate();
    closingDateText->SetText(Services::Translation()->Translate(closingDateTextKey, end.Month(), end.Day()));
}
void PrizeShopPopup::OfferFreeTickets() {
    ShowOverlayView(freeTicketView.Get());
    ShowHosts(false);
}

void PrizeShopPopup::OnHideComplete() {
    Leave();
    AutoRotatingPopup::OnHideComplete();
}
void PrizeShopPopup::Leave() {
    HideCurrentOverlayView();
    SecondTicker::Leave({this, &PrizeShopPopup::OnSecond});
    // The handler must go before shop is replaced, or the former model would still call this
    // popup.
    if (shop)
        shop->OnPrizeRestock.Remove({this, &PrizeShopPopup::OnRestock});
}

// --- What the popup shows ---

void PrizeShopPopup::SetTitleText(const std::string &key) {
    // The key is kept because it also goes along with each purchase. Initialize passes
    // titleTextKey itself, and std::string allows such a self-assignment.
    titleTextKey = key;
    titleText->SetText(Services::Translation()->Translate(key));
}

void PrizeShopPopup::UpdateTickets(bool animate) {
    if (!shop)
        return;
    // The difference must be taken before the last seen number is overwritten below. With 5 last
    // seen and 8 owned it adds 3; afterwards it would be 0.
    if (animate)
        headerTicket->AddAmount(shop->TicketQuantity() - shop->LastSeenTickets());
    else
        headerTicket->SetAmount(shop->TicketQuantity());
    shop->SetLastSeenTickets(shop->TicketQuantity());
}

void PrizeShopPopup::OnSecond() {
    if (!shop)
        return;
    // The timebox ends at the next restock, in seconds, while TimeLeft is in milliseconds. With
    // 3600 seconds to the restock and 7200 to the closing, left is 3600 and closesNext is false.
    // If both are equal, the closing wins.
    const int64_t end = ServiceRef<ITimeboxService>()->GetEvent(PrizeShopQuestModel::TIMEBOX)->EndTime();
    const int64_t untilClosed = shop->TimeLeft() / 1000;
    const int64_t untilRestock = std::max<int64_t>(0, end - TimeFormat::NowCached());
    const int64_t left = std::min(untilRestock, untilClosed);
    const bool closesNext = untilClosed <= untilRestock;
    // Shows the closing date, unless the timer already counts down to it.
    closingDateText->Host()->SetActive(!closesNext && shop->TimeLeft() < millisecondsWithoutEnd);
    const ServiceRef<ITranslationService> texts;
    // While the servers' time isn't known, the shop isn't restocked, so there is no time to show.
    const std::string time = TimeFormat::SecondsToHumanReadable(left, TimePrecision::Days);
    // A closed shop shows the bare time. An open one shows the label of whichever comes first, the
    // closing or the restock, followed by the time.
    const std::string restock =
        untilClosed <= 0 ? time
        : left > 0 || ServersTime::IsKnown()
            ? texts->Translate(closesNext ? "village_fair_closes_in" : restockTextKey) + " " + time
            : texts->Translate("village_fair_restock_online");
    for (const Ref<Label> &timer : {landscapeRestockTimer, portraitRestockTimer})
        if (timer->IsActiveAndEnabled())
            timer->SetText(restock);
    // The hosts blink when the seconds left are a multiple of five, such as 3600 and 3595. Zero
    // counts as well.
    if (left % 5 != 0)
        return;
    for (const Ref<Animator> &host : {portraitHost, landscapeHost})
        if (host && host->IsActiveAndEnabled())
            host->SetTrigger("Blink");
}

// Closes the screen of a prize that is no longer on sale. Tickets that fly over the shop go on.
void PrizeShopPopup::OnRestock() {
    if (currentOverlay && currentOverlay == buyPrizeView)
        HideCurrentOverlayView();
    ActiveCanvas().RefreshView();
    // Offers the free tickets if a new fair has begun since the popup opened. This can happen when the servers' time
    // becomes known.
    if (!shop || shop->GrantedFreeTickets() || !shop->IsActiveWithTimeLeft() || overlayParent->IsActiveSelf())
        return;
    // Reached only while overlayParent is inactive, which currentOverlay alone couldn't tell
    // during the ticket animation. A new run may have changed both the tickets and the end, so
    // they are redrawn first.
    ShowTicketsAndEnd();
    OfferFreeTickets();
}

// --- Screens over the shop ---

void PrizeShopPopup::ShowHosts(bool isShown) const {
    for (const Ref<Animator> &host : {portraitHost, landscapeHost})
        if (host)
            host->Host()->SetActive(isShown);
}
void PrizeShopPopup::ShowOverlayView(CanvasView *view) {
    overlayParent->SetActive(true);
    currentOverlay = view;
    if (view)
        view->ShowView();
}
void PrizeShopPopup::HideCurrentOverlayView() {
    // Clears currentOverlay before hiding the view, so a call that comes back here finds nothing
    // to hide. With no view open this only uncovers the shop, which lets Leave call it at any
    // time.
    if (const Ref<CanvasView> view = std::exchange(currentOverlay, nullptr))
        view->HideView();
    overlayParent->SetActive(false);
    // Brings back the hosts that OfferFreeTickets has hidden.
    ShowHosts(true);
}
void PrizeShopPopup::ShowBuyPrizeScreen(int32_t prizeIndex) {
    // Must be set before the view is shown, since PrizeShopSubPrize reads it to find its prize.
    SelectedPrizeIndex = prizeIndex;
    ShowOverlayView(buyPrizeView.Get());
}

// --- Buying ---

void PrizeShopPopup::OnPurchaseClicked() {
    if (!shop)
        return;
    shop->PurchasePrize(SelectedPrizeIndex, titleTextKey);
    // Comes after the purchase call, so that the header takes the number of tickets held then.
    UpdateTickets(false);
    HideCurrentOverlayView();
    OnPurchase();
}
void PrizeShopPopup::OnPurchase() {
    RefreshView();
    portraitSpeechBubble->SetText(Services::Translation()->Translate(purchaseTextKey), false);
}

void PrizeShopPopup::Describe(TypeDescription<PrizeShopPopup> type) {
    using Self = PrizeShopPopup;
    // shop, currentOverlay and SelectedPrizeIndex aren't listed, since they are set while the
    // popup runs.
    type.Base<BaseAutoRotatingEventPopup<PrizeShopPopupConfig>>()
        .Fields<&Self::buyPrizeView, &Self::freeTicketView, &Self::infoView, &Self::portraitSpeechBubble,
                &Self::ticketAnimation, &Self::purchaseTextKey, &Self::overlayParent, &Self::headerTicket,
                &Self::closingDateTextKey, &Self::closingDateText, &Self::restockTextKey, &Self::landscapeRestockTimer,
                &Self::portraitRestockTimer, &Self::portraitHost, &Self::landscapeHost, &Self::titleText,
                &Self::titleTextKey>()
        .Methods<&Self::ShowInfoScreen, &Self::HideCurrentOverlayView, &Self::OnPurchaseClicked>();
}
DESCRIBED_TYPE(PrizeShopPopup, "Tarrowby.PrizeShopPopup")

}

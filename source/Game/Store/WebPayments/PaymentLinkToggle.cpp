/*
 * Keeps a slider, its decoration and the stored choice between store and web in step. Input by
 * drag, tap or SetToggle() ends in ApplyToggle(), which draws the state and, if asked to persist,
 * stores it in IPaymentLinksService and refreshes the screens that sell coins. The service holds
 * the choice, so several switches can show it, and each reads it again when it is enabled.
 */
#include "Game/Store/WebPayments/PaymentLinkToggle.h"

#include "Game/Configuration/Economy/PaymentLinkConfig.h"
#include "Game/Player/Records/OfferRecords.h"
#include "Game/Store/IOutOfCoinsService.h"
#include "Game/Store/IStoreViewController.h"
#include "Game/Store/WebPayments/IPaymentLinksService.h"
#include "Game/Store/WebPayments/PaymentLinkExtraCoins.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Stage.h"

namespace Tarrowby {

using namespace Norvex;

constexpr Color badgeOn = Color32(255, 211, 74);
constexpr Color badgeOff = Color32(215, 215, 215);

bool PaymentLinkToggle::IsPaymentLinkEnabled() {
    const PaymentLinkConfig *config = PaymentLinkData::Config();
    return config && config->IsAvailableOnThisDevice();
}

// --- Lifecycle ---

void PaymentLinkToggle::OnCreated() { Host()->SetActive(IsPaymentLinkEnabled()); }

void PaymentLinkToggle::OnEnabled() {
    slider->ValueChanged.Add(Delegate(this, &PaymentLinkToggle::OnSliderMoved));
    // The choice may have changed elsewhere while this switch was disabled.
    if (IsPaymentLinkEnabled())
        RefreshFromService();
}

// Needs the same object and method as in OnEnabled(), so that the two calls match.
void PaymentLinkToggle::OnDisabled() { slider->ValueChanged.Remove(Delegate(this, &PaymentLinkToggle::OnSliderMoved)); }

void PaymentLinkToggle::OnStart() {
    if (!IsPaymentLinkEnabled())
        return;
    badgeText->SetText(
        Services::Translation()->Translate("appcharge_discount_badge", PaymentLinkExtraCoins::Percentage()));
    RefreshFromService();
}

// --- What the switch shows ---

void PaymentLinkToggle::RefreshFromService() {
    // Without the service the switch keeps its present look.
    const ServiceRef<IPaymentLinksService> links;
    if (links)
        ApplyToggle(links->UsePaymentLinks(), false);
}

void PaymentLinkToggle::ApplyToggle(bool usePaymentLinks, bool persist) {
    // Makes OnSliderMoved() ignore changes that come from here, which would otherwise call this
    // method again.
    applyingToggle = true;
    // Goes to the opposite end first, so that the next call is a real change even if the slider
    // already has the wanted value.
    slider->SetValueWithoutNotify(usePaymentLinks ? 0 : 1);
    slider->SetValueWithoutNotify(usePaymentLinks ? 1 : 0);
    applyingToggle = false;

    stickerAsset->SetColor(usePaymentLinks ? enabledColor : Color::Gray);
    sliderBG->SetColor(usePaymentLinks ? sliderEnabledColor : Color::Gray);
    stickerCrossOut->Host()->SetActive(!usePaymentLinks);
    if (usePaymentLinks)
        sliderAnim->Stop();
    else
        sliderAnim->Play();
    onText->Host()->SetActive(usePaymentLinks);
    offText->Host()->SetActive(!usePaymentLinks);
    badgeText->SetColor(usePaymentLinks ? badgeOn : badgeOff);

    const ServiceRef<IPaymentLinksService> links;
    // Stops here if only the look was to be updated, or if the service already holds this choice.
    // The screens are thus refreshed only after a change.
    if (!persist || !links || links->UsePaymentLinks() == usePaymentLinks)
        return;
    // Must come before the refresh, because PaymentLinkExtraCoins::DisplayedQuantity() reads the
    // choice from the service.
    links->SetUsePaymentLinks(usePaymentLinks);
    RefreshCoinAmounts(usePaymentLinks);
}

// Updates the amounts of coins on all open screens that sell coins.
void PaymentLinkToggle::RefreshCoinAmounts(bool playsCoinBurst) {
    for (IStoreViewController *store : Stage::Current().FindComponents<IStoreViewController>())
        store->RefreshDisplayedStoreItems(playsCoinBurst);
    for (IOutOfCoinsPopup *popup : Stage::Current().FindComponents<IOutOfCoinsPopup>())
        popup->RefreshDisplayedOffers();
}

// --- Input ---

void PaymentLinkToggle::OnSliderMoved(float value) {
    if (applyingToggle || !IsPaymentLinkEnabled())
        return;
    // Only the very end at 0 means off. A drag from 0 to 0.2 switches on, and one from 1 to 0.5
    // stays on; in both cases ApplyToggle() then moves the slider to 1.
    const bool isOn = value > 0;
    // Read before ApplyToggle(), which overwrites the stored choice.
    const bool wasOn = ServiceRef<IPaymentLinksService>()->UsePaymentLinks();
    ApplyToggle(isOn, true);
    // A movement that leaves the choice as it was isn't reported as a click.
    if (isOn != wasOn)
        SendClick(isOn);
}

void PaymentLinkToggle::OnPointerClick(PointerEvent &event) {
    if (!IsPaymentLinkEnabled() || event.isDragging)
        return;
    // A tap flips the switch wherever it lands: from 0 to on, from anything above to off.
    // ApplyToggle() moves the slider without notifying, so the click is sent here.
    const bool isOn = slider->Value() <= 0;
    ApplyToggle(isOn, true);
    SendClick(isOn);
}

void PaymentLinkToggle::SendClick(bool isOn) const {
    PopupClickEvent event;
    // The popup in front counts as the place of the click; without one, it is the current view.
    event.Popup = Services::Popup()->CurrentPopup();
    event.CanvasView = event.Popup ? event.Popup : ServiceRef<IUserInterfaceService>()->CurrentView();
    event.Identifier = isOn ? "toggle_switch_on" : "toggle_switch_off";
    const PopupConfig *config = event.Popup ? event.Popup->Config().get() : nullptr;
    // Takes the first name there is: the popup's name for analytics, then the view's name, then
    // that of this component.
    if (config && !config->AnalyticsName.empty())
        event.itemID = config->AnalyticsName;
    else
        event.itemID = event.CanvasView ? event.CanvasView->Name() : Name();
    if (config)
        event.Source = config->AnalyticsSource;
    Services::Event()->Dispatch(event);
}

void PaymentLinkToggle::EnableFromFirstPurchaseChoice() {
    const ServiceRef<IPaymentLinksService> links;
    links->SetFirstPurchasePromptShownThisSession(true);
    links->SetUsePaymentLinks(true);
    // The choice is stored already, so the switches only need to be redrawn. The amounts are
    // refreshed once below, not once for each switch.
    for (PaymentLinkToggle *toggle : Stage::Current().FindComponents<PaymentLinkToggle>(true))
        toggle->ApplyToggle(true, false);
    RefreshCoinAmounts(true);
}

void PaymentLinkToggle::Describe(TypeDescription<PaymentLinkToggle> type) {
    using Self = PaymentLinkToggle;
    type.Base<RectComponent>()
        .Fields<&Self::slider, &Self::sliderBG, &Self::sliderEnabledColor, &Self::badgeText, &Self::onText,
                &Self::offText, &Self::stickerAsset, &Self::stickerCrossOut, &Self::enabledColor, &Self::sliderAnim>()
        .Methods<&Self::SetToggle>();
}
DESCRIBED_TYPE(PaymentLinkToggle, "Tarrowby.PaymentLinkToggle")

}

/*
 * Fills the popup's view: the titles, one of three button layouts, the bundle for money and the
 * panel with what the player would lose. Setup has to come first, because it stores the coins and
 * whether a video can be played, and later rebuilds read both. The buttons are built before the
 * bundle, since their answer about bonus moves decides whether the bundle may appear. After a
 * failed video the buttons are built again without the ad. Cleanup releases the buttons, the
 * offers and the panel.
 */
#include "Game/OutOfMoves/DesperateBuyPopupViewSetter.h"

#include "Game/Adverts/IVideoAdService.h"
#include "Game/EventKit/Level/LossAversionView.h"
#include "Game/Store/IOfferViews.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

void DesperateBuyPopupViewSetter::Setup(int32_t coins, bool canPlayAd) {
    const ServiceRef<IDesperateBuyManager> manager;
    // Stored because OnAfterVideo builds the buttons again and isn't given these values.
    coinsAtSetup = coins;
    canPlayVideoAd = canPlayAd;
    canShowAddMovesAnim = false;
    dbPlusMovesGamePiece = nullptr;
    manager->SetCanShowSaleFlag(false);
    // Must run before the check below, as it sets canShowAddMovesAnim.
    SetupDesperateBuyButtons(true);

    // Hides the bundle if bonus moves are offered, as its own moves would look poor beside them.
    IOfferContainerComponent *offers = OfferContainerComponent();
    if (!offers || (canShowAddMovesAnim && manager->MovesInBundleIntegrationActive()))
        return HideBundle();
    // An earlier HideBundle may have left the container inactive.
    offerContainerComponent->SetActive(true);
    offers->Initialize({}, Delegate(this, &DesperateBuyPopupViewSetter::OnBundleClick));
}

void DesperateBuyPopupViewSetter::SetupDbLevelBanner(DesperateBuyPopupState popupState) {
    const bool isFree = ServiceRef<IDesperateBuyManager>()->FtueFreeMovesAvailable();
    const std::string title =
        Services::Translation()->Translate(isFree ? "db_ftue_header" : "desperate_buy_upper_text");
    // Both titles get the same text, so the wording doesn't change when one takes over from the
    // other.
    outOfMovesTransitionTitle->SetText(title);
    outOfMovesTitle->SetText(title);
    if (const auto banners = bannerManager ? bannerManager->GetComponent<IDesperateBuyPopupsBannerManager>() : nullptr)
        banners->SetupPopupStateOfBanner(popupState);
}

void DesperateBuyPopupViewSetter::Cleanup() {
    CleanupButtonLayouts();
    CleanupDesperateBuyButtons();
    if (IOfferContainerComponent *offers = OfferContainerComponent())
        offers->Cleanup();
    // The field is emptied along with the view, so LossAversionView() returns null afterwards and
    // later calls do nothing.
    Destroy(std::exchange(instantiatedLossAversionView, {}));
}

// --- Buttons ---

void DesperateBuyPopupViewSetter::SetupDesperateBuyButtons(bool setupForAnim) {
    using Self = DesperateBuyPopupViewSetter;
    const ServiceRef<IDesperateBuyManager> manager;
    const ServiceRef<IVideoAdService> ads;
    ads->SetPlacement(WendalVideoAdsPlacements::OOM, true);
    const auto handler = ads->GetHandler<IOOMPlacementHandler>(WendalVideoAdsPlacements::OOM);
    CleanupButtonLayouts();

    // Without a video there is only the coin button. With one, both buttons are shown if the ad is
    // optional, and otherwise the ad stands alone, the one case in which nothing is sold for
    // coins.
    const bool sellsForCoins = !canPlayVideoAd || manager->AdButtonOptional();
    currentLayout = !canPlayVideoAd ? &Self::soloDesperateBuyLayout
                    : sellsForCoins ? &Self::optionalLayout
                                    : &Self::soloVideoAdLayout;
    CurrentLayout().container->SetActive(true);
    if (coins)
        coins->SetActive(sellsForCoins);
    manager->SetBlockTimedEvents(canPlayVideoAd);
    // Reset here because the layout with only a video never calls SetupDesperateBuyButton, and an
    // old value would remain.
    canShowAddMovesAnim = false;
    // The bonus animation is asked for only on the first tier (index 0) and only by Setup. The
    // rebuild after a failed video passes false, so it isn't played a second time.
    if (sellsForCoins)
        SetupDesperateBuyButton(*CurrentLayout().desperateBuyButton, setupForAnim && manager->CurrentTierIndex() == 0);
    if (!canPlayVideoAd)
        return;
    // A missing handler is passed on as no value, which the button can tell apart from an empty
    // list of rewards.
    CurrentLayout().adButton->Setup(handler ? std::optional(handler->AvailableRewards()) : std::nullopt);
    // The ad button counts as shown only if the view itself is active at this moment.
    if (IsActiveAndEnabled())
        ads->DispatchAdButtonShowed();
}

// playAdditionAnim is a request, and the button's answer is what counts. The answer is stored, as
// the popup reads from it whether bonus moves are shown and which piece they fly to.
void DesperateBuyPopupViewSetter::SetupDesperateBuyButton(Tarrowby::DesperateBuyButton &button, bool playAdditionAnim) {
    const ServiceRef<IDesperateBuyManager> manager;
    const auto addition =
        button.Setup(manager->CurrentTierIndex(), coinsAtSetup,
                     {playAdditionAnim, manager->UseShortDBAddSequence(), manager->UseShortDBAddVfx2(),
                      Delegate(this, &DesperateBuyPopupViewSetter::OnShortDBAddAnimComplete)});
    canShowAddMovesAnim = addition.canShowAddMovesAnim;
    dbPlusMovesGamePiece = addition.additionAnimationTarget;
}

void DesperateBuyPopupViewSetter::OnAfterVideo(bool success) {
    // The video is used up whether or not it succeeded. After a success the popup goes on to
    // close, so the buttons are left as they are.
    canPlayVideoAd = false;
    SetAdButtonsInteractable(true);
    if (success)
        return;
    // With canPlayVideoAd now false, the rebuild picks the layout with only the coin button.
    CleanupDesperateBuyButtons();
    CleanupVideoAdButtons();
    SetupDesperateBuyButtons(false);
}

void DesperateBuyPopupViewSetter::SetAdButtonsInteractable(bool value) const {
    // The third layout is left out, because it is chosen only when no video can be played.
    for (const ButtonLayout *layout : {&soloVideoAdLayout, &optionalLayout}) {
        if (layout->adButton)
            layout->adButton->SetInteractable(value);
    }
}

void DesperateBuyPopupViewSetter::CleanupDesperateBuyButtons() {
    // Cleared along with the button, so that no animation is aimed at a piece that has been
    // cleaned up.
    dbPlusMovesGamePiece = nullptr;
    if (Tarrowby::DesperateBuyButton *button = DesperateBuyButton())
        button->Cleanup();
}

void DesperateBuyPopupViewSetter::CleanupVideoAdButtons() const {
    for (const ButtonLayout *layout : {&soloVideoAdLayout, &optionalLayout}) {
        if (layout->adButton)
            layout->adButton->Hide();
    }
}

void DesperateBuyPopupViewSetter::CleanupButtonLayouts() const {
    // Covers all three layouts and not just the current one, since an earlier setup may have used
    // another.
    for (const ButtonLayout *layout : {&soloDesperateBuyLayout, &soloVideoAdLayout, &optionalLayout})
        CleanupButtonLayout(*layout);
}

void DesperateBuyPopupViewSetter::CleanupButtonLayout(const ButtonLayout &layout) {
    // A layout may lack either button, so one method can serve all three.
    if (layout.adButton)
        layout.adButton->Hide();
    if (layout.desperateBuyButton)
        layout.desperateBuyButton->Cleanup();
}

// --- Bundle for money ---

IOfferContainerComponent *DesperateBuyPopupViewSetter::OfferContainerComponent() const {
    return offerContainerComponent ? offerContainerComponent->GetComponent<IOfferContainerComponent>() : nullptr;
}

bool DesperateBuyPopupViewSetter::IsShowingBundle() const {
    const IOfferContainerComponent *offers = OfferContainerComponent();
    // HideBundle only deactivates the container, so the offers' own answer isn't enough to tell
    // whether the bundle can be seen.
    return offers && offerContainerComponent->IsActiveSelf() && offers->IsShowing();
}

IDesperateBuyBundle *DesperateBuyPopupViewSetter::Bundle() const {
    // Gives null while the bundle is hidden. Callers that need its ids later have to copy them
    // first, as OnBundleClicked does.
    return IsShowingBundle() ? offerContainerComponent->GetComponentInChildren<IDesperateBuyBundle>(true) : nullptr;
}

void DesperateBuyPopupViewSetter::HideBundle() const {
    if (offerContainerComponent)
        offerContainerComponent->SetActive(false);
}

// --- What the player would lose in a live event ---

void DesperateBuyPopupViewSetter::BuildLossAversionView(const LossAversionLoad &lossAversionLoad, Action onBackButton) {
    // The field is overwritten on the next line, so an earlier view has to be destroyed now or
    // nothing here would refer to it any more.
    Destroy(instantiatedLossAversionView);
    instantiatedLossAversionView = Instantiate(lossAversionLoad.LoadedTemplate, lossAversionContainer.Get());
    // A template without the component is still put on screen, but isn't initialized, and the back
    // action is dropped.
    if (Tarrowby::LossAversionView *view = LossAversionView())
        view->Initialize({lossAversionLoad.LossAversionEventComponent, std::move(onBackButton)});
}

LossAversionView *DesperateBuyPopupViewSetter::LossAversionView() const {
    // Null before a view is built and after Cleanup, so the methods below may be called at any
    // time and then do nothing.
    return instantiatedLossAversionView ? instantiatedLossAversionView->GetComponent<Tarrowby::LossAversionView>()
                                        : nullptr;
}

void DesperateBuyPopupViewSetter::ShowLossAversionView() const {
    if (Tarrowby::LossAversionView *view = LossAversionView())
        view->Show();
}

void DesperateBuyPopupViewSetter::HideLossAversionView() const {
    if (Tarrowby::LossAversionView *view = LossAversionView())
        view->Hide();
}

void DesperateBuyPopupViewSetter::HideAndDestroyLossAversionView() const {
    if (Tarrowby::LossAversionView *view = LossAversionView())
        view->HideAndDestroy();
}

void DesperateBuyPopupViewSetter::ButtonLayout::Describe(TypeDescription<ButtonLayout> type) {
    type.Fields<&ButtonLayout::desperateBuyButton, &ButtonLayout::adButton, &ButtonLayout::container>();
}
void DesperateBuyPopupViewSetter::Describe(TypeDescription<DesperateBuyPopupViewSetter> type) {
    using Self = DesperateBuyPopupViewSetter;
    // The three layouts are listed as whole values. Their own fields come from
    // ButtonLayout::Describe above.
    type.Base<Component>()
        .Fields<&Self::mainCanvasGroup, &Self::bannerManager, &Self::offerContainerComponent,
                &Self::outOfMovesTransitionTitle, &Self::outOfMovesTitle, &Self::soloDesperateBuyLayout,
                &Self::soloVideoAdLayout, &Self::optionalLayout, &Self::coins, &Self::lossAversionContainer,
                &Self::onDesperateBuyButtonClick, &Self::onVideoAdButtonClick, &Self::onBundleClick,
                &Self::onShortDbAddAnimComplete>()
        .Methods<&Self::OnVideoAdButtonClick, &Self::OnFtueAnimationComplete>();
}
DESCRIBED_TYPE(DesperateBuyPopupViewSetter, "Tarrowby.DesperateBuyPopupViewSetter")

}

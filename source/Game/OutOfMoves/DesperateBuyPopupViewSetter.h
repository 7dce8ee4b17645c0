#pragma once

#include "Game/EventKit/Level/AbstractLossAversionEventComponent.h"
#include "Game/OutOfMoves/DesperateBuyButtons.h"
#include "Game/OutOfMoves/IDesperateBuyViews.h"

#include "Hostside/Canvas/CanvasGroup.h"

namespace Tarrowby {

class IOfferContainerComponent;
class LossAversionView;

// What has come of looking for a live event that has something to lose.
struct LossAversionLoad {
    bool IsActive = false;
    Ref<SceneObject> LoadedTemplate;
    // None once its event has gone.
    Ref<AbstractLossAversionEventComponent> LossAversionEventComponent;
};

// Fills the offer of more moves: its titles, its buttons, the bundle for money and what is at stake. What the player
// taps goes to the popup through wired calls.
class DesperateBuyPopupViewSetter final : public Component {
public:
    // Either button may be none.
    struct ButtonLayout {
        Ref<Tarrowby::DesperateBuyButton> desperateBuyButton;
        Ref<DesperateBuyAdButton> adButton;
        Ref<SceneObject> container;
        static void Describe(TypeDescription<ButtonLayout> type);
    };

    void Setup(int32_t coins, bool canPlayAd);
    void SetupDbLevelBanner(DesperateBuyPopupState popupState);
    void Cleanup();

    CanvasGroup &MainCanvasGroup() const { return *mainCanvasGroup; }
    const ButtonLayout &CurrentLayout() const { return this->*currentLayout; }
    Tarrowby::DesperateBuyButton *DesperateBuyButton() const { return CurrentLayout().desperateBuyButton.Get(); }
    DesperateBuyAdButton *VideoAdButton() const { return CurrentLayout().adButton.Get(); }
    // Moves are thrown in, and that is to be shown; unless it counts them up itself, on this piece.
    bool CanShowAddMovesAnim() const { return canShowAddMovesAnim; }
    DesperateBuyUIGamePiece *DBPlusMovesGamePiece() const { return dbPlusMovesGamePiece.Get(); }

    // None in a game without offers, and while it shows none.
    IOfferContainerComponent *OfferContainerComponent() const;
    IDesperateBuyBundle *Bundle() const;
    bool IsShowingBundle() const;
    void HideBundle() const;

    void SetAdButtonsInteractable(bool value) const;
    // After a failure the button for coins stands alone.
    void OnAfterVideo(bool success);

    // In place of the one that is there.
    void BuildLossAversionView(const LossAversionLoad &lossAversionLoad, Action onBackButton);
    void ShowLossAversionView() const;
    void HideLossAversionView() const;
    void HideAndDestroyLossAversionView() const;

    void OnDesperateBuyButtonClick() const { onDesperateBuyButtonClick.Invoke(); }
    void OnVideoAdButtonClick() const { onVideoAdButtonClick.Invoke(); }
    void OnBundleClick() const { onBundleClick.Invoke(); }
    void OnShortDBAddAnimComplete() const { onShortDbAddAnimComplete.Invoke(); }
    void OnFtueAnimationComplete() const { mainCanvasGroup->SetBlocksRaycasts(true); }

    static void Describe(TypeDescription<DesperateBuyPopupViewSetter> type);

private:
    void SetupDesperateBuyButtons(bool setupForAnim);
    void SetupDesperateBuyButton(Tarrowby::DesperateBuyButton &button, bool playAdditionAnim);
    void CleanupDesperateBuyButtons();
    void CleanupVideoAdButtons() const;
    void CleanupButtonLayouts() const;
    static void CleanupButtonLayout(const ButtonLayout &layout);
    Tarrowby::LossAversionView *LossAversionView() const;

    Ref<CanvasGroup> mainCanvasGroup;
    // These have an IDesperateBuyPopupsBannerManager and an IOfferContainerComponent, or stay empty.
    Ref<SceneObject> bannerManager;
    Ref<SceneObject> offerContainerComponent;
    Ref<Label> outOfMovesTransitionTitle;
    Ref<Label> outOfMovesTitle;
    // Coins alone, the video alone, and both.
    ButtonLayout soloDesperateBuyLayout;
    ButtonLayout soloVideoAdLayout;
    ButtonLayout optionalLayout;
    // How many the player has, where a button takes some.
    Ref<SceneObject> coins;
    Ref<Transform> lossAversionContainer;
    EventList onDesperateBuyButtonClick;
    EventList onVideoAdButtonClick;
    EventList onBundleClick;
    EventList onShortDbAddAnimComplete;

    ButtonLayout DesperateBuyPopupViewSetter::*currentLayout = &DesperateBuyPopupViewSetter::soloDesperateBuyLayout;
    bool canPlayVideoAd = false;
    int32_t coinsAtSetup = 0;
    bool canShowAddMovesAnim = false;
    Ref<DesperateBuyUIGamePiece> dbPlusMovesGamePiece;
    Ref<SceneObject> instantiatedLossAversionView;
};

}

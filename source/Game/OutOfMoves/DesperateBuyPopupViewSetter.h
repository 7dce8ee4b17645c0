#pragma once

#include "Game/EventKit/Level/AbstractLossAversionEventComponent.h"
#include "Game/OutOfMoves/DesperateBuyButtons.h"
#include "Game/OutOfMoves/IDesperateBuyViews.h"

#include "Hostside/Canvas/CanvasGroup.h"

namespace Tarrowby {

class IOfferContainerComponent;
class LossAversionView;

// The result of looking for a live event in which the player has something to lose.
struct LossAversionLoad {
    bool IsActive = false;
    Ref<SceneObject> LoadedTemplate;
    // Null once the event has gone.
    Ref<AbstractLossAversionEventComponent> LossAversionEventComponent;
};

// Fills the offer of more moves: its titles, its buttons, the bundle for money and what is at stake. Taps are passed on
// to the popup through event lists that designers wire.
class DesperateBuyPopupViewSetter final : public Component {
public:
    // Either button may be null.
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
    // Whether to animate bonus moves, and the game piece to which they fly. In the short animation they don't fly, and
    // the piece is null.
    bool CanShowAddMovesAnim() const { return canShowAddMovesAnim; }
    DesperateBuyUIGamePiece *DBPlusMovesGamePiece() const { return dbPlusMovesGamePiece.Get(); }

    // Null in a game without offers. Bundle is also null while none is shown.
    IOfferContainerComponent *OfferContainerComponent() const;
    IDesperateBuyBundle *Bundle() const;
    bool IsShowingBundle() const;
    void HideBundle() const;

    void SetAdButtonsInteractable(bool value) const;
    // If the video failed, only the button for coins remains.
    void OnAfterVideo(bool success);

    // Creates the view of what is at stake, and replaces an earlier one.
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
    // Objects with an IDesperateBuyPopupsBannerManager and an IOfferContainerComponent. Either may be null.
    Ref<SceneObject> bannerManager;
    Ref<SceneObject> offerContainerComponent;
    Ref<Label> outOfMovesTransitionTitle;
    Ref<Label> outOfMovesTitle;
    // The buttons for coins alone, for the video alone, and for both.
    ButtonLayout soloDesperateBuyLayout;
    ButtonLayout soloVideoAdLayout;
    ButtonLayout optionalLayout;
    // Shows how many coins the player has. Hidden if no button takes coins.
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

#pragma once

#include "Game/Events/SocialPanelEvents.h"
#include "Game/Map/ISocialPanel.h"

#include "Engine/UI/Screens/CanvasView.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Hostside {
class Graphic;
}

// The panel that slides in over the map, and shows one of its pages.
namespace Tarrowby {

class AndroidBackButtonListenerTB1;

// One page. It takes touches only while it is shown.
class SocialPanelCanvasView : public Norvex::CanvasView {
public:
    SocialPanelType PanelType() const { return socialPanelType; }
    // True while the map waits for the player, or the panel is open.
    bool CanInteract() const;
    // Called by the page's tab: opens the panel on this page, or closes it if this page is open.
    void ShowPanel();
    // Opens the browser.
    void OpenPrivacyPolicy();

    void ShowView() override;
    void HideView() override;

    // For pages that not everybody may see: whether the player may, and what happens if not.
    virtual bool MeetsRequirementsToShow() const { return true; }
    virtual void ShowRequirementsNotMet() {}
    // Copies state, such as the scroll position, from the same page in the panel of the other orientation. Called when
    // the screen has been turned.
    virtual void PassData(SocialPanelCanvasView &data) {}

    static void Describe(TypeDescription<SocialPanelCanvasView> type);

protected:
    void OnStart() override;

private:
    void TakeTouches(bool takes) const;

    SocialPanelType socialPanelType = SocialPanelType::Progress;
};

// The panel over the map that shows one page at a time. Upright and wide screens have a panel each.
class SocialPanel final : public Norvex::CoreBehaviour, public ISocialPanel {
public:
    void ShowPanel(bool skipAnimation);
    void HidePanel(bool skipAnimation);
    // Asks the manager to close the panel.
    void ClosePanel() override;
    // Hides the panel at once and without events. Called when the screen is turned, since each orientation has a panel
    // of its own.
    void PutAway();
    bool AlreadyInteracted() const { return alreadyInteracted; }
    // The first page of this type, or null.
    SocialPanelCanvasView *GetPanelViewOfType(SocialPanelType type) const;
    // Has each page take over the state of the same page in the other copy, such as how far it is scrolled.
    void SyncSiblings(const SocialPanel &other) const;

    static void Describe(TypeDescription<SocialPanel> type);

protected:
    void OnCreated() override;
    void OnStart() override;

private:
    void Leave(bool skipAnimation);
    void Move(AnimationClip &clip, bool skipAnimation);
    void OnLevelLoadComplete();

    Ref<ClipPlayer> animationComponent;
    Ref<AnimationClip> showPanelAnimation;
    Ref<AnimationClip> hidePanelAnimation;
    Ref<Graphic> backgroundOverlay;
    std::vector<Ref<SocialPanelCanvasView>> panelViews;

    bool alreadyInteracted = false;
    Ref<AndroidBackButtonListenerTB1> backButtonListener;
};

// Opens and closes the panel when an event asks for it, and keeps the game's flow waiting while it is open. Each
// orientation has its own panel: when the screen is turned, the open page moves to the other.
class SocialPanelManager final : public Component {
public:
    static void Describe(TypeDescription<SocialPanelManager> type);

protected:
    void OnCreated() override;

private:
    SocialPanel &CurrentSocialPanel() const;
    void OnSwap(SocialPanelSwapEvent &event);
    void OnClose();
    void OnScreenOrientationChange();
    void MoveToCurrentPanel();
    void OnOpenRequest(RequestSocialPanelOpenEvent &event);

    Ref<SocialPanel> socialPanelPortrait;
    Ref<SocialPanel> socialPanelLandscape;

    // Null while the panel is closed.
    Ref<SocialPanelCanvasView> currentOpenPanel;
    // Waits until the panel has slid out, then hides closingPanel and lets the game's flow go on.
    Routine closing;
    Ref<SocialPanelCanvasView> closingPanel;
};

// The tab of a page. It is larger while its page is open.
class SocialPanelButton final : public Component, public IPointerDownHandler, public IPointerUpHandler {
public:
    void OnPointerDown(PointerEvent &event) override;
    void OnPointerUp(PointerEvent &event) override;

    static void Describe(TypeDescription<SocialPanelButton> type);

protected:
    void OnCreated() override;

private:
    void ToggleSize();
    void SetToggled(bool isOn);
    void ResetSize() { SetToggled(false); }
    void OnOpen();
    void OnSwap(SocialPanelSwapEvent &event);

    Ref<SocialPanelCanvasView> socialPanelCanvasView;
    Ref<Button> localButton;
    Vector3 toggledScale = Vector3::One;

    Vector3 defaultScale;
    bool toggeledOn = false;
};

// Writes a page's translated title on its ribbon.
class SocialPanelTitleRibbonSwap final : public Component {
public:
    static void Describe(TypeDescription<SocialPanelTitleRibbonSwap> type);

protected:
    void OnCreated() override;

private:
    std::string translationKey;
    Ref<Label> titleText;
};

}

#pragma once

#include "Game/Events/SocialPanelEvents.h"
#include "Game/Map/ISocialPanel.h"

#include "Engine/UI/Screens/CanvasView.h"
#include "Hostside/Animation/ClipPlayer.h"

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
    // While the map waits for the player, or the panel is open.
    bool CanInteract() const;
    // For its tab: opens the panel on this page, or closes it where this is the open one.
    void ShowPanel();

    void ShowView() override;
    void HideView() override;

    static void Describe(TypeDescription<SocialPanelCanvasView> type);

private:
    void TakeTouches(bool takes) const;

    SocialPanelType socialPanelType = SocialPanelType::Progress;
};

// Its frame, which moves in and out. The key for going back closes it.
class SocialPanel final : public Norvex::CoreBehaviour, public ISocialPanel {
public:
    void ShowPanel(bool skipAnimation);
    void HidePanel(bool skipAnimation);
    // Asks the manager to.
    void ClosePanel() override;
    // The first one, or none.
    SocialPanelCanvasView *GetPanelViewOfType(SocialPanelType type) const;

    static void Describe(TypeDescription<SocialPanel> type);

protected:
    void OnCreated() override;
    void OnStart() override;

private:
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

// Opens and closes the panel as the bus asks, and has the game's flow wait meanwhile.
class SocialPanelManager final : public Component {
public:
    static void Describe(TypeDescription<SocialPanelManager> type);

protected:
    void OnCreated() override;

private:
    void OnSwap(SocialPanelSwapEvent &event);
    void OnClose();
    void OnOpenRequest(RequestSocialPanelOpenEvent &event);

    Ref<SocialPanel> socialPanel;

    // None while it is closed.
    Ref<SocialPanelCanvasView> currentOpenPanel;
    // Tells the flow when the panel has moved out.
    Routine closing;
};

}

#pragma once

#include "Game/Map/Screen/IslandCanvasPaging.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

class GameControllerStateRaycaster;
struct EnterGameControllerState;

// The page of the map itself, with its play button and two columns of badges. The badges' manager is on the same
// object.
class IslandCanvasV2HomePage final : public NavigationPageCanvasView {
public:
    void ShowView() override;
    void HideView() override;
    void RefreshView() override;
    void ScrolledIntoView(const NavigationContext &) override;
    void ScrolledOutOfView() override;

    // Called by the play button. The configuration may let it cut short whatever the map is showing.
    void OnPlayNextLevel();
    void DispatchPlayLevel();
    // Called for badges that come later than the page, so that their clicks are reported, too.
    using CanvasView::PrepareAnalyticsTracking;
    void ToggleMapHudPlayButtonObj(bool enabled) { mapHudPlayButtonObj->SetActive(enabled); }

    static void Describe(TypeDescription<IslandCanvasV2HomePage> type);

private:
    void ChooseWhenBadgesTakeTouches() const;
    void DoBadgeAnims(EnterGameControllerState &event);
    void PlayBadgeAnimations() const;

    std::string avatarManagerType;
    Ref<SceneObject> mapHudPlayButtonObj;
    Ref<GameControllerStateRaycaster> leftHudGraphicRaycaster;
    Ref<GameControllerStateRaycaster> rightHudGraphicRaycaster;
    Norvex::BusHandlers handlers;
};

}

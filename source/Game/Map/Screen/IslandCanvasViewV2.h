#pragma once

#include "Game/Analytics/IPopUpStoreData.h"

#include "Engine/UI/Screens/CanvasView.h"

namespace Hostside {
class Graphic;
class Toggle;
}

namespace Norvex {
struct BlockadeEvent;
}

namespace Tarrowby {

class AndroidBackButtonListenerTB1;
class IslandCanvasV2NavigationScroller;
class IslandCanvasViewV2PageScrollerManager;
struct IslandLayoutLoadEvent;
struct MakeMapPage;
struct RequestIslandCanvasScrollToPage;
struct ReturnToMapPage;

// The screen over the map: a row of pages, of which "home" leaves the island in view. The configuration says which
// pages there are; they are shown, hidden and refreshed with the screen.
class IslandCanvasViewV2 final : public Norvex::CanvasView, public IPopUpStoreData {
public:
    void ShowView() override;
    void HideView() override;
    void RefreshView() override;

    std::string GetStoreType() const override { return "main_store"; }
    bool IsStorePageInView() const;

    // Reports to analytics whenever the toggle is switched on. Only needed for toggles that are added to the screen
    // later. Further calls for the same toggle do nothing.
    void ManualRegisterToggleForTracking(Toggle &toggle);

    static void Describe(TypeDescription<IslandCanvasViewV2> type);

protected:
    void OnCreated() override;
    void OnStart() override;
    void AttachOnClickListenerToAllButtons() override;

private:
    void Initialize();
    void HandleTrackingOnToggleEvent(bool selected, const Toggle &toggle);
    void OnIslandLayoutLoad(IslandLayoutLoadEvent &event);
    void OnRequestScrollToPage(RequestIslandCanvasScrollToPage &event);
    void OnReturnToMapPage(ReturnToMapPage &event);
    void OnLevelLoadComplete();
    void OnMakeMapPage(MakeMapPage &event);
    void OnStartBlockade(Norvex::BlockadeEvent &event) { FollowPurchase(event, true); }
    void OnStopBlockade(Norvex::BlockadeEvent &event) { FollowPurchase(event, false); }
    // While a product is bought, neither touches nor the back key do anything.
    void FollowPurchase(const Norvex::BlockadeEvent &event, bool isBuying);

    Ref<IslandCanvasViewV2PageScrollerManager> pageScrollerManager;
    Ref<IslandCanvasV2NavigationScroller> navScroller;
    Ref<SceneObject> vignette;
    // These take the drags that turn pages, unless the island wants the drags.
    std::vector<Ref<Graphic>> raycastTargets;

    Ref<AndroidBackButtonListenerTB1> androidBackButtonListener;
};

}

/*
 * Connects the map's screen to the rest of the game: events come in from the bus, and the page
 * scroller turns them into loaded pages or scrolling. Setup has two stages. On creation the screen
 * gets its back-key listener and follows the island's layout, while the pages and the other
 * handlers wait until the app is initialized. The screen also locks its input during a store
 * purchase and reports toggles that are switched on to analytics.
 */
#include "Game/Map/Screen/IslandCanvasViewV2.h"

#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/PageEvents.h"
#include "Game/Map/IslandCanvasLayoutConfig.h"
#include "Game/Map/Screen/IslandCanvasPaging.h"
#include "Game/UI/BackButton.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"

namespace Tarrowby {

using namespace Norvex;

void IslandCanvasViewV2::OnCreated() {
    CanvasView::OnCreated();
    androidBackButtonListener = GetOrAddComponent<AndroidBackButtonListenerTB1>();
    // Subscribed here and not in Initialize, so that a layout loaded before the app is initialized
    // still sets the vignette and the drag input.
    Services::Event()->AddEventHandler<IslandLayoutLoadEvent>(this, &IslandCanvasViewV2::OnIslandLayoutLoad);
}

// The configuration that Initialize reads is dereferenced without a check, so the pages are built
// only after the app reports that it is initialized.
void IslandCanvasViewV2::OnStart() { WhenAppIsInitialized(Delegate(this, &IslandCanvasViewV2::Initialize)); }

void IslandCanvasViewV2::Initialize() {
    const IslandCanvasLayoutConfig &config = *Services::Config()->Get<IslandCanvasLayoutConfig>();
    // Comes before the handlers below are added, because they ask the scroller for pages that this
    // call sets up.
    pageScrollerManager->SetupLayout(config.pages, config.startPage);
    // Refreshes the view again, as the things on the other pages have only now been created.
    if (IsShowing())
        RefreshView();
    EventService &events = *Services::Event();
    events.AddEventHandler<RequestIslandCanvasScrollToPage>(this, &IslandCanvasViewV2::OnRequestScrollToPage);
    events.AddEventHandler<ReturnToMapPage>(this, &IslandCanvasViewV2::OnReturnToMapPage);
    events.AddEventHandler<MatchGame::LevelLoadComplete>(this, &IslandCanvasViewV2::OnLevelLoadComplete);
    events.AddEventHandler<MakeMapPage>(this, &IslandCanvasViewV2::OnMakeMapPage);
    events.AddEventHandler<StartBlockadeEvent>(this, &IslandCanvasViewV2::OnStartBlockade);
    events.AddEventHandler<StopBlockadeEvent>(this, &IslandCanvasViewV2::OnStopBlockade);
    // The listener rests until FollowPurchase enables it for the length of a purchase.
    androidBackButtonListener->Disable();
}

void IslandCanvasViewV2::ShowView() {
    pageScrollerManager->ShowHideLocations(true);
    CanvasView::ShowView();
}

// Mirrors ShowView in reverse order: there the pages are shown before the screen itself, here they
// are hidden after it.
void IslandCanvasViewV2::HideView() {
    CanvasView::HideView();
    pageScrollerManager->ShowHideLocations(false);
}

void IslandCanvasViewV2::RefreshView() {
    CanvasView::RefreshView();
    pageScrollerManager->RefreshLocations();
}

bool IslandCanvasViewV2::IsStorePageInView() const {
    // Answers false as long as there is no page scroller.
    return pageScrollerManager &&
           pageScrollerManager->IsCurrentLocation(IslandCanvasLayoutConfig::HudLayoutPages::STORE);
}

// --- Events ---

void IslandCanvasViewV2::OnIslandLayoutLoad(IslandLayoutLoadEvent &event) {
    if (vignette)
        vignette->SetActive(event.VignetteEnabled);
    // Pages and island compete for the same drags. If PanZoomEnabled is true, the scroller stops
    // taking drags and the graphics stop catching touches, so both switches must change together.
    navScroller->SetDragInputEnabled(!event.PanZoomEnabled);
    for (const Ref<Graphic> &graphic : raycastTargets)
        graphic->SetRaycastTarget(!event.PanZoomEnabled);
}

void IslandCanvasViewV2::OnRequestScrollToPage(RequestIslandCanvasScrollToPage &event) {
    if (!event.PageId.empty())
        pageScrollerManager->ScrollToLocation(event.PageId);
}

void IslandCanvasViewV2::OnReturnToMapPage(ReturnToMapPage &event) {
    static constexpr std::string_view home = IslandCanvasLayoutConfig::HudLayoutPages::HOME;
    // HasReturned is the answer to the sender, who can read it from the event after the dispatch.
    // It is true only if the screen is showing and another page than home was current. On a hidden
    // screen it is false and nothing scrolls.
    event.HasReturned = IsShowing() && !pageScrollerManager->IsCurrentLocation(home);
    if (event.HasReturned)
        pageScrollerManager->OnNavigatorButtonClicked(std::string(home), {});
}

void IslandCanvasViewV2::OnMakeMapPage(MakeMapPage &event) {
    if (event.OnlyLoads)
        pageScrollerManager->LoadPage(event.PageId);
    else
        pageScrollerManager->MakePage(event.PageId);
}

// Goes back to the map's page. So a player who began the level on another page also finds the map and its news after
// the level.
void IslandCanvasViewV2::OnLevelLoadComplete() {
    static constexpr std::string_view home = IslandCanvasLayoutConfig::HudLayoutPages::HOME;
    // Unlike OnReturnToMapPage, this doesn't ask whether the screen is showing.
    if (!pageScrollerManager->IsCurrentLocation(home))
        pageScrollerManager->ScrollToLocation(std::string(home));
}

void IslandCanvasViewV2::FollowPurchase(const BlockadeEvent &event, bool isBuying) {
    // The whole mask is compared, not a single bit: a blockade that combines this type with others
    // is ignored, both at its start and at its stop.
    if (event.Mask != int(GameSpecificBlockadeType::StoreProductInput))
        return;
    CanvasGroup &group = *GetComponent<CanvasGroup>();
    group.SetInteractable(!isBuying);
    group.SetBlocksRaycasts(!isBuying);
    // Start and stop must come in pairs. Without the stop event, the screen would stay locked and
    // the listener enabled.
    isBuying ? androidBackButtonListener->Enable() : androidBackButtonListener->Disable();
}

// --- Tracking of toggles ---

static constinit ProcessWide<std::vector<Ref<Toggle>>> AllToggles;

void IslandCanvasViewV2::AttachOnClickListenerToAllButtons() {
    CanvasView::AttachOnClickListenerToAllButtons();
    for (Toggle *toggle : GetComponentsInChildren<Toggle>(true))
        ManualRegisterToggleForTracking(*toggle);
}

void IslandCanvasViewV2::ManualRegisterToggleForTracking(Toggle &toggle) {
    // The list is shared by the whole process, and toggles are compared by address. A second
    // handler would report each click twice, which matters because
    // AttachOnClickListenerToAllButtons may meet a toggle that was already registered by hand.
    std::vector<Ref<Toggle>> &tracked = AllToggles.Get();
    if (std::ranges::count(tracked, &toggle, &Ref<Toggle>::Get) > 0)
        return;
    tracked.emplace_back(&toggle);
    toggle.ValueChanged.Add({this, [this, &toggle](bool selected) { HandleTrackingOnToggleEvent(selected, toggle); }});
}

void IslandCanvasViewV2::HandleTrackingOnToggleEvent(bool selected, const Toggle &toggle) {
    // Choosing another toggle of a group usually changes two of them, one off and one on.
    // Reporting only the one switched on gives one event for one tap.
    if (!selected)
        return;
    AppItemClickedEvent event;
    event.itemID = Name();
    event.Identifier = ClickIdentifierOf(toggle);
    Services::Event()->Dispatch(event);
}

void IslandCanvasViewV2::Describe(TypeDescription<IslandCanvasViewV2> type) {
    type.Base<CanvasView>()
        .Fields<&IslandCanvasViewV2::pageScrollerManager, &IslandCanvasViewV2::navScroller,
                &IslandCanvasViewV2::vignette, &IslandCanvasViewV2::raycastTargets>();
}
DESCRIBED_TYPE(IslandCanvasViewV2, "Tarrowby.IslandCanvasViewV2")

}

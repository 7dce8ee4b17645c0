/*
 * Lays out the pages beside the map with their tabs, and makes costly pages late. SetupLayout
 * switches on the chosen locations and ties each tab to OpenPage. That routine has
 * NavigationPagePlace load, copy and open its page step by step, and then passes the tap on to
 * OnNavigatorButtonClicked. MakePages takes the same steps in advance while the game waits for
 * input. Both work on the place's `load` and `page`, so either can go on where the other stopped.
 */
#include "Game/Map/Screen/IslandCanvasPaging.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Flow/GameControllerUtils.h"
#include "Game/Flow/IGameController.h"
#include "Game/Map/IslandCanvasLayoutConfig.h"
#include "Game/Map/Screen/IslandCanvasViewV2.h"
#include "Game/Map/Screen/IslandPagination.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/UI/OutOfLivesPopupConfig.h"
#include "Game/UI/Sequences/UnaskedPopups.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

using namespace Norvex;
using HudLayoutPages = IslandCanvasLayoutConfig::HudLayoutPages;

void IslandCanvasV2NavigatorButton::OnCreated() {
    ToggleGroupedNavigatorButton::OnCreated();
    // The binder is looked up once and kept, so that OnDestroyed unregisters from the same one.
    // Through it comes the call to Bind, which refreshes the pip.
    componentBinder = GetComponentInParent<IComponentBinder>();
    if (componentBinder)
        componentBinder->RegisterComponentToBind(*this);
}

void IslandCanvasV2NavigatorButton::OnDestroyed() {
    if (componentBinder)
        componentBinder->UnregisterComponentToBind(*this);
}

// --- Pages that are made late ---

void NavigationPagePlace::OnCreated() {
    NavigationPageCanvasView::OnCreated();
    // A page that does something for this player even unopened is made here in one go, without
    // waiting for a visit.
    if (IsNeeded())
        Make();
}

// Blocks until the template is there, even if Load has begun already. Calling it again is
// harmless: an existing page isn't copied twice, and Open returns early for one that is active.
void NavigationPagePlace::Make() {
    if (!page)
        Copy(Services::Asset()->LoadSync<Template>(pageTemplate));
    Open();
}

// Takes one step a call: start the load, wait for it, copy, open. The call that copies still
// returns true, as the copy is inactive. The next one opens it and returns false, so the two
// costly steps fall into different calls. After an earlier Load, the first step is skipped.
bool NavigationPagePlace::MakeFurther() {
    if (page)
        Open();
    else if (!load)
        Load();
    else if (load->HasValue())
        Copy(load->Value());
    return !page || !page->Host()->IsActiveSelf();
}

void NavigationPagePlace::Load() {
    // Does nothing once a load has begun or the page exists, so it can be called at any time.
    if (!page && !load)
        load = Services::Asset()->Load<Template>(pageTemplate);
}

Routine NavigationPagePlace::MakeOverFrames() {
    while (MakeFurther())
        co_await NextFrame();
}

// The copy stays inactive until the page is opened.
void NavigationPagePlace::Copy(const Ref<Template> &model) {
    // The copy goes below this place, which is how Open finds the screen above it.
    SceneObject &copy = *Instantiate(model->Root(), GetTransform());
    copy.SetName(Name());
    page = copy.GetComponent<NavigationPageCanvasView>();
}

// Being active marks a page as opened. The early return therefore keeps its buttons and toggles
// from being registered for tracking a second time.
void NavigationPagePlace::Open() {
    if (page->Host()->IsActiveSelf())
        return;
    // Has the screen report the clicks on this page, like all others on the screen.
    if (const auto screen = GetComponentInParent<IslandCanvasViewV2>(true)) {
        for (Button *button : page->GetComponentsInChildren<Button>(true))
            screen->ManualRegisterButtonForTracking(*button);
        for (Toggle *toggle : page->GetComponentsInChildren<Toggle>(true))
            screen->ManualRegisterToggleForTracking(*toggle);
    }
    // The page gets its id before it becomes active, so that code which runs on activation can
    // already read it.
    page->SetNavigationLocation(LocationId());
    page->Host()->SetActive(true);
    // Makes up for a ShowView that came while there was no page to pass it on to.
    if (isShown)
        page->ShowView();
}

void NavigationPagePlace::SetNavigationLocation(const std::string &locId) {
    // The base class keeps the id, from where Open hands it to a page that is made later.
    NavigationPageCanvasView::SetNavigationLocation(locId);
    if (page)
        page->SetNavigationLocation(locId);
}

void NavigationPagePlace::ScrollTowardView(int index) {
    // Going to the page can't wait for further frames, so whatever is missing is made now.
    // ScrolledIntoView and ScrolledOutOfView use `page` without a check and rely on this call
    // having come first.
    Make();
    page->ScrollTowardView(index);
}

void NavigationPagePlace::ScrollIntoView(const NavigationContext &context) {
    Make();
    page->ScrollIntoView(context);
}

void NavigationPagePlace::ShowView() {
    isShown = true;
    // Makes the page if it has come to be needed, such as after joining a team.
    if (making.IsOver() && IsActiveAndEnabled() && IsNeeded())
        making = StartRoutine(MakeOverFrames());
    if (page)
        page->ShowView();
}

void NavigationPagePlace::HideView() {
    isShown = false;
    // Stops only the steps. A load that has begun stays in `load`, and the next call to Make or
    // MakeFurther goes on from what is there.
    making.Stop();
    if (page)
        page->HideView();
}

void NavigationPagePlace::RefreshView() {
    if (page)
        page->RefreshView();
}

void IslandCanvasViewV2PageScrollerManager::OnCreated() {
    AbstractPagedNavigationManager::OnCreated();
    Services::Event()->AddEventHandler<WaitForInput>(this, &IslandCanvasViewV2PageScrollerManager::OnWaitForInput);
}

void IslandCanvasViewV2PageScrollerManager::OnWaitForInput(WaitForInput &event) {
    // Stops on entering as well as on leaving the state, so two runs never overlap. A new run
    // starts again from the first location, but finished pages cost it just one step each.
    makingPages.Stop();
    // In other worlds, this screen is inactive and makes no pages.
    if (event.EnterState && IsActiveAndEnabled())
        makingPages = StartRoutine(MakePages());
}

// Makes the other pages in advance while the player stays on the map.
Routine IslandCanvasViewV2PageScrollerManager::MakePages() {
    co_await WaitForSeconds(3);
    for (const IslandCanvasNavigationLocation &location : allLocations) {
        // Waits before each step, not only between the steps of one page, so that two pages never
        // get a step in the same frame. The popup check is repeated each time too, as one may
        // appear half-way through a page. Locations outside the layout return false at once and
        // are passed over.
        do {
            co_await NextFrame();
            co_await WaitWhile([] { return Services::Popup()->Showing(); });
        } while (location.MakePageFurther());
    }
}

// --- The layout ---

void IslandCanvasNavigationLocation::SetLocationActive(bool active) const {
    // SetupLayout first switches all off and then calls this in the order of the layout. As each
    // call moves its page and tab to the end, both finish in that order.
    for (SceneObject *object : {page->Host(), button->Host()}) {
        object->SetActive(active);
        if (active)
            object->GetTransform()->SetAsLastSibling();
    }
}

void IslandCanvasV2NavigationScroller::OnBeginDrag(PointerEvent &event) {
    if (dragInputEnabled)
        PaginatedNavigationScroller::OnBeginDrag(event);
}

bool IMapPages::IsOnOtherPage() {
    const IslandPagination *map = IslandPagination::Find();
    const auto pages = map ? map->GetComponentInChildren<IslandCanvasViewV2PageScrollerManager>() : nullptr;
    // A page still being made counts as another page, although the map is still in view, because
    // the player has already chosen to leave.
    return pages && (!pages->IsCurrentLocation(HudLayoutPages::HOME) || pages->IsOpeningPage());
}

bool IMapPages::IsPlayerStillAtTheMap() {
    const ServiceRef<IGameController> flow;
    if (!flow)
        return false;
    // Lets the flow first react to what the player may have tapped in this very frame.
    if (flow->StateAnimator().IsActiveAndEnabled())
        flow->StateAnimator().Advance(0);
    // All three must hold: the flow waits for input, the map's own page is current with no other
    // being opened, and no popup covers it.
    return flow->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE) && !IsOnOtherPage() &&
           !Services::Popup()->Showing();
}

void IslandCanvasViewV2PageScrollerManager::SetupLayout(const std::vector<std::string> &layout,
                                                        std::string_view startPageId) {
    // Starts from nothing, as SwitchLayout calls this again on a screen that is already laid out.
    currentLayout.clear();
    defaultLocation.clear();
    for (const IslandCanvasNavigationLocation &location : allLocations)
        location.SetLocationActive(false);
    // Shows the bar first, as OnCreated isn't called for tabs under a hidden bar.
    if (navigationBar)
        navigationBar->SetActive(true);
    for (const std::string &id : layout) {
        const auto location = std::ranges::find(allLocations, id, &IslandCanvasNavigationLocation::LocationId);
        if (location == allLocations.end())
            continue;
        location->SetLocationActive(true);
        // The first page found is the default until the start page turns up. For store, home,
        // profile with the start page home, it is first store and then home. With the start page
        // teams, it stays store.
        if (currentLayout.empty() || id == startPageId)
            defaultLocation = id;
        // Points into `allLocations`, which must therefore not grow or shrink while a layout is in
        // use.
        currentLayout.push_back(&*location);
    }
    if (!currentLayout.empty())
        InitializeScroller();
    // Comes after the loop, since MakePage passes over a page that is still inactive. The starting
    // page is made at once because it is seen first.
    MakePage(defaultLocation);
    const auto onTapped = [this](const std::string &locId, const NavigationContext &) {
        // The player has chosen a page, so neither the popups that greet him on the map nor the one before the next
        // level may cover it.
        if (const ServiceRef<UnaskedPopups> greeting; greeting)
            greeting->Interrupt();
        Services::Event()->Dispatch<CancelRequestPreLevelPopup>();
        GameControllerUtils::EndGreeting();
        // The last tap wins: if another page was still being made for an earlier tap, the player
        // is no longer taken there. Its steps so far are not lost.
        openingPage.Stop();
        openingPage = StartRoutine(OpenPage(locId));
    };
    for (const INavigationLocation *location : currentLayout)
        location->Button().SetOnButtonClicked({this, onTapped});
    if (navigationBar)
        navigationBar->SetActive(currentLayout.size() > 1);
    // The first page comes into view without scrolling, so it is notified here. The map's own page is notified when the
    // map waits for the player.
    const auto first = std::ranges::find(currentLayout, defaultLocation, &INavigationLocation::LocationId);
    if (first != currentLayout.end() && defaultLocation != HudLayoutPages::HOME) {
        (*first)->Page().ScrollIntoView({});
        (*first)->Page().ScrolledIntoView({});
    }
}

void IslandCanvasViewV2PageScrollerManager::SwitchLayout(int32_t index) {
    static const std::vector<std::string> layouts[] = {
        {"store", "home", "profile"},
        {"profile", "daily", "home", "teams", "store"},
        {"store", "daily", "home", "teams", "profile"},
        {"profile", "home", "store"},
    };
    // Accepts 1 to 4. `currentDebugLayout` begins at 1, so asking for layout 1 before any other
    // changes nothing.
    if (index == currentDebugLayout || index < 1 || index > std::ssize(layouts))
        return;
    currentDebugLayout = index;
    IslandCanvasLayoutConfig &config = *Services::Config()->Get<IslandCanvasLayoutConfig>();
    // Written into the configuration itself, so that whoever reads it later finds the layout that
    // is on the screen.
    config.pages = layouts[index - 1];
    config.startPage = HudLayoutPages::HOME;
    SetupLayout(config.pages, config.startPage);
    RefreshLocations();
}

void IslandCanvasViewV2PageScrollerManager::MakePage(std::string_view locId) const {
    // An id without a location is ignored, here and in LoadPage.
    const auto location = std::ranges::find(allLocations, locId, &IslandCanvasNavigationLocation::LocationId);
    if (location != allLocations.end())
        location->MakePage();
}

void IslandCanvasViewV2PageScrollerManager::LoadPage(std::string_view locId) const {
    const auto location = std::ranges::find(allLocations, locId, &IslandCanvasNavigationLocation::LocationId);
    if (location != allLocations.end())
        location->LoadPage();
}

// Makes a missing page over several frames, so that none takes too long, and then opens it. If the player touches
// something on the current page before that, he stays there.
Routine IslandCanvasViewV2PageScrollerManager::OpenPage(std::string locId) {
    // The id is a copy because the routine goes on after the tap's handler has returned, when a
    // reference could be dangling. It comes from a tab of the current layout, so the search finds
    // its location.
    const auto location = std::ranges::find(allLocations, locId, &IslandCanvasNavigationLocation::LocationId);
    // For a page that is there already, the first call returns false, and the player goes there
    // without waiting a frame.
    while (location->MakePageFurther()) {
        co_await NextFrame();
        if (!IsAnythingElseTouched())
            continue;
        // Puts the selection back on the tab of the page where the player stays, since he had
        // tapped another one.
        for (const INavigationLocation *stays : currentLayout) {
            if (IsCurrentLocation(stays->LocationId()))
                stays->Button().SetNavButtonSelected(true, false);
        }
        co_return;
    }
    OnNavigatorButtonClicked(locId, {});
}

bool IslandCanvasViewV2PageScrollerManager::IsAnythingElseTouched() const {
    const EventSystem *fingers = EventSystem::Current();
    // Looks at the frontmost object under the finger, and from there for one that handles clicks.
    // A touch on plain background doesn't count. Nor does one on the navigation bar: the finger
    // may still rest on the tapped tab, and a tap on another tab starts its own OpenPage.
    const auto isElsewhere = [&](const Touch &finger) {
        const std::vector<RaycastHit> hits = fingers->RaycastAll(finger.position);
        const SceneObject *touched =
            hits.empty() ? nullptr : EventSystem::FindHandler<IPointerClickHandler>(hits.front().object.Get());
        return touched && !touched->GetTransform()->IsChildOf(navigationBar->GetTransform());
    };
    // The check for an event system must come first, as the lambda uses it unchecked. Without one,
    // nothing counts as touched.
    return fingers && std::ranges::any_of(Input::Touches(), isElsewhere);
}

void IslandCanvasViewV2PageScrollerManager::ShowHideLocations(bool show) const {
    for (const IslandCanvasNavigationLocation &location : allLocations)
        location.ShowHidePage(show);
}

void IslandCanvasViewV2PageScrollerManager::RefreshLocations() const {
    for (const IslandCanvasNavigationLocation &location : allLocations)
        location.RefreshPage();
}

// --- Going to a page ---

void IslandCanvasViewV2PageScrollerManager::OnNavigatorButtonClicked(const std::string &locId,
                                                                     const NavigationContext &context) {
    // Tells listeners before the base class handles the navigation. Taps arrive here only at the
    // end of OpenPage, so an abandoned one sends no event.
    if (locId == HudLayoutPages::HOME)
        DispatchScrollToHomeEvent();
    AbstractPagedNavigationManager::OnNavigatorButtonClicked(locId, context);
}

void IslandCanvasViewV2PageScrollerManager::NavigateToStore(const std::string &focusSectionId) {
    const ICurrency &hearts = *ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::HEARTS);
    // With the feature on, a player with 0 hearts gets the popup and isn't scrolled to the store.
    // If a time modifier for hearts is active, he goes to the store even with 0.
    if (Services::Config()->Get<WendalSmallFeatureConfig>()->enableOutOfLivesV1 && hearts.Quantity() < 1 &&
        !hearts.IsTimeModifierActive()) {
        Services::Popup()->DisplayImmediate(std::make_shared<OutOfLivesPopupConfig>());
    } else {
        const auto context = std::make_shared<StoreNavigationContext>();
        context->FocusSectionId = focusSectionId;
        ScrollToLocation(std::string(HudLayoutPages::STORE), context);
    }
    // Sent in both cases, so listeners can't take it as proof that the store is in view.
    DispatchScrollToStoreEvent();
}

void IslandCanvasViewV2PageScrollerManager::DispatchScrollToStoreEvent() {
    Services::Event()->Dispatch<ScrollToStoreEvent>();
}

void IslandCanvasViewV2PageScrollerManager::DispatchScrollToHomeEvent() {
    Services::Event()->Dispatch<ScrollToHomeEvent>();
}

NavigationPageCanvasView::~NavigationPageCanvasView() = default;

void NavigationPageCanvasView::Describe(TypeDescription<NavigationPageCanvasView> type) { type.Base<CanvasView>(); }
void NavigationPagePlace::Describe(TypeDescription<NavigationPagePlace> type) {
    // The template is described under the name "page", while the member `page` is the copy made
    // from it and isn't described at all.
    type.Base<NavigationPageCanvasView>()
        .Field<&NavigationPagePlace::pageTemplate>("page")
        .Fields<&NavigationPagePlace::neededBy>();
}
void IslandCanvasV2EventsPage::Describe(TypeDescription<IslandCanvasV2EventsPage> type) {
    type.Base<NavigationPageCanvasView>();
}
void IslandCanvasV2NavigatorButton::Describe(TypeDescription<IslandCanvasV2NavigatorButton> type) {
    type.Base<ToggleGroupedNavigatorButton>().Fields<&IslandCanvasV2NavigatorButton::notificationPip>();
}
void IslandCanvasNavigationLocation::Describe(TypeDescription<IslandCanvasNavigationLocation> type) {
    using Self = IslandCanvasNavigationLocation;
    type.Fields<&Self::locationId, &Self::page, &Self::button>();
}
void IslandCanvasV2NavigationScroller::Describe(TypeDescription<IslandCanvasV2NavigationScroller> type) {
    type.Base<PaginatedNavigationScroller>().Fields<&IslandCanvasV2NavigationScroller::dragInputEnabled>();
}
void IslandCanvasViewV2PageScrollerManager::Describe(TypeDescription<IslandCanvasViewV2PageScrollerManager> type) {
    using Self = IslandCanvasViewV2PageScrollerManager;
    // Only the locations and the bar are described. The current layout and the default location
    // are left out, as SetupLayout works them out anew.
    type.Base<AbstractPagedNavigationManager>()
        .Fields<&Self::allLocations, &Self::navigationBar>()
        .Methods<&Self::SwitchLayout, &Self::NavigateToStore, &Self::DispatchScrollToStoreEvent,
                 &Self::DispatchScrollToHomeEvent>();
}
DESCRIBED_TYPE(NavigationPageCanvasView, "Tarrowby.NavigationPageCanvasView")
DESCRIBED_TYPE(NavigationPagePlace, "Tarrowby.NavigationPagePlace")
DESCRIBED_TYPE(IslandCanvasV2EventsPage, "Tarrowby.IslandCanvasV2EventsPage")
DESCRIBED_TYPE(IslandCanvasV2NavigationScroller, "Tarrowby.IslandCanvasV2NavigationScroller")
DESCRIBED_TYPE(IslandCanvasViewV2PageScrollerManager, "Tarrowby.IslandCanvasViewV2PageScrollerManager")

}

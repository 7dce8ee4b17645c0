/*
 * Keeps the tabs, the pages and the scroller in step. A tap stores its context and asks the
 * scroller to move; the handlers of the scroller's signals then switch the tabs, notify the pages
 * and record the current location. TabbedPages pairs pages with tabs in OnStart and must finish
 * its list before it calls InitializeScroller, because locations are found by their index in that
 * list.
 */
#include "Game/UI/Pages/PagedNavigationManager.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void AbstractPagedNavigationManager::OnCreated() {
    scroller->OnScrollStart.Add(Delegate(this, &AbstractPagedNavigationManager::OnScrollStart));
    scroller->OnScrollEnd.Add(Delegate(this, &AbstractPagedNavigationManager::OnScrollEnd));
    scroller->OnScrollToward.Add(Delegate(this, &AbstractPagedNavigationManager::OnScrollToward));
}

void AbstractPagedNavigationManager::InitializeScroller() {
    const std::vector<const INavigationLocation *> locations = ManagedLocations();
    const int count = int(locations.size());
    // Stays 0, the first page, if no location has the default id.
    currentLocationIndex = 0;
    for (int i = 0; i < count; ++i) {
        const INavigationLocation &location = *locations[size_t(i)];
        const bool isDefault = location.LocationId() == DefaultLocation();
        if (isDefault)
            currentLocationIndex = i;
        location.Page().SetNavigationLocation(location.LocationId());
        IToggleGroupedNavigatorButton &tab = location.Button();
        tab.SetNavigationLocation(location.LocationId());
        tab.SetOnButtonClicked(Delegate(this, &AbstractPagedNavigationManager::OnNavigatorButtonClicked));
        // With three tabs and no end dividers, the first tab shows only its right divider, the
        // second both, and the third only its left one.
        tab.ToggleDividers(useEndDividers || i > 0, useEndDividers || i < count - 1);
        tab.SetNavButtonSelected(isDefault, false);
    }
    for (const Ref<SceneObject> &divider : {leftEndDivider, rightEndDivider})
        if (divider)
            divider->SetActive(useEndDividers);
    // Throws if there are no locations, as the scroller needs at least one page.
    scroller->InitializePages(count, currentLocationIndex);
}

void AbstractPagedNavigationManager::OnNavigatorButtonClicked(const std::string &locId,
                                                              const NavigationContext &context) {
    // Must be stored before the scroll, because ScrollToPage raises OnScrollStart before it
    // returns, and OnScrollStart hands the context to the page.
    scrollContext = context;
    const int index = GetPageIndex(locId);
    if (index < 0 || index == currentLocationIndex)
        return;
    // An accepted scroll has already changed currentLocationIndex through OnScrollStart when this
    // returns. A refused one is turned into a scroll to the current page, which OnScrollStart
    // ignores, so the index differs below.
    scroller->ScrollToPage(index);
    // If the scroll was refused, selects the current tab again, since the tapped tab has switched it off.
    if (index != currentLocationIndex)
        LocationAt(currentLocationIndex)->Button().SetNavButtonSelected(true, false);
}

int AbstractPagedNavigationManager::GetPageIndex(std::string_view locId) const {
    const std::vector<const INavigationLocation *> locations = ManagedLocations();
    // Compares the id of each location in order, so the first of two equal ids wins.
    const auto found = std::ranges::find(locations, locId, &INavigationLocation::LocationId);
    return found == locations.end() ? -1 : int(found - locations.begin());
}

bool AbstractPagedNavigationManager::IsCurrentLocation(std::string_view locationId) const {
    const INavigationLocation *current = LocationAt(currentLocationIndex);
    // An empty id never counts as current, even if a location's id is empty too.
    return !locationId.empty() && current && current->LocationId() == locationId;
}

const INavigationLocation *AbstractPagedNavigationManager::LocationAt(int index) const {
    const std::vector<const INavigationLocation *> locations = ManagedLocations();
    // The result stays usable after the local list is gone, since that list holds only pointers to
    // the locations.
    return index >= 0 && index < std::ssize(locations) ? locations[size_t(index)] : nullptr;
}

void AbstractPagedNavigationManager::OnScrollStart(int from, int to) {
    const INavigationLocation *next = LocationAt(to);
    // The scroller also reports scrolls to the page that is already current, for example after
    // each layout or when a short drag springs back. Tabs and pages need no change then.
    if (from == to || !next)
        return;
    next->Button().SetNavButtonSelected(true, true);
    if (const INavigationLocation *left = LocationAt(from)) {
        left->Button().SetNavButtonSelected(false, true);
        left->Page().ScrolledOutOfView();
    }
    next->Page().ScrollIntoView(scrollContext);
    // Changed after the callbacks, so a page that calls IsCurrentLocation from ScrolledOutOfView
    // or ScrollIntoView still finds the old location current.
    currentLocationIndex = to;
}

void AbstractPagedNavigationManager::OnScrollEnd(int, int to) {
    // Cleared before the callback, so that a page can start another scroll from ScrolledIntoView
    // without losing the new context.
    const NavigationContext context = std::exchange(scrollContext, nullptr);
    if (const INavigationLocation *location = LocationAt(to))
        location->Page().ScrolledIntoView(context);
}

void AbstractPagedNavigationManager::OnScrollToward(int to) {
    // An elastic pull beyond the row gives an index such as -1, for which there is no location to
    // notify.
    if (const INavigationLocation *location = LocationAt(to))
        location->Page().ScrollTowardView(to);
}

// --- Pages with tabs ---

TabbedPages::Location::Location(const SceneObject &pageObject, IToggleGroupedNavigatorButton &tab)
    : id(pageObject.Name()), page(pageObject.GetComponent<INavigationPage>()), button(&tab) {
    // Gives a plain object a default page, since Page() dereferences the pointer without a check.
    if (!page)
        page = pageObject.AddComponent<NavigationPage>();
}

void TabbedPages::OnStart() {
    const auto buttons = tabs->GetComponentsInChildren<IToggleGroupedNavigatorButton>();
    // Tabs and pages are paired by index below, so a tab too few would read beyond the list of
    // buttons.
    if (std::ssize(buttons) != pages->ChildCount())
        throw InvalidOperationError(Name() + " needs as many tabs as it has pages");
    for (int i = 0; i < pages->ChildCount(); ++i)
        locations.emplace_back(*pages->Child(i)->Host(), *buttons[size_t(i)]);
    InitializeScroller();
}

std::string TabbedPages::DefaultLocation() const {
    return defaultLocation.empty() && !locations.empty() ? locations.front().id : defaultLocation;
}

std::vector<const INavigationLocation *> TabbedPages::ManagedLocations() const {
    std::vector<const INavigationLocation *> all;
    // Must be a reference: the address of a copy would be invalid after the loop. The pointers
    // hold only until the locations vector grows again.
    for (const Location &location : locations)
        all.push_back(&location);
    return all;
}

void AbstractPagedNavigationManager::Describe(TypeDescription<AbstractPagedNavigationManager> type) {
    using Self = AbstractPagedNavigationManager;
    // Lists the settings and scene references; the current index and the scroll context change at
    // run time and are left out.
    type.Base<Component>()
        .Fields<&Self::useEndDividers, &Self::leftEndDivider, &Self::rightEndDivider, &Self::scroller>();
}
void NavigationPage::Describe(TypeDescription<NavigationPage> type) {
    type.Base<RectComponent>().Fields<&NavigationPage::onChosen, &NavigationPage::onArrived, &NavigationPage::onLeft>();
}
void TabbedPages::Describe(TypeDescription<TabbedPages> type) {
    type.Base<AbstractPagedNavigationManager>()
        .Fields<&TabbedPages::pages, &TabbedPages::tabs, &TabbedPages::defaultLocation>();
}
DESCRIBED_TYPE(AbstractPagedNavigationManager, "Tarrowby.AbstractPagedNavigationManager")
DESCRIBED_TYPE(NavigationPage, "Tarrowby.NavigationPage")
DESCRIBED_TYPE(TabbedPages, "Tarrowby.TabbedPages")

}

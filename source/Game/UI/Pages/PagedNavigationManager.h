#pragma once

#include "Game/UI/Pages/NavigationLocation.h"
#include "Game/UI/Pages/PaginatedNavigationScroller.h"

#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Connects the tabs of a screen with its row of pages. A tap on a tab scrolls to its page, and scrolling notifies the
// pages and updates the tabs.
class AbstractPagedNavigationManager : public Component {
public:
    // Sets up the tabs and pages. Subclasses must call this when ManagedLocations() is complete.
    void InitializeScroller();

    // Scrolls to the location's page. For the current or an unknown location, only the context is stored.
    virtual void OnNavigatorButtonClicked(const std::string &locId, const NavigationContext &context);
    void ScrollToLocation(const std::string &locId, const NavigationContext &context = {}) {
        OnNavigatorButtonClicked(locId, context);
    }
    // -1 for an unknown location.
    int GetPageIndex(std::string_view locId) const;
    // True from the moment when the scroll to the location begins.
    bool IsCurrentLocation(std::string_view locationId) const;

    const Delegate<bool(int)> &OnScrollToPageCustomControlProcess() const {
        return scroller->OnScrollToPageCustomControlProcess;
    }
    void SetOnScrollToPageCustomControlProcess(Delegate<bool(int index)> allows) {
        scroller->OnScrollToPageCustomControlProcess = std::move(allows);
    }

    static void Describe(TypeDescription<AbstractPagedNavigationManager> type);

protected:
    virtual std::string DefaultLocation() const = 0;
    virtual std::vector<const INavigationLocation *> ManagedLocations() const = 0;

    void OnCreated() override;

private:
    const INavigationLocation *LocationAt(int index) const;
    void OnScrollStart(int from, int to);
    void OnScrollEnd(int from, int to);
    void OnScrollToward(int to);

    // If false, the outer sides of the first and the last tab have no dividers.
    bool useEndDividers = false;
    Ref<SceneObject> leftEndDivider;
    Ref<SceneObject> rightEndDivider;
    Ref<PaginatedNavigationScroller> scroller;

    int currentLocationIndex = 0;
    // The context for the page that is scrolled to; kept until the scroll ends.
    NavigationContext scrollContext;
};

// A page for screens that need no page class of their own. Designers wire events for when the page is chosen, has
// arrived, and is left.
class NavigationPage : public RectComponent, public INavigationPage {
public:
    void SetNavigationLocation(const std::string &) override {}
    void ScrollTowardView(int) override {}
    void ScrollIntoView(const NavigationContext &) override { onChosen.Invoke(); }
    void ScrolledIntoView(const NavigationContext &) override { onArrived.Invoke(); }
    void ScrolledOutOfView() override { onLeft.Invoke(); }

    static void Describe(TypeDescription<NavigationPage> type);

private:
    EventList onChosen;
    EventList onArrived;
    EventList onLeft;
};

// Connects the pages of a row with the tabs of a bar, in their order. A page's location id is the name of its object.
class TabbedPages final : public AbstractPagedNavigationManager {
public:
    static void Describe(TypeDescription<TabbedPages> type);

protected:
    std::string DefaultLocation() const override;
    std::vector<const INavigationLocation *> ManagedLocations() const override;
    void OnStart() override;

private:
    struct Location final : INavigationLocation {
        Location(const SceneObject &pageObject, IToggleGroupedNavigatorButton &tab);
        const std::string &LocationId() const override { return id; }
        INavigationPage &Page() const override { return *page; }
        IToggleGroupedNavigatorButton &Button() const override { return *button; }

        std::string id;
        Ref<INavigationPage> page;
        Ref<IToggleGroupedNavigatorButton> button;
    };

    Ref<Transform> pages;
    Ref<Transform> tabs;
    // The id of the location to start with; if empty, the first location.
    std::string defaultLocation;

    std::vector<Location> locations;
};

}

#pragma once

#include "Game/UI/Pages/NavigationLocation.h"
#include "Game/UI/Pages/PaginatedNavigationScroller.h"

#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Joins the tabs of a screen to its row of pages: a tab sends the row to its page, and pages and tabs hear where the
// row goes.
class AbstractPagedNavigationManager : public Component {
public:
    // Once the locations are known.
    void InitializeScroller();

    // The present location, or one that there is not, only keeps the context.
    virtual void OnNavigatorButtonClicked(const std::string &locId, const NavigationContext &context);
    void ScrollToLocation(const std::string &locId, const NavigationContext &context = {}) {
        OnNavigatorButtonClicked(locId, context);
    }
    // -1 where there is none.
    int GetPageIndex(std::string_view locId) const;
    // From when the row begins to go there.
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

    // Otherwise the outer sides of the first and the last tab have none.
    bool useEndDividers = false;
    Ref<SceneObject> leftEndDivider;
    Ref<SceneObject> rightEndDivider;
    Ref<PaginatedNavigationScroller> scroller;

    int currentLocationIndex = 0;
    // Until the next scroll ends.
    NavigationContext scrollContext;
};

// A page that needs no class of its own: designers wire what happens when it comes and goes.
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

// Pairs the children of a row of pages with the tabs of a bar, in their order. A location has the name of its page.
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
    // The first one, if none is named.
    std::string defaultLocation;

    std::vector<Location> locations;
};

}

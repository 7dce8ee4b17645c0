#pragma once

#include "Game/UI/Pages/PagedNavigationManager.h"
#include "Game/UI/Pages/ToggleGroupedNavigatorButton.h"

#include "Engine/UI/Screens/CanvasView.h"

// The pages that lie beside the map, and their tabs.
namespace Tarrowby {

// One page: a view of its own that fills the screen.
class NavigationPageCanvasView : public Norvex::CanvasView, public INavigationPage {
public:
    const std::string &LocationId() const { return locationId; }

    void SetNavigationLocation(const std::string &locId) override { locationId = locId; }
    void ScrollTowardView(int) override {}
    void ScrollIntoView(const NavigationContext &) override {}
    void ScrolledIntoView(const NavigationContext &) override {}
    void ScrolledOutOfView() override {}

    static void Describe(TypeDescription<NavigationPageCanvasView> type);

private:
    std::string locationId;
};

// Its template does everything.
class IslandCanvasV2EventsPage final : public NavigationPageCanvasView {
public:
    static void Describe(TypeDescription<IslandCanvasV2EventsPage> type);
};

// A tab with a pip that tells of something new on its page. It is bound with the map's screen.
class IslandCanvasV2NavigatorButton : public ToggleGroupedNavigatorButton, public Norvex::IBindableComponent {
public:
    void Bind() override { RefreshNotificationPipState(); }
    virtual void RefreshNotificationPipState() = 0;

    static void Describe(TypeDescription<IslandCanvasV2NavigatorButton> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

    Ref<SceneObject> notificationPip;

private:
    Ref<Norvex::IComponentBinder> componentBinder;
};

class IslandCanvasNavigationLocation final : public INavigationLocation {
public:
    const std::string &LocationId() const override { return locationId; }
    INavigationPage &Page() const override { return *page; }
    IToggleGroupedNavigatorButton &Button() const override { return *button; }

    // Page and tab come behind those that were activated before.
    void SetLocationActive(bool active) const;
    void ShowHidePage(bool show) const { show ? page->ShowView() : page->HideView(); }
    void RefreshPage() const { page->RefreshView(); }

    static void Describe(TypeDescription<IslandCanvasNavigationLocation> type);

private:
    // One of IslandCanvasLayoutConfig::HudLayoutPages.
    std::string locationId;
    Ref<NavigationPageCanvasView> page;
    Ref<ToggleGroupedNavigatorButton> button;
};

struct StoreNavigationContext final : ILocationNavigationContext {
    // The section of the store to bring into view.
    std::string FocusSectionId;
};

// Its pages can be kept from following a drag, so that the island does.
class IslandCanvasV2NavigationScroller final : public PaginatedNavigationScroller {
public:
    bool DragInputEnabled() const { return dragInputEnabled; }
    void SetDragInputEnabled(bool is) { dragInputEnabled = is; }
    void OnBeginDrag(PointerEvent &event) override;

    static void Describe(TypeDescription<IslandCanvasV2NavigationScroller> type);

private:
    bool dragInputEnabled = false;
};

// Of all the pages that the screen has, lays out those that are asked for.
class IslandCanvasViewV2PageScrollerManager final : public AbstractPagedNavigationManager {
public:
    // Ids without a location are left out. Where the start page is not among them, it starts on the first.
    void SetupLayout(const std::vector<std::string> &layout, std::string_view startPageId);
    // For developers: one of four layouts, from 1, in place of the configured one.
    void SwitchLayout(int32_t index);

    // Also those that are not laid out.
    void ShowHideLocations(bool show) const;
    void RefreshLocations() const;

    void OnNavigatorButtonClicked(const std::string &locId, const NavigationContext &context) override;
    // A player without hearts is offered those instead.
    void NavigateToStore(const std::string &focusSectionId);
    void DispatchScrollToStoreEvent();
    void DispatchScrollToHomeEvent();

    static void Describe(TypeDescription<IslandCanvasViewV2PageScrollerManager> type);

protected:
    std::string DefaultLocation() const override { return defaultLocation; }
    std::vector<const INavigationLocation *> ManagedLocations() const override { return currentLayout; }

private:
    std::vector<IslandCanvasNavigationLocation> allLocations;
    // Only shown with more than one page.
    Ref<SceneObject> navigationBar;

    std::string defaultLocation;
    std::vector<const INavigationLocation *> currentLayout;
    int32_t currentDebugLayout = 1;
};

}

#pragma once

#include "Game/Map/IMapPages.h"
#include "Game/UI/Pages/PagedNavigationManager.h"
#include "Game/UI/Pages/ToggleGroupedNavigatorButton.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/UI/Screens/CanvasView.h"
#include "Engine/Utilities/Validators.h"
#include "Hostside/Scene/Template.h"

// The pages that lie beside the map, and their tabs.
namespace Tarrowby {

struct WaitForInput;

// One page: a view of its own that fills the screen.
class NavigationPageCanvasView : public Norvex::CanvasView, public INavigationPage {
public:
    ~NavigationPageCanvasView() override;

    const std::string &LocationId() const { return locationId; }

    void SetNavigationLocation(const std::string &locId) override { locationId = locId; }
    void ScrollTowardView(int) override {}
    void ScrollIntoView(const NavigationContext &) override {}
    void ScrolledIntoView(const NavigationContext &) override {}
    void ScrolledOutOfView() override {}

    // For a page that is made only when it is needed. Make makes it at once. MakeFurther makes it in short steps, one
    // for each call, and returns false once the page is there.
    virtual void Make() {}
    virtual bool MakeFurther() { return false; }
    // Loads the page's template early, so that the page can be made faster later.
    virtual void Load() {}

    static void Describe(TypeDescription<NavigationPageCanvasView> type);

private:
    std::string locationId;
};

// Stands in for a page that is made only when the player first goes there, since he seldom does. It then holds the
// page.
class NavigationPagePlace final : public NavigationPageCanvasView {
public:
    void SetNavigationLocation(const std::string &locId) override;
    void ScrollTowardView(int index) override;
    void ScrollIntoView(const NavigationContext &context) override;
    void ScrolledIntoView(const NavigationContext &context) override { page->ScrolledIntoView(context); }
    void ScrolledOutOfView() override { page->ScrolledOutOfView(); }

    void ShowView() override;
    void HideView() override;
    void RefreshView() override;

    void Make() override;
    bool MakeFurther() override;
    void Load() override;

    static void Describe(TypeDescription<NavigationPagePlace> type);

protected:
    void OnCreated() override;

private:
    bool IsNeeded() const { return neededBy && neededBy->IsValid(); }
    Routine MakeOverFrames();
    void Copy(const Ref<Template> &model);
    void Open();

    WeakReference pageTemplate;
    // Decides for whom the page is made as soon as the map is shown: players for whom it does something even if they
    // never open it.
    Ref<Norvex::AssetValidator> neededBy;

    Norvex::AssetService::Loaded<Template> load;
    Ref<NavigationPageCanvasView> page;
    bool isShown = false;
    Routine making;
};

// Has no code, as its template does everything.
class IslandCanvasV2EventsPage final : public NavigationPageCanvasView {
public:
    static void Describe(TypeDescription<IslandCanvasV2EventsPage> type);
};

// A tab with a pip that tells of something new on its page.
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

    // Switches the page and its tab on or off. Switching on also puts both after all others.
    void SetLocationActive(bool active) const;
    void ShowHidePage(bool show) const { show ? page->ShowView() : page->HideView(); }
    void RefreshPage() const { page->RefreshView(); }
    // Makes the page, unless it is inactive because the layout leaves it out.
    void MakePage() const {
        if (page->Host()->IsActiveSelf())
            page->Make();
    }
    bool MakePageFurther() const { return page->Host()->IsActiveSelf() && page->MakeFurther(); }
    void LoadPage() const { page->Load(); }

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

// Scrolls the pages, unless the island takes the drags.
class IslandCanvasV2NavigationScroller final : public PaginatedNavigationScroller {
public:
    bool DragInputEnabled() const { return dragInputEnabled; }
    void SetDragInputEnabled(bool is) { dragInputEnabled = is; }
    void OnBeginDrag(PointerEvent &event) override;

    static void Describe(TypeDescription<IslandCanvasV2NavigationScroller> type);

private:
    bool dragInputEnabled = false;
};

// Lays out those of the screen's pages that the configuration asks for.
class IslandCanvasViewV2PageScrollerManager final : public AbstractPagedNavigationManager, public IMapPages {
public:
    // Lays out the pages with these ids, and leaves out ids without a location. Starts on the first page if the start
    // page is not among them.
    void SetupLayout(const std::vector<std::string> &layout, std::string_view startPageId);
    // For developers: one of four layouts, from 1, in place of the configured one.
    void SwitchLayout(int32_t index);

    // Makes the page at once, unless it exists already or the layout leaves it out. LoadPage only loads its template.
    void MakePage(std::string_view locId) const;
    void LoadPage(std::string_view locId) const;
    // Whether a tab was tapped and its page is still being made.
    bool IsOpeningPage() const { return !openingPage.IsOver(); }
    // Shows or hides all pages, also those that are not laid out.
    void ShowHideLocations(bool show) const;
    void RefreshLocations() const;

    void OnNavigatorButtonClicked(const std::string &locId, const NavigationContext &context) override;
    // Leads to the store. A player without hearts is offered some instead.
    void NavigateToStore(const std::string &focusSectionId);
    void DispatchScrollToStoreEvent();
    void DispatchScrollToHomeEvent();

    static void Describe(TypeDescription<IslandCanvasViewV2PageScrollerManager> type);

protected:
    void OnCreated() override;
    std::string DefaultLocation() const override { return defaultLocation; }
    std::vector<const INavigationLocation *> ManagedLocations() const override { return currentLayout; }

private:
    void OnWaitForInput(WaitForInput &event);
    Routine MakePages();
    Routine OpenPage(std::string locId);
    bool IsAnythingElseTouched() const;

    std::vector<IslandCanvasNavigationLocation> allLocations;
    // Only shown with more than one page.
    Ref<SceneObject> navigationBar;

    std::string defaultLocation;
    std::vector<const INavigationLocation *> currentLayout;
    int32_t currentDebugLayout = 1;
    Routine makingPages;
    Routine openingPage;
};

}

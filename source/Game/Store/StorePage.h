#pragma once

#include "Game/Map/Screen/IslandCanvasPaging.h"
#include "Game/Store/IStoreViewController.h"

namespace Tarrowby {

class StoreContext;

// The main store, as a page beside the map.
class IslandCanvasV2StorePage final : public NavigationPageCanvasView {
public:
    const std::shared_ptr<Tarrowby::StoreContext> &StoreContext();

    // Called when the page comes into view. A StoreNavigationContext names the section to show.
    void ScrollIntoView(const NavigationContext &context) override;
    void ScrolledOutOfView() override;

    static void Describe(TypeDescription<IslandCanvasV2StorePage> type);

private:
    Ref<IStoreViewController> storeViewController;

    std::shared_ptr<Tarrowby::StoreContext> _storeContext;
};

}

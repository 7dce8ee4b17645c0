/*
 * Connects the store page to its view controller: coming into view initializes the controller with
 * the page's context, and leaving cleans it up. The context is made on first use and kept between
 * visits.
 */
#include "Game/Store/StorePage.h"

#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Store/StoreContext.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

const std::shared_ptr<StoreContext> &IslandCanvasV2StorePage::StoreContext() {
    if (!_storeContext) {
        _storeContext = std::make_shared<Tarrowby::StoreContext>();
        _storeContext->SetStore(std::string(Store::Type::MAIN));
    }
    return _storeContext;
}

void IslandCanvasV2StorePage::ScrollIntoView(const NavigationContext &context) {
    const auto wish = dynamic_cast<const StoreNavigationContext *>(context.get());
    // Must precede Initialize, which gets this context. Any other kind of navigation, or none,
    // clears the section of the last visit.
    StoreContext()->SetTargetSectionToShow(wish ? wish->FocusSectionId : "");
    if (storeViewController)
        storeViewController->Initialize(StoreContext());
}

void IslandCanvasV2StorePage::ScrolledOutOfView() {
    if (storeViewController)
        storeViewController->Cleanup();
}

void IslandCanvasV2StorePage::Describe(TypeDescription<IslandCanvasV2StorePage> type) {
    type.Base<NavigationPageCanvasView>().Fields<&IslandCanvasV2StorePage::storeViewController>();
}
DESCRIBED_TYPE(IslandCanvasV2StorePage, "Tarrowby.IslandCanvasV2StorePage")

}

/*
 * Shows a single offer as a product inside a component of the screen. Initialize sets the place
 * and the button's callback and starts listening for price changes; Refresh then asks the offers
 * manager for an offer, and Show creates and binds its product. The container is hidden whenever
 * it has no product. Cleanup, which also runs after a purchase, drops the product along with
 * everything Initialize has set, so Initialize has to be called again before the container follows
 * prices anew.
 */
#include "Game/Store/Offers/OfferContainerComponent.h"

#include "Game/Configuration/Economy/OffersConfig.h"
#include "Game/Events/CatalogueEvents.h"
#include "Game/Store/IStoreLayoutProvider.h"
#include "Game/Store/Products/OfferBundles.h"
#include "Game/Store/StoreContext.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;

static TypedLogger &ContainerLog() { return Services::GetLogger<OfferContainerComponent>(); }

void OfferContainerComponent::Initialize(std::string_view newOverrideLocation, Action newPurchaseButtonCallback) {
    overrideLocation = newOverrideLocation;
    purchaseButtonCallback = std::move(newPurchaseButtonCallback);
    // Initialize may be called repeatedly. Without this, each call would add another handler for
    // the same event.
    handlers.Remove();
    handlers.Add<HardStoreItemPricesUpdatedEvent>(this, &OfferContainerComponent::OnPricesUpdated);
    Refresh();
}

void OfferContainerComponent::Refresh() {
    DestroyProduct();
    const ServiceRef<IOffersManager> offers;
    // Shows a copy of the layout, because the offers write into their requirements when they
    // choose a layout. If there is no offer, the container stays hidden.
    if (const OfferRequirements *requirements = offers ? offers->TryGetOfferReqsForLocation(Location()) : nullptr)
        Show(std::make_shared<OffersProductLayout>(requirements->offersProductLayout));
}

// Shows the same offer again with the new prices. Asking for another one could find none, since each offer is followed
// by a pause.
void OfferContainerComponent::OnPricesUpdated() {
    // Holds on to the layout, since DestroyProduct clears the member.
    const auto layout = shownLayout;
    if (!layout)
        return Refresh();
    DestroyProduct();
    Show(layout);
}

// Expects that the previous product is already destroyed, as both callers see to. If the
// definition or the template is missing, it returns before anything is created and the container
// stays hidden.
void OfferContainerComponent::Show(const std::shared_ptr<const OffersProductLayout> &layout) {
    const ServiceRef<IStoreLayoutProvider> layouts;
    Ref<StoreProductFactoryDefinition> definition;
    const auto reportMissing = [&](std::string_view mapping) {
        ContainerLog().Error("OfferContainerComponent Initialize missing type: {0} in {1} mapping!",
                             layout->productType, mapping);
    };
    if (!layouts || !layouts->TryGetStoreProductFactoryDefinition(layout->productType, definition))
        return reportMissing("definition");
    Ref<SceneObject> objectTemplate;
    if (!layouts->TryGetStoreProductFactoryTemplate(layout->productType, objectTemplate) || !objectTemplate)
        return reportMissing("template");

    SceneObject *object = Instantiate(objectTemplate, mainRectTransform.Get());
    auto *product = object->GetComponent<ProductBundleLargeOffer>();
    if (!product) {
        ContainerLog().Error("OfferContainerComponent Initialize instantiatedStoreProduct does not contain a "
                             "ProductBundleLargeOffer component!");
        // The object isn't stored in a member yet, so DestroyProduct couldn't find it and it has
        // to be destroyed here.
        return Destroy(object);
    }
    // Set before the product is bound, so that Cleanup finds and destroys it if binding fails.
    instantiatedStoreProduct = product;
    shownLayout = layout;
    isShowing = true;
    Host()->SetActive(true);

    const auto visit = std::make_shared<StoreContext>();
    visit->SetEntryPoint(Location());
    ProductContentContext context;
    context.StoreContext = visit;
    context.ProductLayout = layout;
    context.ProductDefinition = definition;
    product->Setup(context);
    // After a purchase the product ends the whole container, not just itself.
    product->CleanupAfterPurchase = Delegate(this, &OfferContainerComponent::Cleanup);
    if (purchaseButtonCallback && product->ScalingBuyButton())
        product->ScalingBuyButton()->BuyButton().Clicked.Add(purchaseButtonCallback);
    // On failure, Cleanup also stops listening for prices, so a later price change doesn't try the
    // same layout again.
    if (product->ValidateAndBind())
        return;
    ContainerLog().Warn("OfferContainerComponent Initialize instantiatedStoreProduct is not valid! Check config data");
    Cleanup();
}

// Forgets the settings first, so they are gone even if destroying the product throws. The error is
// logged and doesn't reach the caller.
void OfferContainerComponent::Cleanup() {
    overrideLocation.clear();
    purchaseButtonCallback = {};
    handlers.Remove();
    try {
        DestroyProduct();
    } catch (const std::exception &) {
        ContainerLog().Error(std::current_exception(), "OfferContainerComponent Cleanup");
    }
}

// Can be called without a product; then it only resets the state and hides the container.
void OfferContainerComponent::DestroyProduct() {
    isShowing = false;
    shownLayout = nullptr;
    Host()->SetActive(false);
    // Empties the member before the product is taken apart, so a nested call would find nothing
    // left to destroy.
    const Ref<ProductBundleLargeOffer> product = std::exchange(instantiatedStoreProduct, {});
    if (!product)
        return;
    // Detached before Unbind, so that the product can no longer call Cleanup while it is being
    // taken down.
    product->CleanupAfterPurchase = {};
    product->Unbind();
    Destroy(product->Host());
}

void OfferContainerComponent::Describe(TypeDescription<OfferContainerComponent> type) {
    using Self = OfferContainerComponent;
    type.Base<Component>().Interface<IOfferContainerComponent>().Fields<&Self::mainRectTransform, &Self::location>();
}
DESCRIBED_TYPE(OfferContainerComponent, "Tarrowby.OfferContainerComponent")

}

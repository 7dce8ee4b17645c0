/*
 * Declares a component that shows one offer product at a time for a location, which a caller can
 * replace by its own.
 */
#pragma once

#include "Game/Store/IOfferViews.h"

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Scene/SceneObject.h"

#include <memory>

namespace Tarrowby {

class OffersProductLayout;
class ProductBundleLargeOffer;
struct OfferRequirements;

// Shows the most urgent offer of its location. Hidden if there is none, or once the offer is sold out.
class OfferContainerComponent final : public Component, public IOfferContainerComponent {
public:
    void Initialize(std::string_view newOverrideLocation, Action newPurchaseButtonCallback) override;
    // Looks for the offer again.
    void Refresh();
    void Cleanup() override;

    bool IsShowing() const override { return isShowing; }
    // A plain pointer taken from the Ref at each call. Ask again after a refresh instead of
    // keeping it, since the product may have been replaced.
    ProductBundleLargeOffer *InstantiatedStoreProduct() const { return instantiatedStoreProduct.Get(); }

    static void Describe(TypeDescription<OfferContainerComponent> type);

private:
    void OnPricesUpdated();
    void Show(const std::shared_ptr<const OffersProductLayout> &layout);
    void DestroyProduct();
    // An empty override counts as none, so passing an empty location to override the component's
    // own has no effect here.
    std::string Location() const { return overrideLocation.empty() ? location : overrideLocation; }

    Ref<Transform> mainRectTransform;
    std::string location;

    std::string overrideLocation;
    Action purchaseButtonCallback;
    Ref<ProductBundleLargeOffer> instantiatedStoreProduct;
    std::shared_ptr<const OffersProductLayout> shownLayout;
    bool isShowing = false;
    Norvex::BusHandlers handlers;
};

}

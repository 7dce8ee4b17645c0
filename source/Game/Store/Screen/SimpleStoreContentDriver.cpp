/*
 * Builds the tiles of a store inside one container and removes them again. Setup asks the layout
 * provider for the layouts, and the tiles are made when its future delivers them. Each tile is
 * copied from the template for its product type, given a context, then bound. The list of tiles
 * made is what Cleanup works from, so it should run before a second Setup.
 */
#include "Game/Store/Screen/SimpleStoreContentDriver.h"

#include "Game/Store/Products/StoreProduct.h"

#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using Norvex::ServiceRef;

void SimpleStoreContentDriver::Setup(const StoreLayoutAttributes &attributes) {
    // The provider may give no future, and then no tiles are made.
    if (const auto future = ServiceRef<IStoreLayoutProvider>()->ConstructStoreFromDefinition(attributes))
        future->WithValue(Delegate(this, &SimpleStoreContentDriver::OnConstructStoreDefinitionFuture));
}

void SimpleStoreContentDriver::OnConstructStoreDefinitionFuture(const IStoreLayoutProvider::Layouts &layouts) {
    // Only forgets the earlier tiles, without destroying them.
    products.clear();
    try {
        for (const StoreProductLayoutPtr &layout : layouts)
            AddProduct(layout);
    } catch (...) {
        // An exception ends the loop: if the third layout throws, the first two tiles stay and the
        // rest are not made. The rebuild below still runs.
        Norvex::CaughtExceptionLogger::Error<SimpleStoreContentDriver>();
    }
    Layout::MarkForRebuild(storeProductContainer.Get());
}

void SimpleStoreContentDriver::AddProduct(const StoreProductLayoutPtr &layout) {
    const ServiceRef<IStoreLayoutProvider> layouts;
    Ref<SceneObject> model;
    // A product type without a template is skipped, and the other layouts still get their tiles.
    if (!layouts->TryGetStoreProductFactoryTemplate(layout->productType, model))
        return;
    SceneObject *made = Instantiate(model.Get(), storeProductContainer.Get());
    // Recorded before the steps that may throw, so Cleanup also finds a tile whose setup failed.
    products.push_back(made);
    ProductContentContext context;
    layouts->TryGetStoreProductFactoryDefinition(layout->productType, context.ProductDefinition);
    context.ProductLayout = layout;
    // The result is ignored, so the tile may be set up with a null item.
    TryGetPurchasableItem(*layout, context.Item);
    StoreProduct &product = Require(made->GetComponent<StoreProduct>(), "store product");
    product.Setup(context);
    product.Bind();
}

bool SimpleStoreContentDriver::TryGetPurchasableItem(const StoreProductLayout &layout,
                                                     std::shared_ptr<Norvex::IPurchasableItem> &item) {
    item = ProductContentContext::FindItem(layout.storeProductId);
    return item != nullptr;
}

void SimpleStoreContentDriver::Cleanup() {
    // The member is emptied before the first tile is destroyed, so the loop runs over a list of
    // its own.
    for (const Ref<SceneObject> &product : std::exchange(products, {}))
        Destroy(product);
}

void SimpleStoreContentDriver::Describe(TypeDescription<SimpleStoreContentDriver> type) {
    type.Base<Component>().Fields<&SimpleStoreContentDriver::storeProductContainer>();
}
DESCRIBED_TYPE(SimpleStoreContentDriver, "Tarrowby.SimpleStoreContentDriver")

}

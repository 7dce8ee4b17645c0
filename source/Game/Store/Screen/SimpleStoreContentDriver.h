#pragma once

#include "Game/Store/IStoreLayoutProvider.h"

#include "Hostside/Canvas/RectTransform.h"

namespace Norvex {
class IPurchasableItem;
}

namespace Tarrowby {

// Fills a container with the tiles of a store, one for each product. For short stores: a long one has its own list.
class SimpleStoreContentDriver final : public Component {
public:
    void Setup(const StoreLayoutAttributes &attributes);
    // Removes the tiles of the last setup.
    void Cleanup();
    // Finds an item for money, or else for coins.
    static bool TryGetPurchasableItem(const StoreProductLayout &layout,
                                      std::shared_ptr<Norvex::IPurchasableItem> &item);

    static void Describe(TypeDescription<SimpleStoreContentDriver> type);

private:
    void OnConstructStoreDefinitionFuture(const IStoreLayoutProvider::Layouts &layouts);
    void AddProduct(const StoreProductLayoutPtr &layout);

    Ref<RectTransform> storeProductContainer;

    std::vector<Ref<SceneObject>> products;
};

}

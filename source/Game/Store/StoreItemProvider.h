/*
 * Declares the one lookup that serves two interfaces: the game's, with hard and soft items, and
 * the engine's, with StoreItem. The TryGetItem overloads differ by the type of the output
 * argument, and this also decides whether the text is taken as an id or as a SKU.
 */
#pragma once

#include "Game/Store/IPurchaseService.h"

namespace Tarrowby {

// The catalogue of the items in StoreConfig.
class StoreItemProvider final : public IStoreItemProvider {
public:
    using IStoreItemProvider::GetProductDetails;

    // Without `clone`, the item is shared with the catalogue and must not be changed.
    bool TryGetItem(std::string_view id, std::shared_ptr<HardStoreItem> &item, bool clone = false) const override;
    bool TryGetItem(std::string_view id, std::shared_ptr<SoftStoreItem> &item, bool clone = false) const override;
    bool TryGetItems(std::vector<std::shared_ptr<HardStoreItem>> &items) const override;
    // Null if no generic product has this price.
    std::shared_ptr<HardStoreItem> TryGetGenericHardPurchasableItemForPrice(float price) const override;

    // If a purchase of this sku is pending, the item is returned as it was when it was bought.
    bool TryGetItem(std::string_view sku, std::shared_ptr<Norvex::StoreItem> &item) const override;
    bool TryGetItems(std::vector<std::shared_ptr<Norvex::StoreItem>> &items) const override;
    Kelvane::StorekitSdk::StorekitProductList GetProducts() const override;
    std::string GetLocalizedPriceStringForSKU(std::string_view sku) const override;
    // 0 if the SKU is unknown, so 0 doesn't prove that the item is free.
    float GetUSDPriceForSKU(std::string_view sku) const override;

    std::shared_ptr<Norvex::StorekitProductDetails> GetProductDetails(std::string_view productId) const override;
    std::shared_ptr<Norvex::StorekitProductDetails> GetProductDetails(const Norvex::StoreItem &item) const override;
    std::string GetProductBundleId(std::string_view productId) const override;

    static void Describe(TypeDescription<StoreItemProvider> type);
};

}

/*
 * Answers lookups of a hard store item by SKU from a map of prices that the test fills with Sell.
 * The other queries report nothing found, an empty value or 0, even for a SKU that Sell has added.
 */
#pragma once

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Store/IPurchaseService.h"

#include <map>

namespace Tarrowby {

// A catalogue with what a test sells for money.
struct FakeStoreItems final : IStoreItemProvider {
    // Selling the same SKU again replaces its price.
    void Sell(const std::string &sku, float price) { prices[sku] = price; }

    bool TryGetItem(std::string_view id, std::shared_ptr<HardStoreItem> &item, bool) const override {
        const auto found = prices.find(id);
        if (found == prices.end())
            return false;
        // Each call makes a new item, so a change to one doesn't reach the next. The SKU serves as
        // the product id too. For an unknown SKU, `item` is left as it was.
        item = std::make_shared<HardStoreItem>();
        item->ProductId = item->storekitSku = found->first;
        item->price = found->second;
        return true;
    }
    bool TryGetItem(std::string_view, std::shared_ptr<SoftStoreItem> &, bool) const override { return false; }
    bool TryGetItems(std::vector<std::shared_ptr<HardStoreItem>> &) const override { return false; }
    std::shared_ptr<HardStoreItem> TryGetGenericHardPurchasableItemForPrice(float) const override { return {}; }
    bool TryGetItem(std::string_view, std::shared_ptr<Norvex::StoreItem> &) const override { return false; }
    bool TryGetItems(std::vector<std::shared_ptr<Norvex::StoreItem>> &) const override { return false; }
    Kelvane::StorekitSdk::StorekitProductList GetProducts() const override { return {}; }
    std::string GetLocalizedPriceStringForSKU(std::string_view) const override { return {}; }
    float GetUSDPriceForSKU(std::string_view) const override { return 0; }
    std::shared_ptr<Norvex::StorekitProductDetails> GetProductDetails(const Norvex::StoreItem &) const override {
        return {};
    }
    std::shared_ptr<Norvex::StorekitProductDetails> GetProductDetails(std::string_view) const override { return {}; }
    std::string GetProductBundleId(std::string_view) const override { return {}; }

    // std::less<> lets find take a string_view without making a string.
    std::map<std::string, float, std::less<>> prices;
};

}

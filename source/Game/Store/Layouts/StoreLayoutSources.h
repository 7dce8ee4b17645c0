#pragma once

#include "Game/Store/IStoreLayoutProvider.h"

#include <map>

// Where the layouts of the store come from.
namespace Tarrowby {

class StoreLayoutConfig;
class DynamicStorefrontConfig;

// A store, as designers write it down: sections and products by their ids.
struct StoreDefinition {
    std::string storeName;
    // Whether a campaign's sale and the offers are shown above everything else.
    bool showsOffers = false;
    StoreContent content;

    void FromObject(const Value &value);
};

// Stores, with the layouts that they are made of.
struct StoreLayouts {
    Norvex::ConfigMap<StoreDefinition> definitions;
    std::map<std::string, std::shared_ptr<const StoreSectionLayout>, std::less<>> sections;
    std::map<std::string, StoreProductLayoutPtr, std::less<>> products;

    // Calls the action for each enabled entry in the order of priorities. Entries with the same priority keep their
    // order.
    static void ForEach(const StoreContent &content, Delegate<void(const std::string &id)> action);
};

class IStoreLayoutSource {
public:
    using Callback = Delegate<void(const StoreLayouts &layouts, const StoreDefinition *store)>;

    virtual ~IStoreLayoutSource() = default;
    virtual bool HasStore(std::string_view id) const = 0;
    virtual std::string DefaultStore() const = 0;
    // Calls back once, immediately or later. The store is null if there is none with this id.
    virtual void FindStore(const std::string &id, Callback callback) = 0;
};

// Reads the root "storeLayout": the layouts that come with the game, and the changes by the live configuration. The
// names of its entries have no meaning:
//
//     "main": {"layoutType": "storeDefinition", "storeName": "main_store", "content": {"coins": {"priority": 10}}},
//     "coins": {"layoutType": "storeSectionLayout", "id": "coins", "type": "SECTION_DEFAULT", "content": {...}},
//     "pack": {"layoutType": "storeProductLayout", "id": "coins_1", "itemID": "...", "type": "StoreCoinPack"}
class StoreLayoutAssetBundleAndConfigHelper final : public IStoreLayoutSource, public Target {
public:
    // The config may be null.
    explicit StoreLayoutAssetBundleAndConfigHelper(StoreLayoutConfig *config);
    ~StoreLayoutAssetBundleAndConfigHelper() override { EndLife(); }

    bool HasStore(std::string_view id) const override { return layouts.definitions.contains(id); }
    // The first of the configured stores.
    std::string DefaultStore() const override;
    void FindStore(const std::string &id, Callback callback) override;

private:
    void OnConfigUpdated();
    void Apply(const Value &layout);

    StoreLayoutConfig *const config;
    StoreLayouts layouts;
};

// A store that shows a list of products in its order: that of a campaign or, if there is none, the one under
// "dynamicStorefront" in the configuration.
class DynamicStorefrontAndCRMHelper final : public IStoreLayoutSource, public Target {
public:
    static constexpr std::string_view FALLBACK = "fallbackStoreDefinition";

    // The config may be null.
    explicit DynamicStorefrontAndCRMHelper(DynamicStorefrontConfig *config);
    ~DynamicStorefrontAndCRMHelper() override { EndLife(); }

    bool HasStore(std::string_view id) const override { return id == FALLBACK && !fallback.products.empty(); }
    std::string DefaultStore() const override { return std::string(FALLBACK); }
    // Ignores the id: there is only one store.
    void FindStore(const std::string &id, Callback callback) override;

private:
    static StoreLayouts Read(const Value &products);
    void OnConfigUpdated();

    DynamicStorefrontConfig *const config;
    StoreLayouts fallback;
};

}

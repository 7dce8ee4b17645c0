#pragma once

#include "Game/Configuration/Economy/StoreItems.h"

namespace Tarrowby {

// The catalogue. Its items come from assets and from campaigns; the configuration can change them, but add none:
//
//     {"any name": {"itemID": "heartRefill", "cost": 90}, "another": {"sku": "coins_small", "price": 1.99}}
//
// An entry replaces all earlier changes to its item. Items that a new configuration doesn't name keep theirs.
class StoreConfig final : public Norvex::AbstractConfigRoot {
public:
    template <typename Item>
    using Items = Norvex::ConfigMap<std::shared_ptr<Item>>;

    // What is sold, by product id. When the configuration changes an item, a new object replaces it.
    Items<HardStoreItem> hardStoreItemsDictionary;
    Items<SoftStoreItem> softStoreItemsDictionary;
    // To be registered with the device's store.
    std::vector<std::string> Skus;
    std::vector<std::string> SubscriptionSkus;
    // Whether a player who cannot pay is told so.
    bool iapDisabledPopupEnabled = false;

    bool TryGetItem(std::string_view id, std::shared_ptr<HardStoreItem> &item) const;
    bool TryGetItem(std::string_view id, std::shared_ptr<SoftStoreItem> &item) const;

    void SetSkus(std::vector<std::string> skus, std::vector<std::string> subscriptionSkus);
    // Adds the items, and then applies the latest configuration, which has to wait for them.
    void PopulateStoreItems(const std::vector<Ref<Norvex::ScriptablePurchasableItem>> &storeItems);
    // An item whose id exists already is not replaced.
    void AddNewHardStoreItems(const std::vector<HardStoreItem> &items);
    void AddNewSoftStoreItems(const std::vector<SoftStoreItem> &items);
    // Takes over the prices of the device's store. Until that has answered, prices stay in dollars.
    void UpdatePricesFromStoreService();

    void ParseHardItem(const Value &entry);
    void ParseSoftItem(const Value &entry);
    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<StoreConfig> type);

private:
    // False where the id is taken.
    bool Define(const HardStoreItem &item);
    bool Define(const SoftStoreItem &item);

    Norvex::ConfigMap<HardStoreItem> hardStoreItemsDefinitions;
    Norvex::ConfigMap<SoftStoreItem> softStoreItemsDefinitions;
    bool populatedStoreItems = false;
    Value storeConfigObject;
};

}

#pragma once

#include "Game/Store/IHardPurchasableItem.h"

#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Asset.h"

// What can be bought, for money or for coins. Assets and the configuration write an item with the same keys.
namespace Tarrowby {

enum class StorekitProductType : int32_t { Consumable, NonConsumable, Subscription, Unknown };

class IPurchasableItem : public Norvex::IFromObject {
public:
    // In the game's catalogue.
    std::string ProductId;
    // For analytics.
    std::string BundleID;
    float Discount = 0;
    Norvex::RewardModels Rewards;

protected:
    // With rewards whose data is its own.
    template <typename Item>
    static std::shared_ptr<Item> CloneAs(const Item &item) {
        const auto clone = std::make_shared<Item>(item);
        for (Norvex::RewardModel &reward : clone->Rewards)
            reward = *reward.Clone();
        return clone;
    }
};

// For money.
class HardStoreItem final : public IPurchasableItem, public IHardPurchasableItem {
public:
    // The product in the device's store.
    std::string storekitSku;
    StorekitProductType productType = StorekitProductType::Consumable;
    float price = 0;
    float RewardValue = 0;
    // The price as the player reads it.
    std::string StorekitPrice;

    std::string StorekitSku() const override { return storekitSku; }
    float Price() const override { return price; }
    std::shared_ptr<HardStoreItem> Clone() const { return CloneAs(*this); }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<HardStoreItem> type);
};

// For coins.
class SoftStoreItem final : public IPurchasableItem {
public:
    std::string Currency;
    int32_t Cost = 0;

    std::shared_ptr<SoftStoreItem> Clone() const { return CloneAs(*this); }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<SoftStoreItem> type);
};

// The file of one item: a "ScriptableHardStoreItem" or a "ScriptableSoftStoreItem", with the item as its "data".
class ScriptablePurchasableItem : public DataAsset {
public:
    virtual const IPurchasableItem &Data() const = 0;

    static void Describe(TypeDescription<ScriptablePurchasableItem> type);
};

template <std::derived_from<IPurchasableItem> Item>
class ScriptableStoreItem final : public ScriptablePurchasableItem {
public:
    Item TypedData;

    const IPurchasableItem &Data() const override { return TypedData; }

    static void Describe(TypeDescription<ScriptableStoreItem> type);
};

}

#pragma once

#include "Game/Store/IHardPurchasableItem.h"

#include "Engine/Store/StoreItem.h"
#include "Foundation/ProcessState.h"

#include <optional>

// What can be bought, for money or for coins. Assets and the configuration write an item with the same keys.
namespace Tarrowby {

using Norvex::IPurchasableItem;
using Norvex::StorekitProductType;

// An item of the store's shelves. Whoever changes one takes a clone.
class IStorePurchasable : public IPurchasableItem {
public:
    // What part of the price the player saves, and how much more he gets than usual.
    float Discount = 0;
    float RewardValue = 0;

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
class HardStoreItem final : public IStorePurchasable, public IHardPurchasableItem {
public:
    // While a store is open, the Unix time at which it was: whatever depends on the time is shown and sold as of then.
    static constinit ProcessWide<std::optional<int64_t>> timeWhichAllElementsAreBound;

    // The product in the device's store.
    std::string storekitSku;
    StorekitProductType productType = StorekitProductType::Consumable;
    float price = 0;
    // The price as the player reads it.
    std::string StorekitPrice;

    std::string StorekitSku() const override { return storekitSku; }
    // Whether news of the device's store may be about this item. A store that doesn't say which product it means may
    // mean any.
    bool IsSoldAs(std::string_view sku) const { return sku.empty() || sku == storekitSku; }
    float Price() const override { return price; }
    std::string GetCurrencySymbol() const;
    // What the store front is to sell: the rewards are sealed as they are now.
    std::shared_ptr<Norvex::StoreItem> GenerateStoreItem() const;
    std::shared_ptr<HardStoreItem> Clone() const { return CloneAs(*this); }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<HardStoreItem> type);
};

// For a currency of the game.
class SoftStoreItem final : public IStorePurchasable {
public:
    std::string Currency;
    int32_t Cost = 0;

    std::shared_ptr<SoftStoreItem> Clone() const { return CloneAs(*this); }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<SoftStoreItem> type);
};

// The file of one item, with the item as its "data".
using ScriptableHardStoreItem = Norvex::TypedPurchasableItem<HardStoreItem>;
using ScriptableSoftStoreItem = Norvex::TypedPurchasableItem<SoftStoreItem>;

}

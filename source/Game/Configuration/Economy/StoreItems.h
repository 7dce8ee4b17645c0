#pragma once

#include "Game/Store/IHardPurchasableItem.h"

#include "Engine/Store/StoreItem.h"
#include "Foundation/ProcessState.h"

#include <optional>

// What can be bought, for money or for coins. Assets and the configuration describe an item with the same keys.
namespace Tarrowby {

using Norvex::IPurchasableItem;
using Norvex::StorekitProductType;

// An item of the store's catalogue. Change only clones of it.
class IStorePurchasable : public IPurchasableItem {
public:
    // The part of the price that the player saves, from 0 to 1, and how many times the usual rewards he gets.
    float Discount = 0;
    float RewardValue = 0;

protected:
    // The clone's rewards have data of their own.
    template <typename Item>
    static std::shared_ptr<Item> CloneAs(const Item &item) {
        const auto clone = std::make_shared<Item>(item);
        for (Norvex::RewardModel &reward : clone->Rewards)
            reward = *reward.Clone();
        return clone;
    }
};

// An item that is sold for money.
class HardStoreItem final : public IStorePurchasable, public IHardPurchasableItem {
public:
    // The Unix time at which the open store was opened; empty while none is open. Whatever depends on the time is shown
    // and sold as of then.
    static constinit ProcessWide<std::optional<int64_t>> timeWhichAllElementsAreBound;

    // The product in the device's store.
    std::string storekitSku;
    StorekitProductType productType = StorekitProductType::Consumable;
    float price = 0;
    // The price as the player reads it.
    std::string StorekitPrice;

    std::string StorekitSku() const override { return storekitSku; }
    // Whether an event of the device's store may be about this item. An empty sku may mean any product.
    bool IsSoldAs(std::string_view sku) const { return sku.empty() || sku == storekitSku; }
    float Price() const override { return price; }
    std::string GetCurrencySymbol() const;
    // The item for the store front, with its rewards as they are now.
    std::shared_ptr<Norvex::StoreItem> GenerateStoreItem() const;
    std::shared_ptr<HardStoreItem> Clone() const { return CloneAs(*this); }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<HardStoreItem> type);
};

// An item that is sold for a currency of the game.
class SoftStoreItem final : public IStorePurchasable {
public:
    std::string Currency;
    int32_t Cost = 0;

    std::shared_ptr<SoftStoreItem> Clone() const { return CloneAs(*this); }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<SoftStoreItem> type);
};

// Assets that hold one item each, under "data".
using ScriptableHardStoreItem = Norvex::TypedPurchasableItem<HardStoreItem>;
using ScriptableSoftStoreItem = Norvex::TypedPurchasableItem<SoftStoreItem>;

}

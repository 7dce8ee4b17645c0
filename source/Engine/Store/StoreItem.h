#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Asset.h"
#include "StorekitSdk/IStorekit.h"

#include <optional>

// Items that can be bought, and how a paid purchase becomes rewards.
namespace Norvex {

using Kelvane::StorekitSdk::StorekitGrantedItems;
using Kelvane::StorekitSdk::StorekitProductDetails;
using Kelvane::StorekitSdk::StorekitProductType;

class IPurchasableItem : public IFromObject {
public:
    // The item's id in the game's catalogue.
    std::string ProductId;
    // For analytics.
    std::string BundleID;
    RewardModels Rewards;
};

// A copy of a reward as the player saw it, which shares no data with the catalogue.
struct SealedRewardModel final : RewardModel {
    SealedRewardModel() = default;
    SealedRewardModel(std::string key, int32_t quantity, const Dictionary &data = nullptr)
        : RewardModel(std::move(key), quantity, Value(data).Clone().AsDictionary()) {}
    explicit SealedRewardModel(const RewardModel &reward)
        : SealedRewardModel(reward.Key, reward.Quantity, reward.Data) {}

    std::shared_ptr<RewardModel> Clone() const override { return CloneAs(*this); }
};

// An item for money as it was when the player bought it, so that he gets what he was shown. It is also stored in this
// form until it has been granted:
//
//     {"productId", "sku", "productType", "bundleID", "rewards", "gameDetails"}
class StoreItem final : public IPurchasableItem {
public:
    StoreItem() = default;
    StoreItem(std::string sku, StorekitProductType productType, const RewardModels &rewards = {})
        : Sku(std::move(sku)), ProductType(productType) {
        SetRewards(rewards);
    }

    // Stores copies that share no data with `rewards`.
    void SetRewards(const RewardModels &rewards);
    // The copy shares the GameDetails.
    std::shared_ptr<StoreItem> Clone() const;

    void FromObject(const Value &value) override;
    Dictionary ToObject() const;

    // The product's id in the device's store.
    std::string Sku;
    StorekitProductType ProductType = StorekitProductType::Consumable;
    // What the game notes about the purchase, such as its title. May be null.
    Dictionary GameDetails = nullptr;
    // The id of the campaign's purchase that this item belongs to; empty if no campaign sells the item. Null for
    // records of older versions, which have no GameDetails.
    std::optional<std::string> CampaignPurchase() const;
    // Notes which campaign's purchase the item belongs to, and the title that the game shows for it.
    void SetCampaignPurchase(const std::string &id, const std::string &title) {
        GameDetails = {{CAMPAIGN_PURCHASE, id}, {"title", title}};
    }

private:
    static constexpr std::string_view CAMPAIGN_PURCHASE = "campaignPurchase";
};

// The part of the game's catalogue that the store service uses.
class IStoreItemProvider : public Kelvane::StorekitSdk::IProductDetailsProvider {
public:
    // Finds an item by its SKU in the device's store.
    virtual bool TryGetItem(std::string_view sku, std::shared_ptr<StoreItem> &item) const = 0;
    virtual bool TryGetItems(std::vector<std::shared_ptr<StoreItem>> &items) const = 0;
    // The products to register with the device's store.
    virtual Kelvane::StorekitSdk::StorekitProductList GetProducts() const = 0;
    virtual std::string GetLocalizedPriceStringForSKU(std::string_view sku) const = 0;
    virtual float GetUSDPriceForSKU(std::string_view sku) const = 0;
    // Where the item is being bought, and what it contains, for analytics.
    virtual std::shared_ptr<StorekitProductDetails> GetProductDetails(const StoreItem &item) const = 0;
    using IProductDetailsProvider::GetProductDetails;
};

// Turns a paid store item into rewards.
class IPurchaseFulfiller {
public:
    virtual ~IPurchaseFulfiller() = default;
    // Returns what was granted. Null means a failure.
    virtual std::shared_ptr<StorekitGrantedItems> FulfillPurchase(const std::shared_ptr<StoreItem> &item) = 0;
};

// The designers' asset for one item that can be bought.
class ScriptablePurchasableItem : public DataAsset {
public:
    virtual const IPurchasableItem &Data() const = 0;
    // Throws a CastError if this asset is for items of another class.
    virtual void SetData(const IPurchasableItem &item) = 0;

    static void Describe(TypeDescription<ScriptablePurchasableItem> type);
};

template <std::derived_from<IPurchasableItem> Item>
class TypedPurchasableItem final : public ScriptablePurchasableItem {
public:
    Item TypedData;

    const IPurchasableItem &Data() const override { return TypedData; }
    void SetData(const IPurchasableItem &item) override {
        const auto *typed = dynamic_cast<const Item *>(&item);
        if (!typed)
            throw CastError("This asset holds items of another class");
        TypedData = *typed;
    }

    static void Describe(TypeDescription<TypedPurchasableItem> type) {
        type.template Base<ScriptablePurchasableItem>().template Field<&TypedPurchasableItem::TypedData>("data");
    }
};

}

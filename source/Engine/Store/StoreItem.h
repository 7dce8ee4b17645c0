#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Asset.h"
#include "StorekitSdk/IStorekit.h"

#include <optional>

// What can be bought, and how a paid purchase becomes rewards.
namespace Norvex {

using Kelvane::StorekitSdk::StorekitGrantedItems;
using Kelvane::StorekitSdk::StorekitProductDetails;
using Kelvane::StorekitSdk::StorekitProductType;

class IPurchasableItem : public IFromObject {
public:
    // In the game's catalogue.
    std::string ProductId;
    // For analytics.
    std::string BundleID;
    RewardModels Rewards;
};

// A reward as it was when the player was shown it: it shares nothing with the catalogue.
struct SealedRewardModel final : RewardModel {
    SealedRewardModel() = default;
    SealedRewardModel(std::string key, int32_t quantity, const Dictionary &data = nullptr)
        : RewardModel(std::move(key), quantity, Value(data).Clone().AsDictionary()) {}
    explicit SealedRewardModel(const RewardModel &reward)
        : SealedRewardModel(reward.Key, reward.Quantity, reward.Data) {}

    std::shared_ptr<RewardModel> Clone() const override { return CloneAs(*this); }
};

// Something for money as it was when the player bought it, so that he is given what he was shown. It is also kept in
// this form until it has been given:
//
//     {"productId", "sku", "productType", "bundleID", "rewards", "gameDetails"}
class StoreItem final : public IPurchasableItem {
public:
    StoreItem() = default;
    StoreItem(std::string sku, StorekitProductType productType, const RewardModels &rewards = {})
        : Sku(std::move(sku)), ProductType(productType) {
        SetRewards(rewards);
    }

    // Sealed copies.
    void SetRewards(const RewardModels &rewards);
    // The game's details are shared.
    std::shared_ptr<StoreItem> Clone() const;

    void FromObject(const Value &value) override;
    Dictionary ToObject() const;

    // The product in the device's store.
    std::string Sku;
    StorekitProductType ProductType = StorekitProductType::Consumable;
    // Free data of the game. May be none.
    Dictionary GameDetails = nullptr;
    // The campaign's purchase that it is for, which lies among the details: empty for what no campaign sells. None
    // where there are no details, as in records of older versions.
    std::optional<std::string> CampaignPurchase() const;
    // With the name under which the game shows it.
    void SetCampaignPurchase(const std::string &id, const std::string &title) {
        GameDetails = {{CAMPAIGN_PURCHASE, id}, {"title", title}};
    }

private:
    static constexpr std::string_view CAMPAIGN_PURCHASE = "campaignPurchase";
};

// The catalogue, as the store front reads it: see the game's own IStoreItemProvider.
class IStoreItemProvider : public Kelvane::StorekitSdk::IProductDetailsProvider {
public:
    // By its SKU in the device's store.
    virtual bool TryGetItem(std::string_view sku, std::shared_ptr<StoreItem> &item) const = 0;
    virtual bool TryGetItems(std::vector<std::shared_ptr<StoreItem>> &items) const = 0;
    // What is to be registered with the device's store.
    virtual Kelvane::StorekitSdk::StorekitProductList GetProducts() const = 0;
    virtual std::string GetLocalizedPriceStringForSKU(std::string_view sku) const = 0;
    virtual float GetUSDPriceForSKU(std::string_view sku) const = 0;
    // For analytics.
    virtual std::shared_ptr<StorekitProductDetails> GetProductDetails(const StoreItem &item) const = 0;
    using IProductDetailsProvider::GetProductDetails;
};

// Turns a paid store item into rewards.
class IPurchaseFulfiller {
public:
    virtual ~IPurchaseFulfiller() = default;
    // What was granted. None where nothing was, which counts as a failure.
    virtual std::shared_ptr<StorekitGrantedItems> FulfillPurchase(const std::shared_ptr<StoreItem> &item) = 0;
};

// The designers' file of one purchasable item.
class ScriptablePurchasableItem : public DataAsset {
public:
    virtual const IPurchasableItem &Data() const = 0;
    // An item of another class is a CastError.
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

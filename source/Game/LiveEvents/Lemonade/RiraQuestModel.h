#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/Rewards/RewardModelExposedData.h"

namespace Tarrowby {

class HardStoreItem;
class RiraPurchaseContext;
struct UnawaitedItemGranted;

// The offer of one drink: its store product, and its rewards in this sale.
struct RiraConfigBuyOneOffer final : Norvex::IFromObject {
    std::vector<RewardModelExposedData> rewards;
    std::string sku;

    bool IsValid() const { return !rewards.empty() && !sku.empty(); }
    void FromObject(const Value &value) override;
};

// The offer of all drinks at once, and the discount that is shown beside its price.
struct RiraConfigBuyAllOffer final : Norvex::IFromObject {
    bool enabled = false;
    std::string sku;
    bool showPercentageOffBadge = false;
    bool showValueMultiplierBadge = false;
    bool showDiscountPrice = false;
    bool showSlash = false;
    int32_t valueMultiplierBadgeValue = 0;
    int32_t percentageOffBadgeValue = 0;
    float originalDisplayPriceValue = 0;

    bool IsValid() const { return !sku.empty(); }
    void FromObject(const Value &value) override;
};

// The store's own configuration of the sale: empty so far.
class StoreConfigData {};

// Rira's Lemonade: a sale of drinks, one by one or all together. It ends with the first purchase.
class RiraQuestModel final : public BaseTBQuestModel, public IUnderAgeSafe {
public:
    bool IsActive() const override { return BaseTBQuestModel::IsActive() && TimeLeft() > 0 && IsUnderAgeSafe(); }
    bool IsUnderAgeSafe() const override;
    // Whether the player has to confirm when he buys one drink instead of all.
    bool ShowAreYouSure() const { return ConfigData<bool>("showAreYouSure", true); }

    // Nullopt, with an error in the log, if the offer can't be read.
    std::optional<RiraConfigBuyAllOffer> TryGetBuyAllOffer() const;
    std::optional<RiraConfigBuyOneOffer> TryGetBuyOneOffer(int32_t index) const;
    // Nullopt if one of the offers can't be read.
    std::optional<std::vector<RiraConfigBuyOneOffer>> TryGetAllBuyOneOffers() const;
    Dictionary TryGetRawDataConfigObj(std::string_view key) const { return ConfigData<Dictionary>(key, nullptr); }

    // Returns the sum of the drinks' prices in the device's store. If the store knows no prices, returns BuyAllPrice,
    // the sum of the prices that the popup shows for single drinks.
    double GetSumBuyOneOffers() const;
    float BuyAllPrice = 0;
    void ResetBuyAllPrice() { BuyAllPrice = 0; }
    void AddToBuyAllSum(float price) { BuyAllPrice += price; }

    // Both fill in what is bought. If the offer or its product is unknown, they log an error and return false.
    bool TrySetBuyOnePurchaseContext(int32_t index, RiraPurchaseContext *context) const;
    bool TrySetBuyAllPurchaseContext(RiraPurchaseContext *context) const;

    // Ends the sale. Must be called after a purchase.
    void CompleteQuest();
    void ResetQuest();

    static void Describe(TypeDescription<RiraQuestModel> type);

protected:
    void AddEventListeners() override;

private:
    void OnUnawaitedItemGranted(UnawaitedItemGranted &event);
};

}

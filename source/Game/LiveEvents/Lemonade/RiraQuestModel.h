#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/Rewards/RewardModelExposedData.h"

namespace Tarrowby {

class HardStoreItem;
class RiraPurchaseContext;
struct UnawaitedItemGranted;

// A drink: a product of the store, and what this sale puts into it.
struct RiraConfigBuyOneOffer final : Norvex::IFromObject {
    std::vector<RewardModelExposedData> rewards;
    std::string sku;

    bool IsValid() const { return !rewards.empty() && !sku.empty(); }
    void FromObject(const Value &value) override;
};

// All drinks at once, and what stands beside their price.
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

// What the store itself says of such a sale: nothing so far.
class StoreConfigData {};

// Rira's Lemonade: a sale of drinks, one by one or all together. It ends with the first purchase.
class RiraQuestModel final : public BaseTBQuestModel, public IUnderAgeSafe {
public:
    bool IsActive() const override { return BaseTBQuestModel::IsActive() && TimeLeft() > 0 && IsUnderAgeSafe(); }
    bool IsUnderAgeSafe() const override;
    // Before a single drink is bought.
    bool ShowAreYouSure() const { return ConfigData<bool>("showAreYouSure", true); }

    // None for an offer that can't be read, which is logged.
    std::optional<RiraConfigBuyAllOffer> TryGetBuyAllOffer() const;
    std::optional<RiraConfigBuyOneOffer> TryGetBuyOneOffer(int32_t index) const;
    // None if one of them can't be read.
    std::optional<std::vector<RiraConfigBuyOneOffer>> TryGetAllBuyOneOffers() const;
    // None where there is no such dictionary.
    Dictionary TryGetRawDataConfigObj(std::string_view key) const { return ConfigData<Dictionary>(key, nullptr); }

    // As the device's store says; else as the drinks have reported while they are shown.
    double GetSumBuyOneOffers() const;
    float BuyAllPrice = 0;
    void ResetBuyAllPrice() { BuyAllPrice = 0; }
    void AddToBuyAllSum(float price) { BuyAllPrice += price; }

    // Fill in what is bought. False, and a line in the log, where the offer or its product is unknown.
    bool TrySetBuyOnePurchaseContext(int32_t index, RiraPurchaseContext *context) const;
    bool TrySetBuyAllPurchaseContext(RiraPurchaseContext *context) const;

    // Something has been bought.
    void CompleteQuest();
    void ResetQuest();

    static void Describe(TypeDescription<RiraQuestModel> type);

protected:
    void AddEventListeners() override;

private:
    void OnUnawaitedItemGranted(UnawaitedItemGranted &event);
};

}

#pragma once

#include "Game/Player/Records/PiggyBankProducts.h"

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

class PiggyBankQuestModel;

// Works out a piggy bank's price and coins. The price rises with the player's average payment, and with the days since
// his last one. The settings stand in the event's definition:
//
//     "priceCalculation": { "offset": 0.99, "avgPurchasePriceWeight": 1, … },
//     "valueMultiplierCalculation": { "avgPurchasePrice": [
//         { "max": 5, "daysSincePurchase": [{ "max": 7, "mult": 2 }, { "max": -1, "mult": 2.5 }] }, … ] },
//     "coinsPerDollarCalculation": { "priceMultiplier": 100, "priceExponent": 1.1 }
//
// A tier applies to values up to and including its "max"; a negative "max" means no limit. A bank holds "mult" times
// the coins that its price buys in the store.
class PiggyBankOfferGenerator final : public DataAsset, public Norvex::IEventModelHolder {
public:
    struct Offer {
        std::string SKU;
        // The bank is full at MaxCoins, and can be bought from MinCoins on.
        int32_t MaxCoins = 0;
        int32_t MinCoins = 0;
        int32_t StartCoins = 0;
        int32_t CoinsPerWinBase = 0;
        int32_t CurrentCoins = 0;
        // The player's average payment in dollars, and the whole days since his last one. The offer was made from
        // these.
        float AveragePurchasePrice = 0;
        int32_t DaysSincePurchase = 0;
        float FullValueMultiplier = 0;
        float ThresholdValueMultiplier = 0;
    };

    static constexpr int32_t PIGGY_BANK_HISTORY_LIMIT = 10;
    static const std::vector<std::string> &PiggyBankSkus() { return PiggyBankProducts::Skus(); }
    static const std::vector<std::string> &PiggyBankSources() { return PiggyBankProducts::Sources(); }

    // Nullopt if there is no product for the player, or if the settings make no sense, which is logged.
    std::optional<Offer> GenerateOffer() const;
    std::optional<Offer> GenerateOffer(float averagePurchasePrice, int32_t daysSinceLastPurchase) const;

    // In dollars, without purchases of piggy banks; -1 if there is no player.
    static float GetAveragePurchasePriceNoPiggy();
    float CalculateDesiredPrice(float averagePurchasePrice, int32_t daysSinceLastPurchase) const;
    // Returns the first product whose price differs from 'price' by at most half a dollar, and its price; {"", -1} if
    // there is none.
    static std::pair<std::string, float> GetSkuInfoForPrice(float price);
    // -1 if the table has no multiplier.
    float CalculateFullValueMultiplier(float averagePurchasePrice, int32_t daysSinceLastPurchase) const;
    int32_t PiggyBankStandardCoinsForPrice(float price) const;
    // The inverse of PiggyBankStandardCoinsForPrice, in steps of half a dollar.
    float StandardPriceForCoins(int32_t coins) const;

    Dictionary PriceCalcData() const { return Settings("priceCalculation"); }
    Dictionary ValueMultiplierCalcData() const { return Settings("valueMultiplierCalculation"); }
    Dictionary CoinsPerDollarCalcData() const { return Settings("coinsPerDollarCalculation"); }

    float PriceOffset() const { return Number(PriceCalcData(), "offset", 0.99f); }
    float PriceAvgPriceWeight() const { return Number(PriceCalcData(), "avgPurchasePriceWeight", 1); }
    float PriceDaysWeight() const { return Number(PriceCalcData(), "daysSincePurchaseWeight", 1); }
    float PriceAvgPriceMaxInput() const { return Number(PriceCalcData(), "maxPriceInput", 16); }
    float PriceDaysMaxInput() const { return Number(PriceCalcData(), "maxDaysInput", 30); }
    float PriceMinResult() const { return Number(PriceCalcData(), "minResult", 0.99f); }
    float PriceMaxResult() const { return Number(PriceCalcData(), "maxResult", 19.99f); }
    // The price and the multiplier for children, whatever they paid before.
    float UnderagePrice() const { return Number(PriceCalcData(), "underageResultOverride", 0.99f); }
    float UnderageValueMultiplier() const { return Number(ValueMultiplierCalcData(), "underageResultOverride", 2); }
    float CoinsPerDollarMult() const { return Number(CoinsPerDollarCalcData(), "priceMultiplier", 10.8f); }
    float CoinsPerDollarExp() const { return Number(CoinsPerDollarCalcData(), "priceExponent", 1.18f); }
    int32_t MaxWinsReqToFill() const;
    int32_t StartCoinsPercent() const;
    float ThresholdValue() const;

    Norvex::IEventModel *EventModel() const override;
    void SetEventModel(Norvex::IEventModel *newModel) override;

    static void Describe(TypeDescription<PiggyBankOfferGenerator> type);

private:
    Dictionary Settings(std::string_view name) const;
    static float Number(const Dictionary &settings, std::string_view name, float defaultValue);

    Ref<PiggyBankQuestModel> model;
};

}

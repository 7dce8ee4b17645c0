/*
 * Turns a player's payment history into a piggy bank offer. The average payment and the days since
 * the last one give a desired price, that price picks a product, and the product's own price gives
 * the standard number of coins, which a multiplier from the settings scales up to a full bank. The
 * settings are read through the model at each call, so GenerateOffer returns nullopt until
 * SetEventModel has supplied one.
 */
#include "Game/LiveEvents/MarzipanPiggy/PiggyBankOfferGenerator.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/LiveEvents/MarzipanPiggy/PiggyBankQuestModel.h"
#include "Game/Player/PurchaseMathUtil.h"
#include "Game/Store/IPurchaseService.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

static TypedLogger &OfferLogger() { return Services::GetLogger<PiggyBankOfferGenerator>(); }

// --- Settings ---

IEventModel *PiggyBankOfferGenerator::EventModel() const { return model.Get(); }
void PiggyBankOfferGenerator::SetEventModel(IEventModel *newModel) {
    // An event model of another type becomes null here and then counts as no model at all.
    model = dynamic_cast<PiggyBankQuestModel *>(newModel);
}
Dictionary PiggyBankOfferGenerator::Settings(std::string_view name) const {
    return model ? DictionaryAt(model->ConfigTree(), name) : nullptr;
}
float PiggyBankOfferGenerator::Number(const Dictionary &settings, std::string_view name, float defaultValue) {
    return Lenient<float>(settings, name).value_or(defaultValue);
}
int32_t PiggyBankOfferGenerator::MaxWinsReqToFill() const {
    return model ? model->ConfigData<int32_t>("maxWinsReqToFill", 8) : 8;
}
int32_t PiggyBankOfferGenerator::StartCoinsPercent() const {
    return model ? model->ConfigData<int32_t>("startingCoinsPercent", 0) : 0;
}
float PiggyBankOfferGenerator::ThresholdValue() const {
    return model ? model->ConfigData<float>("thresholdValue", 1.5f) : 1.5f;
}

// --- Price and value ---

float PiggyBankOfferGenerator::GetAveragePurchasePriceNoPiggy() {
    return PurchaseMathUtil::GetAveragePurchasePrice(PiggyBankSkus(), PiggyBankSources(), PIGGY_BANK_HISTORY_LIMIT);
}

float PiggyBankOfferGenerator::CalculateDesiredPrice(float averagePurchasePrice, int32_t daysSinceLastPurchase) const {
    if (IAgeGateService::IsKnownToBeUnderAge())
        return UnderagePrice();
    // Both inputs are capped before weighting, so one large payment or a long pause can't push the
    // price up without limit. With the default settings, an average of 50 and 90 days count as 16
    // and 30, which gives 0.99 + 16 + 30 = 46.99; the last line cuts that to 19.99. The lower
    // limit is applied last, so it wins if the two limits contradict each other.
    const float average = std::min(averagePurchasePrice, PriceAvgPriceMaxInput());
    const float days = std::min(float(daysSinceLastPurchase), PriceDaysMaxInput());
    const float exact = PriceOffset() + PriceAvgPriceWeight() * average + days * PriceDaysWeight();
    const float price = float(PurchaseMathUtil::RoundToIntCustom(exact)) - 0.01f;
    return std::max(std::min(price, PriceMaxResult()), PriceMinResult());
}

std::pair<std::string, float> PiggyBankOfferGenerator::GetSkuInfoForPrice(float price) {
    const ServiceRef<IStoreItemProvider> catalogue;
    for (const std::string &sku : PiggyBankSkus()) {
        std::shared_ptr<HardStoreItem> item;
        // The product's real price is returned, not the desired one, so the coins are later worked
        // out from what the player pays. For 8.99, a product at 9.29 fits and one at 9.99 doesn't.
        if (catalogue && catalogue->TryGetItem(sku, item) && std::abs(item->Price() - price) <= 0.5f)
            return {sku, item->Price()};
    }
    return {"", -1.0f};
}

// Uses the tier with the lowest "max" that the value doesn't exceed, else the last one without a limit.
template <typename Number, typename Use>
static void FindTier(const Value &tiers, Number value, Use use) {
    // Stays -1 while nothing or only a tier without a limit has been taken, so a limited tier can
    // still replace it. For the value 6 and the limits -1, 20, 5 and 10, the first is taken, 20
    // replaces it, 5 is skipped as too low, and 10 replaces 20. A tier that 'use' turns down
    // leaves this unchanged and so doesn't block a wider one.
    Number best = -1;
    if (!tiers.IsList())
        return;
    for (const Value &tier : tiers.AsList()) {
        const Dictionary settings = tier.IsDictionary() ? tier.AsDictionary() : nullptr;
        const std::optional<Number> end = Lenient<Number>(settings, "max");
        if (!end || (*end >= 0 && *end < value))
            continue;
        if ((best < 0 || (*end >= 0 && *end <= best)) && use(settings))
            best = *end;
    }
}

float PiggyBankOfferGenerator::CalculateFullValueMultiplier(float averagePurchasePrice,
                                                            int32_t daysSinceLastPurchase) const {
    if (IAgeGateService::IsKnownToBeUnderAge())
        return UnderageValueMultiplier();
    Value days;
    // The average payment selects a table of days, then the days select the multiplier in it. With
    // the tiers in the header's example, an average of 4 and 10 days lead to the tier up to 5,
    // then past the limit of 7 to the unlimited one, so 2.5.
    FindTier(ValueAt(ValueMultiplierCalcData(), "avgPurchasePrice"), averagePurchasePrice, [&](const Dictionary &tier) {
        const Value inner = ValueAt(tier, "daysSincePurchase");
        if (inner.IsList())
            days = inner;
        return inner.IsList();
    });
    // Remains negative if no tier fits, which GenerateOffer refuses because it is below 1.
    float multiplier = -1;
    FindTier(days, daysSinceLastPurchase, [&](const Dictionary &tier) {
        const std::optional<float> given = Lenient<float>(tier, "mult");
        multiplier = given.value_or(multiplier);
        return given.has_value();
    });
    return PurchaseMathUtil::RoundToFloatCustom(multiplier, 1);
}

int32_t PiggyBankOfferGenerator::PiggyBankStandardCoinsForPrice(float price) const {
    return PurchaseMathUtil::StandardCoinsForPrice(price, CoinsPerDollarMult(), CoinsPerDollarExp());
}

float PiggyBankOfferGenerator::StandardPriceForCoins(int32_t coins) const {
    if (CoinsPerDollarMult() <= 0 || CoinsPerDollarExp() <= 0)
        return 0;
    // With a multiplier of 100, 100 coins give 1 dollar whatever the exponent; doubling, rounding
    // and halving keep it at 1, and the last cent comes off for 0.99.
    const float dollars = std::pow(float(coins) / CoinsPerDollarMult(), 1 / CoinsPerDollarExp());
    return float(PurchaseMathUtil::RoundToIntCustom(2 * dollars)) / 2 - 0.01f;
}

// --- The offer ---

std::optional<PiggyBankOfferGenerator::Offer> PiggyBankOfferGenerator::GenerateOffer() const {
    try {
        return GenerateOffer(GetAveragePurchasePriceNoPiggy(), PurchaseMathUtil::GetDaysSinceLastPurchaseRoundedDown());
    } catch (const std::exception &error) {
        OfferLogger().Error("Exception while generating PiggyBank offer: {0}", error.what());
        return {};
    }
}

std::optional<PiggyBankOfferGenerator::Offer> PiggyBankOfferGenerator::GenerateOffer(float averagePurchasePrice,
                                                                                     int32_t days) const {
    if (!model)
        return {};
    const auto [sku, price] = GetSkuInfoForPrice(CalculateDesiredPrice(averagePurchasePrice, days));
    if (sku.empty())
        return {};
    bool isValid = true;
    // Notes a failure and carries on, so the log names each wrong number at once. The calculations
    // below therefore have to cope with values that were already refused.
    const auto refuse = [&isValid](bool isWrong, std::string_view why) {
        if (isWrong)
            OfferLogger().Error("PiggyBank: Cannot generate offer {0}", why);
        isValid = isValid && !isWrong;
    };
    refuse(price <= 0, "with price equal or less than 0");
    const float multiplier = CalculateFullValueMultiplier(averagePurchasePrice, days);
    refuse(multiplier < 1, "with value of 1 or less");
    const int32_t standard = PiggyBankStandardCoinsForPrice(price);
    // With 100 standard coins, a multiplier of 2.5 and the default settings, the bank holds 250,
    // can be bought from 150 and starts at 0.
    const int32_t max = PurchaseMathUtil::RoundToIntCustom(multiplier * float(standard));
    refuse(max <= 0, "maxCoins equal or less than 0");

    const int32_t threshold = PurchaseMathUtil::RoundToIntCustom(ThresholdValue() * float(standard));
    // The threshold can't lie above a full bank: with a multiplier of 1.2 and a threshold of 1.5,
    // both limits are 120 for 100 standard coins, and the offer then reports 1.2 as its threshold
    // multiplier too.
    const int32_t min = std::min(threshold, max);
    refuse(min < 0, "with minCoins less than 0");
    const int32_t start = PurchaseMathUtil::RoundToIntCustom(float(StartCoinsPercent()) * 0.01f * float(max));
    refuse(start < 0, "with startCoins less than 0");
    refuse(start > max, "with startCoins greater than maxCoins");
    const int32_t wins = MaxWinsReqToFill();
    refuse(wins <= 0, "with winsReq less or equal to 0");
    // Rounded up so that the promised number of wins really fills the bank: 250 coins in 8 wins
    // need 32 each, as 31 would stop at 248. The check avoids a division by zero, since a refused
    // number of wins still gets here.
    const int32_t perWin = wins <= 0 ? 0 : int32_t(std::ceil(float(max) / float(wins)));
    refuse(perWin <= 0, "with coinsPerWin less or equal to 0");
    if (!isValid) {
        OfferLogger().Error("Failed to generate valid PiggyBank offer. AvgPurchasePrice: {0} DaysSincePurchase: {1} "
                            "SKU: {2} Price: {3} StartCoins: {4} MinCoins: {5} MaxCoins: {6} FullValueMult: {7} "
                            "CoinsPerWin: {8}",
                            averagePurchasePrice, days, sku, price, start, min, max, multiplier, perWin);
        return {};
    }
    return Offer{.SKU = sku,
                 .MaxCoins = max,
                 .MinCoins = min,
                 .StartCoins = start,
                 .CoinsPerWinBase = perWin,
                 .CurrentCoins = start,
                 .AveragePurchasePrice = averagePurchasePrice,
                 .DaysSincePurchase = days,
                 .FullValueMultiplier = multiplier,
                 .ThresholdValueMultiplier =
                     threshold < max ? PurchaseMathUtil::RoundToFloatCustom(ThresholdValue(), 1) : multiplier};
}

void PiggyBankOfferGenerator::Describe(TypeDescription<PiggyBankOfferGenerator> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(PiggyBankOfferGenerator, "Tarrowby.PiggyBankOfferGenerator")

}

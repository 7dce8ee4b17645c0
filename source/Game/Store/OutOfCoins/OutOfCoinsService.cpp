/*
 * Builds the offer of three bundles for a player who is short of coins, and decides whether its
 * popup may open by itself. The set is all or nothing: the anchor is picked by balance, the second
 * price comes from the purchase history, and the third price comes from the second. Each bundle
 * then passes through GenerateOutOfCoinsBundleData, which adds the bonus first and the strike
 * price after it, because the strike price counts the bonus in. Settings are read from the
 * configuration at each call, so the object itself holds nothing but the two debug overrides.
 */
#include "Game/Store/OutOfCoins/OutOfCoinsService.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/PurchaseMathUtil.h"
#include "Game/Player/Records/OutOfMovesRecords.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/Store/CurrencyLocalizationService.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/OutOfCoins/OutOfCoinsPopup.h"
#include "Game/Store/OutOfCoinsConfig.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/Rewards/PayoutTable.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using namespace Norvex;

// Falls back to a default config, which is disabled and has no containers, so callers needn't test
// for null. They must still test the optional containers.
static const OutOfCoinsConfig &CoinsConfig() {
    static const OutOfCoinsConfig none;
    const OutOfCoinsConfig *config = Services::Config()->Get<OutOfCoinsConfig>();
    return config ? *config : none;
}

static TypedLogger &CoinsLog() { return Services::GetLogger<OutOfCoinsService>(); }

static int32_t PlayersCoins() {
    return ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS)->Quantity();
}

bool OutOfCoinsService::IsEnabled() const {
    const ServiceRef<FeatureService> features;
    // The service reference is tested before it is used, so a missing FeatureService counts as
    // disabled.
    return CoinsConfig().Enabled && !IAgeGateService::IsKnownToBeUnderAge() && features &&
           features->IsBundleOnlyFeatureReady("OutOfCoins", true);
}

std::shared_ptr<PopupConfig> OutOfCoinsService::TryCreateOffer(const Occasion &occasion) {
    // The bundles come first, so that a failure returns null before any popup config is made.
    auto bundles = TryGenerateOutOfCoinsBundleSet();
    if (!bundles)
        return nullptr;
    const auto popup = std::make_shared<OutOfCoinsPopupConfig>();
    popup->AnchorBundleData = std::move(bundles->AnchorBundleData);
    popup->DynamicBundle2Data = std::move(bundles->DynamicBundle2Data);
    popup->DynamicBundle3Data = std::move(bundles->DynamicBundle3Data);
    popup->PurchaseAndRewardsSuccess = occasion.PurchaseAndRewardsSuccess;
    popup->PopupExit = occasion.PopupExit;
    popup->Context = occasion.Context;
    popup->StoreContext = occasion.StoreContext;
    popup->WillAnimate = occasion.WillAnimate;
    popup->ForcedPopup = occasion.ForcedPopup;
    return popup;
}

// --- What the player has bought before ---

static bool HasNeverPaid() {
    return ServiceRef<User>()->GetComponent<Stats>()->Purchase().PayerType() == PayerType::NonPayer;
}

// At least 1, because CalculatePrice2 takes the logarithm: ln 1 is 0, but ln 0 would be minus
// infinity and wipe out the other terms. A negative override is ignored like 0.
int32_t OutOfCoinsService::GetAverageTransactionValueInt() const {
    if (debugOverrideAtv > 0)
        return debugOverrideAtv;
    return HasNeverPaid()
               ? 1
               : std::max(PurchaseMathUtil::RoundToIntCustom(PurchaseMathUtil::GetAveragePurchasePrice({}, {}, 0)), 1);
}

// At least 1 for the same logarithm. The 1000 makes a player who has never paid look like one who
// paid long ago: ln 1000 is about 6.9, so a positive Alpha2 lowers his price strongly.
int32_t OutOfCoinsService::GetDaysSinceLastPurchaseRoundedUp() const {
    if (debugOverrideDslp > 0)
        return debugOverrideDslp;
    return HasNeverPaid() ? 1000 : std::max(PurchaseMathUtil::GetDaysSinceLastPurchaseRoundedUp(), 1);
}

// --- The bundles ---

std::optional<OutOfCoinsService::OutOfCoinsBundleSet> OutOfCoinsService::TryGenerateOutOfCoinsBundleSet() const {
    // Being disabled is no failure, so nothing is logged here; after this point the log names the
    // bundle that stopped the offer.
    if (!IsEnabled())
        return {};
    const auto fail = [](std::string_view bundle) -> std::optional<OutOfCoinsBundleSet> {
        CoinsLog().Info("OutOfCoinsService TryGenerateOutOfCoinsOffer failed to generate {0} data!", bundle);
        return {};
    };
    Bundle anchor = TryGenerateAnchorBundleData();
    if (!anchor)
        return fail("anchor bundle");
    // The container is tested once. Without it the second bundle stays empty and the method
    // returns, so the third may read dynamic->BonusReward3 without another test.
    const auto &dynamic = CoinsConfig().MainDynamicBundlesContainer;
    const float price2 = dynamic ? CalculatePrice2() : 0;
    Bundle second = dynamic ? TryGenerateDynamicBundleData(price2, dynamic->BonusReward2, "dynamicBundle2") : Bundle();
    if (!second)
        return fail("dynamic bundle 2");
    Bundle third = TryGenerateDynamicBundleData(CalculatePrice3(price2), dynamic->BonusReward3, "dynamicBundle3");
    if (!third)
        return fail("dynamic bundle 3");
    return OutOfCoinsBundleSet{std::move(*anchor), std::move(*second), std::move(*third)};
}

// Takes the first entry that fits, in the order of the configuration. With the ranges 0 to 99 and
// 100 to 500, a balance of 100 takes the second entry, while 600 finds none and so prevents the
// whole offer.
OutOfCoinsService::Bundle OutOfCoinsService::TryGenerateAnchorBundleData() const {
    const auto &container = CoinsConfig().MainAnchorBundleContainer;
    if (!container)
        return {};
    const int32_t coins = PlayersCoins();
    const ServiceRef<IStoreItemProvider> catalogue;
    std::vector<std::shared_ptr<HardStoreItem>> items;
    catalogue->TryGetItems(items);
    for (const AnchorBundleEntry &entry : container->AnchorBundleEntries) {
        const auto item =
            std::ranges::find(items, entry.StorekitSku, [](const auto &each) { return each->storekitSku; });
        // An entry with an unknown SKU or without a reward is passed over, and the search goes on,
        // so a later entry with an overlapping range can stand in for it. The test against end()
        // must come before item is dereferenced below.
        if (coins >= entry.CoinBalanceMin && coins <= entry.CoinBalanceMax && item != items.end() && entry.RewardModel)
            return GenerateOutOfCoinsBundleData(**item, entry.BonusReward, *entry.RewardModel, "anchorBundle");
    }
    return {};
}

// A cent below the nearest whole dollar.
static float PriceNear(float dollars) { return PurchaseMathUtil::RoundToFloatCustom(dollars, 0) - 0.01f; }

// Needs MainDynamicBundlesContainer, which the caller has tested. Without logarithms the formula
// is average * days ^ -Alpha2 * e ^ Beta2. For an average of 10, 4 days, Alpha2 0.5 and Beta2 0
// this gives 10 * 0.5 = 5, and PriceNear makes it 4.99.
float OutOfCoinsService::CalculatePrice2() const {
    const DynamicBundlesContainer &config = *CoinsConfig().MainDynamicBundlesContainer;
    const auto average = float(GetAverageTransactionValueInt());
    const auto days = float(GetDaysSinceLastPurchaseRoundedUp());
    const float price = PriceNear(std::exp(std::log(average) - std::log(days) * config.Alpha2 + config.Beta2));
    // The limits are applied after the rounding, so they are used exactly as configured. MaxPrice2
    // comes last and wins if the two contradict each other.
    return std::min(std::max(price, config.MinPrice2), config.MaxPrice2);
}

// Equals price2 ^ Alpha3 * e ^ Beta3, so price2 must be above 0 for its logarithm to be finite.
// For 4.99, Alpha3 1 and Beta3 0.7 this is about 10.05, which becomes 9.99.
float OutOfCoinsService::CalculatePrice3(float price2) const {
    const DynamicBundlesContainer &config = *CoinsConfig().MainDynamicBundlesContainer;
    const float price = PriceNear(std::exp(std::log(price2) * config.Alpha3 + config.Beta3));
    // Keeps the third bundle at least a dollar dearer than the second, so 4.99 is followed by 5.99
    // or more. MaxPrice3 is applied last and can undo this.
    return std::min(std::max(price, price2 + 1), config.MaxPrice3);
}

// Finds a generic store item for the wanted price and works out the coins itself. An unknown price
// is logged here with its amount, and the caller then logs which bundle it was.
OutOfCoinsService::Bundle OutOfCoinsService::TryGenerateDynamicBundleData(float price,
                                                                          const std::optional<BonusReward> &bonus,
                                                                          std::string name) const {
    const auto item = ServiceRef<IStoreItemProvider>()->TryGetGenericHardPurchasableItemForPrice(price);
    if (!item) {
        CoinsLog().Error("OutOfCoinsService TryGenerateDynamicBundleData failed to detect valid generic StorekitSku "
                         "with desired USD price: {0}",
                         price);
        return {};
    }
    const OutOfCoinsConfig &config = CoinsConfig();
    RewardModelExposedData coins;
    coins.Key = Store::Currencies::COINS;
    // The coins follow from the price that was asked for, not from item.Price(), which only the
    // strike price uses.
    coins.Quantity = PurchaseMathUtil::StandardCoinsForPrice(price, config.PriceMultiplier, config.PriceExponent);
    return GenerateOutOfCoinsBundleData(*item, bonus, coins, std::move(name));
}

OutOfCoinsService::Bundle OutOfCoinsService::GenerateOutOfCoinsBundleData(const HardStoreItem &item,
                                                                          const std::optional<BonusReward> &bonus,
                                                                          const RewardModelExposedData &reward,
                                                                          std::string name) const {
    OutOfCoinsBundleData bundle;
    bundle.StorekitSku = item.storekitSku;
    bundle.RewardModel = reward;
    bundle.AnalyticsName = std::move(name);
    // A missing bonus is handled like behavior -1.
    switch (bonus ? bonus->Behavior : -1) {
    case -1:
        // Returns before AddStrikePrice, so a bundle without a bonus has no crossed-out price and
        // no discount.
        return bundle;
    case 0:
        bundle.BonusRewardModel = bonus->DefinedReward;
        break;
    case 1:
        // The draw may come back empty. The bundle is still sold then, without a bonus, and
        // AddStrikePrice leaves it without a strike price.
        bundle.BonusRewardModel = TryDrawBonus(reward.Quantity);
        break;
    default:
        // An unknown behavior fails the bundle and with it the whole set, rather than selling
        // something other than what was configured.
        return {};
    }
    // Must follow the switch, since it reads the value of the bonus from BonusRewardModel.
    AddStrikePrice(bundle, item.Price());
    return bundle;
}

// --- The bonus ---

std::optional<RewardModelExposedData> OutOfCoinsService::TryDrawBonus(int32_t coins) const {
    const auto &pool = CoinsConfig().MainBonusRewardsPool;
    // The cast gives null both when no strategy is found and when it isn't a payout table of this
    // type; either way there is no bonus.
    const auto *table = dynamic_cast<const PayoutTable<WeightedRewardModel> *>(
        FindRewardStrategy(std::string(PayoutTables::OUT_OF_COINS_PAYOUT)));
    if (!pool || !table)
        return {};
    // The candidates point into the pool of the config and own nothing, so they are good only for
    // this draw. What is needed of the payout is copied into the bonus below.
    PayoutTable<WeightedRewardModel>::Candidates candidates;
    for (const WeightedRewardModel &each : pool->WeightedRewardModels)
        candidates.push_back(&each);
    const RewardModel *payout = table->GetNextPayout(candidates);
    if (!payout)
        return {};
    RewardModelExposedData bonus;
    bonus.Key = payout->Key;
    bonus.Data = payout->Data;
    const Value *unit = payout->FindData("min_qty");
    // With a min_qty of 2 and a BonusAmount of 30 the player gets 60. A min_qty that can't be
    // converted counts as 0; a payout without one keeps its own quantity.
    bonus.Quantity = unit ? TryConvert<int32_t>(*unit).value_or(0) * BonusAmount(coins) : payout->Quantity;
    return bonus;
}

// The bonus grows with the coins of the bundle and, if AlphaR is positive, with the days since the
// last purchase. If BetaR + AlphaR * ln(days) rounds to 2, then 100 coins give 200, or MinQty if
// that is more. A rate that rounds to 0 leaves just MinQty.
int32_t OutOfCoinsService::BonusAmount(int32_t coins) const {
    const auto &pool = CoinsConfig().MainBonusRewardsPool;
    if (!pool)
        return 0;
    const float perCoin = PurchaseMathUtil::RoundToFloatCustom(
        pool->BetaR + pool->AlphaR * std::log(float(GetDaysSinceLastPurchaseRoundedUp())), 0);
    return int32_t(std::ceil(std::max(float(pool->MinQty), perCoin * float(coins))));
}

// Values coins and bonus together in coins, then turns the coins-for-price formula round to find
// what they would usually cost. With a multiplier of 100 and an exponent of 1, 500 coins and a
// bonus worth 250 make 750, so 7.50 dollars and a strike price of 7.49. At a price of 4.99 the
// discount is 0.33.
void OutOfCoinsService::AddStrikePrice(OutOfCoinsBundleData &bundle, float price) const {
    const OutOfCoinsConfig &config = CoinsConfig();
    const Value *coinValue = bundle.BonusRewardModel ? bundle.BonusRewardModel->FindData("coin_value") : nullptr;
    const Value *unit = bundle.BonusRewardModel ? bundle.BonusRewardModel->FindData("min_qty") : nullptr;
    // The multiplier and the exponent are divisors below, and both are 0 unless configured. On
    // this return the three price fields keep their defaults.
    if (!coinValue || !unit || config.PriceMultiplier <= 0 || config.PriceExponent <= 0)
        return;
    const int32_t coins = bundle.RewardModel.Quantity;
    const float value = TryConvert<float>(*coinValue).value_or(0) * float(BonusAmount(coins)) *
                            float(TryConvert<int32_t>(*unit).value_or(0)) +
                        float(coins);
    const float usual = std::exp(std::log(value / config.PriceMultiplier) / config.PriceExponent);
    // Rounding the doubled price and halving it again gives the nearest half dollar, less a cent:
    // 7.30 becomes 14.6, then 15, then 7.49.
    const double strike = double(PurchaseMathUtil::RoundToFloatCustom(2 * usual, 0)) * 0.5 - 0.01;
    // Written as a negation so that NaN, which the logarithm of a negative value gives, is refused
    // too.
    if (!(strike > 0))
        return;
    bundle.StrikePrice = strike;
    bundle.CalculatedStrikePriceString = ServiceRef<CurrencyLocalizationService>()->LocaleCurrencyFormatter(strike);
    bundle.CalculatedDiscount = std::abs(PurchaseMathUtil::RoundToFloatCustom(float(double(price) / strike - 1), 2));
}

// --- Opening by itself ---

bool OutOfCoinsService::TryForceSurfaceOutOfCoinsPopupInContext(std::string_view context, bool canPlayVideoAd,
                                                                int32_t &forcedPopupDelayMs) {
    // Set before the checks, so the delay is 0 whenever the popup is refused.
    forcedPopupDelayMs = 0;
    if (!IsEnabled())
        return false;
    const auto &container = CoinsConfig().MainForcePopupContainer;
    const ForcePopupEntry *entry = container ? container->TryGetForcePopupEntry(context) : nullptr;
    if (!entry) {
        CoinsLog().Warn("OutOfCoinsService CanForceSurfaceOutOfCoinsPopupInContext did not contain force popup entry "
                        "for context {0}",
                        context);
        return false;
    }
    const auto last =
        ServiceRef<User>()->GetComponent<OutOfCoinsUserData>()->GetOutOfCoinsForcePopupEntry(std::string(context));
    const int64_t now = DateTimeUtil::LocalTimestampMilliseconds();
    // A timestamp below 1 means that the event hasn't been recorded, so its cooldown can't hold
    // the popup back.
    const auto hasPassed = [now](int64_t since, int64_t cooldown) {
        return since < 1 || TimeSince(since, now) > cooldown;
    };
    // A limit below 1 means that there is none.
    const auto isWithin = [](int32_t value, int32_t min, int32_t max) {
        return (min < 1 || value >= min) && (max < 1 || value <= max);
    };
    // One failed condition is enough to refuse. With a WalletForcedMin of 0 and a WalletForcedMax
    // of 50, a balance of 30 passes and 51 doesn't; with both at 0 any balance passes.
    if (!entry->ForcedPopup || !hasPassed(last.CooldownPurchaseTs(), entry->CooldownPurchase) ||
        !hasPassed(last.CooldownXTs(), entry->CooldownX) || !hasPassed(last.CooldownQuitTs(), entry->CooldownQuit) ||
        !isWithin(PlayersCoins(), entry->WalletForcedMin, entry->WalletForcedMax) ||
        (canPlayVideoAd && !entry->AdsForced) ||
        !isWithin(LevelAttemptsHelper::GetCurrentLevelAttemptsForDb(), entry->AttemptForcedMin,
                  entry->AttemptForcedMax))
        return false;
    forcedPopupDelayMs = int32_t(entry->ForcedPopupDelay);
    return true;
}

void OutOfCoinsService::OutOfCoinsBundleData::Describe(TypeDescription<OutOfCoinsBundleData> type) {
    using Self = OutOfCoinsBundleData;
    type.Fields<&Self::StorekitSku, &Self::CalculatedStrikePriceString, &Self::CalculatedDiscount, &Self::RewardModel,
                &Self::BonusRewardModel, &Self::AnalyticsName>();
}
void OutOfCoinsService::Describe(TypeDescription<OutOfCoinsService> type) {
    type.Interface<IOutOfCoinsService>().Constructor<>();
}
DESCRIBED_TYPE(OutOfCoinsService, "Tarrowby.OutOfCoinsService")

}

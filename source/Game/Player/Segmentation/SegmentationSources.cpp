/*
 * Ties each segmentation variable to the player data it is read from. The constructor gives every
 * variable an id and a function that fetches its value from the user's components through the
 * small helpers above it. Two variables, payer and ltv, also get a function that writes a value
 * back into the purchase stats. The functions capture nothing and look their component up at each
 * call, so they hold no copy of the data that could grow stale.
 */
#include "Game/Player/Days/CountPerDayRecord.h"
#include "Game/Player/Days/WinsPerDay.h"
#include "Game/Player/Records/PurchaseHistory.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Player/Worlds/SuperRainbowCake.h"

namespace Tarrowby {

namespace {

template <typename Component>
Component &Get() {
    // Asks for the user anew each time, so a value is read from whichever user the manager has at
    // that moment.
    return *StateSegmentationManager::User().GetComponent<Component>();
}

// Returned by value, but still fit for writing: the setters of PurchaseStats are const and write
// to the dictionary that it wraps.
PurchaseStats Purchases() { return Get<Stats>().Purchase(); }
AdsPerDayComponent &Videos() { return Get<AdsPerDayComponent>(); }
InterstitialAdWatchHistory &Interstitials() { return Get<InterstitialAdWatchHistory>(); }
// The number of days on which the game was started. Each of them has an entry in the CoinBalanceHistory.
int32_t ActiveDaysOfLast(int32_t days) { return Get<CoinBalanceHistory>().GetRollingNumPreviousDaysWithData(days); }

// Returns the value, but `least` if the value isn't above 0 although the player has paid.
template <typename T>
T WorthAtLeast(T least, T value) {
    // Keeps a payer apart from a non-payer when no amount is on record. With a purchase time but 0
    // dollars, as after SetPayerType(Active) on a new player, ltv is 0.01 and ltvCents is 1.
    // Without a purchase time both stay 0.
    return value <= 0 && Purchases().LastPurchaseAt() > 0 ? least : value;
}

}

// Some values are combined here. ActiveDaysD7Delta compares the last 7 days with the 7 before
// them: with 5 active days in the last 7 and 8 in the last 14, it is 2 * 5 - 8 = 2, the same as 5
// - 3. AverageD7TotalAdsViews counts a negative average of rewarded videos as 0, so that it can't
// lower the share of the interstitials. The setter of PayerType moves the date of the last
// purchase, which LastPurchaseAt, LTV and LTVCents also depend on.
StateSegmentationManager::StateSegmentationManager()
    : InstallDate("installedAt", [] { return Get<Sessions>().InstallDate(); }),
      AverageD7WinCount("avgWinsD7", [] { return Get<WinsPerDayComponent>().GetAverageLast7Days(); }),
      AverageSRCWinStreak("avgSRCWinStreak", [] { return Get<SuperRainbowCake>().AverageWinStreak(); }),
      RoundsToday("roundsToday", [] { return Get<Sessions>().RoundsToday(); }),
      LastPurchaseAt("purchasedAt", [] { return Purchases().LastPurchaseAt(); }),
      AverageCentSpent("avgCentSpent",
                       [] {
                           // The two empty lists exclude nothing, so this averages up to 10 of the
                           // latest purchases, whatever their SKU or source.
                           return Get<PurchaseHistory>().CalculateAveragePurchasePriceCents(
                               {}, {}, PurchaseHistory::AVERAGED_PURCHASES);
                       }),
      AverageCentSpentNoPiggy("avgCentSpentNoPiggy",
                              [] { return 100 * Get<PurchaseHistory>().GetAveragePurchasePriceNoPiggy(); }),
      TotalCentsSpentD30("totalCentSpentD30", [] { return Get<PricePointHistory>().TotalCentValue(); }),
      TotalCentsSpentLastD30("totalCentSpentLastD30",
                             [] { return Get<PricePointHistory>().TotalLast30DayCentValue(); }),
      PayerType(
          "payer", [] { return int32_t(Purchases().PayerType()); },
          [](int32_t type) { Purchases().SetPayerType(Tarrowby::PayerType(type)); }),
      LTV(
          "ltv", [] { return WorthAtLeast(0.01, Purchases().DollarsSpentTrackable()); },
          [](double dollars) { Purchases().SetLifetimeDollarsSpent(float(dollars)); }),
      LTVCents("ltvCents", [] { return WorthAtLeast(1, Purchases().LifetimeCentsSpent()); }),
      LTVCoins("ltvCoins", [] { return Purchases().LifetimeCoinsSpent(); }),
      TotalCoinsSpentD7("totalCoinSpentD7", [] { return Get<CoinSpendHistory>().D7Total(); }),
      AverageCoinBalanceD7("avgCoinBalanceD7", [] { return Get<CoinBalanceHistory>().D7Average(); }),
      CoinBalanceToday("coinBalanceToday", [] { return Get<CoinBalanceHistory>().TodayCount(); }),
      InterstitialAdsViewsToday("interstitialAdsViewsToday", [] { return Interstitials().TodayCount(); }),
      RewardedAdsViewsToday("rewardedAdsViewsToday", [] { return Videos().GetTodayAdCount(); }),
      TotalAdsViewsToday("totalAdsViewsToday",
                         [] { return Videos().GetTodayAdCount() + Interstitials().TodayCount(); }),
      AverageD7AdsViews("avgAdsD7", [] { return Videos().GetRolling7DayAverage(); }),
      AverageD7InterstitialAdsViews("avgInterstitialAdsD7", [] { return Interstitials().D7Average(); }),
      AverageD7RewardedAdsViews("avgRewardedAdsD7", [] { return Videos().GetRolling7DayAverage(); }),
      AverageD7TotalAdsViews(
          "avgTotalAdsD7",
          [] { return std::max(0.f, Videos().GetRolling7DayAverage()) + Interstitials().D7Average(); }),
      ActiveDaysD7("activeDaysD7", [] { return ActiveDaysOfLast(7); }),
      ActiveDaysD7Delta("activeDaysD7Delta", [] { return 2 * ActiveDaysOfLast(7) - ActiveDaysOfLast(14); }),
      ReactivatedUser("reactivatedUser", [] { return int32_t(Get<Sessions>().IsReactivatedUser()); }),
      DaysSinceReactivation("daysSinceReactivation", [] { return Get<Sessions>().DaysSinceReactivation(); }),
      LapsedDaysAtReactivation("lapsedDaysAtReactivation", [] { return Get<Sessions>().LapsedDaysAtReactivation(); }) {
    // The constructor's body runs after all the variables above are built, so Initialize can't be
    // called from here before they exist.
    WhenUserStateReady(Delegate(this, &StateSegmentationManager::Initialize));
}

}

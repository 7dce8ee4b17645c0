#include "Game/Player/Records/PurchaseHistory.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

namespace Tarrowby {

namespace {

template <typename Component>
Component &Get() {
    return *StateSegmentationManager::User().GetComponent<Component>();
}

PurchaseStats Purchases() { return Get<Stats>().Purchase(); }

// Who has paid is never worth nothing.
template <typename T>
T WorthAtLeast(T least, T value) {
    return value <= 0 && Purchases().LastPurchaseAt() > 0 ? least : value;
}

}

StateSegmentationManager::StateSegmentationManager()
    : InstallDate("installedAt", [] { return Get<Sessions>().InstallDate(); }), AverageD7WinCount("avgWinsD7", nullptr),
      AverageSRCWinStreak("avgSRCWinStreak", nullptr),
      RoundsToday("roundsToday", [] { return Get<Sessions>().RoundsToday(); }),
      LastPurchaseAt("purchasedAt", [] { return Purchases().LastPurchaseAt(); }),
      AverageCentSpent("avgCentSpent",
                       [] {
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
      TotalCoinsSpentD7("totalCoinSpentD7", nullptr), AverageCoinBalanceD7("avgCoinBalanceD7", nullptr),
      CoinBalanceToday("coinBalanceToday", nullptr), InterstitialAdsViewsToday("interstitialAdsViewsToday", nullptr),
      RewardedAdsViewsToday("rewardedAdsViewsToday", nullptr), TotalAdsViewsToday("totalAdsViewsToday", nullptr),
      AverageD7AdsViews("avgAdsD7", nullptr), AverageD7InterstitialAdsViews("avgInterstitialAdsD7", nullptr),
      AverageD7RewardedAdsViews("avgRewardedAdsD7", nullptr), AverageD7TotalAdsViews("avgTotalAdsD7", nullptr),
      ActiveDaysD7("activeDaysD7", nullptr), ActiveDaysD7Delta("activeDaysD7Delta", nullptr),
      ReactivatedUser("reactivatedUser", [] { return int32_t(Get<Sessions>().IsReactivatedUser()); }),
      DaysSinceReactivation("daysSinceReactivation", [] { return Get<Sessions>().DaysSinceReactivation(); }),
      LapsedDaysAtReactivation("lapsedDaysAtReactivation", [] { return Get<Sessions>().LapsedDaysAtReactivation(); }) {
    WhenUserStateReady(Delegate(this, &StateSegmentationManager::Initialize));
}

}

#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/Player/User.h"

namespace Tarrowby {

namespace {

template <typename Component>
Component &Get() {
    return *StateSegmentationManager::User().GetComponent<Component>();
}

}

StateSegmentationManager::StateSegmentationManager()
    : InstallDate("installedAt", [] { return Get<Sessions>().InstallDate(); }), AverageD7WinCount("avgWinsD7", nullptr),
      AverageSRCWinStreak("avgSRCWinStreak", nullptr),
      RoundsToday("roundsToday", [] { return Get<Sessions>().RoundsToday(); }), LastPurchaseAt("purchasedAt", nullptr),
      AverageCentSpent("avgCentSpent", nullptr), AverageCentSpentNoPiggy("avgCentSpentNoPiggy", nullptr),
      TotalCentsSpentD30("totalCentSpentD30", nullptr), TotalCentsSpentLastD30("totalCentSpentLastD30", nullptr),
      PayerType("payer", nullptr), LTV("ltv", nullptr), LTVCents("ltvCents", nullptr), LTVCoins("ltvCoins", nullptr),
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

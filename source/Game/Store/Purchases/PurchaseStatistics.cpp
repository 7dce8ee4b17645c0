/*
 * Adds paid purchases, and coins spent while a level is played, to the player's records. Collect
 * and CollectFromWeb share CountPurchase, which writes the figures that both need; Collect adds
 * the histories, the dollar sum and the figures for the level around it. Both end with
 * ApplyChanges, after the last statistic has been set.
 */
#include "Game/Store/Purchases/PurchaseStatistics.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Player/Records/PurchaseHistory.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Store/FreeUnlimitedLivesOnPurchaseHelper.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Utilities/DateTimeUtil.h"

namespace Tarrowby {

using namespace Norvex;

static bool IsInLevel() {
    // Without a level manager the player counts as outside a level.
    const ServiceRef<MatchGame::ILevelManager> levels;
    return levels && levels->LevelStatus() != MatchGame::LevelState::UNLOADED;
}

static void CountPurchase(User &user, const HardStoreItem &item, const RewardModels &rewards) {
    int32_t coins = 0;
    // Coins may be listed more than once, so they are summed: 500 coins, a booster and 100 coins
    // count as 600.
    for (const RewardModel &reward : rewards)
        coins += reward.Key == Store::Currencies::COINS ? reward.Quantity : 0;
    const int64_t now = DateTimeUtil::GetUnixTime();
    // The helper may be missing. Only an item that gives free lives moves the timestamp at the
    // end.
    const ServiceRef<FreeUnlimitedLivesOnPurchaseHelper> freeLives;
    const bool hasFreeLives = freeLives && freeLives->GetFreeUnlimitedLives(item) > 0;

    user.SetHasPaid(now);
    const PurchaseStats stats = user.GetComponent<Stats>()->Purchase();
    stats.SetLastPurchaseAt(now);
    stats.SetLifetimeDollarPurchaseCount(stats.LifetimeDollarPurchaseCount() + 1);
    stats.SetLastPurchaseDollarSpent(item.Price());
    // The largest values never fall: after purchases of 5 and then 2 dollars, the last is 2 and
    // the largest stays 5.
    stats.SetLargestDollarsSpent(std::max(stats.LargestDollarsSpent(), item.Price()));
    stats.SetLargestCoinAmountPurchased(std::max(stats.LargestCoinAmountPurchased(), float(coins)));
    if (hasFreeLives)
        stats.SetTimestampOfLastPurchaseWithFreeUnlimitedLives(now);
}

void PurchaseStatistics::Collect(const HardStoreItem &item, const RewardModels &rewards,
                                 const IPurchaseContext *context) {
    User &user = *ServiceRef<User>();
    user.GetComponent<PurchaseHistory>()->TrackPurchase(item, context);
    user.GetComponent<PricePointHistory>()->TrackPurchase(item.Price());
    const PurchaseStats stats = user.GetComponent<Stats>()->Purchase();
    // The sum is set first, since CountPurchase reports it to segments and analytics.
    stats.SetLifetimeDollarsSpent(stats.LifetimeDollarsSpent() + item.Price());
    CountPurchase(user, item, rewards);
    if (IsInLevel()) {
        stats.SetTotalDollarsSpentInLevel(stats.TotalDollarsSpentInLevel() + item.Price());
        stats.SetLastInLevelPurchaseLevel(user.UnlockedLevel());
    }
    user.ApplyChanges();
}

void PurchaseStatistics::CollectFromWeb(const HardStoreItem &item, const RewardModels &rewards) {
    User &user = *ServiceRef<User>();
    CountPurchase(user, item, rewards);
    user.ApplyChanges();
}

void PurchaseStatistics::CountCoinsInLevel(int32_t cost) {
    // Outside a level neither the coins nor the level number are touched.
    if (!IsInLevel())
        return;
    const User &user = *ServiceRef<User>();
    const PurchaseStats stats = user.GetComponent<Stats>()->Purchase();
    stats.SetTotalCoinsSpentInLevel(stats.TotalCoinsSpentInLevel() + cost);
    stats.SetLastInLevelPurchaseLevel(user.UnlockedLevel());
}

}

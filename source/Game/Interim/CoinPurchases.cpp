/*
 * Sells catalogue items for in-game currency through Purchase(). The item and the player's
 * currency are looked up, and a shortfall is announced as an InsufficientFundsEvent. Otherwise the
 * cost is taken, statistics and rewards are applied, and then listeners, the reward flow and the
 * caller are told, in that order. The purchase context links the steps: it supplies the product
 * ID, receives the item and goes with the rewards to the popup.
 */
#include "Game/Interim/CoinPurchases.h"

#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Rewards/RewardSets.h"
#include "Game/Store/StoreConfig.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

static void CountSpending(User &user, const SoftStoreItem &item) {
    const ServiceRef<MatchGame::ILevelManager> levels;
    // Without a level manager or a loaded level, the purchase counts as made outside a level and
    // neither statistic changes.
    if (!levels || levels->LevelStatus() == MatchGame::LevelState::UNLOADED)
        return;
    const PurchaseStats stats = user.GetComponent<Stats>()->Purchase();
    if (item.Currency == Store::Currencies::COINS)
        stats.SetTotalCoinsSpentInLevel(stats.TotalCoinsSpentInLevel() + item.Cost);
    // Recorded for any currency, while the total above grows only for coins.
    stats.SetLastInLevelPurchaseLevel(user.UnlockedLevel());
}

static void ShowBoughtRewards(IPurchaseContextWithItem &context) {
    const ServiceRef<IRewardFlowManager> flow;
    if (context.HideRewardFlow)
        flow->RemoveRewards(context);
    else if (flow->HasRewards({&context}))
        flow->ShowPopup({&context}, {.rewardSetData = RewardSetDataUtils::DefaultPurchaseRewardSetData()});
}

void CoinPurchases::Purchase(Norvex::IPurchaseContext &plainContext) {
    // The reference cast throws std::bad_cast if the context is of another kind.
    auto &context = dynamic_cast<IPurchaseContextWithItem &>(plainContext);
    User &user = *ServiceRef<User>();
    std::shared_ptr<SoftStoreItem> item;
    ICurrency *currency = nullptr;
    // The order matters: item is dereferenced for its currency only once the lookup has succeeded.
    if (!ServiceRef<IStoreItemProvider>()->TryGetItem(context.ProductId(), item, true) ||
        !user.GetComponent<Inventory>()->TryGetCurrency(item->Currency, currency)) {
        if (ILogProvider *log = Services::GetLogger<CoinPurchases>().Error())
            log->Log(Format("No purchase handler found for product ID '{0}'!", context.ProductId()));
        return context.OnComplete(false);
    }
    context.SetItem(item);
    // An exact balance is enough: a cost of 900 with 900 held gives 0 and goes on, while 650 held
    // gives 250, the amount put into the event.
    if (const int32_t missing = item->Cost - currency->Quantity(); missing > 0) {
        InsufficientFundsEvent event;
        event.TargetReward = std::make_shared<RewardModel>(item->Currency, missing);
        return Services::Event()->Dispatch(event);
    }
    currency->Consume(item->Cost);
    CountSpending(user, *item);
    for (const RewardModel &reward : item->Rewards)
        ServiceRef<IRewardService>()->Apply(reward, &context);
    // Comes after payment, statistics and rewards, so that one call covers them together.
    user.ApplyChanges();

    SoftPurchaseSuccess success;
    success.Context = &context;
    Services::Event()->Dispatch(success);
    ShowBoughtRewards(context);
    context.OnComplete(true);
}

NotEnoughCoinsPopupConfig::NotEnoughCoinsPopupConfig() {
    title = "not_enough_coins_title";
    mainText = "not_enough_coins_body";
    affirmativeText = "ok";
}

void CoinPurchases::Describe(TypeDescription<CoinPurchases> type) {
    type.Interface<IPurchaseService>().Constructor<>();
}
void NotEnoughCoinsPopupConfig::Describe(TypeDescription<NotEnoughCoinsPopupConfig> type) {
    type.Base<BasicMessagePopupConfig>();
}
DESCRIBED_TYPE(CoinPurchases, "Tarrowby.CoinPurchases")
DESCRIBED_TYPE(NotEnoughCoinsPopupConfig, "Tarrowby.NotEnoughCoinsPopupConfig")

}

/*
 * Turns purchases and granted rewards into analytics events. Initialize subscribes the handlers,
 * which pass each reward on to a Dispatch method; that one fills an event from the class of the
 * reward's strategy and from the context that the reward came with. Items paid for in soft
 * currency become item buys, and other rewards become received rewards. Rewards of a purchase are
 * reported by the purchase handler alone, so the handler of grants skips them. The source and
 * placement of a started purchase stay in fields until a purchase succeeds.
 */
#include "Game/Analytics/Economy/EconomyAnalyticsEventsHandler.h"

#include "Game/Adverts/BasePlacementHandler.h"
#include "Game/Analytics/AnalyticsUtil.h"
#include "Game/Configuration/Constants/BoosterNames.h"
#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/DailySpinner/DailySpinnerWidget.h"
#include "Game/DailySpinner/IDailySpinnerManager.h"
#include "Game/EventKit/EventLookup.h"
#include "Game/EventKit/Quests/IQuestTracking.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StorePopupEvents.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"
#include "Game/LiveEvents/VillageFair/PrizeShopPurchaseContext.h"
#include "Game/Player/Boosters.h"
#include "Game/RewardBoost/IBoostARewardManager.h"
#include "Game/Rewards/Strategies/BoosterRewards.h"
#include "Game/Rewards/Strategies/CurrencyRewards.h"
#include "Game/Store/IAlternateBundleID.h"
#include "Game/Store/PurchaseBoosterPopup.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "MatchGame/Presentation/ILevelManager.h"

namespace Tarrowby {

using namespace Norvex;

static constexpr std::string_view PLUS_FIVE_MOVES = WendalPreGameBoosters::PLUS_FIVE_MOVES;
// Replaces PLUS_FIVE_MOVES as the key into the table of boosters when the moves come from the
// daily spinner or are bought with soft currency.
static constexpr std::string_view PREGAME_PLUS_FIVE_MOVES = "pregamePlusFiveMovesBooster";

void EconomyAnalyticsEventsHandler::Initialize() {
    // Sets eventService, which the subscriptions below need.
    AbstractAnalyticsEventsHandler::Initialize();
    using Self = EconomyAnalyticsEventsHandler;
    eventService->AddEventHandler<HardPurchaseStarted>(this, &Self::OnHardPurchaseStarted);
    // Both kinds of success share a handler, and DispatchAnalytics tells them apart by the class
    // of the item.
    eventService->AddEventHandler<SoftPurchaseSuccess>(this, &Self::OnPurchaseSuccess);
    eventService->AddEventHandler<HardPurchaseFinished>(this, &Self::OnPurchaseSuccess);
    eventService->AddEventHandler<RewardGrantedEvent>(this, &Self::OnRewardGranted);
    eventService->AddEventHandler<UnawaitedItemGranted>(this, &Self::OnUnawaitedItemGranted);
    eventService->AddEventHandler<StorePopupClose>(this, &Self::OnStoreClosed);
}

// --- Events of the game ---

void EconomyAnalyticsEventsHandler::OnHardPurchaseStarted(HardPurchaseStarted &event) {
    // Set even without a context; the source and the placement keep their earlier values in that
    // case.
    MoreButtonClicked = true;
    if (!event.Context)
        return;
    // Because of the false, a context without an id or a mapping gives its class name rather than
    // null.
    CurrentPurchaseSource = GetSourceFromContext(AnalyticsMapping::Sources, event.Context, false).value_or("");
    CurrentPlacement = GetPlacementFromContext(event.Context);
}

void EconomyAnalyticsEventsHandler::OnPurchaseSuccess(AbstractPurchaseSuccess &event) {
    // Cleared before the item is checked, so that a success without an item also ends what
    // OnHardPurchaseStarted has noted.
    CurrentPurchaseSource.clear();
    CurrentPlacement.clear();
    // Holds the item, since listeners to the rewards' events may change the context's.
    const std::shared_ptr<IPurchasableItem> item = event.Context ? event.Context->Item() : nullptr;
    if (!item)
        return;
    // The item came from the context, so the context can't be null here.
    for (const RewardModel &reward : item->Rewards)
        DispatchAnalytics(reward, *event.Context);
    if (item->Rewards.empty())
        TypedLoggerService->Warn("[Analytics] Purchase success of Product ID: {0} came with no Rewards",
                                 item->ProductId);
    // Sent once after all the rewards, and also for an item that has none.
    DispatchGameBalanceAnalytics();
}

void EconomyAnalyticsEventsHandler::OnRewardGranted(RewardGrantedEvent &event) {
    // Leaves out the rewards of a purchase, which reports them itself.
    if (!event.Reward || (event.Source && event.Source->Context() == RewardConstants::Context::PURCHASE))
        return;
    // A grant without a source gets this far too, and is reported with an empty source and no data
    // from a context.
    DispatchGameBonusAnalytics(*event.Reward, event.Source);
    DispatchGameBalanceAnalytics();
}

void EconomyAnalyticsEventsHandler::OnUnawaitedItemGranted(UnawaitedItemGranted &event) {
    if (event.IsReported)
        return;
    for (const RewardModel &reward : event.Item->Rewards) {
        // Coins are left out here as they are in DispatchAnalytics.
        if (reward.Key != Store::Currencies::COINS)
            DispatchAdHocGameBonusAnalytics(reward, event.Item.get());
    }
}

void EconomyAnalyticsEventsHandler::DispatchAnalytics(const RewardModel &reward,
                                                      const IPurchaseContextWithItem &context) {
    if (reward.Key == Store::Currencies::COINS)
        return;
    // An item for soft currency has a cost to report, so it becomes an item buy. Any other item is
    // reported as a received reward.
    if (dynamic_cast<const SoftStoreItem *>(context.Item().get()))
        DispatchGameItembuyAnalytics(reward, context);
    else
        DispatchGameBonusAnalytics(reward, &context);
}

// --- Data from the context ---

std::optional<std::string> EconomyAnalyticsEventsHandler::GetSourceFromContext(const AnalyticsMapping::Table &map,
                                                                               const IRewardSource *context,
                                                                               bool defaultNull) {
    // The candidates are tried in order: the alternate id, the context's own id, the mapping of
    // its class name, and at last the class name itself, unless defaultNull is set. An empty id
    // counts as none: with an alternate id of "" and an own id of "shop", the result is "shop".
    if (!context)
        return std::nullopt;
    if (const auto *const named = dynamic_cast<const IAlternateSourceID *>(context)) {
        if (std::string id = named->AlternateID(); !id.empty())
            return id;
    }
    if (std::string id = context->Id().value_or(""); !id.empty())
        return id;
    const std::string_view name = Type::OfObject(*context).Name();
    std::optional<std::string> mapped = AnalyticsUtil::GetMapping(map, name);
    return mapped || defaultNull ? mapped : std::optional<std::string>(name);
}

std::string EconomyAnalyticsEventsHandler::GetPlacementFromContext(const IRewardSource *context) {
    const auto *const placed = dynamic_cast<const IPlacementID *>(context);
    return placed ? placed->PlacementID() : "";
}

// Collects the additional data of an event. Null and an empty map differ for DispatchBonus: the
// day of the battle is added to a map, even an empty one, but not to null.
AnalyticsData EconomyAnalyticsEventsHandler::GetDataFromContext(const std::string &itemId,
                                                                const IRewardSource *context) {
    if (!context)
        return std::nullopt;
    AnalyticsData data = std::map<std::string, std::string>();
    const auto *const prize = dynamic_cast<const PrizeShopPurchaseContext *>(context);
    // Only the first matching branch supplies data, so a context with data of its own isn't asked
    // for a slot or a quest. A prize without a slot can still match as a component holder.
    if (const auto *const source = dynamic_cast<const IDataRewardSource *>(context)) {
        data = source->Data();
    } else if (prize && !prize->Slot.empty()) {
        data->emplace("slot", prize->Slot);
    } else if (const auto *const holder = dynamic_cast<const IComponentHolder *>(context)) {
        if (const auto *const tracking = holder->GetComponent<IQuestTracking>())
            data = tracking->GetDataByContext(*context);
    }
    // Missing data stays missing, even if the context has fallbacks or a payout.
    if (!data || !context->OptionalSourceData)
        return data;
    // Of several fallbacks the last one is reported: for A and then B it is B. An entry of the
    // same name from the context's own data is replaced.
    if (const auto fallbacks = context->OptionalSourceData->GetFallbacks(itemId); fallbacks && !fallbacks->empty())
        data->insert_or_assign("fallback", fallbacks->back().Key);
    if (const auto *const payout = context->OptionalSourceData->CurrentPayoutKey()) {
        data->insert_or_assign("payouttablekey", payout->PayoutTableKey);
        data->insert_or_assign("uniqueid", ToText(payout->UniqueId));
    }
    return data;
}

// The bundle that the reward was a part of.
static std::string BundleOf(const IRewardSource *context) {
    // A purchase with an item comes before an advert, and an advert before an alternate bundle. An
    // item with an empty BundleID and the ProductId "pack1" gives "pack1". All the casts of a null
    // context fail, which gives an empty string.
    const auto *const purchase = dynamic_cast<const IPurchaseContextWithItem *>(context);
    if (const IPurchasableItem *const item = purchase ? purchase->Item().get() : nullptr)
        return item->BundleID.empty() ? item->ProductId : item->BundleID;
    if (const auto *const advert = dynamic_cast<const BasePlacementHandler *>(context))
        return advert->Placement();
    const auto *const bundle = dynamic_cast<const IAlternateBundleID *>(context);
    return bundle ? bundle->BundleID() : "";
}

// --- Sending analytics ---

// Fills in what the events about rewards have in common. `booster` is a booster's name, which may differ from the
// reward's key.
template <typename Event>
static void TellReward(Event &event, const RewardModel &reward, const IRewardStrategy *strategy,
                       std::string_view booster) {
    // A cosmetic with an id is reported under that id, and any other reward under its key.
    event.ItemID = AnalyticsUtil::GetCosmeticID(reward).value_or(reward.Key);
    event.ItemQuantity = reward.Quantity;
    // These classes are tested before TimedReward because the first match decides: one that is
    // also timed gets its name from the Items table, and no duration.
    if (dynamic_cast<const DailySpinsReward *>(strategy) || dynamic_cast<const HeartsReward *>(strategy) ||
        dynamic_cast<const PetRechargeReward *>(strategy)) {
        event.LegacyItemID = AnalyticsUtil::GetMapping(AnalyticsMapping::Items, reward.Key);
    } else if (dynamic_cast<const TimedReward *>(strategy)) {
        event.LegacyItemID = AnalyticsUtil::GetMapping(AnalyticsMapping::TimedRewards, reward.Key);
        // A quantity of 30 gives 1800. The cast comes before the multiplication, so that large
        // quantities are multiplied in 64 bits.
        event.Duration = int64_t(reward.Quantity) * 60;
    } else if (dynamic_cast<const BoosterReward *>(strategy)) {
        // Uses the name that was passed in and not the reward's key, so that the pregame moves
        // find their own mapping.
        event.LegacyItemID = AnalyticsUtil::GetMapping(AnalyticsMapping::Boosters, booster);
    }
}

// Adds what TellReward leaves out, such as the currency. Call it after TellReward, as it also replaces some of its
// values.
static void TellBonus(TBRewardReceivedEvent &event, const RewardModel &reward, const IRewardStrategy *strategy,
                      const IRewardSource *context) {
    // Replaces the bundle only if the context is the manager of reward boosts; otherwise the
    // caller's value stays.
    const auto tellBoost = [&](std::string_view bundle) {
        if (dynamic_cast<const IBoostARewardManager *>(context))
            event.BundleID = bundle;
    };
    // For a currency the number goes into Amount and the whole counts as one item: 500 coins
    // become an ItemQuantity of 1 with an Amount of 500.
    const auto tellAmount = [&] {
        event.Amount = reward.Quantity;
        event.Currency = reward.Key;
        event.ItemQuantity = 1;
    };
    if (dynamic_cast<const CoinsReward *>(strategy)) {
        tellAmount();
        tellBoost("Boostacoin");
    } else if (dynamic_cast<const PrizeShopTicketsReward *>(strategy)) {
        event.LegacyItemID = AnalyticsUtil::GetMapping(AnalyticsMapping::Items, reward.Key);
        tellAmount();
        tellBoost("Boostaticket");
    } else if (dynamic_cast<const MovesReward *>(strategy)) {
        // Moves aren't treated as a currency, so they keep the ItemQuantity that TellReward has
        // set.
        event.LegacyItemID = AnalyticsUtil::GetMapping(AnalyticsMapping::Items, reward.Key);
        tellBoost("Boostamove");
    } else if (dynamic_cast<const TimedReward *>(strategy)) {
        // TellReward has put the length of time into ItemQuantity, but what the player received is
        // one item.
        event.ItemQuantity = 1;
    }
}

void EconomyAnalyticsEventsHandler::DispatchGameBonusAnalytics(const RewardModel &reward,
                                                               const IRewardSource *context) {
    TBRewardReceivedEvent event;
    event.Source = GetSourceFromContext(AnalyticsMapping::Sources, context, false).value_or("");
    // Set before TellBonus, which replaces it for boosted coins, tickets and moves.
    event.BundleID = BundleOf(context);
    const IRewardStrategy *const strategy = ServiceRef<IRewardService>()->GetReward(reward.Key);
    const std::string_view key = strategy ? strategy->Key() : reward.Key;
    const bool isFromSpinner =
        dynamic_cast<const IDailySpinnerManager *>(context) || dynamic_cast<const DailySpinnerWidget *>(context);
    // Five moves from the daily spinner are meant for the next level and take the pregame name.
    // From any other context they keep their key.
    const bool isForNextLevel = key == PLUS_FIVE_MOVES && isFromSpinner;
    TellReward(event, reward, strategy, isForNextLevel ? PREGAME_PLUS_FIVE_MOVES : key);
    TellBonus(event, reward, strategy, context);
    DispatchBonus(event, GetDataFromContext(reward.Key, context));
}

// Reports a reward that has an item but no context. The event's Source isn't filled in, and the
// null context keeps TellBonus from naming a boost as the bundle.
void EconomyAnalyticsEventsHandler::DispatchAdHocGameBonusAnalytics(const RewardModel &reward,
                                                                    const IPurchasableItem *storeItem) {
    TBRewardReceivedEvent event;
    if (storeItem) {
        const auto *const forMoney = dynamic_cast<const StoreItem *>(storeItem);
        // Takes the BundleID if there is one, then the Sku of an item sold for money, and
        // otherwise an empty string.
        event.BundleID = !storeItem->BundleID.empty() ? storeItem->BundleID : forMoney ? forMoney->Sku : "";
    }
    const IRewardStrategy *const strategy = ServiceRef<IRewardService>()->GetReward(reward.Key);
    TellReward(event, reward, strategy, strategy ? strategy->Key() : reward.Key);
    TellBonus(event, reward, strategy, nullptr);
    // An empty map and not null, so that the day of the battle can still be added.
    DispatchBonus(event, std::map<std::string, std::string>());
}

void EconomyAnalyticsEventsHandler::DispatchBonus(TBRewardReceivedEvent &event, AnalyticsData data) {
    AddGameBonusEventData(data);
    if (data)
        event.Data = std::move(*data);
    eventService->Dispatch(event);
}

// Adds the day of the battle of leaderboards, while that event runs.
void EconomyAnalyticsEventsHandler::AddGameBonusEventData(AnalyticsData &data) {
    // Without data there is nothing to add to, so the event isn't even looked up.
    auto *const battle = data ? FindFirstActiveEvent<IBattleLeaderboardGemModel>() : nullptr;
    if (const auto *const tracking = battle ? battle->GetComponent<IBattleLeaderboardTracking>() : nullptr)
        data->insert_or_assign("battle_leaderboard_event_day", tracking->GetEventDay(*battle));
}

// Whether a booster is bought for the level that is played, or for the next one.
static std::string_view MomentOfBoosterPurchase() {
    const ServiceRef<MatchGame::ILevelManager> levels;
    const auto *const state = levels ? levels->GetModule<LevelStateManager>() : nullptr;
    const auto popups = Services::Popup();
    // It also counts as before the level when the pre-level popup is open while a level is loaded.
    const bool isBeforeLevel =
        !state || !state->IsLevelLoaded() || (popups && popups->HasPopupConfigTypeOnStack(CanvasViewType::PRE_LEVEL));
    return isBeforeLevel ? Boosters::PREGAME_BOOSTERS : Boosters::INGAME_BOOSTERS;
}

void EconomyAnalyticsEventsHandler::DispatchGameItembuyAnalytics(const RewardModel &reward,
                                                                 const IPurchaseContextWithItem &context) {
    // DispatchAnalytics has tested the class already; the cast is repeated to reach the Cost and
    // the Currency.
    const auto *const item = dynamic_cast<const SoftStoreItem *>(context.Item().get());
    if (!item)
        return;
    TBGameItemBuyEvent event;
    event.Source = GetSourceFromContext(AnalyticsMapping::Sources, &context, false).value_or("");
    event.PlacementID = GetPlacementFromContext(&context);
    event.Data = GetDataFromContext(reward.Key, &context).value_or(std::map<std::string, std::string>());
    const IRewardStrategy *const strategy = ServiceRef<IRewardService>()->GetReward(reward.Key);
    const std::string_view key = strategy ? strategy->Key() : reward.Key;
    // Unlike in DispatchGameBonusAnalytics, the context plays no part: five moves bought with soft
    // currency take the pregame name wherever they were bought.
    TellReward(event, reward, strategy, key == PLUS_FIVE_MOVES ? PREGAME_PLUS_FIVE_MOVES : key);
    // Has to follow the first assignment of Source, which it replaces: for a booster bought in
    // this popup, the moment of the purchase is reported instead of the popup.
    if (dynamic_cast<const BoosterReward *>(strategy) && dynamic_cast<const PurchaseBoosterPopup *>(&context))
        event.Source = MomentOfBoosterPurchase();
    // This is the price of the item, while the reward's quantity is in ItemQuantity. For an item
    // with several rewards, each event carries the whole price.
    event.Amount = item->Cost;
    // Takes the ProductId directly, whereas BundleOf prefers the item's BundleID.
    event.BundleID = item->ProductId;
    event.Currency = item->Currency;
    eventService->Dispatch(event);
}

void EconomyAnalyticsEventsHandler::DispatchGameBalanceAnalytics() { eventService->Dispatch<GameBalanceEvent>(); }

void EconomyAnalyticsEventsHandler::Describe(TypeDescription<EconomyAnalyticsEventsHandler> type) {
    type.Base<AbstractAnalyticsEventsHandler>();
}
DESCRIBED_TYPE(EconomyAnalyticsEventsHandler, "Tarrowby.EconomyAnalyticsEventsHandler")

}
